import type { SetLog } from './dayRecords';
import { readDecimal } from './numbers';
import { type RoutineExercise, readExercises } from './week';

/** The maps go by `setKey`, in the order in which the sets were first touched. */
export interface WorkoutSession {
  /** The list whose places the keys name. */
  exercises: RoutineExercise[];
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
  /** The earlier workouts of the day whose sets the user agreed to replace. */
  replaces: string[];
}

const RESUMABLE_MS = 3 * 60 * 60 * 1000;

export const setKey = (exerciseIndex: number, setIndex: number) => `${exerciseIndex}_${setIndex}`;

const countOf = (value: unknown) => (typeof value === 'number' ? Math.max(0, value) : 0);
const mapOf = <Value>(value: unknown) =>
  (typeof value === 'object' && value ? value : {}) as Record<string, Value>;

const placeOf = (key: string) => key.split('_').map(Number);

/**
 * The day may have been edited since the session began. Sets follow their exercise to its new place,
 * and what was done stays: an exercise that has left the day comes last, and one that has fewer sets
 * now keeps those up to the last ticked one.
 */
function withPlan(session: WorkoutSession, plan: readonly RoutineExercise[]): WorkoutSession {
  const exercises = [...plan];
  const ticked = tickedSets(session);
  const places: (number | undefined)[] = [];
  for (const old of session.exercises) {
    const done = ticked.filter(({ entry }) => entry === old).map(({ setIndex }) => setIndex + 1);
    let place = plan.findIndex(
      ({ exerciseId }, at) => exerciseId === old.exerciseId && !places.includes(at),
    );
    if (place < 0 && done.length > 0) place = exercises.push(old) - 1;
    const entry = exercises[place];
    if (entry) exercises[place] = { ...entry, sets: Math.max(entry.sets, ...done) };
    places.push(entry && place);
  }
  const moved = <Value>(map: Record<string, Value>) =>
    Object.fromEntries(
      Object.entries(map).flatMap(([key, value]) => {
        const [exerciseIndex = -1, setIndex = 0] = placeOf(key);
        const place = places[exerciseIndex];
        return place === undefined ? [] : [[setKey(place, setIndex), value]];
      }),
    );
  return {
    exercises,
    currentExIndex: places[session.currentExIndex] ?? 0,
    completedSetsMap: moved(session.completedSetsMap),
    weightMap: moved(session.weightMap),
    actualRepsMap: moved(session.actualRepsMap),
  };
}

/** The stored session if it is recent, else an empty one. */
export function resumeSession(stored: unknown, plan: RoutineExercise[], now: number) {
  const record = mapOf<unknown>(stored);
  const recent = now - countOf(record.savedAt) < RESUMABLE_MS ? record : {};
  const session = {
    exercises: recent.exercises ? readExercises(recent.exercises) : plan,
    currentExIndex: countOf(recent.currentExIndex),
    completedSetsMap: mapOf<boolean>(recent.completedSetsMap),
    weightMap: mapOf<string>(recent.weightMap),
    actualRepsMap: mapOf<string>(recent.actualRepsMap),
  };
  return { ...withPlan(session, plan), elapsedSeconds: countOf(recent.elapsedSeconds) };
}

export const totalSets = (exercises: readonly RoutineExercise[]) =>
  exercises.reduce((sum, { sets }) => sum + sets, 0);

export const tickedSets = (session: WorkoutSession) =>
  Object.entries(session.completedSetsMap).flatMap(([key, isTicked]) => {
    const [exerciseIndex = -1, setIndex = 0] = placeOf(key);
    const entry = session.exercises[exerciseIndex];
    return isTicked && entry ? [{ key, entry, setIndex }] : [];
  });

export const logsOf = (session: WorkoutSession, now: Date): SetLog[] =>
  tickedSets(session).map(({ key, entry, setIndex }) => ({
    exerciseId: entry.exerciseId,
    name: entry.name,
    setIndex,
    weight: readDecimal(session.weightMap[key]),
    reps: readDecimal(session.actualRepsMap[key]) || entry.reps,
    completedAt: now.toISOString(),
  }));

export const progressOf = (completed: number, total: number) =>
  Math.min(1, Math.round((completed / (total || 1)) * 100) / 100);
