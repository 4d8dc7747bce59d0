/*
 * Maps meal columns to text keys; a meal's type has its value translated too.
 */
import type { ConflictWords } from '@/core/offline/names';
import type { MealType } from '@/modules/recipes';

export default {
  selfcare_meals: {
    type: ['selfcare.mealType', (t, meal: MealType) => t(`selfcare.${meal}`)],
    content: 'selfcare.whatDidYouEat',
  },
} satisfies ConflictWords;
