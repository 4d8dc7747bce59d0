/*
 * Checks the recipe rules as pure functions, mostly through tables of input and expected result.
 * Small builders make the recipes, meals and publications, so a case spells out just the fields it
 * is about. Dates are fixed and written without a zone, which makes them local time, as the rules
 * read them. The one test that compares real wording loads its texts first.
 */
import { describe, expect, test } from 'vitest';
import { toDayKey } from '@/core/dates';
import { fetchText, translate } from '@/core/texts';
import { scaleAmount } from './amounts';
import { filterRecipeBook, NO_FILTERS, pickSuggestionOfTheDay, requiredTags } from './book';
import { importedColumns, readRecipeBookFile } from './bookFile';
import {
  draftOf,
  ingredientLine,
  typedDecimal,
  typedQuantity,
  valuesOf,
  withMeasure,
} from './draft';
import { type DietFilter, narrowPool } from './generator';
import { dayIndexOf, fourWeeksOf, getMealSuggestion, weekKeyOf } from './meals';
import { creatorMetrics } from './publications';
import {
  buildRecipeChildRows,
  macrosToColumns,
  mapRecipeRow,
  newRecipeColumns,
  type Recipe,
} from './recipeMapping';
import {
  buildShoppingCopyText,
  buildShoppingList,
  buildShoppingShareText,
  classifyIngredient,
} from './shopping';
import { translateUnits } from './units';

/**
 * Goes through the real defaults and mapping, so a test recipe has the shape of a stored one.
 * `fields` replaces whole values: macros that are given must have all three members.
 */
const recipe = (id: string, fields: Partial<Recipe> = {}) =>
  ({ ...mapRecipeRow(newRecipeColumns(id, { title: id })), ...fields }) as Recipe;
const carbs = (grams: number) => ({ macros: { calories: null, protein: null, carbs: grams } });
/**
 * Reduces a result to its ids in order, so that a failure reads at a glance.
 */
const ids = (recipes: readonly Recipe[]) => recipes.map(({ id }) => id).join(' ');

describe('rows and records', () => {
  test('lists come in their stored order, and zero is a value', () => {
    // Mixes the names of both sources on purpose: a publication's ingredients placed by
    // `order_index`, and a book's steps placed by `position`.
    const row = {
      calories_kcal: 0,
      recipe_publication_ingredients: [
        { order_index: 1, name: 'Sal', amount: null },
        { order_index: 0, name: 'Arroz', amount: '1 taza' },
      ],
      recipe_steps: [
        { position: 1, text: 'Servir' },
        { position: 0, text: 'Hervir' },
      ],
    };
    expect(mapRecipeRow(row)).toEqual({
      macros: { calories: 0, protein: null, carbs: null },
      ingredients: [
        { name: 'Arroz', amount: '1 taza' },
        { name: 'Sal', amount: '' },
      ],
      prep_steps: [{ instruction: 'Hervir' }, { instruction: 'Servir' }],
      tags: [],
    });
  });

  test('blank lines and unknown tags are dropped, and no emoji is cut in half', () => {
    // The emoji takes two code units, so with 199 letters before it the limit of 200 falls in its
    // middle. The half that is left must go, which leaves the letters alone.
    const long = 'a'.repeat(199);
    // The long name comes third but gets position 0, since the blank and the null before it are
    // dropped first. `Vegan` fails on its capital, and `keto` is a diet but not a known tag.
    expect(
      buildRecipeChildRows({
        ingredients: [{ name: '  ' }, null, { name: ` ${long}🍅 `, amount: 2 }],
        prep_steps: [{ instruction: ' ' }, { text: 'Hervir ' }],
        tags: ['vegan', 'Vegan', 'keto'],
      }),
    ).toEqual({
      ing: [{ position: 0, name: long, amount: '2' }],
      steps: [{ position: 0, text: 'Hervir' }],
      tagRows: [{ tag: 'vegan' }],
    });
    // A text of `0` is a value, whereas an empty one means not filled in.
    expect(macrosToColumns({ kcal: 300, protein: '0', carbs: '' })).toEqual({
      calories_kcal: 300,
      protein_g: 0,
      carbs_g: null,
    });
  });

  // Each row holds a file's entry and the columns to expect. Image and favorite mark are ignored
  // even if a file has them, and category and difficulty must match in case.
  test.each([
    [{ servings: 0 }, { servings: 1 }],
    [{ servings: 150 }, { servings: 99 }],
    [{ servings: 'dos' }, { servings: 1 }],
    [
      { servings: 2.5, desc: 'Rica' },
      { servings: 2.5, description: 'Rica' },
    ],
    [
      { category: 'Dessert', difficulty: 'HARD' },
      { category: 'general', difficulty: 'easy' },
    ],
    [
      { image_path: 'x/y.png', is_favorite: true },
      { image_path: null, is_favorite: false },
    ],
  ])('a file’s %j is stored as %j', (entry, columns) => {
    // Compares just the columns named in the row; the others are free to hold their defaults.
    expect(importedColumns('id', entry)).toMatchObject(columns);
  });

  // The outer brackets of a row are the argument list, so `[[1]]` passes the content `[1]`. One
  // null among the entries is enough to refuse a list.
  test.each([[null], [7], [{ recipes: {} }], [[{}, null]], [[1]], [[{ ingredients: 'sal' }]]])(
    '%j is no recipe book',
    (content) => expect(() => readRecipeBookFile(content)).toThrow(),
  );
});

