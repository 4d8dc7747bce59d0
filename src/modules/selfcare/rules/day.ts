import { type DayKey, toDayKey } from '@/core/dates';
import { percentOf } from '@/core/numbers';

export interface SelfCareDay {
  mood?: string | null;
  sleepHours?: number;
  waterConsumed?: number;
  /** The steps that the two counters already hold. */
  stepIds?: string[];
}

/** Holds only the days on which something was logged. */
export type SelfCareRange = Record<DayKey, SelfCareDay>;

export interface Goals {
  water: number;
  sleep: number;
}

export type Counter = keyof Goals;

/** One tap: up or down from whatever the server has, never below 0. */
export interface Step {
  id: string;
  date: DayKey;
  counter: Counter;
  amount: number;
}

const COUNTER_FIELDS = { water: 'waterConsumed', sleep: 'sleepHours' } as const;

export const countAfter = (day: SelfCareDay | undefined, { counter, amount }: Step) =>
  Math.max(0, (day?.[COUNTER_FIELDS[counter]] ?? 0) + amount);

/** A step that the day already holds changes nothing. */
export function withStep(range: SelfCareRange, step: Step): SelfCareRange {
  const day = range[step.date];
  if (day?.stepIds?.includes(step.id)) return range;
  const stepIds = [...(day?.stepIds ?? []), step.id];
  const count = countAfter(day, step);
  return { ...range, [step.date]: { ...day, [COUNTER_FIELDS[step.counter]]: count, stepIds } };
}

const MEALS_A_DAY = 3;
/** The date strip shows this many days on each side of the selected one. */
const STRIP_REACH = 3;

/** The first and last day that can be on screen while a day of this month is selected. */
export const rangeAround = (day: Date): [from: DayKey, to: DayKey] => [
  toDayKey(new Date(day.getFullYear(), day.getMonth(), 1 - STRIP_REACH)),
  toDayKey(new Date(day.getFullYear(), day.getMonth() + 1, STRIP_REACH)),
];

/** A whole percentage, at most 100. */
export const shareOf = (value: number, goal: number) => Math.min(100, percentOf(value, goal));

export function completionOf(day: SelfCareDay, meals: number, goals: Goals) {
  const sum =
    shareOf(day.waterConsumed ?? 0, goals.water) +
    shareOf(day.sleepHours ?? 0, goals.sleep) +
    shareOf(meals, MEALS_A_DAY) +
    (day.mood ? 100 : 0);
  return Math.round(sum / 4);
}

/** A third each for water, sleep and mood; a day without any of them has no mark. */
export function progressByDay(range: SelfCareRange): Record<DayKey, number> {
  const shares = Object.entries(range).map(([date, { waterConsumed, sleepHours, mood }]) => {
    return [date, [waterConsumed, sleepHours, mood].filter(Boolean).length / 3] as const;
  });
  return Object.fromEntries(shares.filter(([, share]) => share > 0));
}
