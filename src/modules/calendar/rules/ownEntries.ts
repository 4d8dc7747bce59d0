import {
  addDays,
  DAY_MS,
  type DayKey,
  daysBetween,
  minuteOfDay,
  parseDay,
  toDayKey,
} from '@/core/dates';
import {
  type Calendar,
  type CalendarEntry,
  type EventRow,
  endMinuteOf,
  startFields,
  type TrackingLog,
} from './entry';
import {
  dayOfWallTime,
  formatInZone,
  fromWallTime,
  knownZone,
  toWallTime,
  type WallTime,
  zonedTimeToInstant,
} from './zones';

// The columns are copied one by one: spreading thousands of rows takes many times as long.

/** Of one series, or days of one event. */
export const MAX_ENTRIES = 100;

interface Placement {
  id: string;
  date: DayKey;
  occurrenceDay?: DayKey;
  /** Left out where the entry has no clock time. */
  start?: Date;
  end?: Date;
  stretchIndex?: number;
}

const byId = (calendars: readonly Calendar[]) => new Map(calendars.map((one) => [one.id, one]));

function readInstant(text: string | null): Date | undefined {
  const instant = text ? new Date(text) : undefined;
  return instant && !Number.isNaN(instant.getTime()) ? instant : undefined;
}

/** An end on a later day that has no hour is stored as the last second of that day. */
export const hasNoHour = (end: Date) => end.getUTCSeconds() === 59;

/** An all-day event is on the days that were entered, wherever the device is. */
export const dayOfInstant = (instant: Date, event: Pick<EventRow, 'is_all_day' | 'timezone'>) =>
  event.is_all_day
    ? formatInZone(instant, knownZone(event.timezone), 'yyyy-MM-dd')
    : toDayKey(instant);

export function eventEntries(
  events: readonly EventRow[],
  calendars: readonly Calendar[],
  today: DayKey,
): CalendarEntry[] {
  const known = byId(calendars);
  return events.flatMap((event) => {
    const calendar = known.get(event.calendar_id);
    if (!calendar) return [];
    return place(event, today).map(
      ({ id, date, occurrenceDay, start, end, stretchIndex }): CalendarEntry => ({
        user_id: event.user_id,
        calendar_id: event.calendar_id,
        title: event.title,
        description: event.description,
        location: event.location,
        timezone: event.timezone,
        icon: event.icon,
        start_time: event.start_time,
        end_time: event.end_time,
        is_all_day: event.is_all_day,
        is_recurring: event.is_recurring,
        recurrence_frequency: event.recurrence_frequency,
        recurrence_until: event.recurrence_until,
        recurrence_exceptions: event.recurrence_exceptions,
        notification_minutes: event.notification_minutes,
        created_at: event.created_at,
        updated_at: event.updated_at,
        id,
        original_id: event.id,
        row: event,
        original_type: 'event',
        type: 'event',
        date,
        occurrenceDay,
        endMinute: endMinuteOf(end),
        calendar: calendar.name,
        color: event.color || calendar.color,
        isStretched: stretchIndex !== undefined,
        stretchIndex,
        ...startFields(start && minuteOfDay(start), { padded: true }),
      }),
    );
  });
}

function place(event: EventRow, today: DayKey): Placement[] {
  const start = readInstant(event.start_time);
  if (event.start_time && !start) return [];
  const storedEnd = readInstant(event.end_time);
  // Without a length the event has no end to show.
  const end = storedEnd?.getTime() === start?.getTime() ? undefined : storedEnd;
  if (event.is_recurring) return occurrences(event, start, end && hasNoHour(end) ? undefined : end);
  return start ? days(event, start, end) : [{ id: event.id, date: today }];
}

function days(event: EventRow, start: Date, storedEnd: Date | undefined): Placement[] {
  const date = dayOfInstant(start, event);
  const endsWithDay = event.is_all_day || Boolean(storedEnd && hasNoHour(storedEnd));
  // An end at midnight belongs to the day before.
  const lastDate = storedEnd
    ? dayOfInstant(new Date(storedEnd.getTime() - 1), { ...event, is_all_day: endsWithDay })
    : date;
  const end = endsWithDay ? undefined : storedEnd;
  // The editor accepts 22:00 to 01:00 on one day, which in another zone may end the day before.
  if (date === lastDate || (end && end < start && start.getTime() - end.getTime() < DAY_MS))
    return [{ id: event.id, date, start, end }];
  const [first, last] = [parseDay(date), parseDay(lastDate)];
  if (!first || !last) return [];
  const length = Math.min(daysBetween(first, last) + 1, MAX_ENTRIES);
  // From 22:00 to 06:00 is understood on the first day, too.
  const isOneNight = end && end <= addDays(start, 1);
  return Array.from({ length }, (_, index) => ({
    id: `${event.id}-d${index}`,
    date: toDayKey(addDays(first, index)),
    start: index === 0 && !event.is_all_day ? start : undefined,
    end: isOneNight || index === length - 1 ? end : undefined,
    stretchIndex: index,
  }));
}

/** The same day of a later month, or that month's last one. */
function monthsLater(wall: WallTime, months: number): WallTime {
  const date = new Date(wall);
  const day = date.getUTCDate();
  date.setUTCMonth(date.getUTCMonth() + months);
  return date.getUTCDate() === day ? date.getTime() : date.setUTCDate(0);
}

