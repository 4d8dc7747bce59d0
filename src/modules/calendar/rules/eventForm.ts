import { DAY_MS, type DayKey, parseDay } from '@/core/dates';
import type { CalendarEntry, EventRow } from './entry';
import { dayOfInstant, hasNoHour, startAfterMove, startOfSeriesWith } from './ownEntries';
import {
  dayOfWallTime,
  deviceZone,
  formatInZone,
  fromWallTime,
  knownZone,
  toWallTime,
  zonedTimeToInstant,
} from './zones';

const DEFAULT_REMINDER_MINUTES = 30;

/** The editor's fields, for an event and for a habit's log. Days and clock times are those of `timezone`. */
export interface EventFormData {
  calendar_id: string;
  title: string;
  date: DayKey;
  end_date: DayKey;
  /** `18:30`, or empty. */
  start_time: string;
  end_time: string;
  is_all_day: boolean;
  description: string;
  location: string;
  timezone: string;
  color: string;
  /** 0 for no reminder. */
  notification_minutes: number;
  isRecurring: boolean;
  recurringFrequency: string;
  recurringUntil: DayKey;
  isDone: boolean;
}

export const newForm = (calendarId: string, date: DayKey): EventFormData => ({
  calendar_id: calendarId,
  title: '',
  date,
  end_date: date,
  start_time: '',
  end_time: '',
  is_all_day: false,
  description: '',
  location: '',
  timezone: deviceZone(),
  color: '',
  notification_minutes: DEFAULT_REMINDER_MINUTES,
  isRecurring: false,
  recurringFrequency: 'weekly',
  recurringUntil: '',
  isDone: true,
});

const daysAfter = (day: DayKey, from: DayKey, to: DayKey) =>
  dayOfWallTime(Date.parse(day) + Date.parse(to) - Date.parse(from));

/** Shows the appointment of a series that was opened, and all of an event of several days. */
export function formOf(entry: CalendarEntry): EventFormData {
  const timezone = knownZone(entry.timezone);
  const read = (instant: string | null | undefined, pattern: 'yyyy-MM-dd' | 'HH:mm') =>
    instant ? formatInZone(new Date(instant), timezone, pattern) : '';
  const firstDay = read(entry.start_time, 'yyyy-MM-dd') || entry.date;
  const lastDay = read(entry.end_time, 'yyyy-MM-dd') || firstDay;
  const { occurrenceDay: date = firstDay } = entry;
  // An appointment that lasts until the next one was given the end of its series, which doesn't show.
  const period = entry.recurrence_frequency === 'monthly' ? 28 : 7;
  const isEndOfSeries =
    entry.is_recurring && Date.parse(lastDay) - Date.parse(firstDay) >= period * DAY_MS;
  const [start, end] = [entry.start_time, entry.end_time].map((time) => time && Date.parse(time));
  return {
    calendar_id: entry.calendar_id,
    title: entry.title,
    date,
    end_date: isEndOfSeries ? date : daysAfter(lastDay, firstDay, date),
    start_time: entry.is_all_day ? '' : read(entry.start_time, 'HH:mm'),
    // An empty end is stored as the start, and then follows it.
    end_time:
      entry.is_all_day || end === start || hasNoHour(new Date(entry.end_time ?? ''))
        ? ''
        : read(entry.end_time, 'HH:mm'),
    is_all_day: Boolean(entry.is_all_day),
    description: entry.description ?? entry.notes ?? '',
    location: entry.location ?? '',
    timezone,
    color: entry.color ?? '',
    notification_minutes: entry.notification_minutes ?? 0,
    isRecurring: Boolean(entry.is_recurring),
    recurringFrequency: entry.recurrence_frequency || 'weekly',
    recurringUntil: entry.recurrence_until ?? '',
    isDone: entry.value !== 0,
  };
}

/**
 * The form for the whole series, after one of its appointments has been edited in `form`. A series that no longer
 * repeats ends as this appointment.
 */
