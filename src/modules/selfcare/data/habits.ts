/*
 * Reads and writes the habits and their daily ticks, which are two separate queries. A tick shows
 * at once, because its log is patched into the cached day, while `saveTick` sends the writes of
 * one habit in the order in which they were made.
 */
import { defineQuery, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';

export type Habit = Row<'selfcare_habits'>;
type HabitLog = Pick<Row<'selfcare_habit_logs'>, 'habit_id' | 'date' | 'completed'>;

const habitRows = ownRows('selfcare_habits');
const logRows = ownRows<'selfcare_habit_logs', HabitLog>('selfcare_habit_logs', {
  columns: 'habit_id, date, completed',
});

/**
 * Archived habits are left out. Where two habits have the same position, the older one comes
 * first.
 */
const habitsQuery = defineQuery('selfcare_habits', (userId) =>
  habitRows.list(userId, (query) =>
    query.eq('is_archived', false).order('position').order('created_at'),
  ),
);

export const habitLogsQuery = defineQuery('selfcare_habit_logs', (userId, date: DayKey) =>
  logRows.list(userId, (query) => query.eq('date', date)),
);

export const useHabits = () => useUserQuery(habitsQuery());
export const useHabitLogs = (date: DayKey) => useUserQuery(habitLogsQuery(date));

/** `id` is made by the caller, so that saving again after a lost answer can't make a second habit. */
export const useCreateHabit = () =>
  useUserMutation(
    (userId, habit: Pick<Habit, 'id' | 'title'>) => habitRows.upsert(userId, habit, 'id'),
    { refreshes: [habitsQuery] },
  );

/**
 * The logs are refreshed too, since cached days can still hold ticks of the deleted habit.
 */
export const useDeleteHabit = () =>
  useUserMutation(habitRows.remove, { refreshes: [habitsQuery, habitLogsQuery] });

/** The newest write of each habit. Sent side by side, a tick could overtake the untick after it. */
const lastTicks = new Map<string, Promise<unknown>>();

function saveTick(userId: string, log: HabitLog) {
  // A habit has one row per date, so an untick overwrites `completed` in it.
  const send = () => logRows.upsert(userId, log, 'habit_id,date');
  // `send` is passed for both outcomes, so that a failed write doesn't hold up the next one. After
  // a quick tick and untick, the untick leaves only when the tick has settled.
  const sent = lastTicks.get(log.habit_id)?.then(send, send) ?? send();
  lastTicks.set(log.habit_id, sent);
  return sent;
}

export const useToggleHabitLog = () =>
  useUserMutation(saveTick, {
    optimistic: (log) => [
      patchQuery(habitLogsQuery(log.date), (logs) => [
        ...logs.filter(({ habit_id }) => habit_id !== log.habit_id),
        log,
      ]),
    ],
  });
