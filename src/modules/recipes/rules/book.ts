/*
 * Searches and filters the recipe book and picks the suggestion of the day. The diet rules work on
 * a `Dish`, the few fields they need, so that the plan generator can apply them to other items
 * too. Nothing here changes the book it is given.
 */
import { daysBetween } from '@/core/dates';
import { finderOf } from '@/core/formats';
import { getMealSuggestion } from './meals';
import type { DietTag, Recipe } from './recipeMapping';

export interface RecipeFilters {
  /**
   * One match is enough among the categories, whereas a recipe must carry all of the tags. An
   * empty list sets no limit.
   */
  categories: string[];
  tags: string[];
  favoritesOnly: boolean;
}

export const NO_FILTERS: RecipeFilters = { categories: [], tags: [], favoritesOnly: false };

/**
 * Two categories, one tag and the favorites switch make 4.
 */
export const countFilters = ({ categories, tags, favoritesOnly }: RecipeFilters) =>
  categories.length + tags.length + Number(favoritesOnly);

/**
 * Keyed by the names of the preference switches. A restriction without an entry here, such as
 * `eggFree`, asks for no tag.
 */
export const DIETARY_SWITCH_TAGS: Record<string, DietTag> = {
  vegetarian: 'vegetarian',
  glutenFree: 'gluten_free',
  nutFree: 'nut_free',
  dairyFree: 'dairy_free',
};

/** The tags that the restrictions in the preferences ask for. */
export const requiredTags = (dietary: Record<string, boolean | undefined>) =>
  Object.entries(DIETARY_SWITCH_TAGS).flatMap(([name, tag]) => (dietary[name] ? [tag] : []));

export function filterRecipeBook(
  book: readonly Recipe[],
  search: string,
  { categories, tags, favoritesOnly }: RecipeFilters,
) {
  // Tags are searched with spaces for underscores, so `gluten free` finds `gluten_free`. Amounts
  // are left out: `200` doesn't find `200 g`.
  const isFound = finderOf(search.trim());
  return book.filter(
    (recipe) =>
      (!favoritesOnly || recipe.is_favorite) &&
      (categories.length === 0 || categories.includes(recipe.category)) &&
      tags.every((tag) => recipe.tags.includes(tag)) &&
      isFound(
        recipe.title,
        recipe.description,
        recipe.notes,
        ...recipe.tags.map((tag) => tag.replaceAll('_', ' ')),
        ...recipe.ingredients.map(({ name }) => name),
      ),
  );
}

export type Dish = Pick<Recipe, 'id' | 'category' | 'tags' | 'macros'>;

/** Zero counts as not filled in. */
export const hasCarbsUpTo = ({ macros: { carbs } }: Dish, grams: number) =>
  carbs !== null && carbs !== 0 && carbs <= grams;

/**
 * A diet other than these three lets every dish pass.
 */
export function suitsDiet(dish: Dish, diet: string): boolean {
  if (diet === 'keto') return dish.category === 'high_protein' || hasCarbsUpTo(dish, 20);
  return (diet !== 'vegetarian' && diet !== 'vegan') || dish.tags.includes(diet);
}

/** The same recipe for the same meal all day long, and the next one tomorrow. */
export function pickSuggestionOfTheDay(book: readonly Recipe[], diet: string, now: Date) {
  const categories: string[] = getMealSuggestion(now.getHours()).categories;
  const suitable = book.filter((recipe) => suitsDiet(recipe, diet));
  const timely = suitable.filter(({ category }) => categories.includes(category));
  // Better a suitable dish at an unusual hour than none.
  const candidates = timely.length > 0 ? timely : suitable;
  // Day 0 of January is 31 December, which makes 1 January day 1. On 1 February, day 32, three
  // candidates give 32 % 3 = 2, the last one. Without candidates the index is NaN and the result
  // undefined.
  const dayOfYear = daysBetween(new Date(now.getFullYear(), 0, 0), now);
  return candidates[dayOfYear % candidates.length];
}
