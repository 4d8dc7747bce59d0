import type { Row } from '@/core/data/database.types';
import type { ConflictWords } from '@/core/offline/names';
import {
  translateDifficulty,
  translateRecipeCategory,
  translateRecipeTag,
} from './rules/recipeMapping';
import { MEAL_LABELS } from './shared/options';

export default {
  recipes: {
    category: translateRecipeCategory,
    difficulty: translateDifficulty,
    recipe_ingredients: (_t, { name, amount }: Row<'recipe_ingredients'>) =>
      `${name} ${amount}`.trim(),
    recipe_steps: (_t, { text }: Row<'recipe_steps'>) => text,
    recipe_tags: (t, { tag }: Row<'recipe_tags'>) => translateRecipeTag(t, tag),
  },
  recipe_meal_plans: { meal_type: MEAL_LABELS },
} satisfies ConflictWords;
