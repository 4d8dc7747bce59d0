import { splitOf, type Template } from './splits.ts';
import type { Trainee } from './trainee.ts';
import { type Cost, composeWorkout, type Entry } from './workout.ts';

export const weekdays = [
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
] as const;

export interface Day {
  isRest: boolean;
  exercises: Entry[];
}

export type Week = Record<(typeof weekdays)[number], Day>;

/** For repeating an exercise within a week; a use in another alternative costs 1, chance adds up to 1. */
const sameWeekCost = 5;

/** Alternatives to choose from: each prefers the exercises that those before it left out. */
export function generateWeeks(trainee: Trainee, count: number, random = Math.random): Week[] {
  const uses = new Map<string, number>();

  function generateWeek(): Week {
    const inWeek = new Set<string>();
    const workouts = new Map<Template, Entry[]>();
    const cost: Cost = ({ id }) =>
      (inWeek.has(id) ? sameWeekCost : 0) + (uses.get(id) ?? 0) + random();

    function workoutOf(template: Template): Entry[] {
      const known = workouts.get(template);
      if (known) return known;
      const entries = composeWorkout(template, trainee, cost);
      workouts.set(template, entries);
      for (const { exerciseId } of entries) {
        inWeek.add(exerciseId);
        uses.set(exerciseId, (uses.get(exerciseId) ?? 0) + 1);
      }
      return entries;
    }

    const days = splitOf(trainee).map((template, place) => [
      weekdays[place],
      { isRest: !template, exercises: template ? workoutOf(template) : [] },
    ]);
    return Object.fromEntries(days) as Week;
  }

  return Array.from({ length: count }, generateWeek);
}

/**
 * Another workout of the kind that a generated week has on that day (0 is Sunday). It replaces one
 * that the person has, so it is never a rest: on a day off it is the next one due.
 */
export function generateDay(trainee: Trainee, dayOfWeek: number, random = Math.random): Day {
  const split = splitOf(trainee);
  const fromThatDay = [...split.slice((dayOfWeek + 6) % 7), ...split];
  const template = fromThatDay.find((planned) => planned !== null);
  if (!template) throw new Error('A week needs a training day');
  return { isRest: false, exercises: composeWorkout(template, trainee, () => random()) };
}
