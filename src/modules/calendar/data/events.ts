/*
 * Writes calendar events and keeps the cached rows in step with them. The hooks run through
 * `useEntryMutation`, which refreshes the calendar tables after success and failure alike; until
 * that refresh arrives, the cache shows the rows the writes returned. Changes to a series also
 * depend on the cache, because it may hold exceptions that are still queued. A deletion resolves
 * with the copy that `restoreEvent` needs to bring the event back.
 */
import { queryClient, refresh } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
import { restoreDeletedRow } from '@/core/notices/undo';
import { deleteSeen } from '@/core/offline/deleteSeen';
import type { CalendarEntry, EventRow } from '../rules/entry';
import { movedTo } from '../rules/eventForm';
import { deadlineRows, eventRows, eventsQuery, leftSeries, useEntryMutation } from './entries';
import { lookUp } from './lookUp';

const cachedEvents = () => queryClient.getQueryData(eventsQuery().queryKey) ?? [];
const cachedEvent = (id: string) => cachedEvents().find((event) => event.id === id);

async function updateEvent(userId: string, edit: RowEdit<'calendar_events'>) {
  updateCachedRow('calendar_events', await eventRows.update(userId, edit));
}

/** With `instead_of`, the event takes the place of an appointment of a series. */
export const useCreateEvent = () =>
  useEntryMutation(async (userId, event: NewRow<'calendar_events'>) => {
    // The event is spread last, so exceptions it brings along win over the empty default.
    const row = await eventRows.insertOnce(userId, { recurrence_exceptions: [], ...event });
    upsertCachedRows('calendar_events', [row]);
    // Undefined without `instead_of`, when the series isn't cached, or when it already leaves out
    // that day.
    const series = leftSeries(cachedEvents(), event.instead_of);
    if (series) updateCachedRow('calendar_events', series);
  });

export const useUpdateEvent = () => useEntryMutation(updateEvent);

/** Moves a deadline or an event that doesn't repeat. */
export const useMoveEntry = () =>
  useEntryMutation(async (userId, { entry, day }: { entry: CalendarEntry; day: DayKey }) => {
    // The entry may carry an id of its own, so the write goes to the original row, with the
    // version the user saw.
    const version = { id: entry.original_id ?? entry.id, seen: entry.row };
    if (entry.original_type === 'event') {
      await updateEvent(userId, { ...version, ...movedTo(entry, day) });
    } else if (entry.original_type === 'academic_project') {
      const moved = await deadlineRows.update(userId, { ...version, due_date: day });
      updateCachedRow('academic_projects', moved);
    }
  });

export const useDeleteOccurrence = () =>
  useEntryMutation(async (userId, { id, day }: { id: string; day: DayKey }) => {
    const stored = await lookUp(
      eventRows.select(userId, 'recurrence_exceptions, updated_at').eq('id', id).maybeSingle(),
    );
    // The server knows those of other devices, the cache those that are still queued.
    const known = [stored, cachedEvent(id)].map((event) => event?.recurrence_exceptions);
    // An empty list counts as known. With neither list, writing just the new day could bring back
    // days removed earlier.
    if (known.every((days) => days === undefined)) throw new Error('The exceptions are unknown');
    // The set merges both lists without duplicates: days A and B on the server, B and C in the
    // cache and a new D give A, B, C, D.
    const days = new Set([...known.flatMap((list) => list ?? []), day]);
    const seen = stored ?? undefined;
    await updateEvent(userId, { id, seen, recurrence_exceptions: [...days] });
  });

/** Resolves with a copy for `restoreEvent`, if there is one. */
export const useDeleteEvent = () =>
  useEntryMutation(async (_userId, id: string): Promise<EventRow | undefined> => {
    const cached = cachedEvent(id);
    // An event that isn't cached is deleted by its id alone.
    const deleted = await deleteSeen<EventRow>('calendar_events', cached ?? { id });
    removeCachedRow('calendar_events', id);
    return deleted ?? cached;
  });

export async function restoreEvent(copy: EventRow): Promise<boolean> {
  const isRestored = await restoreDeletedRow('calendar_events', copy);
  // The copy returns to the cache only after a successful restore.
  if (isRestored) upsertCachedRows('calendar_events', [copy]);
  // Where the deletion was never sent, the server has a later version.
  refresh(['calendar_events']);
  return isRestored;
}
