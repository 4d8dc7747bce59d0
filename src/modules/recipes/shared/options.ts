/*
 * Builds the choices for categories, diet tags and diets, and maps meals to text keys. Labels are
 * translated when a builder is called, so it has to be called again after a change of language.
 */
import type { Translate } from '@/core/texts';
import {
  DIET_TAGS,
  RECIPE_CATEGORIES,
  translateRecipeCategory,
  translateRecipeTag,
} from '../rules/recipeMapping';

export const categoryOptions = (t: Translate) =>
  RECIPE_CATEGORIES.map((value: string) => ({ value, label: translateRecipeCategory(t, value) }));

export const tagOptions = (t: Translate) =>
  DIET_TAGS.map((value: string) => ({ value, label: translateRecipeTag(t, value) }));

/**
 * Each text is also the stem of a second key: 'recipes.dietVegan' needs 'recipes.dietVeganDesc'
 * beside it for the description.
 */
const DIETS = [
  { value: 'omnivore', text: 'recipes.dietOmnivore', icon: 'set_meal' },
  { value: 'vegetarian', text: 'recipes.dietVegetarian', icon: 'egg_alt' },
  { value: 'vegan', text: 'recipes.dietVegan', icon: 'local_florist' },
  { value: 'keto', text: 'recipes.dietKeto', icon: 'kebab_dining' },
] as const;

export const dietOptions = (t: Translate) =>
  DIETS.map(({ value, text, icon }) => ({
    value: value as string,
    icon,
    label: t(text),
    description: t(`${text}Desc`),
  }));

export const MEAL_LABELS = {
  breakfast: 'recipes.mealBreakfast',
  lunch: 'recipes.mealLunch',
  dinner: 'recipes.mealDinner',
  snack: 'recipes.mealSnack',
} as const;
