/*
 * Checks the fitness rules on small, hand-made data: reading and editing weeks, names, estimates,
 * body figures, resumed workouts and merged days. The functions get their dates and times as
 * arguments, so results don't depend on when the tests run. Many cases compare a partial object
 * with `toMatchObject`, which ignores extra fields but still requires arrays of the same length.
 * The two entries below serve as the plan in several tests.
 */
import { expect, test, vi } from 'vitest';
import {
  editableCopy,
  firstManualWeek,
  hasTraining,
  moveToDay,
  newEntry,
  toggleExercise,
} from './editing';
import { findExercise, inferExerciseDifficulty } from './exercise';
import { mergeDay } from './merging';
import {
  bandOf,
  basalRate,
  bodyMassIndex,
  consistencyOf,
  isWeightDue,
  weeklyBarsOf,
} from './metrics';
import { exerciseName, parseInstructionSteps, translateBodyPart, translateMuscles } from './naming';
import {
  bestOfEachDay,
  chartPoints,
  estimateOneRepMax,
  estimateOneRepMaxWholeKg,
  historyOf,
  progressionOf,
} from './oneRepMax';
import { readExercises, readWeek } from './week';
import { logsOf, progressOf, resumeSession } from './workout';

/**
 * Both have the 3 sets and 60 seconds of rest that `newEntry` fills in. Their repetitions differ,
 * so a fallback to the planned number shows which exercise it came from.
 */
const squat = newEntry({ id: 'squat', name: 'Squat' }, 10);
const row = newEntry({ id: 'row', name: 'Row' }, 12);

test('the week is read tolerantly', () => {
  // Silences one call only; a second error would still be printed.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  const day = (dayOfWeek: number, exercises: unknown) => ({ dayOfWeek, isRest: false, exercises });
  // Days count from 0, so 7 has no place in the week. `{}` is no list and `[broken` no JSON, so
  // both days end up empty. Of the two rows for day 3 the later wins, and its 0 sets and missing
  // numbers take the defaults that `squat` has.
  const week = readWeek([
    day(7, [row]),
    day(1, '{}'),
    day(2, '[broken'),
    day(3, [row]),
    day(3, '[{"exerciseId":"squat","name":"Squat","sets":0}]'),
  ]);
  expect(Object.values(week).map(({ exercises }) => exercises)).toEqual([
    [],
    [],
    [],
    [squat],
    [],
    [],
    [],
  ]);
});

// "Narrow Row" checks that a rule for "row" leaves the end of "Narrow" alone, and "constructor"
// that inherited object members don't pass for terms.
test.each([
  [{ name: 'Dumbbell Lateral Raise', name_es: 'Elevación lateral' }, 'es', 'Elevación lateral'],
  [
    { name: 'Dumbbell Lateral Raise', name_es: 'Elevación lateral' },
    'en',
    'Dumbbell Lateral Raise',
  ],
  [{ name: 'Dumbbell Lateral Raise' }, 'es', 'Dumbbell Elevaciones Laterales'],
  [{ name: 'Push-up (male)' }, 'es', 'Flexiones de Pecho'],
  [{ name: 'Barbell Deadlifts' }, 'es', 'Barbell Peso Muertos'],
  [{ name: 'Narrow Row' }, 'es', 'Narrow Remo'],
  [{ name: 'constructor' }, 'es', 'constructor'],
  [{ name: 'Row', translations: { en: { name: 'Pull' } } }, 'en', 'Pull'],
] as const)('%j is called in %s: %s', (exercise, language, name) => {
  expect(exerciseName(exercise, language)).toBe(name);
});

test('terms and muscles are translated however they are written', () => {
  expect(translateBodyPart(' Upper Legs ')).toBe('Piernas / Muslos');
  // Encoded twice and mixing a text with an object. "tail" is in no table and so stays as it is.
  expect(translateMuscles(JSON.stringify(JSON.stringify(['Calves', { name: 'tail' }])))).toEqual([
    'Pantorrillas',
    'tail',
  ]);
  // Bare text is no list, even with commas in it.
  expect(translateMuscles('calves, core')).toEqual([]);
});

// Covers single-quoted JSON, a choice by language, a fallback to Spanish, line breaks before
// sentences, an apostrophe that must survive, a number, and an exercise whose instructions are
// empty.
test.each([
  ["['Up', 'Down']", ['Up', 'Down']],
  [{ instructions: { es: ['Sube'], en: 'Go up. Go down.' } }, ['Go up.', 'Go down.']],
  [{ instruction_steps: { es: ['Sube'] } }, ['Sube']],
  ['Up. Hold.\nDown', ['Up. Hold.', 'Down']],
  ["Don't lock your knees", ["Don't lock your knees"]],
  [5, ['5']],
  [{ name: 'Row', instructions: '' }, []],
])('the steps of %j', (value, steps) => {
  expect(parseInstructionSteps(value, 'en')).toEqual(steps);
});

