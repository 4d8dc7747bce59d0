import { RANGE_WORDS, spellFractions, splitAmount } from './amounts';
import {
  clampServings,
  macrosToColumns,
  type Recipe,
  type RecipeIngredient,
} from './recipeMapping';

const DEFAULT_UNIT = 'g';

/** `amount` is what is saved; it follows the two fields once one of them has been touched. */
export interface IngredientLine {
  id: number;
  name: string;
  amount: string;
  quantity: string;
  unit: string;
}

export interface StepLine {
  id: number;
  instruction: string;
}

let lines = 0;

export function ingredientLine({ name, amount }: RecipeIngredient = { name: '', amount: '' }) {
  const { quantity, unit } = splitAmount(amount);
  // Two eggs that are changed to three don't become three grams.
  return { id: ++lines, name, amount, quantity, unit: amount ? unit : DEFAULT_UNIT };
}

export const stepLine = (instruction = ''): StepLine => ({ id: ++lines, instruction });

export function withMeasure(
  line: IngredientLine,
  change: Partial<Pick<IngredientLine, 'quantity' | 'unit'>>,
): IngredientLine {
  const { quantity, unit } = { ...line, ...change };
  // A decimal comma becomes a point; in 1,500 g it may stand between thousands, and stays.
  const number = quantity.replace(/(?: +[a-zó]+)? *$/, '').replace(/,(?!\d{3}(?!\d))/g, '.');
  return { ...line, quantity, unit, amount: `${number} ${unit}`.trim() };
}

/** The word of a range stays, also while it is only half typed. */
const NO_QUANTITY = new RegExp(`((?<=\\d +)(?:(?:${RANGE_WORDS})(?= |$)|t$))|[^\\d.,/ -]`, 'g');

/** Dropping a comma, slash, dash or word would turn 1,5 into 15, 1/2 into 12 and 2 a 3 into 2 3. */
export const typedQuantity = (text: string) =>
  spellFractions(text)
    .toLowerCase()
    .replaceAll('–', '-')
    .replace(NO_QUANTITY, '$1')
    .replace(/^[/ -]+/, '');

export const typedDecimal = (text: string) =>
  /^\d*\.?\d*/.exec(text.replaceAll(',', '.').replace(/[^\d.]/g, ''))?.[0] ?? '';

/** Nobody counts thousandths of a calorie: 1.200 is twelve hundred. */
const withoutGrouping = (text: string) => text.replace(/^([1-9]\d?)\.(\d{3})$/, '$1$2');

export const typedDigits = (text: string) => text.replace(/\D/g, '');

export const isMinutes = (prepTime: string) => /^\d*$/.test(prepTime);

export const draftOf = (recipe?: Recipe) => ({
  title: recipe?.title ?? '',
  category: recipe?.category ?? 'breakfast',
  prepTime: recipe?.prep_time?.trim() ?? '',
  difficulty: recipe?.difficulty || 'easy',
  ingredients: (recipe?.ingredients.length
    ? recipe.ingredients.map((one) => ingredientLine(one))
    : [ingredientLine()]) as IngredientLine[],
  steps: recipe?.prep_steps.length
    ? recipe.prep_steps.map(({ instruction }) => stepLine(instruction))
    : [stepLine()],
  servings: recipe?.servings || 1,
  tags: recipe?.tags ?? [],
  notes: recipe?.notes ?? '',
  videoUrl: recipe?.video_url ?? '',
  protein: String(recipe?.macros.protein ?? ''),
  carbs: String(recipe?.macros.carbs ?? ''),
  calories: String(recipe?.macros.calories ?? ''),
});

export type RecipeDraft = ReturnType<typeof draftOf>;

export const valuesOf = (draft: RecipeDraft) => ({
  title: draft.title.trim(),
  category: draft.category,
  prep_time: isMinutes(draft.prepTime) ? `${draft.prepTime || 20} mins` : draft.prepTime,
  difficulty: draft.difficulty,
  servings: clampServings(draft.servings),
  ...macrosToColumns({ ...draft, calories: withoutGrouping(draft.calories) }),
  notes: draft.notes.trim(),
  video_url: draft.videoUrl.trim(),
  ingredients: draft.ingredients
    .filter(({ name }) => name.trim())
    .map(({ name, amount }) => ({ name, amount })),
  prep_steps: draft.steps
    .filter(({ instruction }) => instruction.trim())
    .map(({ instruction }) => ({ instruction })),
  tags: draft.tags,
});
