import { getCurrentUserId } from '@/core/auth/session';
import { must, queryClient, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import { apiClient } from '@/core/data/rest';
import type { DayKey } from '@/core/dates';
import type { FitnessDayStatus } from '../rules/dayRecords';
import { buildRoutineRows, type RoutineDay, readWeek, WEEKDAYS } from '../rules/week';
import { fetchRoutine, progressQuery, ROUTINE_PATH, routineQuery, statusesQuery } from './queries';

/**
 * The two writes that the application's offline queue doesn't take. A change of the routine holds only
 * the days that changed. Both can be sent twice without harm.
 */
export type Change =
  { kind: 'routine'; body: RoutineDay[] } | { kind: 'day'; body: FitnessDayStatus };

const TIMEOUT_MS = 20_000;

export const daysIn = (changes: readonly Change[]) =>
  changes.flatMap((change) => (change.kind === 'day' ? [change.body] : []));

export const routineRowsIn = (changes: readonly Change[]) =>
  changes.flatMap((change) => (change.kind === 'routine' ? change.body : []));

/** Lays one field of the given days over a map by date. */
export function withDays<Field extends keyof FitnessDayStatus>(
  stored: Record<DayKey, NonNullable<FitnessDayStatus[Field]>>,
  days: readonly FitnessDayStatus[],
  field: Field,
): typeof stored {
  const given = days.filter((day) => day[field] !== undefined);
  if (given.length === 0) return stored;
  return {
    ...stored,
    ...Object.fromEntries(given.map((day) => [day.date, day[field]])),
  } as typeof stored;
}

export const refreshAfter = ({ kind }: Change) =>
  refresh(kind === 'day' ? ['fitness_day_statuses'] : [routineQuery, 'fitness_weekly_routines']);

/** Stores the change on the server, then in the cache. */
export const sendChange = (userId: string, change: Change) =>
  change.kind === 'day' ? sendDay(userId, change.body) : sendRoutine(userId, change.body);

async function sendRoutine(userId: string, rows: RoutineDay[]) {
  // The API replaces the whole week, and another device may have changed the other days.
  const week = readWeek(
    rows,
    rows.length < WEEKDAYS.length ? await fetchRoutine(TIMEOUT_MS) : undefined,
  );
  // The API takes the owner from the token.
  if (getCurrentUserId() !== userId) throw new Error('Not authenticated');
  await apiClient.put(ROUTINE_PATH, buildRoutineRows(week), { timeout: TIMEOUT_MS });
  await setCached(userId, routineQuery().queryKey, () => week);
}

async function sendDay(userId: string, day: FitnessDayStatus) {
  await must(
    db
      .from('fitness_day_statuses')
      .upsert({ ...day, user_id: userId }, { onConflict: 'user_id,date' })
      .abortSignal(AbortSignal.timeout(TIMEOUT_MS)),
  );
  type Days<Value> = Record<DayKey, Value>;
  await setCached<Days<string>>(
    userId,
    statusesQuery().queryKey,
    (days) => days && withDays(days, [day], 'status'),
  );
  await setCached<Days<number>>(
    userId,
    progressQuery().queryKey,
    (days) => days && withDays(days, [day], 'progress'),
  );
}

async function setCached<Data>(
  userId: string,
  queryKey: readonly unknown[],
  update: (data?: Data) => Data | undefined,
) {
  // A response that is under way is older than the change.
  await queryClient.cancelQueries({ queryKey });
  if (getCurrentUserId() === userId) queryClient.setQueryData<Data>(queryKey, update);
}
