import { readJson } from '../http/messages.ts';
import type { ApiHandler } from './call.ts';
import { badInput, integerIn, objectOf, optionalText, requiredText } from './input.ts';

interface StoredExercise {
  entry_id: string | null;
  exercise_id: string | null;
  name: string;
  sets: number;
  reps: number;
  rest_seconds: number;
}

interface StoredDay {
  id: string;
  day_of_week: number;
  is_rest: boolean;
  exercises: (StoredExercise & { id: string })[];
}

const mostExercises = 200;
const largestCount = 1_000_000;

export const readRoutine: ApiHandler = async ({ caller }) => {
  const days = await caller.data.select<StoredDay>('fitness_weekly_routines', {
    select: 'id,day_of_week,is_rest,exercises:fitness_routine_exercises(*)',
    user_id: `eq.${caller.id}`,
    order: 'day_of_week',
    'exercises.order': 'position',
  });
  return days.map((day) => ({
    id: day.id,
    dayOfWeek: day.day_of_week,
    isRest: day.is_rest,
    exercises: JSON.stringify(
      day.exercises.map((exercise) => ({
        id: exercise.entry_id ?? exercise.exercise_id ?? exercise.id,
        exerciseId: exercise.exercise_id ?? exercise.entry_id ?? exercise.id,
        name: exercise.name,
        sets: exercise.sets,
        reps: exercise.reps,
        restSeconds: exercise.rest_seconds,
      })),
    ),
  }));
};

const idOf = (value: unknown, name: string) =>
  optionalText(typeof value === 'number' ? String(value) : value, name, 200) || null;

/** An emptied field and a zero both stand for the usual value, as the client reads them. */
const countOf = (value: unknown, name: string, usual: number) =>
  integerIn(value ?? 0, name, 0, largestCount) || usual;

function exerciseOf(value: unknown): StoredExercise {
  const entry = objectOf(value, 'An exercise');
  return {
    entry_id: idOf(entry.id, 'id'),
    exercise_id: idOf(entry.exerciseId, 'exerciseId'),
    name: requiredText(entry.name, 'name', 500),
    sets: countOf(entry.sets, 'sets', 3),
    reps: countOf(entry.reps, 'reps', 10),
    rest_seconds: countOf(entry.restSeconds, 'restSeconds', 60),
  };
}

function exercisesOf(value: unknown): StoredExercise[] {
  let list = value;
  try {
    if (typeof value === 'string') list = JSON.parse(value);
  } catch {
    // Refused below, like everything else that is no list.
  }
  if (!Array.isArray(list)) throw badInput('exercises must be a list, or its JSON text');
  if (list.length > mostExercises) throw badInput(`A day holds ${mostExercises} exercises at most`);
  return list.map(exerciseOf);
}

function dayOf(value: unknown) {
  const { dayOfWeek, isRest, exercises } = objectOf(value, 'A day');
  if (typeof isRest !== 'boolean') throw badInput('isRest must be true or false');
  return {
    day_of_week: integerIn(dayOfWeek, 'dayOfWeek', 0, 6),
    is_rest: isRest,
    exercises: exercisesOf(exercises),
  };
}

export const replaceRoutine: ApiHandler = async (call) => {
  const rows: unknown = await readJson(call.request);
  if (!Array.isArray(rows) || !rows.length) throw badInput('The week must be a list of days');
  const lastOfEachDay = new Map(rows.map(dayOf).map((day) => [day.day_of_week, day]));
  await call.caller.data.call('replace_weekly_routine', { p_days: [...lastOfEachDay.values()] });
  return { success: true };
};
