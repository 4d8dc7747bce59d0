export { useRecipes } from './data/book';
export { usePublicRecipes } from './data/community';
export {
  type PlannedMeal,
  useTodayMealPlan,
  useToggleMealCompleted,
} from './data/mealPlan';
export { type Moderation, useModeratePublicRecipe, useModerationQueue } from './data/publications';
export { type MealType, PLANNER_MEAL_TYPES } from './rules/meals';
export {
  type PublicRecipe,
  type Recipe,
  translateDifficulty,
  translateRecipeCategory,
  translateRecipeTag,
} from './rules/recipeMapping';
