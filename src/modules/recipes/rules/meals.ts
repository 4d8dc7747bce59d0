/*
 * Holds the calendar rules of the planner: weeks that run from Monday to Sunday, the four weeks of
 * a month's plan, and the meal that fits an hour. All of it uses local time.
 */
import { addDays, startOfWeek, toDayKey } from '@/core/dates';
import type { RecipeCategory } from './recipeMapping';

/**
 * The meal is `snack`, while the recipe category is `snacks`; the two don't match as strings.
 */
export const PLANNER_MEAL_TYPES = ['breakfast', 'lunch', 'dinner', 'snack'] as const;
export type MealType = (typeof PLANNER_MEAL_TYPES)[number];

/** 0 is Monday. */
export const WEEK_DAY_INDEXES = [0, 1, 2, 3, 4, 5, 6];

/**
 * `getDay` starts at Sunday with 0: (0 + 6) % 7 puts it at 6, and Monday's 1 becomes 0.
 */
export const dayIndexOf = (date: Date) => (date.getDay() + 6) % 7;

/** A week is named by its Monday. */
export const weekKeyOf = (date: Date) => toDayKey(startOfWeek(date));

/** The Mondays of a month's plan, from the one on or before the 1st. */
export function fourWeeksOf(date: Date) {
  // March 2026 begins on a Sunday, so its plan starts on 23 February.
  const first = startOfWeek(new Date(date.getFullYear(), date.getMonth(), 1));
  return [0, 7, 14, 21].map((days) => addDays(first, days));
}

export const shortDate = (date: Date) => `${date.getDate()}/${date.getMonth() + 1}`;

/**
 * The end is the Sunday, six days on: `2/3 – 8/3`.
 */
export const weekRange = (monday: Date, dash = '–') =>
  `${shortDate(monday)} ${dash} ${shortDate(addDays(monday, 6))}`;

export interface MealSuggestion {
  mealType: MealType;
  categories: RecipeCategory[];
}

export function getMealSuggestion(hour = new Date().getHours()): MealSuggestion {
  // The night spans midnight, hence the `||`. It has to be ruled out first, as the checks below
  // test upper bounds alone: 5 to 11 is breakfast, 12 to 16 lunch and 17 to 22 dinner.
  if (hour < 5 || hour >= 23) {
    return { mealType: 'snack', categories: ['snacks', 'dessert', 'beverages'] };
  }
  if (hour < 12)
    return { mealType: 'breakfast', categories: ['breakfast', 'beverages', 'general'] };
  if (hour < 17) return { mealType: 'lunch', categories: ['lunch', 'high_protein', 'general'] };
  return { mealType: 'dinner', categories: ['dinner', 'lunch', 'high_protein'] };
}
