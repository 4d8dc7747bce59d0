/*
 * Reads a user's weekly routine and day records and shapes them for the rest of the module. The
 * week comes by two routes, the API and the tables, and the results differ in shape. The day
 * queries each take one column from the same table; all but the last turn the rows into a record
 * keyed by date, while the last looks at a single day.
 */
import { allRows, defineQuery, must } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import { apiClient } from '@/core/data/rest';
import type { DayKey } from '@/core/dates';
import { readLogs, type SetLog } from '../rules/dayRecords';
import { type RoutineDay, readWeek, WEEKDAYS, weekOf } from '../rules/week';

export const ROUTINE_PATH = '/routines/me';

const dayRows = ownRows('fitness_day_statuses');
const routineRows = ownRows('fitness_weekly_routines');

export const fetchRoutine = async (timeout?: number) =>
  readWeek((await apiClient.get<RoutineDay[] | null>(ROUTINE_PATH, { timeout })).data);

/**
 * `useSaveWeeklyRoutine` also writes a week into this query's cache entry, shaped by `readWeek` as
 * here, so the two must keep producing the same shape.
 */
export const routineQuery = defineQuery('weekly_routine', () => fetchRoutine(), {
  dependsOn: ['fitness_weekly_routines'],
});

/** The same week, read from the tables behind the API. */
export const routineTablesQuery = defineQuery(
  'fitness_weekly_routine',
  async (userId) => {
    const rows = await allRows(
      routineRows.select(
        userId,
        'id, day_of_week, is_rest, fitness_routine_exercises(id, name, position)',
      ),
    );
    // Built from the weekdays rather than the rows, so a day without a row still appears: null id,
    // not a rest day, no exercises.
    return weekOf((weekday) => {
      // `day_of_week` is an index into `WEEKDAYS`; if two rows share one, the first is taken.
      const row = rows.find(({ day_of_week }) => WEEKDAYS[day_of_week] === weekday);
      return {
        id: row?.id ?? null,
        isRest: row?.is_rest ?? false,
        exercises: row?.fitness_routine_exercises.toSorted((a, b) => a.position - b.position) ?? [],
      };
    });
  },
  { dependsOn: ['fitness_weekly_routines'] },
);

export const statusesQuery = defineQuery(
  'fitness_statuses',
  async (userId): Promise<Record<DayKey, string>> => {
    const rows = await allRows(dayRows.select(userId, 'date, status'));
    return Object.fromEntries(rows.map(({ date, status }) => [date, status]));
  },
  { dependsOn: ['fitness_day_statuses'] },
);

export const progressQuery = defineQuery(
  'fitness_progress',
  async (userId): Promise<Record<DayKey, number>> => {
    const rows = await allRows(dayRows.select(userId, 'date, progress'));
    // `Number` turns a value that arrives as text, such as '40', into 40; null becomes 0.
    return Object.fromEntries(rows.map(({ date, progress }) => [date, Number(progress)]));
  },
  { dependsOn: ['fitness_day_statuses'] },
);

/** Not persisted: years of sets would slow down every start. */
export const logsQuery = defineQuery(
  'fitness_workout_logs',
  async (userId): Promise<Record<DayKey, SetLog[]>> => {
    const rows = await allRows(dayRows.select(userId, 'date, workout_logs'));
    return Object.fromEntries(rows.map(({ date, workout_logs: logs }) => [date, readLogs(logs)]));
  },
  { dependsOn: ['fitness_day_statuses'], persist: false },
);

/** The `completedAt` of the workouts that the day holds. */
export const finishedWorkoutsQuery = defineQuery(
  'fitness_finished_workouts',
  async (userId, date: DayKey) => {
    // A day without a row gives null here, so `readLogs` below must accept undefined.
    const day = await must(dayRows.select(userId, 'workout_logs').eq('date', date).maybeSingle());
    // Sets that share a `completedAt` count as one workout: stamps A, A, B give [A, B].
    return [...new Set(readLogs(day?.workout_logs).map(({ completedAt }) => completedAt))];
  },
  { dependsOn: ['fitness_day_statuses'], persist: false },
);
