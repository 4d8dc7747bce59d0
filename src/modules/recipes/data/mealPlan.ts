import { defineQuery, must, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { type DayKey, parseDay } from '@/core/dates';
import { applyToRows } from '@/core/offline';
import { drainQueue } from '@/core/offline/drainQueue';
import { useToday } from '@/ui/useClock';
import { dayIndexOf, type MealType, weekKeyOf } from '../rules/meals';

export type MealSlot = Row<'recipe_meal_plans'>;

/** `recipe` is the plain row, or null when it has been deleted. */
export type PlannedMeal = MealSlot & { recipe: Row<'recipes'> | null };

export interface SlotAssignment {
  weekStart: DayKey;
  dayOfWeek: number;
  mealType: MealType;
  recipeId: string;
}

const TABLE = 'recipe_meal_plans';
const SLOT_KEY = 'user_id,week_start,day_of_week,meal_type';
const PLANS = { refreshes: [TABLE] };

const slotRows = ownRows(TABLE);
const mealRows = ownRows<typeof TABLE, PlannedMeal>(TABLE, { columns: '*, recipe:recipes(*)' });

const weekQuery = defineQuery(
  'meal_plan',
  (userId, weekStart: DayKey) =>
    slotRows.list(userId, (query) => query.eq('week_start', weekStart).order('day_of_week')),
  { table: TABLE },
);

const dayQuery = defineQuery(
  'today_meal_plan',
  (userId, weekStart: DayKey, day: number) =>
    mealRows.list(userId, (query) => query.eq('week_start', weekStart).eq('day_of_week', day)),
  {
    table: TABLE,
    dependsOn: ['recipes'],
    applyWrite(meals, write) {
      if (write.table === TABLE) return applyToRows(meals, write);
      return meals.map((meal) => {
        const recipes = applyToRows(meal.recipe ? [meal.recipe] : [], write);
        return { ...meal, recipe: recipes.find(({ id }) => id === meal.recipe_id) ?? null };
      });
    },
  },
);

export const useMealPlan = (weekStart: DayKey) => useUserQuery(weekQuery(weekStart));

/** The meals planned for today, or for `day`. */
export function useTodayMealPlan(day?: DayKey) {
  const today = useToday();
  const date = parseDay(day ?? today) ?? new Date();
  return useUserQuery(dayQuery(weekKeyOf(date), dayIndexOf(date)));
}

const columnsOf = ({ weekStart, dayOfWeek, mealType, recipeId }: SlotAssignment) => ({
  week_start: weekStart,
  day_of_week: dayOfWeek,
  meal_type: mealType,
  recipe_id: recipeId,
});

type SlotChoice = Omit<SlotAssignment, 'weekStart'> & {
  /** The recipe that the user saw there. */
  seenId?: string | null;
};

/**
 * A meal that was marked as eaten stays so. Returns a recipe that another device has put there unseen,
 * and saves nothing then.
 */
export const useAssignMealSlot = (weekStart: DayKey) =>
  useUserMutation(async (userId, { seenId, ...slot }: SlotChoice) => {
    // A queued removal of the slot must not arrive after its new recipe.
    await drainQueue('recipe');
    const { recipe_id, ...place } = columnsOf({ ...slot, weekStart });
    const [stored] = await mealRows.list(userId, (query) => query.match(place));
    const { id, title } = stored?.recipe ?? {};
    if (id && title !== undefined && ![seenId, recipe_id].includes(id)) return { id, title };
    await slotRows.upsert(userId, { ...place, recipe_id }, SLOT_KEY);
    return null;
  }, PLANS);

/** How many meals a generated plan would replace. */
export const useCountMeals = () =>
  useUserMutation(async (userId, weeks: DayKey[]) => {
    const meals = await slotRows.list(userId, (query) =>
      query.in('week_start', weeks).neq('meal_type', 'snack'),
    );
    return meals.length;
  });

/** All slots or none; the meals count as not eaten. */
export async function assignMealSlots(userId: string, slots: SlotAssignment[]) {
  const rows = slots.map((slot) => ({ ...columnsOf(slot), user_id: userId, is_completed: false }));
  await drainQueue('recipe');
  await must(db.from(TABLE).upsert(rows, { onConflict: SLOT_KEY }));
}

/** Returns the meal if another device has put an unseen recipe there, and removes nothing then. */
export const useRemoveMealSlot = () =>
  useUserMutation(async (userId, { id, recipe_id, ...slot }: MealSlot) => {
    const removal = db.from(TABLE).delete().eq('id', id).eq('user_id', userId);
    const isSeen = recipe_id ? removal.eq('recipe_id', recipe_id) : removal.is('recipe_id', null);
    const removed: unknown[] | null = await must(isSeen.select('id'));
    // A queued removal has no rows to return.
    if (removed?.length !== 0) return null;
    const { week_start, day_of_week, meal_type } = slot;
    const place = { week_start, day_of_week, meal_type };
    const [stored] = await mealRows.list(userId, (query) => query.match(place));
    return stored?.recipe ? stored : null;
  }, PLANS);

export const useToggleMealCompleted = () =>
  useUserMutation(
    (userId, { slotId, isCompleted }: { slotId: string; isCompleted: boolean }) =>
      slotRows.update(userId, {
        id: slotId,
        is_completed: isCompleted,
        completed_at: isCompleted ? new Date().toISOString() : null,
      }),
    {
      refreshes: [weekQuery],
      optimistic: ({ slotId, isCompleted }) => [
        patchQuery(dayQuery, (meals) =>
          meals.map((meal) => (meal.id === slotId ? { ...meal, is_completed: isCompleted } : meal)),
        ),
      ],
    },
  );

/** Takes the meals that the user saw: what another device has planned since stays. */
export const useClearTodayMealPlan = () =>
  useUserMutation(
    (userId, meals: MealSlot[]) =>
      Promise.all(
        meals.map(({ id, recipe_id }) => slotRows.removeWhere(userId, { id, recipe_id })),
      ),
    PLANS,
  );