// A factor of 1 returns the text untouched, without even a space before the unit. Amounts that
// don't begin with a digit, such as `.5 l` and `½ taza`, stay as they are. A denominator of 0 is
// read as 1, so `3/0 g` doubles to 6. The comma in `1,000 g` groups thousands, while the one in
// `1,250 kg` is a decimal comma. Half of 2.01 is 1.005 and must round up to 1.01. In `1-1/2` the
// dash joins a mixed number, but in `1-1 1/2` it marks a range.
test.each([
  ['200g', 2, '400 g'],
  ['200g', 1, '200g'],
  ['1/2 taza', 3, '1.5 taza'],
  ['1 / 3 taza', 2, '0.67 taza'],
  ['0,5 kg', 3, '1.5 kg'],
  ['1 1/2 taza', 2, '3 taza'],
  ['2-3 dientes', 2, '4-6 dientes'],
  ['1/2 a 1 taza', 2, '1 a 2 taza'],
  ['2 ó 3', 2, '4 ó 6'],
  ['2 latas de 400 g', 2, '4 latas de 400 g'],
  ['al gusto', 2, 'al gusto'],
  ['.5 l', 2, '.5 l'],
  ['3/0 g', 2, '6 g'],
  ['1,000 g', 2, '2000 g'],
  ['1.000-1.500ml', 2, '2000-3000 ml'],
  ['1,250 kg', 2, '2.5 kg'],
  ['0,125 g', 2, '0.25 g'],
  ['2 latas de 1.000 g', 2, '4 latas de 1.000 g'],
  ['1/4 taza', 0.5, '0.13 taza'],
  ['2.01 g', 0.5, '1.01 g'],
  ['100 g', 1 / 3, '33.33 g'],
  ['0.001 g', 2, '0 g'],
  ['1½ taza', 2, '3 taza'],
  ['1-1/2 cups', 2, '3 cups'],
  ['1 y 1/2 taza', 2, '3 taza'],
  ['1-1 1/2 taza', 2, '2-3 taza'],
  ['½ taza', 2, '½ taza'],
  ['', 2, ''],
])('%j times %d is %j', (amount, factor, scaled) => {
  expect(scaleAmount(amount, factor)).toBe(scaled);
});

describe('the editor', () => {
  // The first row gets `g` because a new line has that default; an ingredient saved as a bare `2`
  // gets no unit when it changes. Clearing the quantity leaves the unit alone. The `a` of
  // `aguacates` must not be kept as the word of a range.
  test.each([
    ['', '1,5', '1.5 g'],
    ['1,500 g', '2,500', '2,500 g'],
    ['1/2 taza', '1 1/2', '1 1/2 taza'],
    ['2', '2-3', '2-3'],
    ['2', '2–3', '2-3'],
    ['½ taza', '1½', '1 1/2 taza'],
    ['250 ml', '', 'ml'],
    ['al gusto', '-2e', '2 al gusto'],
    ['2 a 3 dientes', '2 A 4', '2 a 4 dientes'],
    ['2', '2 to 3', '2 to 3'],
    ['2', '2 aguacates o', '2'],
  ])('%j with the quantity typed as %j becomes %j', (amount, typed, changed) => {
    const line = ingredientLine({ name: 'Harina', amount });
    // Feeds each result back in before the next key, as a text field does. This catches a filter
    // that swallows something half typed, such as the `t` of `to`, although the whole text would
    // pass in one go.
    const keyByKey = [...typed].reduce((text, key) => typedQuantity(text + key), '');
    for (const quantity of [typedQuantity(typed), keyByKey]) {
      expect(withMeasure(line, { quantity }).amount).toBe(changed);
    }
  });

  // `1,200` first becomes `1.200`, which is then read as twelve hundred. `350,5` has a single
  // digit after the point and stays a decimal.
  test.each([
    ['1,200', 1200],
    ['1.200', 1200],
    ['350,5', 350.5],
  ])('calories typed as %j are %d', (typed, calories) => {
    expect(valuesOf({ ...draftOf(), calories: typedDecimal(typed) }).calories_kcal).toBe(calories);
  });

  // The draft starts with one blank ingredient and one blank step, which must not be saved. An
  // empty time is stored as 20 minutes.
  test('a title alone makes a recipe', () => {
    expect(valuesOf({ ...draftOf(), title: ' Pan ' })).toMatchObject({
      title: 'Pan',
      prep_time: '20 mins',
      ingredients: [],
      prep_steps: [],
      calories_kcal: null,
    });
  });
});