test('an entry finds its exercise by id before name, and its difficulty by name before equipment', () => {
  const catalog = [
    { id: 'a', name: 'Row' },
    { id: 'row', name: 'Dumbbell Clean', equipment: 'dumbbell' },
  ];
  // The id "row" must win over the first row, whose name also fits. "Clean" then makes it
  // advanced, though a dumbbell alone would mean intermediate.
  expect(inferExerciseDifficulty(findExercise(catalog, row))).toBe('advanced');
  // No row has this id, so the name decides, without its spaces and capitals.
  expect(findExercise(catalog, { exerciseId: 'manual_1', name: ' ROW ' }).id).toBe('a');
});

// The last two columns are the estimate to a tenth and in whole kilograms. 112.5 rounds up to 113,
// 40 repetitions are beyond Brzycki's range and give back the weight, and a single of 82.25 keeps
// both decimals in the first form.
test.each([
  [100, 10, 'epley', 133.3, 133],
  [100, 5, 'brzycki', 112.5, 113],
  [100, 10, 'lombardi', 125.9, 126],
  [100, 40, 'brzycki', 100, 100],
  [82.25, 1, 'epley', 82.25, 82],
  [0, 5, 'epley', 0, 0],
] as const)('%d kg × %d by %s', (weight, reps, formula, tenths, whole) => {
  expect(estimateOneRepMax(weight, reps, formula)).toBe(tenths);
  expect(estimateOneRepMaxWholeKg(weight, reps, formula)).toBe(whole);
});

test('history, progression and chart go by date, whatever the order of the rows', () => {
  const log = (name: string, weight: number, reps: number) => ({
    name,
    weight,
    reps,
    setIndex: 0,
    completedAt: '',
  });
  // The later day stands first, and one name ends in a space, so sorting and trimming both matter.
  const days = {
    '2026-02-01': [log('Squat ', 70, 8), log('Squat', 75, 1)],
    '2026-01-01': [log('Row', 40, 0), log('Squat', 60, 10)],
  };
  // The two maxima may come from different sets: 75 is the single, while 89 comes from 70 × 8
  // (88.67). The row's 0 repetitions count as 10, hence 53.
  expect(progressionOf(days, 'epley')).toMatchObject([
    { name: 'Squat', maxWeight: 75, max1RM: 89 },
    { name: 'Row', max1RM: 53 },
  ]);
  // The best sets are 60 × 10 and 70 × 8. The scale runs from 55, which is 5 under the lighter
  // weight, to 88.7, so 60 kg lies at 115 - 5 / 33.7 × 90, about 101.6.
  expect(chartPoints(bestOfEachDay(historyOf(days, 'squat', 'epley')), 'epley')).toMatchObject([
    { x: 25, estimate: 80, weightY: expect.closeTo(101.6, 1) },
    { x: 295, estimate: 88.7, estimateY: 25 },
  ]);
});

test('body figures', () => {
  expect(bodyMassIndex({ weight: '70,0', height: '175' })).toBe('22.9');
  // A height below 3 is read as metres, so 1,75 becomes 175 and the result is the same.
  expect(bodyMassIndex({ weight: 70, height: '1,75' })).toBe('22.9');
  expect(bodyMassIndex({ weight: 70, height: '' })).toBeUndefined();
  expect([18.4, 18.5, 25, 30].map(bandOf)).toEqual([
    'bmiUnderweight',
    'bmiNormal',
    'bmiOverweight',
    'bmiObese',
  ]);
  // 600 + 1031.25 - 150 - 161 = 1320.25, rounded.
  expect(basalRate({ weight: 60, height: '165', age: '30', gender: 'female' })).toBe(1320);
  const week = 7 * 86_400_000;
  // Due from the very millisecond the interval is full; an interval of 0 turns it off.
  expect([isWeightDue(0, 7, week - 1), isWeightDue(0, 7, week), isWeightDue(0, 0, week)]).toEqual([
    false,
    true,
    false,
  ]);
});

test('consistency counts the month, the bars the week from Monday', () => {
  const statuses = {
    '2026-02-23': 'done',
    '2026-02-24': 'completed',
    '2026-02-25': 'in_progress',
    '2026-03-01': 'done',
  };
  // Only the 23rd and 24th count: the 25th is unfinished and 1 March is another month. 2 of 28
  // days is 7 per cent.
  expect(consistencyOf(statuses, '2026-02-10')).toEqual({ active: 2, total: 28, percent: 7 });
  // The date is Sunday, 1 March, as months count from 0, and its week began on 23 February.
  const bars = weeklyBarsOf(
    statuses,
    { '2026-02-23': 0, '2026-02-25': 0.5, '2026-03-01': 1.5 },
    new Date(2026, 2, 1),
  );
  // A stored share of 0 beats the status `done` and gives the minimum of 15. Without a share, a
  // completed day counts as full: 85. Half gives 42.5, rounded to 43, and 1.5 is capped at 1.
  expect(bars.map(({ height }) => height)).toEqual([15, 85, 43, 15, 15, 15, 85]);
});

