import { addDays, parseClock } from '@/core/dates';
import { compareTexts } from '@/core/lists';
import { parseLocalDate } from './dates';

/** One weekly meeting of a subject. */
export type ScheduleSlot = {
  /** Sunday is 0. Older rows hold it as text. */
  day: number | string;
  startTime: string;
  endTime: string;
  location?: string;
  classroom?: string;
};

export const WEEKDAYS = [1, 2, 3, 4, 5, 6, 0] as const;
export type Weekday = (typeof WEEKDAYS)[number];

/** Minutes before a class. */
export const REMINDER_OPTIONS = [null, 5, 10, 15, 30, 60, 120, 1440] as const;

export const weekdayOfSlot = ({ day }: Pick<ScheduleSlot, 'day'>) =>
  Number.parseInt(String(day), 10) as Weekday;

export const placeOf = (slot: { location?: string | null; classroom?: string | null }) =>
  slot.location || slot.classroom || '';

/** The next day from Monday to Saturday; Monday follows Saturday. */
export const nextClassDay = (day: number) => ((day % 6) + 1) as Weekday;

/** Monday first, Sunday last. */
export const sortScheduleByDay = (slots: readonly ScheduleSlot[]) =>
  slots.toSorted(
    (one, other) =>
      (weekdayOfSlot(one) || 7) - (weekdayOfSlot(other) || 7) ||
      compareTexts(one.startTime, other.startTime),
  );

interface WeeklySession {
  subject_id: string;
  day_of_week: number | string | null;
  start_time: string | null;
  end_time: string | null;
  classroom: string | null;
}

/** The slots of a stored value, which a restored backup may have filled with anything. */
export const storedSlots = (schedule: unknown): ScheduleSlot[] =>
  Array.isArray(schedule) ? schedule.filter((slot) => slot && typeof slot === 'object') : [];

/** A subject's schedule, or else what its class sessions say. Dated sessions have no weekday and add nothing. */
export function weeklySlotsOf(
  subject: { id: string; schedule: unknown },
  sessions: readonly WeeklySession[],
): ScheduleSlot[] {
  const stored = storedSlots(subject.schedule);
  if (stored.length > 0) return stored;

  const slots = new Map<string, ScheduleSlot>();
  for (const session of sessions) {
    const day = weekdayOfSlot({ day: session.day_of_week ?? '' });
    if (session.subject_id !== subject.id || Number.isNaN(day) || !session.start_time) continue;
    const startTime = session.start_time.slice(0, 5);
    const endTime = session.end_time?.slice(0, 5) ?? '';
    const key = `${day}-${startTime}-${endTime}`;
    if (!slots.has(key)) {
      slots.set(key, { day, startTime, endTime, classroom: session.classroom ?? '' });
    }
  }
  return [...slots.values()];
}

export interface ClassSession {
  subject_id: string;
  start_time: string;
  notification_minutes: number | null;
  classroom: string | null;
  location: string | null;
}

/** One session for every meeting from the first day to the last, both included. */
export function generateClassSessions(
  subjectId: string,
  startDay: string | null | undefined,
  endDay: string | null | undefined,
  schedule: readonly ScheduleSlot[],
  minutes: number | null | undefined,
): ClassSession[] {
  const first = parseLocalDate(startDay);
  const last = parseLocalDate(endDay);
  if (!first || !last || schedule.length === 0) return [];

  const sessions: ClassSession[] = [];
  // Counted from the first day: where a change of clocks skips midnight, a cursor would stay at 01:00.
  for (let offset = 0; addDays(first, offset) <= last; offset++) {
    const day = addDays(first, offset);
    for (const slot of schedule) {
      const clock = weekdayOfSlot(slot) === day.getDay() && parseClock(slot.startTime);
      if (!clock) continue;
      const start = new Date(day);
      start.setHours(clock.hours, clock.minutes, 0, 0);
      const place = placeOf(slot) || null;
      sessions.push({
        subject_id: subjectId,
        start_time: start.toISOString(),
        notification_minutes: minutes || null,
        classroom: place,
        location: place,
      });
    }
  }
  return sessions;
}

interface Taught {
  id: string;
  schedule: unknown;
  notification_minutes: number | null;
}

type Dated = { start_date: string | null; end_date: string | null } | undefined;

export const classesOf = (subject: Taught, semester: Dated) =>
  generateClassSessions(
    subject.id,
    semester?.start_date,
    semester?.end_date,
    storedSlots(subject.schedule),
    subject.notification_minutes,
  );

function hashString(text: string) {
  let hash = 0;
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) | 0;
  return hash;
}

/** Classes that start at the same instant share one notification. */
export const reminderIdOf = ({ start_time }: Pick<ClassSession, 'start_time'>) =>
  Math.abs(hashString(start_time)) % 2147483647;
