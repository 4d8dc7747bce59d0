/*
 * Decides how many sets and repetitions of an exercise a trainee does, and how long the rests are.
 * The movement pattern gives the kind of exercise, and kind and goal give a usual dose. That is
 * then adapted: beginners get fewer sets and enough repetitions, the others the limits of lifts
 * that suffer from long sets.
 */
import type { Exercise, Pattern } from '../exercises/exercise.ts';
import type { Goal, Trainee } from './trainee.ts';

export interface Dose {
  sets: number;
  reps: number;
  restSeconds: number;
}

/** In the order in which a workout takes them. */
export const kinds = ['compound', 'isolation', 'trunk', 'conditioning', 'mobility'] as const;
type Kind = (typeof kinds)[number];

const compounds: Pattern[] = [
  'squat',
  'deadlift',
  'hinge',
  'lunge',
  'bridge',
  'horizontal-push',
  'incline-push',
  'vertical-push',
  'horizontal-pull',
  'vertical-pull',
];

/**
 * A pattern that no test here recognises counts as isolation, so a new compound pattern has to be
 * added to `compounds`. The ending also catches `loaded-conditioning`.
 */
export function kindOf({ pattern }: Exercise): Kind {
  if (compounds.includes(pattern)) return 'compound';
  if (pattern.startsWith('trunk-')) return 'trunk';
  if (pattern.endsWith('conditioning')) return 'conditioning';
  return pattern === 'mobility' ? 'mobility' : 'isolation';
}

const dose = (sets: number, reps: number, restSeconds: number): Dose => ({
  sets,
  reps,
  restSeconds,
});

/** `main` is for the two lifts that open a workout. */
const dosesByGoal: Record<Goal, Record<'main' | 'compound' | 'isolation', Dose>> = {
  muscle_gain: { main: dose(4, 8, 120), compound: dose(3, 10, 90), isolation: dose(3, 12, 60) },
  weight_loss: { main: dose(3, 12, 60), compound: dose(3, 12, 60), isolation: dose(2, 15, 45) },
  maintenance: { main: dose(3, 10, 90), compound: dose(2, 10, 90), isolation: dose(2, 12, 60) },
};

/**
 * The same for every goal and level, as it takes no trainee.
 */
export const recoveryDose = (exercise: Exercise): Dose =>
  kindOf(exercise) === 'conditioning' ? dose(2, 20, 45) : dose(2, 10, 30);

/**
 * `isMain` only matters for compound and isolation exercises; the other kinds have one dose for
 * all goals.
 */
function usualDose(exercise: Exercise, goal: Goal, isMain: boolean): Dose {
  const kind = kindOf(exercise);
  if (kind === 'compound' || kind === 'isolation') return dosesByGoal[goal][isMain ? 'main' : kind];
  if (kind === 'trunk') return dose(3, 12, 45);
  // Only plain conditioning at beginner level gets 30 repetitions. Loaded conditioning and
  // mobility get 15.
  const isQuick = exercise.pattern === 'conditioning' && exercise.level === 'beginner';
  return dose(3, isQuick ? 30 : 15, 45);
}

/** Some lifts lose their form in long sets with short rests, whatever the goal. */
function limitsOf(exercise: Exercise): { mostReps: number; leastRest: number } | undefined {
  const { pattern, equipment, level } = exercise;
  // Comes first, since deadlifts are compounds too and would otherwise get the looser limits
  // below.
  if (pattern === 'deadlift') return { mostReps: 6, leastRest: 180 };
  if (kindOf(exercise) !== 'compound') return undefined;
  const hangs = pattern === 'vertical-pull' && equipment === 'body weight';
  if (hangs || level === 'advanced') return { mostReps: 8, leastRest: 120 };
  return equipment === 'barbell' ? { mostReps: 10, leastRest: 90 } : undefined;
}

/**
 * For muscle gain, a main lift usually takes 4 sets of 8 with 120 seconds of rest. A beginner gets
 * 3 sets of 10 instead; an intermediate's deadlift becomes 4 sets of 6 with 180 seconds.
 */
export function doseOf(exercise: Exercise, { goal, level }: Trainee, isMain: boolean): Dose {
  const { sets, reps, restSeconds } = usualDose(exercise, goal, isMain);
  if (level === 'beginner') {
    const mostSets = kindOf(exercise) === 'compound' ? 3 : 2;
    return dose(Math.min(sets, mostSets), Math.max(reps, 10), restSeconds);
  }
  // Where no limit applies, the defaults are the usual values themselves, so `min` and `max`
  // change nothing.
  const { mostReps = reps, leastRest = restSeconds } = limitsOf(exercise) ?? {};
  return dose(sets, Math.min(reps, mostReps), Math.max(restSeconds, leastRest));
}
