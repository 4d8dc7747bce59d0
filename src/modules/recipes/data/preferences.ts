/*
 * Adds the recipe settings to the shared preferences type and reads them with a fallback for what
 * is not stored.
 */
import type { UserPreferences } from '@/core/preferences';

/** A clock time or `none` for each meal. */
export type MealReminders = Record<'breakfast' | 'lunch' | 'dinner', string>;

declare module '@/core/preferences/document' {
  interface UserPreferences {
    recipes_servings?: number;
    recipes_meal_reminders?: Partial<MealReminders>;
  }
}

export const DEFAULT_SERVINGS = 2;
export const DEFAULT_REMINDERS: MealReminders = {
  breakfast: '08:00',
  lunch: '13:00',
  dinner: '20:00',
};

/**
 * An empty text counts as missing, but `none` is kept: with only lunch stored, as `none`, the
 * result is 08:00, none and 20:00.
 */
export const remindersOf = ({ recipes_meal_reminders: stored }: UserPreferences) => ({
  breakfast: stored?.breakfast || DEFAULT_REMINDERS.breakfast,
  lunch: stored?.lunch || DEFAULT_REMINDERS.lunch,
  dinner: stored?.dinner || DEFAULT_REMINDERS.dinner,
});

export const dietaryOf = ({ recipes_dietary }: UserPreferences) =>
  (recipes_dietary ?? {}) as Record<string, boolean | undefined>;
