/**
 * Tells which stored values mean no time, and writes clock times for reading.
 */
export const hasNoTime = (time: string | null) => time === null || time === '' || time === 'none';

/** A 24-hour clock time (`18:30`) in 12-hour form. */
export function clockText(time: string): string {
  const [hourText = '', minutes] = time.split(':');
  const hours = Number.parseInt(hourText, 10);
  if (Number.isNaN(hours)) return time;
  // Hour 0 becomes 12: `00:05` gives `12:05 AM`.
  const shown = String(hours % 12 || 12).padStart(2, '0');
  return `${shown}:${minutes ?? '00'} ${hours >= 12 ? 'PM' : 'AM'}`;
}
