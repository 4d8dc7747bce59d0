import type { DayKey } from '@/core/dates';
import { DAY_MS } from '@/core/dates';

/**
 * What a zone's clocks show, as the milliseconds of the same date and time in UTC. Days are added to it
 * without regard to daylight saving time.
 */
export type WallTime = number;

let device: { zone: string; offset: number } | undefined;

/** Asking `Intl` is too slow for every entry, so it is asked again only when the clock has been shifted. */
export function deviceZone() {
  const offset = new Date().getTimezoneOffset();
  if (device?.offset !== offset) {
    device = { zone: Intl.DateTimeFormat().resolvedOptions().timeZone, offset };
  }
  return device.zone;
}

interface ZoneClock {
  format: Intl.DateTimeFormat;
  /** By the day since 1970, at its start in UTC. Asking `format` is too slow for every occurrence. */
  offsets: Map<number, number>;
}

const clocks = new Map<string, ZoneClock | undefined>();

function clockOf(timeZone: string): ZoneClock | undefined {
  if (clocks.has(timeZone)) return clocks.get(timeZone);
  try {
    const format = new Intl.DateTimeFormat('en-US', { timeZone, timeZoneName: 'longOffset' });
    clocks.set(timeZone, { format, offsets: new Map() });
  } catch {
    clocks.set(timeZone, undefined);
  }
  return clocks.get(timeZone);
}

/** The zone of a stored event; the device's for none, or for one that this device doesn't know. */
export const knownZone = (zone: string | null | undefined) =>
  zone && clockOf(zone) ? zone : deviceZone();

function measureOffset({ format }: ZoneClock, instant: number): number {
  const [, sign, hours = 0, minutes = 0] = format.format(instant).match(/GMT(\D)(\d+):(\d+)/) ?? [];
  return (sign === '+' ? 1 : -1) * (Number(hours) * 60 + Number(minutes)) * 60_000;
}

function offsetAt(instant: number, zone: string): number {
  const clock = clockOf(zone);
  if (!clock) return -new Date(instant).getTimezoneOffset() * 60_000;
  const onDay = (day: number) => {
    const offset = clock.offsets.get(day) ?? measureOffset(clock, day * DAY_MS);
    clock.offsets.set(day, offset);
    return offset;
  };
  const day = Math.floor(instant / DAY_MS);
  return onDay(day) === onDay(day + 1) ? onDay(day) : measureOffset(clock, instant);
}

export const toWallTime = (instant: Date, zone: string): WallTime =>
  instant.getTime() + offsetAt(instant.getTime(), zone);

/** A time that the clocks show twice is the first one; one that they skip moves forward with them. */
export function fromWallTime(wall: WallTime, zone: string): Date {
  const before = offsetAt(wall - DAY_MS, zone);
  const after = offsetAt(wall + DAY_MS, zone);
  const offset = [before, after].find((one) => offsetAt(wall - one, zone) === one) ?? before;
  return new Date(wall - offset);
}

export const dayOfWallTime = (wall: WallTime): DayKey => new Date(wall).toISOString().slice(0, 10);

/** `2026-03-05T09:00:00` on the clocks of the zone. A text with an offset or `Z` needs no zone. */
export const zonedTimeToInstant = (text: string, { timeZone }: { timeZone: string }) =>
  /(Z|[+-]\d\d:\d\d)$/.test(text) ? new Date(text) : fromWallTime(Date.parse(`${text}Z`), timeZone);

export function formatInZone(instant: Date, zone: string, pattern: 'yyyy-MM-dd' | 'HH:mm') {
  const text = new Date(toWallTime(instant, zone)).toISOString();
  return pattern === 'HH:mm' ? text.slice(11, 16) : text.slice(0, 10);
}
