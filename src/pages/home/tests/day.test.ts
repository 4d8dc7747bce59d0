// @vitest-environment jsdom
import { beforeAll, expect, test } from 'vitest';
import { loadTexts, translate as t } from '@/core/texts';
import type { CalendarEntry } from '@/modules/calendar';
import { type AgendaSources, buildDayEvents, timeLabelOf } from '../dashboard/agenda';
import { buildDayRoutineItems, suggestedRecipe } from '../routine/items';

beforeAll(() =>
  Promise.all(
    ['dashboard', 'dayRoutine', 'calendar', 'fitness', 'recipes'].map((name) =>
      loadTexts('es', name),
    ),
  ),
);

const TODAY = '2026-03-02';
/**
 * Months count from 0, so this is 2 March, the same day as `TODAY`. The late hour matters west of
 * Greenwich: at UTC-3 it is already 02:30 on 3 March in UTC, and a date taken from there would be
 * the wrong day.
 */
const monday = new Date(2026, 2, 2, 23, 30);

/**
 * The title doubles as the id, which is why the checklist test expects `evt-Yoga`. `more` is
 * spread last and so overrides any default.
 */
const entry = (
  title: string,
  time: string,
  ampm: CalendarEntry['ampm'],
  more: Partial<CalendarEntry> = {},
): CalendarEntry => ({
  id: title,
  title,
  time,
  ampm,
  date: TODAY,
  type: 'event',
  original_type: 'event',
  calendar: 'Casa',
  calendar_id: 'c',
  color: null,
  ...more,
});
const meal = (meal_type: string, title?: string) => ({
  id: meal_type,
  meal_type,
  is_completed: false,
  recipe: title ? { id: title, title } : null,
});

/**
 * Entries and meals are out of order on purpose. Tuesday has exercises although it is a rest day,
 * and lunch has no recipe.
 */
const sources = {
  entries: [
    entry('Mediodía', '12:00', 'PM'),
    entry('A las once', '11:00', 'AM'),
    entry('Medianoche', '12:00', 'AM'),
    entry('Fiesta', '09:00', 'PM', { is_all_day: true }),
    entry('Hábito', '', '', { isTracking: true }),
    entry('Mañana', '8:00', 'AM', { date: '2026-03-03' }),
  ],
  routine: { monday: { isRest: false, exercises: [1] }, tuesday: { isRest: true, exercises: [1] } },
  meals: [meal('dinner', 'Sopa'), meal('lunch'), meal('breakfast', 'Avena')],
} satisfies AgendaSources;

// 12:00 AM sorts as the start of the day and 12:00 PM as noon, after 11:00 AM. The all-day entry
// comes first whatever its time says. The tracking entry, the lunch without a recipe and the entry
// of another date are left out. A week later only the weekly routine still applies, not the meals.
test.each([
  [
    'today',
    monday,
    ['Fiesta', 'Medianoche', 'Avena', 'A las once', 'Entrenamiento Fitness', 'Mediodía', 'Sopa'],
  ],
  ['a rest day', new Date(2026, 2, 3), ['Mañana']],
  ['the same weekday a week later', new Date(2026, 2, 9), ['Entrenamiento Fitness']],
])('the agenda of %s', (_name, day, titles) => {
  expect(buildDayEvents(day, TODAY, sources, t).map(({ title }) => title)).toEqual(titles);
});

// `endMinute` counts from midnight: 870 is 14 × 60 + 30, so 2:30 PM, and 1265 is 21:05. An end of
// 1440 is midnight at the close of the day, so the entry fills the whole day.
test.each([
  [
    entry('', '12:00', 'PM', { isAcademic: true, end_time: '14:30', endMinute: 870 }),
    '12:00 PM - 2:30 PM',
  ],
  // Of a series: the row has the end of the first occurrence.
  [
    entry('', '08:00', 'PM', { end_time: '2025-12-01T21:05:00Z', endMinute: 1265 }),
    '08:00 PM - 09:05 PM',
  ],
  // Stored without a length.
  [entry('', '08:00', 'PM', { end_time: '2026-03-02T20:00:00Z' }), '08:00 PM'],
  [entry('', '08:00', 'PM', { is_all_day: true, endMinute: 1260 }), 'Todo el día'],
  // The last day of a trip.
  [entry('', 'All Day', '', { endMinute: 1080 }), 'Hasta 06:00 PM'],
  [entry('', 'All Day', '', { endMinute: 1440 }), 'Todo el día'],
])('time label %#', (one, label) => {
  expect(timeLabelOf({ ...one, target: { path: '' } }, t)).toBe(label);
});

test('the checklist lists each thing once, and suggests a recipe only when no meal is planned', () => {
  // The twin has the same title and time under another id. Only the first is listed.
  const entries = [entry('Yoga', '9:00', 'AM'), entry('Yoga', '9:00', 'AM', { id: 'twin' })];
  const idsWith = (meals: AgendaSources['meals'] = []) => {
    const dayEvents = buildDayEvents(monday, TODAY, { ...sources, entries, meals }, t);
    return buildDayRoutineItems({ dayEvents, meals, suggestion: { id: 'r', title: 'Pan' } }, t).map(
      ({ id }) => id,
    );
  };
  expect(idsWith(sources.meals)).toEqual([
    'meal-assigned-breakfast',
    'evt-Yoga',
    'fitness-workout',
    'meal-assigned-dinner',
  ]);
  // A lunch without a recipe doesn't count as planned, so the suggestion appears as
  // `meal-breakfast`.
  expect(idsWith([meal('lunch')])).toEqual(['meal-breakfast', 'evt-Yoga', 'fitness-workout']);
});

test('the suggestion changes with the day of the year', () => {
  const on = (day: number) => suggestedRecipe(['A', 'B', 'C'], new Date(2026, 0, day));
  // The day of the year modulo the length picks the recipe: 2 % 3 is 2, which gives C, and 3 % 3
  // is 0, which gives A. An empty list gives `undefined`.
  expect([on(2), on(3), suggestedRecipe([], monday)]).toEqual(['C', 'A', undefined]);
});
