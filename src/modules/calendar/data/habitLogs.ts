/*
 * Records a habit's value and note for one day and keeps the cached logs in step. A write first
 * looks for a log of the same calendar and date, then updates it or inserts a new one. Once the
 * result is in the cache, other cached logs of that day are dropped. The lookup of a note to be
 * replaced writes nothing, so a form can ask before it saves.
 */
import { queryClient, useUserMutation } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { RowEdit } from '@/core/data/ownRows';
import type { TrackingLog } from '../rules/entry';
import { logRows, logsQuery, useEntryMutation } from './entries';
import { lookUp } from './lookUp';

type LogKey = Pick<TrackingLog, 'calendar_id' | 'date'>;

/** Without `notes`, those of an existing log stay. */
type Mark = LogKey & { value: number; notes?: string };

const cachedLogs = () => queryClient.getQueryData(logsQuery().queryKey) ?? [];

const isOfDay = (log: LogKey, { calendar_id, date }: LogKey) =>
  log.calendar_id === calendar_id && log.date === date;

/** The database keeps the newest log of a habit and day, and so does the cache. */
function dropReplaced(id: string) {
  // If the id isn't in the cache, nothing is removed.
  const kept = cachedLogs().find((log) => log.id === id);
  for (const log of cachedLogs()) {
    if (kept && log !== kept && isOfDay(log, kept)) {
      removeCachedRow('calendar_tracking_logs', log.id);
    }
  }
}

async function findLog(userId: string, key: LogKey) {
  const { calendar_id, date } = key;
  // An empty answer counts as an answer: only null falls through to the cache.
  const stored = await lookUp(logRows.select(userId).match({ calendar_id, date }));
  return (stored ?? cachedLogs()).find((log) => isOfDay(log, key));
}

/** The note that would be replaced by writing this one, or by moving the log `id` to the day. */
export const useFindReplacedNote = () =>
  useUserMutation(
    async (userId, { id, notes, ...key }: LogKey & { id?: string; notes: string }) => {
      const log = await findLog(userId, key);
      // Moving a log counts even with an empty note, while a new mark without one leaves the
      // stored note alone.
      const isReplaced = log && log.id !== id && log.notes !== notes && (id || notes);
      return isReplaced ? log.notes : null;
    },
  );

async function upsertTrackingLog(userId: string, mark: Mark) {
  const { value, notes } = mark;
  const known = await findLog(userId, mark);
  const log = known
    ? { ...known, ...(await logRows.update(userId, { id: known.id, value, notes })) }
    : await logRows.insert(userId, { ...mark, notes: notes ?? '' });
  upsertCachedRows('calendar_tracking_logs', [log]);
  // This looks the log up in the cache by id, so it has to follow the upsert.
  dropReplaced(log.id);
}

export const useUpsertTrackingLog = () => useEntryMutation(upsertTrackingLog);

export const useUpdateTrackingLog = () =>
  useEntryMutation(async (userId, edit: RowEdit<'calendar_tracking_logs'>) => {
    updateCachedRow('calendar_tracking_logs', await logRows.update(userId, edit));
    dropReplaced(edit.id);
  });