describe('the book', () => {
  // `pan` has carbs of 0 and `té` has none, and neither may count as low in carbs. `sopa` names no
  // category and so falls under `general`.
  const book = [
    recipe('pan', { category: 'breakfast', tags: ['gluten_free', 'vegan'], ...carbs(0) }),
    recipe('té', { category: 'beverages', tags: ['vegan'], is_favorite: true }),
    recipe('sopa', { ingredients: [{ name: 'Puerro', amount: '200 g' }], ...carbs(15) }),
    recipe('flan', { category: 'dessert', notes: 'De la Abuela', ...carbs(25) }),
  ];

  // The third column lists the ids in the book's order. `200` finds nothing, because amounts
  // aren't searched, and `eggFree` has no tag and so asks for nothing.
  test.each([
    [' PUERRO ', {}, 'sopa'],
    ['200', {}, ''],
    ['abuela', {}, 'flan'],
    ['gluten free', {}, 'pan'],
    ['', { categories: ['breakfast', 'dessert'] }, 'pan flan'],
    ['', { tags: requiredTags({ glutenFree: true, eggFree: true }).concat('vegan') }, 'pan'],
    ['', { tags: ['vegan'], favoritesOnly: true }, 'té'],
  ])('%j with %j finds %j', (search, filters, found) => {
    expect(ids(filterRecipeBook(book, search, { ...NO_FILTERS, ...filters }))).toBe(found);
  });

  // 1 February is day 32. At ten, `pan`, `té` and `sopa` fit the hour, and 32 % 3 = 2 picks
  // `sopa`; a day later 33 % 3 = 0 picks `pan`. In the evening no vegan dish fits, so the draw is
  // from both vegan ones, and 32 % 2 = 0 gives `pan`. Without a vegetarian dish there is no
  // suggestion.
  test.each([
    ['omnivore', '2026-02-01T10:00', 'sopa'],
    ['omnivore', '2026-02-02T10:00', 'pan'],
    ['omnivore', '2026-02-02T23:30', 'flan'],
    ['vegan', '2026-02-01T19:00', 'pan'],
    ['keto', '2026-02-02T10:00', 'sopa'],
    ['vegetarian', '2026-02-02T10:00', undefined],
  ])('%s at %s is offered %s', (diet, time, id) => {
    expect(pickSuggestionOfTheDay(book, diet, new Date(time))?.id).toBe(id);
  });

  // Chosen filters replace the diet: `sopa` is in the first pool for its 15 g of carbs, though it
  // isn't vegan. No dish here passes `high_protein`, so the whole book is the pool.
  test.each<[DietFilter[], string, string]>([
    [['keto', 'gluten_free'], 'vegan', 'pan sopa'],
    [['low_carb'], 'omnivore', 'sopa flan'],
    [['high_protein'], 'vegan', 'pan té sopa flan'],
    [[], 'vegan', 'pan té'],
  ])('a plan with %j for a %s draws from %s', (filters, diet, pool) => {
    expect(ids(narrowPool(book, filters, diet))).toBe(pool);
  });
});

test('meals follow the hour, and weeks begin on Monday', () => {
  // The hours sit on both sides of each boundary.
  expect(
    [4, 5, 11, 12, 16, 17, 22, 23].map((hour) => getMealSuggestion(hour).mealType).join(),
  ).toBe('snack,breakfast,breakfast,lunch,lunch,dinner,dinner,snack');
  // A Sunday half an hour before midnight still belongs to the week that began on Monday, 23
  // February.
  const sunday = new Date('2026-03-01T23:30');
  expect([weekKeyOf(sunday), dayIndexOf(sunday)]).toEqual(['2026-02-23', 6]);
  // Starting from the last day of the month must give the same weeks as starting from its first.
  expect(fourWeeksOf(new Date('2026-03-31T12:00')).map(toDayKey).join()).toBe(
    '2026-02-23,2026-03-02,2026-03-09,2026-03-16',
  );
});

