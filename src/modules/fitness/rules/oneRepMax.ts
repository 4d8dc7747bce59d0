/*
 * Estimates the most a person could lift once, and derives histories, personal bests and chart
 * positions from logged sets. Logs arrive grouped by day; `entryOf` turns each into numbers, and
 * the history and progression are built on that. `historyOf` yields the sets that `bestOfEachDay`
 * thins out, and `chartPoints` can draw the result. Charts use estimates to a tenth, the entries
 * whole kilograms.
 */
import type { DayKey } from '@/core/dates';
import type { SetLog } from './dayRecords';
import { readDecimal, toTenths } from './numbers';

export const FORMULAS = { epley: 'Epley', brzycki: 'Brzycki', lombardi: 'Lombardi' } as const;
export type Formula = keyof typeof FORMULAS;

function estimate(weight: number, reps: number, formula: Formula) {
  // One repetition is itself the maximum; Epley would otherwise make 103.3 of 100 kg.
  if (reps <= 1) return weight;
  // The divisor reaches zero at 37 repetitions, so from there on the weight itself is returned.
  // 100 kg × 5 gives 3600 / 32 = 112.5.
  if (formula === 'brzycki') return reps < 37 ? (weight * 36) / Math.max(1, 37 - reps) : weight;
  return formula === 'lombardi' ? weight * reps ** 0.1 : weight * (1 + reps / 30);
}

/** In kilograms, to one decimal. */
export function estimateOneRepMax(weight: unknown, reps: unknown, formula: Formula = 'epley') {
  const [kg, count] = [readDecimal(weight), readDecimal(reps)];
  if (!kg || !count) return 0;
  // A single keeps its exact weight, such as 82.25, and isn't rounded to tenths.
  return count === 1 ? kg : toTenths(estimate(kg, count, formula));
}

export const estimateOneRepMaxWholeKg = (
  weight: number,
  reps: number,
  formula: Formula = 'epley',
) => (weight > 0 ? Math.round(estimate(weight, reps, formula)) : 0);

export interface HistoryEntry {
  date: DayKey;
  weight: number;
  reps: number;
  oneRepMax: number;
}

type LogsByDay = Record<DayKey, SetLog[]>;

function entryOf(date: DayKey, log: SetLog, formula: Formula): HistoryEntry {
  const weight = readDecimal(log.weight);
  // A set without a readable number of repetitions counts as 10, so 40 kg × 0 is estimated at 53
  // by Epley.
  const reps = readDecimal(log.reps) || 10;
  return { date, weight, reps, oneRepMax: estimateOneRepMaxWholeKg(weight, reps, formula) };
}

const nameOf = (log: SetLog) => (typeof log.name === 'string' ? log.name.trim() : '');

/** The sets of one exercise, oldest first. */
export function historyOf(days: LogsByDay, name: string, formula: Formula): HistoryEntry[] {
  const wanted = name.trim().toLowerCase();
  return Object.keys(days)
    .sort()
    .flatMap((date) =>
      (days[date] ?? [])
        .filter((log) => nameOf(log).toLowerCase() === wanted)
        .map((log) => entryOf(date, log, formula)),
    );
}

export function bestOfEachDay(history: readonly HistoryEntry[]) {
  const best = new Map<DayKey, HistoryEntry>();
  for (const entry of history) {
    // On a tie the earlier set stays. A day whose estimates are all 0 gets no entry.
    if (entry.oneRepMax > (best.get(entry.date)?.oneRepMax ?? 0)) best.set(entry.date, entry);
  }
  return [...best.values()];
}

export interface ProgressionEntry {
  name: string;
  exerciseId: SetLog['exerciseId'];
  maxWeight: number;
  max1RM: number;
}

/** One entry for each logged exercise, the most recently trained first. */
export function progressionOf(days: LogsByDay, formula: Formula): ProgressionEntry[] {
  const entries = new Map<string, ProgressionEntry>();
  // The map keeps insertion order, so going from the newest day back puts recent exercises first.
  // The `exerciseId` also comes from the first log met.
  for (const date of Object.keys(days).sort().reverse()) {
    for (const log of days[date] ?? []) {
      const name = nameOf(log);
      if (!name) continue;
      const { weight, oneRepMax } = entryOf(date, log, formula);
      const entry = entries.get(name) ?? {
        name,
        exerciseId: log.exerciseId,
        maxWeight: 0,
        max1RM: 0,
      };
      entry.maxWeight = Math.max(entry.maxWeight, weight);
      entry.max1RM = Math.max(entry.max1RM, oneRepMax);
      entries.set(name, entry);
    }
  }
  return [...entries.values()];
}

export interface ChartLog {
  weight: unknown;
  reps: unknown;
  completedAt?: string;
  date?: DayKey;
}

/** Oldest first, placed in a drawing of 320 × 140 units. */
export function chartPoints(logs: readonly ChartLog[], formula: Formula) {
  // A log without a readable date counts as time 0, ahead of present-day ones.
  const timeOf = (log: ChartLog) => Date.parse(log.completedAt ?? log.date ?? '') || 0;
  const points = logs
    .toSorted((a, b) => timeOf(a) - timeOf(b))
    .map((log) => ({
      log,
      weight: readDecimal(log.weight),
      estimate: estimateOneRepMax(log.weight, log.reps, formula),
    }));
  const top = Math.max(10, ...points.map((point) => point.estimate || point.weight));
  // Leaves 5 kg below the lightest set, but never goes under zero.
  const bottom = Math.max(0, Math.min(...points.map((point) => point.weight)) - 5);
  // Y grows downwards: `bottom` lies at 115 and `top` at 25.
  const yOf = (value: number) => 115 - ((value - bottom) / (top - bottom || 1)) * 90;
  return points.map((point, index) => ({
    ...point,
    x: 25 + (index / Math.max(1, points.length - 1)) * 270,
    estimateY: yOf(point.estimate),
    weightY: yOf(point.weight),
  }));
}
