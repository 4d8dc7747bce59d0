/*
 * Turns the ingredients of planned recipes into a shopping list by food group, and that list into
 * plain text. `buildShoppingList` merges ingredients by name, has `addUp` join their amounts and
 * sorts the results into groups through `classifyIngredient`. The two text builders take those
 * groups and differ in the heading, group title and bullet they hand to `writeList`. Units stay as
 * stored until `writeList` translates them.
 */
import type { Translate } from '@/core/texts';
import { readAmount, writeNumber } from './amounts';
import type { Recipe } from './recipeMapping';
import { translateUnits } from './units';

export const SHOPPING_LABELS = {
  produce: 'recipes.shoppingProduce',
  proteins: 'recipes.shoppingProteins',
  dairy: 'recipes.shoppingDairy',
  pantry: 'recipes.shoppingPantry',
  other: 'recipes.shoppingOther',
} as const;

type GroupId = keyof typeof SHOPPING_LABELS;

/**
 * String keys keep the order they are written in, so reordering the labels above reorders the
 * groups on the list.
 */
const SHOPPING_GROUP_ORDER = Object.keys(SHOPPING_LABELS) as GroupId[];

/** The first match wins. Found inside a word, "res", "pollo" and "tuna" would make meat of fresa, repollo and aceituna. */
const KEYWORDS: [GroupId, RegExp][] = [
  ['proteins', /\bpollo|carne|\bres\b|cerdo|pescado|salm|at[uú]n|\btuna|huevo|tofu|pavo|jam[oó]n/],
  ['dairy', /leche|queso|yogur|mantequilla|crema|nata|manteca/],
  ['pantry', /arroz|pasta|pan|avena|harina|quinoa|tortilla|fr[ií]jol|lenteja|garbanzo|cereal/],
  [
    'produce',
    /manzana|pl[aá]tano|banana|naranja|tomate|cebolla|ajo|zanahoria|espinaca|lechuga|aguacate|papa|patata|verdura|fruta|pepino|pimiento|fresa|ar[aá]ndano|lim[oó]n/,
  ],
  // The same foods in English.
  ['proteins', /\b(chicken|meat|beef|pork|fish|eggs?|turkey|ham)\b/],
  ['dairy', /\b(milk|cheese|butter|cream|lard)\b/],
  ['pantry', /\b(rice|bread|oats?|flour|beans?|lentils?|chickpeas?)\b/],
  [
    'produce',
    /\b(apple|orange|tomato|onion|garlic|carrot|spinach|lettuce|avocado|potato|vegetable|fruit|cucumber|bell pepper|strawberr|blueberr|lemon)/,
  ],
];

/**
 * Lower-cases the name first because the patterns hold small letters only. "Pan de ajo" fits both
 * "pan" and "ajo", and lands in pantry because that entry comes earlier.
 */
export const classifyIngredient = (name: string): GroupId =>
  KEYWORDS.find(([, keywords]) => keywords.test(name.toLowerCase()))?.[0] ?? 'other';

interface ShoppingItem {
  /** The name in lower case. */
  key: string;
  name: string;
  /** The sums by unit, then the amounts in words, joined by plus signs. */
  amount: string;
  occurrences: number;
}

export interface ShoppingGroup {
  id: GroupId;
  items: ShoppingItem[];
}

/**
 * Amounts that can be read are summed per unit as a range; others are kept as they are, equal
 * wordings once. Ranges of 1 to 2 and 1 to 1 in one unit give 2 to 3, written "2-3".
 */
function addUp(amounts: string[]): string {
  const sums = new Map<string, { least: number; most: number }>();
  const words = new Set<string>();
  for (const amount of amounts.filter(Boolean)) {
    const read = readAmount(amount);
    if (read) {
      const { least = 0, most = 0 } = sums.get(read.unit) ?? {};
      sums.set(read.unit, { least: least + read.least, most: most + read.most });
    } else words.add(amount);
  }
  // The set drops the second end when both are written alike, so 3 to 3 becomes "3". The trim
  // removes the space that an empty unit leaves.
  const written = [...sums].map(([unit, { least, most }]) =>
    `${[...new Set([least, most].map(writeNumber))].join('-')} ${unit}`.trim(),
  );
  return [...written, ...words].join(' + ');
}

/** `meals` has a recipe as often as it is planned. */
export function buildShoppingList(meals: readonly Pick<Recipe, 'ingredients'>[]): ShoppingGroup[] {
  const entries = new Map<string, { name: string; amounts: string[] }>();
  for (const ingredient of meals.flatMap(({ ingredients }) => ingredients)) {
    const name = ingredient.name.trim();
    if (!name) continue;
    // The first spelling met becomes the name shown; later ones that differ only in case join it.
    const entry = entries.get(name.toLowerCase()) ?? { name, amounts: [] };
    // Empty amounts are pushed too, since the length of this list becomes `occurrences`; `addUp`
    // skips them.
    entry.amounts.push(ingredient.amount.trim());
    entries.set(name.toLowerCase(), entry);
  }
  const items = [...entries].map(([key, { name, amounts }]) => ({
    key,
    name,
    amount: addUp(amounts),
    occurrences: amounts.length,
  }));
  return SHOPPING_GROUP_ORDER.map((id) => ({
    id,
    items: items.filter(({ name }) => classifyIngredient(name) === id),
  })).filter((group) => group.items.length > 0);
}

function writeList(
  t: Translate,
  heading: string,
  groups: ShoppingGroup[],
  title: (group: GroupId) => string,
  bullet: string,
) {
  const lines = groups.flatMap(({ id, items }) => [
    title(id),
    ...items.map(
      ({ name, amount }) => `${bullet}${name}${amount ? ` (${translateUnits(t, amount)})` : ''}`,
    ),
    '',
  ]);
  return `${[heading, '', ...lines].join('\n')}\n`;
}

export const buildShoppingCopyText = (t: Translate, groups: ShoppingGroup[], range: string) =>
  writeList(
    t,
    t('mealPlanner.shopping.copyHeading', { range }),
    groups,
    (id) => `■ ${t(SHOPPING_LABELS[id]).toUpperCase()}`,
    '  [ ] ',
  );

export const buildShoppingShareText = (t: Translate, groups: ShoppingGroup[], recipes: number) =>
  writeList(
    t,
    t('mealPlanner.shopping.shareHeading', { n: recipes }),
    groups,
    (id) => `--- ${t(SHOPPING_LABELS[id])} ---`,
    '• ',
  );
