import type { DayKey } from '@/core/dates';

export type SetLog = {
  exerciseId?: string | number;
  /** As stored in the routine, untranslated. */
  name: string;
  setIndex: number;
  /** In kilograms. */
  weight: number;
  reps: number;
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
  /** The dashboard's checklist wrote it, and so can't replace a finished workout. */
  by_checklist?: boolean;
}
