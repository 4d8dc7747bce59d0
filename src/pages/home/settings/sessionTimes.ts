/*
 * Turns a session's timestamps into translated text: a relative phrase while the last activity is
 * less than a day old, a date after that, and a fixed phrase when there is no time.
 */
import type { Translate } from '@/core/texts';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const short = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' } as const;
const long = { ...short, weekday: 'short', year: 'numeric' } as const;

function format(time: string, options: Intl.DateTimeFormatOptions, t: Translate): string {
  // Text that doesn't parse is shown as it came, not as "Invalid Date".
  const date = new Date(time);
  return Number.isNaN(date.getTime()) ? time : date.toLocaleString(t('common.locale'), options);
}

export function formatLastActive(time: string | null, t: Translate): string {
  if (!time) return t('settings.sessions.now');
  const seconds = Math.floor((Date.now() - Date.parse(time)) / 1000);
  const ago = (unit: 'minutesAgo' | 'hoursAgo', length: number) =>
    t(`settings.sessions.${unit}`, { n: Math.floor(seconds / length) });
  // An unparsable time makes seconds NaN, which fails all three comparisons and so reaches format.
  if (seconds < 2 * MINUTE) return t('settings.sessions.activeNow');
  if (seconds < HOUR) return ago('minutesAgo', MINUTE);
  return seconds < DAY ? ago('hoursAgo', HOUR) : format(time, short, t);
}

export const longDate = (time: string | null, t: Translate): string =>
  time ? format(time, long, t) : t('settings.sessions.unknown');
