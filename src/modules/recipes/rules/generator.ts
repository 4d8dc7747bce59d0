/*
 * Supplies the pieces for filling a meal plan at random: the slots to fill, a pool narrowed by
 * filters or diet, and a draw from that pool. Both the narrowing and the draw fall back to the
 * wider pool rather than come out empty, so a plan can be filled from any book that has dishes.
 */
import type { DayKey } from '@/core/dates';
import { type Dish, hasCarbsUpTo, suitsDiet } from './book';
import { WEEK_DAY_INDEXES } from './meals';

/**
 * Just the dish's tags are lowercased, so `names` must be given in lower case.
 */
const isTagged = (dish: Dish, ...names: string[]) =>
  dish.tags.some((tag) => names.includes(tag.toLowerCase()));

const isProteinDish = (dish: Dish) => dish.category.toLowerCase() === 'high_protein';

export const GENERATOR_DIET_FILTERS = [
  {
    id: 'vegetarian',
    icon: 'nutrition',
    passes: (dish: Dish) => isTagged(dish, 'vegetarian', 'vegetariana'),
  },
  { id: 'vegan', icon: 'spa', passes: (dish: Dish) => isTagged(dish, 'vegan', 'vegana') },
  {
    id: 'gluten_free',
    icon: 'grain',
    passes: (dish: Dish) => isTagged(dish, 'gluten_free', 'sin_gluten', 'gluten free'),
  },
  {
    id: 'keto',
    icon: 'restaurant',
    // Carbs that are null or zero count as not filled in and don't qualify a dish.
    passes: (dish: Dish) => isTagged(dish, 'keto') || isProteinDish(dish) || hasCarbsUpTo(dish, 20),
  },
  {
    id: 'low_carb',
    icon: 'bolt',
    passes: (dish: Dish) =>
      isTagged(dish, 'low_carb', 'baja_carbohidratos') || hasCarbsUpTo(dish, 30),
  },
  {
    id: 'high_protein',
    icon: 'fitness_center',
    // Unknown protein counts as 0 and fails the limit.
    passes: (dish: Dish) => isProteinDish(dish) || (dish.macros.protein ?? 0) >= 20,
  },
] as const;

/**
 * Follows from the `as const` list above, so a new filter extends the type by itself.
 */
export type DietFilter = (typeof GENERATOR_DIET_FILTERS)[number]['id'];

/** The dishes that pass one of the filters, or without filters suit the diet; all if none does. */
export function narrowPool<Item extends Dish>(
  pool: readonly Item[],
  filters: readonly DietFilter[],
  diet: string,
) {
  const chosen = GENERATOR_DIET_FILTERS.filter(({ id }) => filters.includes(id));
  // Filters add up instead of narrowing each other: with `keto` and `gluten_free`, a dish needs to
  // pass one. Once a filter is chosen, the diet is no longer looked at.
  const narrowed = pool.filter((dish) =>
    chosen.length > 0 ? chosen.some(({ passes }) => passes(dish)) : suitsDiet(dish, diet),
  );
  return narrowed.length > 0 ? narrowed : pool;
}

/** A dish of the meal's own category, if the pool has any. */
export function drawDish<Item extends Dish>(pool: readonly Item[], mealType: string) {
  const fitting = pool.filter(({ category }) => category === mealType);
  const candidates = fitting.length > 0 ? fitting : pool;
  // `Math.random()` stays below 1, so the index stays within the list. An empty pool gives
  // undefined.
  return candidates[Math.floor(Math.random() * candidates.length)];
}

/**
 * Over the seven days, these make 21 slots a week.
 */
const GENERATED_MEALS = ['breakfast', 'lunch', 'dinner'] as const;

/** Snacks are left to the user. */
export const slotsToGenerate = (weeks: readonly DayKey[]) =>
  weeks.flatMap((weekStart) =>
    WEEK_DAY_INDEXES.flatMap((dayOfWeek) =>
      GENERATED_MEALS.map((mealType) => ({ weekStart, dayOfWeek, mealType })),
    ),
  );
