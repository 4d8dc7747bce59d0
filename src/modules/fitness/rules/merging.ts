import type { DayPlan, RoutineExercise } from './week';

const DOSE = ['sets', 'reps', 'restSeconds'] as const;

/** A day may hold an exercise twice. */
function byExercise({ exercises }: DayPlan) {
  const entries = new Map<string, RoutineExercise>();
  for (const entry of exercises) {
    let key = entry.exerciseId;
    while (entries.has(key)) key += ' again';
    entries.set(key, entry);
  }
  return entries;
}

/**
 * Puts the user's changes to a day into the day as another device has left it. Where both changed the
 * same number, the stored one stays, since the user hasn't seen it, and the day `isContested`.
 */
export function mergeDay(seen: DayPlan, own: DayPlan, stored: DayPlan) {
  const [before, mine, theirs] = [byExercise(seen), byExercise(own), byExercise(stored)];
  let isContested = false;

  const merge = (key: string): RoutineExercise[] => {
    const [old, entry, other] = [before.get(key), mine.get(key), theirs.get(key)];
    if (!entry) return other && !old ? [other] : [];
    const changed = DOSE.filter((field) => entry[field] !== old?.[field]);
    if (!other) return changed.length > 0 ? [entry] : [];
    const own = changed.filter((field) => other[field] === old?.[field]);
    isContested ||= changed.some((field) => !own.includes(field) && other[field] !== entry[field]);
    return [{ ...other, ...Object.fromEntries(own.map((field) => [field, entry[field]])) }];
  };

  const kept = [...before.keys()].filter((key) => mine.has(key));
  const isReordered = [...mine.keys()].filter((key) => before.has(key)).join() !== kept.join();
  const isUntouched = JSON.stringify([...theirs]) === JSON.stringify([...before]);
  const [first, second] = isReordered || isUntouched ? [mine, theirs] : [theirs, mine];
  const day: DayPlan = {
    ...stored,
    isRest: own.isRest === seen.isRest ? stored.isRest : own.isRest,
    exercises: [...new Set([...first.keys(), ...second.keys()])].flatMap(merge),
  };
  return { day, isContested };
}
