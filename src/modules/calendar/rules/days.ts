/*
 * Groups entries by their day and sorts the entries of a day for display. Grouping keeps the input
 * order within a day, and sorting returns a new array, so the arrays in the map stay as they were.
 */
import { type DayKey, minuteOfDay } from '@/core/dates';
import { ALL_DAY, type CalendarEntry } from './entry';

export type EntriesByDay = ReadonlyMap<DayKey, CalendarEntry[]>;

export function groupByDay(entries: readonly CalendarEntry[]): EntriesByDay {
  const days = new Map<DayKey, CalendarEntry[]>();
  for (const entry of entries) {
    const day = days.get(entry.date);
    if (day) day.push(entry);
    else days.set(entry.date, [entry]);
  }
  return days;
}

const sortedBy = (entries: readonly CalendarEntry[], minute: (entry: CalendarEntry) => number) =>
  entries.toSorted((one, other) => minute(one) - minute(other));

/** The later days of a timed event keep the place of its start. */
export const inDayListOrder = (entries: readonly CalendarEntry[]) =>
  sortedBy(entries, ({ is_all_day, startMinute, start_time }) =>
    is_all_day ? -1 : (startMinute ?? (start_time ? minuteOfDay(new Date(start_time)) : 0)),
  );

/**
 * All-day entries get -2, those without a start minute -1 and the rest their minute from 0 up, so
 * they come in that order.
 */
export const eventsForMonthDay = (days: EntriesByDay, day: DayKey) =>
  sortedBy(days.get(day) ?? [], ({ time, is_all_day, startMinute }) =>
    time === ALL_DAY || is_all_day ? -2 : (startMinute ?? -1),
  );
