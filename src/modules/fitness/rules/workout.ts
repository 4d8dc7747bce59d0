import type { SetLog } from './dayRecords';
import { readDecimal } from './numbers';
import type { RoutineExercise } from './week';

/** The maps go by `setKey`, in the order in which the sets were first touched. */
export interface WorkoutSession {
  completedSetsMap: Record<string, boolean>;
  weightMap: Record<string, string>;
  actualRepsMap: Record<string, string>;
  currentExIndex: number;
}

export interface StoredWorkoutSession extends WorkoutSession {
  savedAt: number;
  elapsedSeconds: number;
}

export interface WorkoutSummary {
  elapsedSeconds: number;
  completedSetsCount: number;
  totalSetsCount: number;
  completedSetsData: SetLog[];
}

const RESUMABLE_MS = 3 * 60 * 60 * 1000;

export const setKey = (exerciseIndex: number, setIndex: number) => `${exerciseIndex}_${setIndex}`;

const countOf = (value: unknown) => (typeof value === 'number' ? Math.max(0, value) : 0);
const mapOf = <Value>(value: unknown) =>
  (typeof value === 'object' && value ? value : {}) as Record<string, Value>;

/** The stored session if it is recent, else an empty one. */
export function resumeSession(stored: unknown, now: number) {
  const record = mapOf<unknown>(stored);
  const recent = now - countOf(record.savedAt) < RESUMABLE_MS ? record : {};
  return {
    elapsedSeconds: countOf(recent.elapsedSeconds),
    currentExIndex: countOf(recent.currentExIndex),
    completedSetsMap: mapOf<boolean>(recent.completedSetsMap),
    weightMap: mapOf<string>(recent.weightMap),
    actualRepsMap: mapOf<string>(recent.actualRepsMap),
  };
}

export const totalSets = (exercises: readonly RoutineExercise[]) =>
  exercises.reduce((sum, { sets }) => sum + sets, 0);

/** Leaves out sets that the routine no longer has. */
export const tickedSets = (session: WorkoutSession, exercises: readonly RoutineExercise[]) =>
  Object.entries(session.completedSetsMap).flatMap(([key, isTicked]) => {
    const [exerciseIndex = -1, setIndex = 0] = key.split('_').map(Number);
    const entry = exercises[exerciseIndex];
    return isTicked && entry && setIndex < entry.sets ? [{ key, entry, setIndex }] : [];
  });

export const logsOf = (
  session: WorkoutSession,
  exercises: readonly RoutineExercise[],
  now: Date,
): SetLog[] =>
  tickedSets(session, exercises).map(({ key, entry, setIndex }) => ({
    exerciseId: entry.exerciseId,
    name: entry.name,
    setIndex,
    weight: readDecimal(session.weightMap[key]),
    reps: readDecimal(session.actualRepsMap[key]) || entry.reps,
    completedAt: now.toISOString(),
  }));

export const progressOf = (completed: number, total: number) =>
  Math.min(1, Math.round((completed / (total || 1)) * 100) / 100);
