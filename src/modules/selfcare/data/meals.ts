import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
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
      changeDay(userId, draft.meal_date, (meals) => [
        ...meals.filter(({ id }) => id !== saved.id),
        saved,
      ]);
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