export function seriesForm(form: EventFormData, entry: CalendarEntry): EventFormData {
  if (!form.isRecurring) return form;
  const first = formOf({ ...entry, occurrenceDay: undefined }).date;
  const { date: opened, recurringFrequency: frequency } = formOf(entry);
  const date =
    form.recurringFrequency === frequency
      ? startAfterMove(first, { opened, moved: form.date, frequency })
      : startOfSeriesWith(form.date, first, form.recurringFrequency);
  return { ...form, date, end_date: form.end_date && daysAfter(form.end_date, form.date, date) };
}

const laterDay = (one: DayKey, other: DayKey) => [one, other].sort()[1] ?? one;

/** An end on the day of the start follows it, also through the years that a date takes on while it is typed. */
export const startingOn = (date: DayKey, form: Pick<EventFormData, 'date' | 'end_date'>) => ({
  date,
  end_date: form.end_date === form.date ? date : laterDay(form.end_date, date),
});

/** What stands in for a field that was left empty. */
interface Defaults {
  title: string;
  color: string;
  date: DayKey;
}

export function eventColumns(form: EventFormData, defaults: Defaults) {
  const date = form.date || defaults.date;
  const endDate = laterDay(form.end_date, date);
  const start = form.is_all_day ? '' : form.start_time;
  const end = form.is_all_day ? '' : form.end_time || (endDate === date ? start : '');
  const instant = (day: DayKey, clock: string) =>
    zonedTimeToInstant(`${day}T${clock}`, { timeZone: form.timezone }).toISOString();
  const openEnd = endDate === date ? null : instant(endDate, '23:59:59');
  return {
    calendar_id: form.calendar_id,
    title: form.title.trim() || defaults.title,
    description: form.description.trim() || null,
    location: form.location.trim() || null,
    timezone: form.timezone,
    start_time: instant(date, `${start || '00:00'}:00`),
    end_time: end ? instant(endDate, `${end}:00`) : openEnd,
    is_all_day: form.is_all_day,
    is_recurring: form.isRecurring,
    recurrence_frequency: form.isRecurring ? form.recurringFrequency : null,
    recurrence_until: (form.isRecurring && form.recurringUntil) || null,
    color: form.color || defaults.color,
    notification_minutes: form.notification_minutes || null,
  };
}

export const logColumns = (form: EventFormData, today: DayKey) => ({
  calendar_id: form.calendar_id,
  date: form.date || today,
  value: form.isDone ? 1 : 0,
  notes: form.description.trim(),
});

/** Such a series has no occurrence, so it could never be opened again. */
export const endsBeforeStart = (firstDay: DayKey, until: DayKey | null | undefined) =>
  Boolean(until && until < firstDay);

/** A date field takes years of up to six digits. */
export const isDayOrEmpty = (text: string) => text === '' || parseDay(text) !== undefined;

/** The event, beginning on `day` of this device, at the same clock time of its own zone. */
export function movedTo(
  event: Pick<CalendarEntry, 'start_time' | 'end_time' | 'timezone' | 'is_all_day'>,
  day: DayKey,
): Partial<Pick<EventRow, 'date' | 'start_time' | 'end_time'>> {
  if (!event.start_time) return { date: day };
  const timezone = knownZone(event.timezone);
  const start = new Date(event.start_time);
  const dayOf = (instant: Date) =>
    dayOfInstant(instant, { is_all_day: Boolean(event.is_all_day), timezone });
  const distance = Date.parse(day) - Date.parse(dayOf(start));
  const shift = (instant: Date, zone = timezone, days = 0) =>
    fromWallTime(toWallTime(instant, zone) + distance + days * DAY_MS, zone);
  // If only one of the two zones has changed its clocks, the event can begin on a neighbouring day here.
  const newStart =
    [0, -1, 1].map((days) => shift(start, timezone, days)).find((at) => dayOf(at) === day) ??
    shift(start, deviceZone());
  const moved = { date: day, start_time: newStart.toISOString() };
  // Sent along, in case another device has given the event an end.
  if (!event.end_time) return { ...moved, end_time: null };

  const end = new Date(event.end_time);
  // With its length kept, an event that ends with the day would spill into another when the clocks change.
  const newEnd =
    event.is_all_day || hasNoHour(end)
      ? shift(end)
      : new Date(newStart.getTime() + end.getTime() - start.getTime());
  return { ...moved, end_time: newEnd.toISOString() };
}
