import type { ConflictWords } from '@/core/offline/names';
import type { MealType } from '@/modules/recipes';

export default {
  selfcare_meals: { type: (t, meal: MealType) => t(`selfcare.${meal}`) },
} satisfies ConflictWords;
