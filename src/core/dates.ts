/** A day on the device's own calendar, `2026-01-31`. */
export type DayKey = string;

export const DAY_MS = 86_400_000;

const DAY = /^(\d{4})-(\d{2})-(\d{2})/;
const CLOCK = /^(\d{1,2}):(\d{2})/;

const two = (part: number) => String(part).padStart(2, '0');

export function toDayKey(date: Date): DayKey {
  return `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/**
 * Local midnight of the day a text begins with. `new Date(text)` would read it as
 * UTC, which is yesterday for half the world.
 */
export function parseDay(text: string | null | undefined): Date | undefined {
  const [, year, month, day] = text?.match(DAY) ?? [];
  if (!year) return undefined;
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  // A day that the month doesn't have would slip into another one.
  return date.getMonth() === Number(month) - 1 ? date : undefined;
}

/** Adds calendar days; the time of day stays, also across daylight saving changes. */
export function addDays(date: Date, days: number): Date {
  const moved = new Date(date);
  moved.setDate(moved.getDate() + days);
  return moved;
}

/** The same or the given `day` of another month, or that month's last day if it is shorter. */
export function addMonths(date: Date, months: number, day = date.getDate()): Date {
  const moved = new Date(date);
  moved.setDate(1);
  moved.setMonth(moved.getMonth() + months);
  const last = new Date(moved.getFullYear(), moved.getMonth() + 1, 0).getDate();
  moved.setDate(Math.min(day, last));
  return moved;
}

/** Midnight at the start of the week; 0 is Sunday, 1 Monday. */
export function startOfWeek(date: Date, firstDay: 0 | 1 = 1): Date {
  const start = addDays(date, -((date.getDay() - firstDay + 7) % 7));
  start.setHours(0, 0, 0, 0);
  return start;
}

interface Clock {
  hours: number;
  minutes: number;
}

/** Reads the clock time a text begins with, on 24 hours. */
export function parseClock(text: string | null | undefined): Clock | undefined {
  const [, hours, minutes] = text?.match(CLOCK) ?? [];
  if (hours === undefined || Number(hours) > 23 || Number(minutes) > 59) return undefined;
  return { hours: Number(hours), minutes: Number(minutes) };
}

/** `6:05` and `PM`, or `06:05` if `padded`. */
export function toTwelveHours({ hours, minutes }: Clock, { padded = false } = {}) {
  const hour = hours % 12 || 12;
  return {
    time: `${padded ? two(hour) : hour}:${two(minutes)}`,
    marker: hours < 12 ? 'AM' : 'PM',
  } as const;
}

const startOfDay = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate());

/** Calendar days, negative when `to` is earlier. Rounded, because a day can have 23 or 25 hours. */
export const daysBetween = (from: Date, to: Date) =>
  Math.round((startOfDay(to).getTime() - startOfDay(from).getTime()) / DAY_MS);

/** Minutes since local midnight of a moment, of `18:30` or of `6:30 PM`. */
export function minuteOfDay(time: Date): number;
export function minuteOfDay(time: Date | string | null | undefined): number | undefined;
export function minuteOfDay(time: Date | string | null | undefined) {
  if (time instanceof Date) return time.getHours() * 60 + time.getMinutes();
  const clock = parseClock(time?.trim());
  if (!clock) return undefined;
  const half = time?.match(/([ap])\.?\s?m/i)?.[1]?.toLowerCase();
  const hours =
    half && clock.hours <= 12 ? (clock.hours % 12) + (half === 'p' ? 12 : 0) : clock.hours;
  return hours * 60 + clock.minutes;
}
