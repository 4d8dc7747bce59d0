import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { queryClient, useUserMutation, useUserQuery } from '@/core/data';
import {
  buildRoutineRows,
  type DayPlan,
  emptyWeek,
  type PartialWeek,
  type RoutineExercise,
  readExercises,
  readWeek,
  WEEKDAYS,
  type WeeklyRoutine,
  weekOf,
} from '../rules/week';
import { routineRowsIn, withRoutineChanges } from './changes';
import { routineQuery, routineTablesQuery } from './queries';
import { enqueue, useFitnessOfflineSync } from './syncQueue';

/** The week, with the saves that still wait on the device. */
export function useWeeklyRoutine() {
  const { queue } = useFitnessOfflineSync();
  const select = useCallback((week: WeeklyRoutine) => withRoutineChanges(week, queue), [queue]);
  return useQuery({ ...routineQuery(), select, retry: false });
}

type ListedWeek = WeeklyRoutine<{ id: string; name: string; position: number }>;

/** The week with only the names and order of its exercises. */
export function useFitnessWeeklyRoutine() {
  const { queue } = useFitnessOfflineSync();
  const select = useCallback(
    (week: ListedWeek): ListedWeek =>
      weekOf((weekday) => {
        const queued = routineRowsIn(queue).findLast((row) => WEEKDAYS[row.dayOfWeek] === weekday);
        if (!queued) return week[weekday];
        const exercises = readExercises(queued.exercises).map(({ id, name }, position) => ({
          id,
          name,
          position,
        }));
        return { ...week[weekday], isRest: queued.isRest, exercises };
      }),
    [queue],
  );
  return useUserQuery(routineTablesQuery(), { select });
}

export interface DayRoutine extends DayPlan<Partial<RoutineExercise> & { position?: number }> {
  dayOfWeek: number;
  /** The day as it stood when the user began to change it. */
  seen: DayPlan;
}

export const useSaveDayRoutine = () =>
  useUserMutation(async (userId, { dayOfWeek, isRest, exercises, seen }: DayRoutine) => {
    const weekday = WEEKDAYS[dayOfWeek];
    if (!weekday) throw new Error(`Invalid dayOfWeek: ${dayOfWeek}`);
    // Without a known week the saved day could not be shown.
    await queryClient.ensureQueryData({ ...routineQuery(), retry: false });
    await enqueue(userId, {
      kind: 'routine',
      body: buildRoutineRows({ [weekday]: { isRest, exercises } }),
      seen,
    });
  });

/** Replaces the whole week. */
export const useSaveWeeklyRoutine = () =>
  useUserMutation(async (userId, week: PartialWeek) => {
    const body = buildRoutineRows({ ...emptyWeek(), ...week });
    await enqueue(userId, { kind: 'routine', body });
    const { queryKey } = routineQuery();
    // A whole week needs no earlier one to be shown over.
    if (!queryClient.getQueryData(queryKey))
      queryClient.setQueryData(queryKey, readWeek(body), { updatedAt: 0 });
  });
