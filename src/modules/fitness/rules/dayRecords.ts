import type { DayKey } from '@/core/dates';

export type SetLog = {
  exerciseId?: string | number;
  /** As stored in the routine, untranslated. */
  name: string;
  setIndex: number;
  /** In kilograms. */
  weight: number;
  reps: number;
  /** The same for all sets of a workout, so it also tells workouts apart. */
  completedAt: string;
};

export interface FitnessDayStatus {
  date: DayKey;
  /** `done`, `in_progress` or `pending`. */
  status: string;
  /** From 0 to 1. */
  progress: number;
  /** Without it, the logs stored for that day stay. */
  workout_logs?: SetLog[];
  /** The `completedAt` of workouts whose sets these logs replace. Others of that day stay. */
  replaces?: string[];
  /** The dashboard's checklist wrote it, and so can't replace a finished workout. */
  by_checklist?: boolean;
}

export const readLogs = (value: unknown) =>
  Array.isArray(value) ? (value.filter(Boolean) as SetLog[]) : [];

/** Lays a later record of a day over an earlier one, as the database does. */
export function overDay(
  earlier: Partial<FitnessDayStatus>,
  later: FitnessDayStatus,
): FitnessDayStatus {
  const { workout_logs: logs, replaces = [], progress } = later;
  if (!logs) return { ...earlier, ...later };
  const replaced = new Set([...replaces, ...logs.map(({ completedAt }) => completedAt)]);
  const others = (earlier.workout_logs ?? []).filter((log) => !replaced.has(log.completedAt));
  return {
    ...earlier,
    ...later,
    progress: others.length > 0 ? Math.max(progress, earlier.progress ?? 0) : progress,
    workout_logs: [...others, ...logs],
    replaces: [...(earlier.replaces ?? []), ...replaces],
  };
}
