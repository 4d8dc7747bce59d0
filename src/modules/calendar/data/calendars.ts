import { isDuplicateRow, queryClient, refresh, useUserMutation } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { RowEdit } from '@/core/data/ownRows';
import type { Calendar } from '../rules/entry';
import { calendarRows, calendarsQuery } from './entries';
import { lookUp } from './lookUp';

type NewCalendar = Pick<Calendar, 'id' | 'name' | 'color' | 'type'>;

export const useCreateCalendar = () =>
  useUserMutation(async (userId, calendar: NewCalendar) => {
    upsertCachedRows('calendars', [await calendarRows.insertOnce(userId, calendar)]);
  });

export const useUpdateCalendar = () =>
  useUserMutation(async (userId, edit: RowEdit<'calendars'>) => {
    updateCachedRow('calendars', await calendarRows.update(userId, edit));
  });

/** The database deletes its events and logs with it. */
export const useDeleteCalendar = () =>
  useUserMutation(
    async (userId, id: string) => {
      await calendarRows.remove(userId, id);
      removeCachedRow('calendars', id);
    },
    { refreshes: ['calendar_events', 'calendar_tracking_logs'] },
  );

/**
 * Creates a first calendar of this name, unless the user has one. It has the user's own id: two devices
 * that don't know of one another make the same calendar, and the entries of both are in it.
 */
export const useEnsureCalendar = () =>
  useUserMutation(async (userId, name: string) => {
    if (queryClient.getQueryData(calendarsQuery().queryKey)?.length) return;
    if ((await lookUp(calendarRows.select(userId, 'id').limit(1)))?.length) return;
    const first = { id: userId, name, color: 'bg-primary', is_default: true };
    try {
      upsertCachedRows('calendars', [await calendarRows.insert(userId, first)]);
    } catch (error) {
      if (!isDuplicateRow(error)) throw error;
      refresh(['calendars']);
    }
  });