test('a session is resumed for three hours, and logs the ticked sets of its exercises', () => {
  // Keys are the exercise's position and the set's, so `2_0` points at no exercise here and `0_1`
  // isn't ticked; neither may be logged.
  const stored = {
    savedAt: 1000,
    currentExIndex: -1,
    completedSetsMap: { '1_0': true, '0_1': false, '0_0': true, '0_3': true, '2_0': true },
    weightMap: { '1_0': '22,5' },
    actualRepsMap: { '1_0': '0', '0_0': '7' },
  };
  const logsAt = (now: number) => logsOf(resumeSession(stored, [squat, row], now), new Date(now));
  // Logs follow the order of the ticks, so the row comes first. Its 0 repetitions give way to the
  // planned 12, a missing weight becomes 0, and set 3 stays although the plan has only sets 0 to
  // 2.
  expect(logsAt(10_800_999)).toMatchObject([
    { name: 'Row', weight: 22.5, reps: 12 },
    { name: 'Squat', weight: 0, reps: 7 },
    { name: 'Squat', setIndex: 3 },
  ]);
  // Exactly three hours after `savedAt`; one millisecond earlier the session was still resumed.
  expect(logsAt(10_801_000)).toEqual([]);
  expect([progressOf(7, 9), progressOf(2, 7), progressOf(0, 0)]).toEqual([0.78, 0.29, 0]);
});

test.each([
  ['reordered', [row, squat]],
  ['shortened', [row]],
  ['replaced', [newEntry({ id: 'dip', name: 'Dip' }, 10)]],
  ['left with fewer sets', [squat, { ...row, sets: 1 }]],
])('sets stay with their exercise when the day is %s during a workout', (_, plan) => {
  // The stored list tells which exercise each position meant. The plan has changed since, yet both
  // ticked sets must be logged under their old names, even when their exercise or set is no longer
  // planned.
  const stored = {
    exercises: [squat, row],
    completedSetsMap: { '0_0': true, '1_1': true },
    weightMap: { '0_0': '100', '1_1': '40' },
  };
  expect(logsOf(resumeSession(stored, plan, 0), new Date())).toMatchObject([
    { name: 'Squat', setIndex: 0, weight: 100 },
    { name: 'Row', setIndex: 1, weight: 40 },
  ]);
});

test('moving exercises turns days into training and rest days', () => {
  // Friday is marked as rest but holds an exercise; the copy goes by the exercises and makes it a
  // training day.
  const week = editableCopy({
    monday: { isRest: false, exercises: [squat, row] },
    friday: { isRest: true, exercises: [row] },
  });
  expect(moveToDay(week, 'monday', 'sunday', 1)).toMatchObject({
    monday: { isRest: false, exercises: [squat] },
    sunday: { isRest: false, exercises: [row] },
  });
  // Without an index the whole day moves, behind what Friday already has, so the row is there
  // twice.
  expect(moveToDay(week, 'monday', 'friday')).toMatchObject({
    monday: { isRest: true, exercises: [] },
    friday: { isRest: false, exercises: [row, squat, row] },
  });
  // The entry's own id differs, so it is found and removed by its `exerciseId`.
  expect(toggleExercise([{ ...squat, id: 'generated' }, row], squat, 10)).toEqual([row]);
  // A day marked as rest doesn't count, even with an exercise in it.
  expect(hasTraining({ ...firstManualWeek(), monday: { isRest: true, exercises: [row] } })).toBe(
    false,
  );
});

// Each letter is an exercise and its digit the number of sets; the columns are the day as first
// seen, as edited here, as stored by the other device, and as merged. In "the same number", `a`
// went from 3 to both 4 and 5, so the stored 5 stays and the day is contested, while the 4 both
// chose for `b` is no conflict.
test.each<[string, string, string, string, string, boolean]>([
  ['a change of each', 'a3 b3', 'a4 b3', 'a3 b5 c3', 'a4 b5 c3', false],
  ['a new one of each', 'a3', 'a3 x3', 'y3 a3', 'y3 a3 x3', false],
  ['a removal of each', 'a3 b3 c3', 'b3 c3', 'a3 b3', 'b3', false],
  ['a new order', 'a3 b3', 'b3 a3', 'a4 b3 c3', 'b3 a4 c3', false],
  ['one exercise twice', 'a3 a3', 'a3 a5', 'a4 a3', 'a4 a5', false],
  ['the same number', 'a3 b3', 'a4 b4', 'a5 b4', 'a5 b4', true],
  ['a change of a removed one', 'a3 b3', 'a4 b3', 'c3', 'c3 a4', false],
  ['a new day over an old one', 'a3 b3', 'x3 y3', 'a3 b3 c3', 'c3 x3 y3', false],
  ['one that has already arrived', 'a3', 'a4 b3', 'a4 c3 b3', 'a4 c3 b3', false],
])('two devices edit a day: %s', (_, seen, own, stored, merged, isContested) => {
  // Destructuring a text takes its first two characters, so names and set counts must be one
  // character long.
  const dayOf = (text: string) => ({
    isRest: false,
    exercises: readExercises(
      text.split(' ').map(([name, sets]) => ({ exerciseId: name, name, sets: Number(sets) })),
    ),
  });
  expect(mergeDay(dayOf(seen), dayOf(own), dayOf(stored))).toEqual({
    day: dayOf(merged),
    isContested,
  });
});
