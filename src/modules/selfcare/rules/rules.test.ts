/*
 * Pins the numbers and texts that the self-care rules derive from plain values, without a page or
 * a database. Each table row is one case.
 */
import { expect, test } from 'vitest';
import { completionOf, progressByDay, rangeAround } from './day';
import { mealText, recipesFor } from './meals';

// The percentages fit four equal shares, each capped at its goal, with three meals as a full one:
// (3/8 + 7/8 + 1 + 2/3) / 4 gives 73, and 20 glasses count no more than 8.
test.each([
  [{}, 0, 0],
  [{ waterConsumed: 3, sleepHours: 7, mood: 'sad' }, 2, 73],
  [{ waterConsumed: 20, sleepHours: 12 }, 4, 75],
  [{ mood: null, sleepHours: 0 }, 1, 8],
  [{ waterConsumed: 8, sleepHours: 8, mood: 'good' }, 3, 100],
])('%j with %i meals is %i % complete', (day, meals, percent) => {
  expect(completionOf(day, meals, { water: 8, sleep: 8 })).toBe(percent);
});

test('a day is marked by what was logged, not by rows that hold zeros', () => {
  expect(
    progressByDay({
      '2026-03-01': { waterConsumed: 0, sleepHours: 0, mood: null },
      '2026-03-02': { waterConsumed: 1 },
      '2026-03-03': { waterConsumed: 1, sleepHours: 5, mood: 'sad' },
    }),
  ).toEqual({ '2026-03-02': 1 / 3, '2026-03-03': 1 });
});

// The range runs from three days before 1 January to three days after the 31st. At 23:30 a date
// taken in UTC would already be a day late west of Greenwich.
test('the range reaches the days that the strip shows beyond the month', () => {
  expect(rangeAround(new Date(2026, 0, 31, 23, 30))).toEqual(['2025-12-29', '2026-02-03']);
});

// A name that already states kcal gets no suffix at all, even though protein was typed.
test.each([
  [' Avena ', '350', '20', '45', '8', 'Avena • 350 kcal (20g P / 45g C / 8g G)'],
  ['Avena', '350', '', '', '', 'Avena • 350 kcal'],
  ['Avena', '', '20', '', '', 'Avena • (20g P)'],
  ['Batido 200 kcal', '', '30', '', '', 'Batido 200 kcal'],
  ['Avena', '', '', '', '', 'Avena'],
])('the text of %s with %s kcal, %s, %s and %s', (name, calories, protein, carbs, fat, text) => {
  expect(mealText(name, { calories, protein, carbs, fat })).toBe(text);
});

const recipes = [
  { id: 'a', title: 'Avena', category: 'breakfast', tags: [] },
  { id: 'b', title: 'Pollo al horno', category: 'Main_course', tags: [] },
  { id: 'c', title: 'Nueces', category: 'snacks', tags: ['Desayuno'] },
  { id: 'd', title: 'Flan de pollo', category: 'dessert', tags: ['vegan'] },
  { id: 'a', title: 'Avena', category: 'breakfast', tags: [] },
];

// Breakfast finds c by its tag alone and drops the second a as a repeat. A blank search counts as
// none, while a real one ignores the meal.
test.each([
  ['breakfast', '', 'ac'],
  ['dinner', '  ', 'b'],
  ['snack', '', 'c'],
  ['breakfast', ' POLLO ', 'bd'],
] as const)('recipes for %s, searching "%s"', (type, search, ids) => {
  expect(recipesFor(recipes, type, search).map(({ id }) => id)).toEqual([...ids]);
});
