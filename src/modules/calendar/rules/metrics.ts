/*
 * Reduces habit marks to streaks and shares of a month, and cycle logs to counts and an average.
 * The current day is passed in as `today`, so equal input gives equal figures. Marks go through
 * `isDone`, become day numbers and then a set, from which shares and streaks are read;
 * `daysOfRange` supplies the days that a share is measured against. Cycle figures are counted
 * straight from the logs and need no dates.
 */
import { addDays, addMonths, DAY_MS, type DayKey, toDayKey } from '@/core/dates';
import { percentOf } from '@/core/numbers';
import { type CycleLog, FLOW_LEVELS, MOODS } from './cycle';
import type { CalendarEntry } from './entry';

type Mark = Pick<CalendarEntry, 'date' | 'value'>;

export const HEATMAP_RANGES = ['current_month', 'last_month', '30d', '90d'] as const;
export type HeatmapRange = (typeof HEATMAP_RANGES)[number];

const MAX_HEATMAP_HABITS = 3;

/** Which weekday wins a tie; 0 is Sunday. */
const WEEKDAY_PRIORITY = [1, 0, 2, 3, 4, 5, 6];

export const isDone = ({ value }: Pick<Mark, 'value'>) => value !== 0;

export function daysOfRange(range: HeatmapRange, today: Date): Date[] {
  if (range === '30d' || range === '90d') {
    // `parseInt` stops at the letter, so '30d' gives 30. Today is the last of these days and the
    // first is 29 days ago.
    const length = Number.parseInt(range, 10);
    return Array.from({ length }, (_, index) => addDays(today, index + 1 - length));
  }
  const month = range === 'last_month' ? addMonths(today, -1) : today;
  // Day 0 of the next month is the last day of this one, so February 2025 gives 28.
  const length = new Date(month.getFullYear(), month.getMonth() + 1, 0).getDate();
  return Array.from({ length }, (_, index) => addDays(month, index + 1 - month.getDate()));
}

/** The last habit stays chosen, and a fourth one replaces the first. */
export function toggleHabit(chosen: readonly string[], id: string): readonly string[] {
  if (!chosen.includes(id)) return [...chosen, id].slice(-MAX_HEATMAP_HABITS);
  return chosen.length > 1 ? chosen.filter((other) => other !== id) : chosen;
}

/** Days since 1970, which was a Thursday. */
const dayNumber = (day: DayKey) => Date.parse(day) / DAY_MS;

export function computeHabitMetrics(marks: readonly Mark[], today: Date) {
  const done = marks.filter(isDone).map(({ date }) => dayNumber(date));
  // Two marks on one day count once for shares and streaks, while `done` keeps both for the
  // weekday counts.
  const days = new Set(done);
  const month = (range: HeatmapRange) => {
    // Days still to come are included: one mark in March is 1 of 31, even on the 19th.
    const all = daysOfRange(range, today);
    const count = all.filter((day) => days.has(dayNumber(toDayKey(day)))).length;
    return { count, percent: percentOf(count, all.length) };
  };
  const streakEndingOn = (last: number) => {
    let length = 0;
    while (days.has(last - length)) length++;
    return length;
  };

  const current = month('current_month');
  const now = dayNumber(toDayKey(today));
  // A run is measured once, from its last day: 5, 6, 7 and 9 leave 7 and 9, with lengths 3 and 1.
  const lastDays = [...days].filter((day) => !days.has(day + 1));
  // Day 0 gives 4, a Thursday, and day 4 gives 1, a Monday.
  const counts = WEEKDAY_PRIORITY.map(
    (weekday) => done.filter((day) => (day + 4) % 7 === weekday).length,
  );
  // A day that isn't marked yet doesn't end the streak: 0 for today falls through to yesterday's.
  // Without marks all counts are 0, so the first in priority, Monday, is returned.
  return {
    curUniqueDays: current.count,
    curPercent: current.percent,
    percentDiff: current.percent - month('last_month').percent,
    bestStreak: Math.max(0, ...lastDays.map(streakEndingOn)),
    currentStreak: streakEndingOn(now) || streakEndingOn(now - 1),
    /** 0 is Sunday. */
    mostConsistentDay: WEEKDAY_PRIORITY[counts.indexOf(Math.max(...counts))] ?? 1,
  };
}

type CycleFacts = Pick<CycleLog, 'flow_level' | 'mood' | 'energy_level' | 'symptoms'>;

export function computeCycleMetrics(logs: readonly CycleFacts[]) {
  if (logs.length === 0) return undefined;
  const count = (matches: (log: CycleFacts) => boolean) => logs.filter(matches).length;
  const flowCounts = FLOW_LEVELS.map((id) => ({
    id,
    count: count((log) => log.flow_level === id),
  }));
  const moods = MOODS.map((mood) => ({ ...mood, count: count((log) => log.mood === mood.id) }));
  // Logs without a level are left out instead of pulling the average down: 4, none and 2 give 3.0,
  // not 2.0.
  const energies = logs.map((log) => log.energy_level ?? 0).filter((level) => level > 0);
  const energySum = energies.reduce((sum, level) => sum + level, 0);
  const symptoms = new Map<string, number>();
  for (const id of logs.flatMap((log) => log.symptoms ?? [])) {
    symptoms.set(id, (symptoms.get(id) ?? 0) + 1);
  }
  return {
    flowCounts,
    flowMax: Math.max(1, ...flowCounts.map((flow) => flow.count)),
    moods: moods.filter((mood) => mood.count > 0),
    moodLogsCount: moods.reduce((sum, mood) => sum + mood.count, 0),
    avgEnergy: (energies.length > 0 ? energySum / energies.length : 3).toFixed(1),
    topSymptoms: [...symptoms]
      .map(([id, times]) => ({ id, count: times, percent: percentOf(times, logs.length) }))
      .sort((one, other) => other.count - one.count)
      .slice(0, 5),
  };
}
