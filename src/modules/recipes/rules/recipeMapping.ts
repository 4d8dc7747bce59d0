/*
 * Translates recipes between the database and the screens. `mapRecipeRow` turns a row with its
 * child tables into the nested form that the screens use; `newRecipeColumns`, `macrosToColumns`
 * and `buildRecipeChildRows` go the other way, from loose input to columns and child rows. The
 * label tables at the top are the single source of the categories and tags: types, lists and
 * checks derive from them.
 */
import type { Row } from '@/core/data/database.types';
import { clamp } from '@/core/numbers';
import type { Translate } from '@/core/texts';

/**
 * The keys are the category values themselves, so renaming one changes what counts as a known
 * category.
 */
const CATEGORY_LABELS = {
  breakfast: 'recipes.categoryBreakfast',
  lunch: 'recipes.categoryLunch',
  dinner: 'recipes.categoryDinner',
  dessert: 'recipes.categoryDessert',
  snacks: 'recipes.categorySnacks',
  beverages: 'recipes.categoryBeverages',
  general: 'recipes.categoryGeneral',
  high_protein: 'recipes.categoryHighProtein',
} as const;

/**
 * A tag without an entry here is dropped by `buildRecipeChildRows`, and is shown untranslated if a
 * recipe carries it.
 */
const TAG_LABELS = {
  vegetarian: 'recipes.tagVegetarian',
  vegan: 'recipes.tagVegan',
  gluten_free: 'recipes.tagGlutenFree',
  nut_free: 'recipes.tagNutFree',
  dairy_free: 'recipes.tagDairyFree',
  low_carb: 'recipes.tagLowCarb',
  high_protein: 'recipes.tagHighProtein',
  quick: 'recipes.tagQuick',
  spicy: 'recipes.tagSpicy',
} as const;

export type RecipeCategory = keyof typeof CATEGORY_LABELS;
export type DietTag = keyof typeof TAG_LABELS;

/**
 * `Object.keys` is typed as plain strings, hence the cast. The order is that of the table above.
 */
export const RECIPE_CATEGORIES = Object.keys(CATEGORY_LABELS) as RecipeCategory[];
export const DIET_TAGS = Object.keys(TAG_LABELS) as DietTag[];
export const DIFFICULTIES = ['easy', 'medium', 'hard'] as const;

/**
 * The cast merely satisfies the signature of `includes`; the value may be of any type.
 */
export const isRecipeCategory = (value: unknown): value is RecipeCategory =>
  RECIPE_CATEGORIES.includes(value as RecipeCategory);
const isDietTag = (value: unknown): value is DietTag => DIET_TAGS.includes(value as DietTag);

/**
 * An unknown id, or one whose translation is empty, is shown as it is.
 */
export const translateRecipeCategory = (t: Translate, id: string): string =>
  (isRecipeCategory(id) && t(CATEGORY_LABELS[id])) || id;

export const translateRecipeTag = (t: Translate, tag: string): string =>
  (isDietTag(tag) && t(TAG_LABELS[tag])) || tag;

/**
 * No difficulty gives an empty text; a value other than `easy` and `medium` gets the label for
 * hard.
 */
export function translateDifficulty(t: Translate, difficulty: string | null): string {
  if (!difficulty) return '';
  if (difficulty === 'easy') return t('recipes.difficultyEasy');
  return t(difficulty === 'medium' ? 'recipes.difficultyMedium' : 'recipes.difficultyHard');
}

/**
 * `||` turns NaN and 0 into 1 before the limits apply. Fractions survive: 2.5 stays 2.5.
 */
export const clampServings = (count: number) => clamp(count || 1, 1, 99);

/** Kilocalories and grams. */
export interface RecipeMacros {
  /**
   * Null means not filled in, here and below, while 0 is a stored value.
   */
  calories: number | null;
  protein: number | null;
  carbs: number | null;
}

export interface RecipeIngredient {
  name: string;
  /** Free text, usually a quantity and a unit. */
  amount: string;
}

export interface RecipeStep {
  instruction: string;
}

/** The lists that are stored in child tables. */
interface RecipeParts {
  /**
   * Their order is the array's order; the positions of the rows are gone once mapped.
   */
  ingredients: RecipeIngredient[];
  prep_steps: RecipeStep[];
  tags: string[];
}

/** A row as the screens use it. */
export type Mapped<Source> = Omit<Source, keyof SourceRow> &
  RecipeParts & { macros: RecipeMacros; imageUrl?: string | null };

/**
 * The two omitted columns are no part of a recipe on the screens.
 */
export type Recipe = Mapped<Omit<Row<'recipes'>, 'new_lists' | 'lists_version'>>;
/** Only the author and the moderators can read them. */
export type PublicationNotes = Partial<Omit<Row<'recipe_publication_notes'>, 'id'>>;
export type PublicRecipe = Mapped<Row<'recipe_publications'>> & PublicationNotes;

/**
 * The place may come as `position` or as `order_index`; a step has `step_number` for the latter,
 * and its words in `text` or `instruction`.
 */
type IngredientRow = { position?: number; order_index?: number; name: string; amount?: unknown };
type StepRow = { position?: number; step_number?: number; text?: string; instruction?: string };

/** What `mapRecipeRow` replaces in a row of the book or of the community. */
export interface SourceRow {
  /**
   * A key added here must also be taken out in `mapRecipeRow`. Otherwise the type says it is gone
   * while the value is still passed along in `columns`.
   */
  calories_kcal?: number | null;
  calories?: number | null;
  protein_g?: number | null;
  carbs_g?: number | null;
  recipe_ingredients?: IngredientRow[];
  recipe_steps?: StepRow[];
  recipe_tags?: { tag: string }[];
  recipe_publication_ingredients?: IngredientRow[];
  recipe_publication_steps?: StepRow[];
  recipe_publication_tags?: { tag: string }[];
}