/** Counted from the first one, so that a short month doesn't move those after it. */
function occurrenceAt(index: number, first: WallTime, frequency: string | null): WallTime {
  if (frequency === 'weekly') return first + index * 7 * DAY_MS;
  if (frequency === 'monthly') return monthsLater(first, index);
  return index === 0 ? first : Number.POSITIVE_INFINITY;
}

/** A series keeps its clock time in its own zone, whose clocks may change on other days than the device's. */
function occurrences(event: EventRow, start: Date | undefined, end: Date | undefined): Placement[] {
  if (!start && !parseDay(event.date)) return [];
  const zone = knownZone(event.timezone);
  const first = start ?? zonedTimeToInstant(`${event.date}T00:00:00`, { timeZone: zone });
  const firstWall = toWallTime(first, zone);
  const duration = end && toWallTime(end, zone) - firstWall;
  const horizon = event.recurrence_until
    ? Date.parse(`${event.recurrence_until}T23:59:59Z`)
    : monthsLater(firstWall, 12);

  const placed: Placement[] = [];
  for (let index = 0; index < MAX_ENTRIES; index++) {
    const wall = occurrenceAt(index, firstWall, event.recurrence_frequency);
    if (wall > horizon) break;
    const instant = index === 0 ? first : fromWallTime(wall, zone);
    const occurrenceDay = dayOfWallTime(wall);
    const date = start && !event.is_all_day ? toDayKey(instant) : occurrenceDay;
    // Older exceptions are days of the device that made them.
    const names = [occurrenceDay, date];
    if (!event.recurrence_exceptions?.some((day) => names.includes(day))) {
      placed.push({
        id: index === 0 ? event.id : `${event.id}-r${index}`,
        date,
        occurrenceDay,
        start: start && instant,
        end: duration === undefined ? undefined : fromWallTime(wall + duration, zone),
      });
    }
  }
  return placed;
}

/** One appointment of a series, by its days in the zone of the series. */
interface Move {
  opened: DayKey;
  moved: DayKey;
}

/** The day on which a series begins once one of its appointments has been moved. */
export function startAfterMove(
  first: DayKey,
  { opened, moved, frequency }: Move & { frequency: string },
): DayKey {
  const [start, from, to] = [Date.parse(first), Date.parse(opened), Date.parse(moved)];
  // Of a series from the 31st, the appointment in February is on the 28th.
  if (from === to) return first;
  if (frequency !== 'monthly') return dayOfWallTime(start + to - from);
  const monthOf = (wall: WallTime) =>
    new Date(wall).getUTCFullYear() * 12 + new Date(wall).getUTCMonth();
  const months = monthOf(start) - monthOf(from);
  // From 28 February, a series doesn't get to the 31st: it begins in January, and `movedAlong` takes that day out.
  const isShort = monthsLater(monthsLater(to, months), -months) !== to;
  return dayOfWallTime(monthsLater(to, months - Number(isShort)));
}

/** The day on which a series with an appointment on `day` begins, if it has none before `first`. */
export function startOfSeriesWith(day: DayKey, first: DayKey, frequency: string): DayKey {
  const [last, earliest] = [Date.parse(day), Date.parse(first)];
  let start = last;
  for (let index = 1; index < MAX_ENTRIES; index++) {
    const wall = occurrenceAt(-index, last, frequency);
    if (wall < earliest) break;
    // Not in a month that is too short for `day`.
    if (occurrenceAt(index, wall, frequency) === last) start = wall;
  }
  return dayOfWallTime(start);
}

/** What moves along when `changes` move a whole series: the days that were taken out of it, and its end. */
export function movedAlong(
  series: EventRow,
  changes: Partial<EventRow>,
  { opened, moved }: Partial<Move> = {},
): Partial<EventRow> {
  const until = series.recurrence_until;
  const changed = { ...series, ...changes };
  if (changed.recurrence_frequency !== series.recurrence_frequency) return {};
  const daysOf = (event: EventRow, recurrence_exceptions: string[] | null = []) =>
    place({ ...event, recurrence_exceptions, recurrence_until: '9999-12-31' }, '').map(
      ({ occurrenceDay }) => occurrenceDay,
    );
  const [before, after] = [daysOf(series), daysOf(changed)];
  const kept = daysOf(series, series.recurrence_exceptions);
  // Before the first one, by `startAfterMove`.
  const added = opened ? Math.max(0, after.indexOf(moved) - before.indexOf(opened)) : 0;
  const takenOut = after.filter((_, index) => !kept.includes(before[index - added]));

  const last = before.findLastIndex((day) => until && day && day <= until);
  const distance = Date.parse(after[last + added] ?? '') - Date.parse(before[last] ?? '');
  return {
    ...(takenOut.length > 0 && { recurrence_exceptions: takenOut as DayKey[] }),
    ...(until && distance && { recurrence_until: dayOfWallTime(Date.parse(until) + distance) }),
  };
}

export function logEntries(
  logs: readonly TrackingLog[],
  calendars: readonly Calendar[],
): CalendarEntry[] {
  const known = byId(calendars);
  return logs.flatMap((log): CalendarEntry | [] => {
    const calendar = known.get(log.calendar_id);
    if (!calendar) return [];
    return {
      id: log.id,
      row: log,
      user_id: log.user_id,
      calendar_id: log.calendar_id,
      date: log.date,
      value: log.value,
      notes: log.notes,
      created_at: log.created_at,
      updated_at: log.updated_at,
      original_type: 'tracking',
      type: 'tracking',
      title: calendar.name,
      time: '',
      ampm: '',
      calendar: calendar.name,
      color: calendar.color,
      isTracking: true,
    };
  });
}
