/*
 * Checks the cycle and habit calculations against tables of dated cases. The small builders turn
 * day numbers of March 2025 into logs or marks, and each case passes its own "today", so no result
 * depends on the real date. Most checks compare only the fields they name.
 */
import { expect, test } from 'vitest';
import { CYCLE_LENGTH, computeCyclePhase, storedLength } from './cycle';
import { computeCycleMetrics, computeHabitMetrics, toggleHabit } from './metrics';

const march = (day: number) => `2025-03-${String(day).padStart(2, '0')}`;
const flow = (...days: number[]) => days.map((day) => ({ date: march(day), flow_level: 'light' }));

// The first day counts as 1, so a start on the 18th gives 3 on the 20th. A start 29 days ago would
// be day 30 and wraps after 28 days to day 2.
test.each([
  ['nothing known', null, [], 1],
  ['a period of five days', null, flow(16, 17, 18, 19, 20), 5],
  ['one day without a log', null, flow(16, 18), 5],
  ['days without a log within a period', null, flow(16, 20), 5],
  ['flow after the length of a period', null, flow(14, 19), 2],
  ['a long period', null, flow(13, 14, 15, 17, 19), 8],
  ['an earlier period', march(18), flow(1, 2), 3],
  ['a later period', march(1), flow(19, 20), 2],
  ['the stored day without its log', march(18), flow(19, 20), 3],
  ['a typed day after the first one with flow', march(18), flow(16, 17, 18, 19), 3],
  ['a typed day before the only one with flow', march(16), flow(20), 5],
  ['spotting', march(11), [{ date: march(19), flow_level: 'spotting' }], 10],
  ['a start in the future', march(25), [], 1],
  ['a later log in the future', march(11), flow(25), 10],
  ['a start 29 days ago', '2025-02-19', [], 2],
])('the day of the cycle on 20 March: %s', (_, last_period_date, logs, day) => {
  expect(computeCyclePhase({ last_period_date }, logs, march(20))).toMatchObject({
    dayOfCycle: day,
    daysUntilNextPeriod: 29 - day,
    hasLastPeriodDate: Boolean(last_period_date || logs.length),
  });
});

// One letter per day, the first being 1 March. The period takes precedence: ten days of it in a
// cycle of 20 leave no `f` or `o`.
test.each([
  [28, 5, 'mmmmmffffffooooollllllllllll'],
  [20, 10, 'mmmmmmmmmmllllllllll'],
])('the phases of a cycle of %i days with a period of %i', (cycle, period, initials) => {
  const settings = {
    avg_cycle_length: cycle,
    avg_period_length: period,
    last_period_date: march(1),
  };
  const phases = [...initials].map((_, at) => computeCyclePhase(settings, [], march(at + 1)).phase);
  expect(phases.map((phase) => phase[0]).join('')).toBe(initials);
});

test('a typed length is rounded and kept within its bounds', () => {
  // Zero gives the default of 28, as an empty text does, and not the lower bound of 20.
  const stored = ['50', '3', '30.5', '', '0'].map((text) => storedLength(text, CYCLE_LENGTH));
  expect(stored).toEqual([45, 20, 31, 28, 28]);
});

const done = (...days: number[]) => days.map((day) => ({ date: march(day), value: 1 }));

// A null value counts as done, only 0 does not. Percentages are rounded before they are
// subtracted: 2 of 31 days is 6, 1 of 28 is 4, so the difference is 2.
test.each([
  ['no marks', [], { bestStreak: 0, currentStreak: 0, mostConsistentDay: 1 }],
  ['two habits on a day', done(19, 20, 20), { currentStreak: 2, curUniqueDays: 2 }],
  ['today still open', done(18, 19), { currentStreak: 2 }],
  ['nothing since the day before yesterday', done(17, 18), { currentStreak: 0 }],
  ['a day not done', [...done(18, 20), { date: march(19), value: 0 }], { bestStreak: 1 }],
  ['across the change of the clocks', done(29, 30, 31), { bestStreak: 3, currentStreak: 0 }],
  ['Sunday and Tuesday tied', done(4, 2), { mostConsistentDay: 0 }],
  ['Monday and Sunday tied', done(2, 3), { mostConsistentDay: 1 }],
  [
    'the edges of the months',
    [...done(1, 31), { date: '2025-02-28', value: null }],
    { curPercent: 6, percentDiff: 2, bestStreak: 2 },
  ],
])('habit metrics on 20 March: %s', (_, marks, metrics) => {
  expect(computeHabitMetrics(marks, new Date(2025, 2, 20))).toMatchObject(metrics);
});

test('the heatmap keeps one to three habits', () => {
  expect(toggleHabit(['a'], 'a')).toEqual(['a']);
  expect(toggleHabit(['a', 'b'], 'a')).toEqual(['b']);
  // A fourth habit pushes out the first in the list.
  expect(toggleHabit(['a', 'b', 'c'], 'd')).toEqual(['b', 'c', 'd']);
});

test('cycle metrics count only what was filled in', () => {
  // Symptoms are shares of all three logs, even the one without any: 2 of 3 is 67. Energy is
  // averaged over the two logs that have it.
  expect(
    computeCycleMetrics([
      { flow_level: 'heavy', mood: 'tired', energy_level: 2, symptoms: ['acne', 'cramps'] },
      { flow_level: 'heavy', mood: null, energy_level: 5, symptoms: ['other', 'cramps'] },
      { flow_level: null, mood: 'unknown', energy_level: null, symptoms: null },
    ]),
  ).toMatchObject({
    flowMax: 2,
    moodLogsCount: 1,
    avgEnergy: '3.5',
    topSymptoms: [{ id: 'cramps', percent: 67 }, { id: 'acne', percent: 33 }, { id: 'other' }],
  });
});
