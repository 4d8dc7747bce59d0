/*
 * Generates many weeks for each combination of goal, level and number of days, and checks them
 * against rules of good training instead of fixed results. The random numbers are seeded, so a
 * failure can be repeated. Helpers join the generated entries with their catalogue exercises,
 * because the rules speak of patterns, muscles and levels. The last tests compare averages between
 * trainees and check who is offered jumps.
 */
import { describe, expect, test } from 'vitest';
import { exercisesById } from '../exercises/catalogue.ts';
import { type Exercise, levels } from '../exercises/exercise.ts';
import { goals, shouldAvoidImpact, type Trainee } from './trainee.ts';
import { type Day, generateDay, generateWeeks, type Week, weekdays } from './weeks.ts';
import type { Entry } from './workout.ts';

/**
 * A multiplicative generator with results between 0 and 1. The products stay far below 2 ** 53, so
 * they are exact. The seed can't be 0, or every result would be 0.
 */
function seeded(seed: number) {
  let state = seed;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

const daysOf = (week: Week) => weekdays.map((name) => week[name]);
const liftsOf = (...days: Day[]) =>
  days.flatMap(({ exercises }) =>
    exercises.map((entry) => ({
      ...(exercisesById.get(entry.exerciseId) as Exercise),
      dose: entry,
    })),
  );
const idsOf = (...days: Day[]) => new Set(liftsOf(...days).map(({ id }) => id));
/**
 * Without a start value `reduce` throws on an empty list, so a workout without any lifts fails its
 * test.
 */
const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one);
const mean = (numbers: number[]) => sum(numbers) / numbers.length;

/**
 * The `$` keeps `pullover` out, which is no compound.
 */
const isCompound = ({ pattern }: Exercise) =>
  /push|pull$|squat|lunge|hinge|deadlift|bridge/.test(pattern);

/** What needs a day to recover; the trunk and easy work don't. */
const workedHard = (day: Day) =>
  liftsOf(day)
    .filter(({ category, bodyPart }) => category === 'strength' && bodyPart !== 'waist')
    .flatMap(({ target, pattern }) => {
      // Counted by pattern, whatever target the exercise names, so that it clashes with other work
      // for the upper back on the next day.
      if (pattern === 'reverse-fly') return 'upper back';
      // Leg muscles count as one, since squats and hinges share them: quads on one day and
      // hamstrings on the next would be a fault.
      return /glutes|quads|hamstrings/.test(target) ? 'legs' : target;
    });

/**
 * Only the first five exercises, as the end of a workout may differ. Being a set, it compares
 * without regard to order.
 */
const focusOf = (day: Day) => new Set(workedHard({ ...day, exercises: day.exercises.slice(0, 5) }));

const trainees: Trainee[] = goals.flatMap((goal) =>
  levels.flatMap((level) =>
    [1, 2, 3, 4, 5, 6, 7].map((days) => ({ goal, level, days, avoidsImpact: false })),
  ),
);

