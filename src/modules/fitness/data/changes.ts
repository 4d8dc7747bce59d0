import { getCurrentUserId } from '@/core/auth/session';
import { must, queryClient, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import { apiClient } from '@/core/data/rest';
import type { DayKey } from '@/core/dates';
import { showToast } from '@/core/notices/toast';
import { fetchText } from '@/core/texts';
import { type FitnessDayStatus, overDay } from '../rules/dayRecords';
import { mergeDay } from '../rules/merging';
import {
  buildRoutineRows,
  type DayPlan,
  type RoutineDay,
  readWeek,
  WEEKDAYS,
  type WeeklyRoutine,
} from '../rules/week';
import { fetchRoutine, progressQuery, ROUTINE_PATH, routineQuery, statusesQuery } from './queries';

interface RoutineChange {
  kind: 'routine';
  /** The days that changed: one, or all. */
  body: RoutineDay[];
  /** The one day as it stood when the user began to change it. */
  seen?: DayPlan;
}

/**
 * The two writes that the application's offline queue doesn't take. Both can be sent twice without
 * harm.
 */
export type Change = RoutineChange | { kind: 'day'; body: FitnessDayStatus };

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
  const result = { ...stored };
  for (const day of given)
    result[day.date] = overDay({ [field]: result[day.date] }, day)[
      field
    ] as (typeof stored)[DayKey];
  return result;
}

function layOver(week: WeeklyRoutine, { body, seen }: RoutineChange) {
  const changed = readWeek(body, week);
  const weekday = seen && WEEKDAYS[body[0]?.dayOfWeek ?? -1];
  if (!weekday) return { week: changed, isContested: false };
  const { day, isContested } = mergeDay(seen, changed[weekday], week[weekday]);
  return { week: { ...week, [weekday]: day }, isContested };
}

export const withRoutineChanges = (stored: WeeklyRoutine, changes: readonly Change[]) =>
  changes.reduce(
    (week, change) => (change.kind === 'routine' ? layOver(week, change).week : week),
    stored,
  );

export const refreshAfter = ({ kind }: Change) =>
  refresh(kind === 'day' ? ['fitness_day_statuses'] : [routineQuery, 'fitness_weekly_routines']);

/** Stores the change on the server, then in the cache. */
export const sendChange = (userId: string, change: Change) =>
  change.kind === 'day' ? sendDay(userId, change.body) : sendRoutine(userId, change);

async function sendRoutine(userId: string, change: RoutineChange) {
  // The API replaces the whole week, and another device may have changed it.
  const isWhole = change.body.length === WEEKDAYS.length;
  const stored = isWhole ? readWeek([]) : await fetchRoutine(TIMEOUT_MS);
  const { week, isContested } = layOver(stored, change);
  // The API takes the owner from the token.
  if (getCurrentUserId() !== userId) throw new Error('Not authenticated');
  await apiClient.put(ROUTINE_PATH, buildRoutineRows(week), { timeout: TIMEOUT_MS });
  await setCached(userId, routineQuery().queryKey, () => week);
  if (isContested) {
    const message = await fetchText('fitnessPage.routineContested');
    showToast({ message, icon: 'warning', duration: 8000 });
  }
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
