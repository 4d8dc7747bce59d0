import type { Row } from '@/core/data/database.types';
import { type DayKey, minuteOfDay, toTwelveHours } from '@/core/dates';
import type { Translate } from '@/core/texts';

export type Calendar = Row<'calendars'>;
export type EventRow = Row<'calendar_events'>;
export type TrackingLog = Row<'calendar_tracking_logs'>;

/** The `time` of an entry without a clock time. It is a value, not a text to show. */
export const ALL_DAY = 'All Day';
/** The `calendar_id` of deadlines and classes. */
export const ACADEMIC = 'academic';

/** One dated item of the calendar: a copy of its row with the fields below. */
export interface CalendarEntry extends Partial<EventRow> {
  /** Of this occurrence or day; `original_id` is the row's. */
  id: string;
  original_id?: string;
  /** As it is stored; some of the fields below differ. */
  row?: EventRow | TrackingLog | Row<'academic_projects'>;
  original_type: 'event' | 'tracking' | 'academic_project' | 'academic_class';
  type: 'event' | 'tracking';
  title: string;
  /** The day on this device. */
  date: DayKey;
  /** Of an occurrence: its day in the event's own zone, by which `recurrence_exceptions` names it. */
  occurrenceDay?: DayKey;
  /** On 12 hours, or `ALL_DAY`; empty for a log. An all-day event of one day has a clock time too. */
  time: string;
  ampm: 'AM' | 'PM' | '';
  /** Minutes since midnight on this device. */
  startMinute?: number;
  /** An end at midnight is minute 1440. A trip has it only on its last day. */
  endMinute?: number;
  /** The calendar's name, or the label of an academic entry. */
  calendar: string;
  calendar_id: string;
  color: string | null;
  classroom?: string;
  /** Of a log: 0 is "not done". */
  value?: number | null;
  notes?: string | null;
  isTracking?: boolean;
  isAcademic?: boolean;
  isClass?: boolean;
  /** One day of an event that spans several. */
  isStretched?: boolean;
  stretchIndex?: number;
}

const clockOfMinute = (minute: number, padded: boolean) =>
  toTwelveHours({ hours: Math.floor(minute / 60) % 24, minutes: minute % 60 }, { padded });

export const endMinuteOf = (end: Date | string | null | undefined) =>
  minuteOfDay(end) === 0 ? 24 * 60 : minuteOfDay(end);

/** The fields of an entry that say when it starts. */
export function startFields(
  startMinute: number | undefined,
  { padded = false } = {},
): Pick<CalendarEntry, 'time' | 'ampm' | 'startMinute'> {
  if (startMinute === undefined) return { time: ALL_DAY, ampm: '', startMinute };
  const { time, marker } = clockOfMinute(startMinute, padded);
  return { time, ampm: marker, startMinute };
}

/** `02:30 PM`, padded where the start is; empty without an end. */
export function endText(
  entry: Pick<Partial<CalendarEntry>, 'startMinute' | 'endMinute' | 'isAcademic'>,
) {
  const { startMinute, endMinute, isAcademic } = entry;
  // An event can take 24 hours, a class or a deadline can't.
  if (endMinute === undefined || (isAcademic && endMinute === startMinute)) return '';
  const { time, marker } = clockOfMinute(endMinute, !isAcademic);
  return `${time} ${marker}`;
}

export const isHabit = (calendar: Calendar) => calendar.type === 'tracking';

export const isAllDay = (entry: { is_all_day?: boolean; time?: string }) =>
  Boolean(entry.is_all_day) || entry.time === ALL_DAY;

/** What stands in place of the start: the last day of a trip is taken only until its end. */
export function allDayText(
  entry: Pick<Partial<CalendarEntry>, 'endMinute' | 'is_all_day'>,
  t: Translate,
) {
  const { endMinute = 24 * 60, is_all_day } = entry;
  if (is_all_day || endMinute === 24 * 60) return t('calendar.allDay');
  return t('calendar.until', { time: endText({ endMinute }) });
}

/** The description, unless it only repeats the title or says that the entry is a class. */
export function shownDescription(entry: { title: string; description?: string | null }) {
  const text = entry.description?.trim() ?? '';
  return /^clase de/i.test(text) || text === entry.title.trim() ? '' : text;
}

/** Where a press on the entry leads: `navigate(path, { state })`. */
export function entryTarget(entry: CalendarEntry): { path: string; state: Record<string, string> } {
  const id = entry.original_id ?? entry.id;
  if (entry.isClass) return { path: '/academic', state: { openSubjectId: id } };
  if (entry.isAcademic) return { path: '/academic', state: { openProjectId: id } };
  // The day tells the occurrences of a series apart.
  return { path: '/calendar', state: { openEventId: id, openEventDay: entry.date } };
}
