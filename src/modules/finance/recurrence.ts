import { addDays, addMonths, type DayKey, parseDay, toDayKey } from '@/core/dates';

export type Frequency = 'daily' | 'weekly' | 'monthly' | 'yearly';

/**
 * The next occurrence. A month without the day takes its last one, and later occurrences keep that:
 * January 31st, February 28th, March 28th.
 */
export function advanceRecurrenceDate(day: DayKey, frequency: string, interval = 1): DayKey {
  const date = parseDay(day);
  if (!date) return day;
  const steps = Math.max(1, interval || 1);
  if (frequency === 'daily') return toDayKey(addDays(date, steps));
  if (frequency === 'weekly') return toDayKey(addDays(date, 7 * steps));
  if (frequency === 'monthly') return toDayKey(addMonths(date, steps));
  if (frequency === 'yearly') return toDayKey(addMonths(date, 12 * steps));
  return day;
}