/**
 * Sorts a copy, because `sort` would reorder the caller's row. Items without a place count as 0,
 * and equal places keep their given order.
 */
const sortedBy = <Item>(items: Item[] = [], placeOf: (item: Item) => number | undefined) =>
  [...items].sort((one, other) => (placeOf(one) ?? 0) - (placeOf(other) ?? 0));

export function mapRecipeRow<Source extends SourceRow>(row: Source): Mapped<Source> {
  // The publication's lists step in as defaults, which apply when the book's list is undefined but
  // not when it is null. Whatever isn't named here passes through in `columns`.
  const {
    calories_kcal,
    calories,
    protein_g,
    carbs_g,
    recipe_publication_ingredients,
    recipe_publication_steps,
    recipe_publication_tags,
    recipe_ingredients: ingredients = recipe_publication_ingredients,
    recipe_steps: steps = recipe_publication_steps,
    recipe_tags: tags = recipe_publication_tags,
    ...columns
  } = row;
  // `??` instead of `||` keeps a calorie count of 0 from being taken for a missing one.
  return {
    ...columns,
    macros: {
      calories: calories_kcal ?? calories ?? null,
      protein: protein_g ?? null,
      carbs: carbs_g ?? null,
    },
    ingredients: sortedBy(ingredients, (one) => one.position ?? one.order_index).map((one) => ({
      name: one.name,
      amount: String(one.amount ?? ''),
    })),
    prep_steps: sortedBy(steps, (one) => one.position ?? one.step_number).map((one) => ({
      instruction: one.instruction ?? one.text ?? '',
    })),
    tags: tags?.map(({ tag }) => tag) ?? [],
  };
}

/** Never ends in half an emoji, which the database would refuse. */
export const cut = (text: string, length: number) =>
  text.slice(0, length).replace(/[\ud800-\udbff]$/, '');

/**
 * Trims before cutting, so leading blanks don't use up the length. A space can still end the
 * result where the cut falls.
 */
const trimmed = (value: unknown, length: number) => cut(String(value ?? '').trim(), length);

/** Parts as an editor or a file has them, not yet checked. */
export interface LooseParts {
  /**
   * Entries may be null, and a missing list counts as an empty one.
   */
  ingredients?: readonly ({ name?: unknown; amount?: unknown } | null)[] | null;
  prep_steps?: readonly ({ instruction?: unknown; text?: unknown } | null)[] | null;
  tags?: readonly unknown[] | null;
}

/**
 * Numbers the rows after blank ones are dropped, so positions run from 0 without gaps. An
 * ingredient needs a name but no amount. For a step, `text` is read if `instruction` is null or
 * undefined, not if it is blank. Tags must match a known one exactly, in lower case.
 */
export function buildRecipeChildRows({ ingredients, prep_steps, tags }: LooseParts = {}) {
  return {
    ing: (ingredients ?? [])
      .map((one) => ({ name: trimmed(one?.name, 200), amount: trimmed(one?.amount, 100) }))
      .filter(({ name }) => name)
      .map((one, position) => ({ position, ...one })),
    steps: (prep_steps ?? [])
      .map((one) => trimmed(one?.instruction ?? one?.text, 2000))
      .filter(Boolean)
      .map((text, position) => ({ position, text })),
    tagRows: (tags ?? []).filter(isDietTag).map((tag) => ({ tag })),
  };
}

export type RecipeChildRows = ReturnType<typeof buildRecipeChildRows>;

/**
 * Files may name the calories `kcal`; that is read when `calories` is null or undefined.
 */
export type LooseMacros = Partial<Record<keyof RecipeMacros | 'kcal', unknown>>;

function numberOrNull(value: unknown) {
  // `Number` makes 0 of both null and an empty string, which would store a blank field as zero.
  // Undefined and words become NaN by themselves, and the next line turns NaN and infinity into
  // null.
  const number = value === null || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : null;
}

export const macrosToColumns = (macros?: LooseMacros | null) => ({
  calories_kcal: numberOrNull(macros?.calories ?? macros?.kcal),
  protein_g: numberOrNull(macros?.protein),
  carbs_g: numberOrNull(macros?.carbs),
});

/** The columns that a recipe is written with; a cached record has fields that are none. */
export type RecipeColumns = Omit<
  Row<'recipes'>,
  'user_id' | 'new_lists' | 'lists_version' | 'created_at' | 'updated_at'
>;

/** A new recipe with all its columns, as it must show before the server has seen it. */
export const newRecipeColumns = (
  id: string,
  given: Partial<RecipeColumns> & { macros?: LooseMacros | null },
): RecipeColumns => ({
  id,
  title: given.title ?? '',
  description: given.description ?? '',
  category: given.category ?? 'general',
  prep_time: given.prep_time ?? '',
  difficulty: given.difficulty || 'easy',
  servings: given.servings ?? 1,
  ...macrosToColumns(
    given.macros ?? {
      calories: given.calories_kcal,
      protein: given.protein_g,
      carbs: given.carbs_g,
    },
  ),
  notes: given.notes ?? '',
  video_url: given.video_url ?? '',
  image_path: given.image_path ?? null,
  is_favorite: given.is_favorite ?? false,
  source_public_id: given.source_public_id ?? null,
});
