/*
 * Maps the columns and part lists of a recipe to the text keys that name them when versions
 * conflict, adding a function where the stored value must be turned into readable words.
 */
import type { Row } from '@/core/data/database.types';
import type { ConflictWords } from '@/core/offline/names';
import {
  translateDifficulty,
  translateRecipeCategory,
  translateRecipeTag,
} from './rules/recipeMapping';

/**
 * An entry is a text key alone or a pair of key and formatter. Trimming drops the space left by an
 * empty amount: 'Salt' with '' gives 'Salt'.
 */
export default {
  recipes: {
    title: 'recipes.recipeTitle',
    description: 'recipes.description',
    category: ['recipes.category', translateRecipeCategory],
    prep_time: 'recipes.prepTime',
    difficulty: ['recipes.difficulty', translateDifficulty],
    servings: 'recipes.servings',
    notes: 'recipes.notes',
    video_url: 'recipes.videoUrl',
    protein_g: 'recipes.macrosProtein',
    carbs_g: 'recipes.macrosCarbs',
    calories_kcal: 'recipes.macrosKcal',
    is_favorite: 'recipesPage.favorite',
    recipe_ingredients: [
      'recipes.tabIngredients',
      (_t, { name, amount }: Row<'recipe_ingredients'>) => `${name} ${amount}`.trim(),
    ],
    recipe_steps: ['recipes.tabPreparation', (_t, { text }: Row<'recipe_steps'>) => text],
    recipe_tags: [
      'recipes.tagsTitle',
      (t, { tag }: Row<'recipe_tags'>) => translateRecipeTag(t, tag),
    ],
  },
} satisfies ConflictWords;