describe.each(trainees)('$goal, $level, $days days', (trainee) => {
  // Each trainee has a seed of its own, so its weeks don't depend on those made for others. The
  // tests below share this one generator, so a further draw changes what comes after it.
  const random = seeded(20_000 + trainees.indexOf(trainee));
  const offers = Array.from({ length: 5 }, () => generateWeeks(trainee, 3, random).map(daysOf));

  test('every week is one that a coach would hand out', () => {
    for (const week of offers.flat()) {
      const workouts = week.filter(({ isRest }) => !isRest);
      expect(workouts).toHaveLength(trainee.days);
      expect(liftsOf(...week.filter(({ isRest }) => isRest))).toEqual([]);

      for (const workout of workouts) {
        const lifts = liftsOf(workout);
        expect(idsOf(workout).size).toBe(lifts.length);
        const compounds = lifts.filter(isCompound);
        // Compounds have to open the workout: if an isolation exercise stood among them, the first
        // entries would differ from the filtered list.
        expect(lifts.slice(0, compounds.length)).toEqual(compounds);
        // Reckons 3 seconds for a repetition: 4 sets of 8 with 120 seconds of rest take 4 * (24 +
        // 120) = 576 seconds, or 9.6 minutes.
        const minutes =
          sum(lifts.map(({ dose }) => dose.sets * (dose.reps * 3 + dose.restSeconds))) / 60;
        expect(minutes).toBeGreaterThanOrEqual(10);
        expect(minutes).toBeLessThanOrEqual(70);
      }

      week.forEach((day, place) => {
        // For Monday, `at(-1)` gives Sunday, so the rule also holds when the week is repeated.
        const dayBefore = workedHard(week.at(place - 1) as Day);
        expect(workedHard(day).filter((muscle) => dayBefore.includes(muscle))).toEqual([]);
      });

      const lifts = liftsOf(...week);
      const count = (name: RegExp) => lifts.filter(({ pattern }) => name.test(pattern)).length;
      for (const name of [/squat/, /hinge|deadlift/, /push/, /pull$/, /trunk/]) {
        expect(count(name), name.source).toBeGreaterThan(0);
      }
      expect(Math.abs(count(/push/) - count(/pull$/))).toBeLessThanOrEqual(1);
      // Two training days need two conditioning exercises, six days only four.
      if (trainee.goal === 'weight_loss')
        expect(count(/conditioning/)).toBeGreaterThanOrEqual(Math.min(trainee.days, 4));

      // The levels up to the trainee's own: an intermediate may get beginner and intermediate
      // exercises.
      const allowed = levels.slice(0, levels.indexOf(trainee.level) + 1);
      expect(lifts.filter(({ level }) => !allowed.includes(level))).toEqual([]);
      expect(lifts.filter(({ pattern, dose }) => pattern === 'deadlift' && dose.reps > 6)).toEqual(
        [],
      );
    }
  });

  test('of any two alternatives, at least half the exercises differ', () => {
    for (const weeks of offers) {
      weeks.forEach((week, place) => {
        // The first week is compared with the last, so among three weeks every pair is covered.
        const other = idsOf(...(weeks.at(place - 1) as Day[]));
        const own = [...idsOf(...week)];
        expect(own.filter((id) => other.has(id)).length).toBeLessThanOrEqual(own.length / 2);
      });
    }
  });

  test('a day made anew is a workout, and works what its weekday worked', () => {
    offers[0]?.[0]?.forEach((planned, place) => {
      // Places count from Monday but `generateDay` counts from Sunday, so place 6 becomes 0. Even
      // a day that was planned as rest has to become a workout.
      const day = generateDay({ ...trainee, avoidsImpact: true }, (place + 1) % 7, random);
      expect(day.isRest).toBe(false);
      expect(day.exercises.length).toBeGreaterThanOrEqual(5);
      if (!planned.isRest) expect(focusOf(day)).toEqual(focusOf(planned));
    });
  });
});

const usual: Trainee = { goal: 'muscle_gain', level: 'intermediate', days: 4, avoidsImpact: false };
/**
 * The seed is the same for every call, so differences between two results come from `changes`
 * alone.
 */
const liftsFor = (changes: Partial<Trainee>) =>
  liftsOf(...generateWeeks({ ...usual, ...changes }, 5, seeded(12_345)).flatMap(daysOf));

test('sets, repetitions and rest follow the goal and the level', () => {
  const average = (field: keyof Entry, changes: Partial<Trainee>) =>
    mean(liftsFor(changes).map(({ dose }) => Number(dose[field])));
  expect(average('reps', { goal: 'weight_loss' })).toBeGreaterThan(average('reps', {}));
  expect(average('restSeconds', { goal: 'weight_loss' })).toBeLessThan(average('restSeconds', {}));
  expect(average('sets', { goal: 'maintenance' })).toBeLessThan(average('sets', {}));
  expect(average('sets', { level: 'beginner' })).toBeLessThan(average('sets', {}));
});

// 110 kg at 170 cm is an index of about 38, so jumps are left out; 70 kg at 175 cm is about 23. A
// height of 1.75 or none at all can't be judged, so jumps stay.
test.each([
  [110, 170, false],
  [70, 175, true],
  [70, 1.75, true],
  [110, undefined, true],
])('at %s kg and %s cm, jumps are offered: %s', (weight, height, offered) => {
  const lifts = liftsFor({ goal: 'weight_loss', avoidsImpact: shouldAvoidImpact(weight, height) });
  // Looks at five weeks together, as a single one might lack jumps by chance.
  expect(lifts.some(({ highImpact }) => highImpact)).toBe(offered);
});
