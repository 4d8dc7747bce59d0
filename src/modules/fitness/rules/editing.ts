import {
  type DayPlan,
  type PartialWeek,
  type RoutineExercise,
  readExercises,
  type Weekday,
  type WeeklyRoutine,
  weekOf,
} from './week';

interface Chosen {
  id: string;
  name: string;
}

export const newEntry = ({ id, name }: Chosen, reps: number): RoutineExercise => ({
  id,
  exerciseId: id,
  name,
  sets: 3,
  reps,
  restSeconds: 60,
});

/** Removes the exercise from the list, or appends it. */
export function toggleExercise(list: readonly RoutineExercise[], exercise: Chosen, reps: number) {
  const others = list.filter(
    (entry) => entry.exerciseId !== exercise.id && entry.id !== exercise.id,
  );
  return others.length < list.length ? others : [...list, newEntry(exercise, reps)];
}

/** Swaps an entry with its neighbour. */
export function moveEntry<Entry>(list: Entry[], index: number, step: 1 | -1) {
  const [entry, neighbour] = [list[index], list[index + step]];
  return entry && neighbour ? list.with(index, neighbour).with(index + step, entry) : list;
}

/** A list may hold one exercise twice, so that its id alone is no key for React. */
export const withKeys = (list: readonly RoutineExercise[]) =>
  list.map((entry, index) => ({
    entry,
    key: `${entry.id} ${list.slice(0, index).filter(({ id }) => id === entry.id).length}`,
  }));

export const dayWith = (exercises: RoutineExercise[]): DayPlan => ({
  isRest: exercises.length === 0,
  exercises,
});

export const firstManualWeek = (): WeeklyRoutine =>
  weekOf((weekday) => ({ isRest: weekday === 'saturday' || weekday === 'sunday', exercises: [] }));

export const editableCopy = (week: PartialWeek): WeeklyRoutine =>
  weekOf((weekday) => dayWith(readExercises(week[weekday]?.exercises)));

/** Moves one entry, or without an index all of them, to the end of another day. */
export function moveToDay(
  week: WeeklyRoutine,
  from: Weekday,
  to: Weekday,
  index?: number,
): WeeklyRoutine {
  const isMoved = (at: number) => index === undefined || at === index;
  const { exercises } = week[from];
  return {
    ...week,
    [from]: dayWith(exercises.filter((_, at) => !isMoved(at))),
    [to]: dayWith([...week[to].exercises, ...exercises.filter((_, at) => isMoved(at))]),
  };
}

export const hasTraining = (week: WeeklyRoutine) =>
  Object.values(week).some(({ isRest, exercises }) => !isRest && exercises.length > 0);