describe('the shopping list', () => {
  const meal = (name: string, amount: string) => ({ ingredients: [{ name, amount }] });

  // Kilograms and grams are listed side by side, not converted, while `G` and `g` are one unit. A
  // range adds to both of its ends: 2-3 and 1 make 3-4. An amount in words appears once however
  // often it occurs, and an empty one adds nothing.
  test.each([
    [['1 kg', '500 g', '150 G'], '1 kg + 650 g'],
    [['1,5 taza(s)', '1 taza(s)'], '2.5 taza(s)'],
    [['1/2 taza', '1 1/2 taza', '.5 taza'], '2.5 taza'],
    [['2-3 dientes', '1 dientes'], '3-4 dientes'],
    [['al gusto', '', '2', 'al gusto'], '2 + al gusto'],
    [['1.000,5 g', '1,000 g'], '2000.5 g'],
  ])('%j add up to %j', (amounts, amount) => {
    // The first meal says `Sal` and the later ones `sal ` with a trailing space. They must share
    // one key and show the first spelling, and each meal counts as an occurrence, even one without
    // an amount.
    const meals = amounts.map((one, at) => meal(at ? 'sal ' : 'Sal', one));
    expect(buildShoppingList(meals)).toEqual([
      { id: 'other', items: [{ key: 'sal', name: 'Sal', amount, occurrences: amounts.length }] },
    ]);
  });

  test('ingredients are grouped by their keywords', () => {
    const names = ['Fresas', 'Lomo de res', 'Queso fresco', 'Arroz integral', 'Sal de mar'];
    expect(names.map(classifyIngredient).join()).toBe('produce,proteins,dairy,pantry,other');
    // `Repollo` contains `pollo` and `Aceitunas` contains `tuna`, so a plain search for the words
    // of meat and fish would misplace both. `Eggplant` below is the same trap for `egg`.
    expect(['Repollo', 'Aceitunas'].map(classifyIngredient)).not.toContain('proteins');
    const english = ['Eggs', 'Whole milk', 'Brown rice', 'Strawberries', 'Eggplant'];
    expect(english.map(classifyIngredient).join()).toBe('proteins,dairy,pantry,produce,other');
  });

  // A unit is translated when it stands alone after its number. `pizca generosa` and `sal al
  // gusto` contain known words but are the user's own text.
  test.each([
    ['1.5 taza(s) + 2 pizca + al gusto', '1.5 <cup> + 2 <pinch> + <toTaste>'],
    ['1 pizca generosa + sal al gusto', '1 pizca generosa + sal al gusto'],
  ])('only the editor’s own units are translated in %j', (amounts, shown) => {
    // Answers with the last part of the key in angle brackets, so the result shows which text was
    // asked for, whatever its wording.
    const t = ((key: string) => `<${key.split('.').at(-1)}>`) as unknown as typeof translate;
    expect(translateUnits(t, amounts)).toBe(shown);
  });

  test('as text to copy and to share', async () => {
    // The builders below return their text at once and can't wait for it to load, so the text
    // groups they need are fetched beforehand.
    await Promise.all([
      fetchText('recipes.pantry'),
      fetchText('mealPlanner.mode'),
      fetchText('recipesPage.fat'),
    ]);
    const groups = buildShoppingList([meal('Sal', ''), meal('Pollo', '200 g')]);
    // `Sal` is planned first, yet the proteins lead, as the groups have an order of their own. An
    // item without an amount gets no empty brackets.
    expect(buildShoppingCopyText(translate, groups, '2/3 – 8/3')).toBe(
      'LISTA DE COMPRAS - SEMANA DEL 2/3 – 8/3\n\n■ PROTEÍNAS\n  [ ] Pollo (200 g)\n\n■ OTROS\n  [ ] Sal\n\n',
    );
    expect(buildShoppingShareText(translate, groups, 2)).toBe(
      'Lista de Compras (2 recetas):\n\n--- Proteínas ---\n• Pollo (200 g)\n\n--- Otros ---\n• Sal\n\n',
    );
  });
});

test('a creator’s figures count rejected recipes, but not retracted ones', () => {
  // Each has one copy, so the sum of copies also tells how many publications were counted.
  const publication = (status: string, likes_count: number) => ({
    status,
    likes_count,
    saved_count: 1,
  });
  // With 99 likes it would shrink every bar if it still set the scale.
  const retracted = publication('removed', 99);
  const kept = [
    publication('approved', 10),
    publication('approved', 5),
    publication('rejected', 0),
  ];
  // Two of three are approved, which rounds to 67. The bars are measured against the 10 likes of
  // the first; the one without likes still gets the minimum of 6.
  expect(creatorMetrics([...kept, retracted])).toMatchObject({
    likes: 15,
    copies: 3,
    approvalRate: 67,
    bars: [{ percent: 100 }, { percent: 50 }, { percent: 6 }],
  });
  // With nothing but retracted publications there are no figures at all, which avoids dividing by
  // zero for the rate.
  expect(creatorMetrics([retracted])).toBeUndefined();
});
