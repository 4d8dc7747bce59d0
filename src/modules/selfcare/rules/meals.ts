import { finderOf } from '@/core/formats';
import type { MealType, Recipe } from '@/modules/recipes';

export const NUTRIENTS = ['calories', 'protein', 'carbs', 'fat'] as const;

/** As typed; empty where none was given. */
export type Nutrients = Record<(typeof NUTRIENTS)[number], string>;

/** A meal is stored as one line: `Avena • 350 kcal (20g P / 45g C / 8g G)`. */
export function mealText(typedName: string, { calories, protein, carbs, fat }: Nutrients) {
  const name = typedName.trim();
  const grams = [protein && `${protein}g P`, carbs && `${carbs}g C`, fat && `${fat}g G`]
    .filter(Boolean)
    .join(' / ');
  const suffix = [calories && `${calories} kcal`, grams && `(${grams})`].filter(Boolean).join(' ');
  return suffix && !name.includes('kcal') ? `${name} • ${suffix}` : name;
}

const MEAL_WORDS: Record<MealType, { categories: string[]; tag: string }> = {
  breakfast: { categories: ['breakfast', 'desayuno'], tag: 'desayuno' },
  lunch: { categories: ['lunch', 'almuerzo', 'main', 'principal'], tag: 'almuerzo' },
  dinner: { categories: ['dinner', 'cena', 'main', 'principal'], tag: 'cena' },
  snack: { categories: ['snack', 'postre', 'merienda'], tag: 'snack' },
};

/** The recipes that suit the meal or, while something is searched for, all with that in their title. */
export function recipesFor<Candidate extends Pick<Recipe, 'id' | 'title' | 'category' | 'tags'>>(
  candidates: readonly Candidate[],
  type: MealType,
  search: string,
): Candidate[] {
  const query = search.trim();
  const isFound = finderOf(query);
  const { categories, tag } = MEAL_WORDS[type];
  const seen = new Set<string>();
  return candidates.filter(({ id, title, category, tags }) => {
    if (seen.has(id)) return false;
    seen.add(id);
    if (query) return isFound(title);
    return (
      categories.some((word) => category.toLowerCase().includes(word)) ||
      tags.some((one) => one.toLowerCase() === tag)
    );
  });
}
