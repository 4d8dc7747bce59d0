import { getCurrentUserId } from '@/core/auth/session';
import {
  defineQuery,
  isDuplicateRow,
  queryClient,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { oldestFirst } from '@/core/lists';

export type Meal = Row<'selfcare_meals'>;

const mealRows = ownRows('selfcare_meals');

export const mealsQuery = defineQuery(
  'selfcare_meals',
  (userId, date: DayKey) => mealRows.list(userId, (query) => query.eq('meal_date', date)),
  { matches: (meal, date) => meal.meal_date === date, showsQueuedAlone: true },
);

export const useSelfCareMeals = (date: DayKey) =>
  useUserQuery(mealsQuery(date), { select: oldestFirst<Meal> });

/** Shows a write without waiting for the refetch. */
function changeDay(userId: string, date: DayKey, change: (meals: Meal[]) => Meal[]) {
  if (userId !== getCurrentUserId()) return;
  queryClient.setQueryData(mealsQuery(date).queryKey, (meals = []) => change(meals));
}

const showMeal = (userId: string, meal: Meal, date: DayKey) =>
  changeDay(userId, date, (meals) => [...meals.filter(({ id }) => id !== meal.id), meal]);

/** `id` is made by the caller, so that saving again after a failure can't log the meal twice. */
type MealDraft = Pick<Meal, 'id' | 'type' | 'content' | 'meal_date'>;

async function editMeal(userId: string, { type, content }: MealDraft, before: Meal): Promise<Meal> {
  const changes = await mealRows.update(userId, {
    id: before.id,
    seen: before,
    type: type === before.type ? undefined : type,
    content: content === before.content ? undefined : content,
  });
  return { ...before, ...changes };
}

/** `before` is the meal that is being edited, as the user saw it. */
export const useSaveMeal = () =>
  useUserMutation(
    async (userId, { before, ...draft }: MealDraft & { before?: Meal }) => {
      const saved = await (before
        ? editMeal(userId, draft, before)
        : mealRows.insertOnce(userId, draft));
      showMeal(userId, saved, draft.meal_date);
    },
    { refreshes: [mealsQuery] },
  );

/** The same on every device, so that a planned meal that was eaten is logged once. */
const logIdOf = (slotId: string) => `${slotId.slice(0, 14)}8${slotId.slice(15)}`;

/** Logs what was planned for a meal. If another device has logged it already, that stays as it is. */
export const useLogPlannedMeal = () =>
  useUserMutation(
    async (userId, { slotId, ...meal }: Omit<MealDraft, 'id'> & { slotId: string }) => {
      const logId = logIdOf(slotId);
      const known = queryClient.getQueryData(mealsQuery(meal.meal_date).queryKey);
      // The user may have logged it before, and made another meal of the day of it since.
      const id = known?.some((one) => one.id === logId) ? randomUuid() : logId;
      try {
        showMeal(userId, await mealRows.insert(userId, { ...meal, id }), meal.meal_date);
      } catch (error) {
        if (!isDuplicateRow(error)) throw error;
      }
    },
    { refreshes: [mealsQuery] },
  );

export const useDeleteMeal = () =>
  useUserMutation(
    async (userId, meal: Pick<Meal, 'id' | 'meal_date'>) => {
      await mealRows.remove(userId, meal.id);
      changeDay(userId, meal.meal_date, (meals) => meals.filter(({ id }) => id !== meal.id));
    },
    { refreshes: [mealsQuery] },
  );
