/*
 * Checks small rules behind the interface against tables of inputs and expected results: amounts,
 * avatars, stored colours, clock times, week swipes, calendar days and progress marks. A row of a
 * table runs as a test of its own. Amounts go through a local helper that joins the two reading
 * steps, and it also reads back what the formatter writes.
 */
import { describe, expect, test } from 'vitest';
import { addDays, toDayKey } from '@/core/dates';
import { amountOf, formatAmount, readDigits } from './amount';
import { avatarColor, initialsOf } from './avatar';
import { resolveColorBackground, resolveColorStyle } from './colors';
import { clockText } from './dates/clock';
import { markOf } from './dates/marks';
import { weekStep } from './dates/useWeekSwipe';

/**
 * A falsy result of `readDigits` is handed on without calling `amountOf`. `toBe` is strict, so
 * refused text has to come out as null itself, not as undefined or an empty string.
 */
function parseAmount(text: string) {
  const digits = readDigits(text);
  return digits && amountOf(digits);
}

// One separator before three digits groups thousands (`25,000` is 25000); one or two digits after
// the last separator are decimals. No group can begin with a lone zero, so `0.125` is refused
// instead of guessed at.
test.each([
  ['12,5', 12.5],
  ['12.5', 12.5],
  ['1.234,56', 1234.56],
  ['1,234.56', 1234.56],
  ['1.500', 1500],
  ['25,000', 25_000],
  ['1.234.567', 1_234_567],
  ["1'500.000", 1_500_000],
  ["1'500.50", 1500.5],
  ['$ 1.500', 1500],
  ['-12,50 US$', -12.5],
  ['-3,', -3],
  ['.5', 0.5],
  [' 1 000 ', 1000],
  ['0.125', null],
  ['15.0000', null],
  ['1.234,567', null],
  ['', null],
  [',', null],
  ['12 euros', null],
])('the amount "%s" is %s', (text, amount) => {
  expect(parseAmount(text)).toBe(amount);
});

// The reader isn't told the language, so 1234 must not come back as 1.234 in either one.
test.each([0, 7, 1234, 12345.5, 0.05, -1500])('%s is read back as it was written', (amount) => {
  for (const language of ['es', 'en'] as const) {
    expect(parseAmount(formatAmount(amount, language))).toBe(amount);
  }
});

// Initials come from the first and last word, so `José` is skipped. An empty `full_name` falls
// through to the next source, and a double space makes no empty word.
describe('avatars', () => {
  test.each([
    { user: { full_name: 'María José Pérez' }, initials: 'MP' },
    { user: { name: 'ana' }, initials: 'A' },
    { user: { full_name: '', user_metadata: { name: 'Luis  Gil' } }, initials: 'LG' },
    { user: { email: 'eva@mail.example' }, initials: 'EM' },
    { user: undefined, initials: '?' },
  ])('$initials', ({ user, initials }) => expect(initialsOf(user)).toBe(initials));

  test.each([
    { user: undefined, color: 'bg-primary/20 text-primary' },
    { user: { id: 'abc' }, color: 'bg-rose-500/20 text-rose-600' },
    { user: { id: 'zzzzzzzz' }, color: 'bg-emerald-500/20 text-emerald-600' },
  ])('$color', ({ user, color }) => expect(avatarColor(user)).toBe(color));
});

// `solid` brings a matching text colour and may change the shade: `bg-purple-600` becomes 500
// there but stays 600 as a background.
test.each([
  { value: undefined, solid: 'bg-primary text-on-primary', background: 'fallback' },
  { value: 'blue', solid: 'bg-blue-500 text-white', background: 'bg-blue-500' },
  { value: 'bg-red-500 text-white', solid: 'bg-red-500 text-white', background: 'bg-red-500' },
  { value: 'bg-purple-600', solid: 'bg-purple-500 text-white', background: 'bg-purple-600' },
  { value: 'bg-error', solid: 'bg-error text-on-error', background: 'bg-error' },
  {
    value: 'bg-surface-container-high text-primary',
    solid: 'bg-gray-500 text-white',
    background: 'bg-surface-container-high',
  },
  { value: 'gray', solid: 'bg-gray-500 text-white', background: 'fallback' },
  { value: 'black', solid: 'bg-primary text-on-primary', background: 'fallback' },
  { value: 'text-red-500', solid: 'bg-primary text-on-primary', background: 'fallback' },
])('the stored colour $value', ({ value, solid, background }) => {
  expect(resolveColorStyle(value).solid).toBe(solid);
  expect(resolveColorBackground(value, 'fallback')).toBe(background);
});

// Hour 0 reads as 12 AM and hour 12 stays 12 PM; text without a time comes back unchanged.
test.each([
  ['07:00', '07:00 AM'],
  ['00:30', '12:30 AM'],
  ['12:00', '12:00 PM'],
  ['18:00', '06:00 PM'],
  ['7', '07:00 AM'],
  ['soon', 'soon'],
])('the clock time %s reads %s', (time, text) => expect(clockText(time)).toBe(text));

// Dragging left goes forward. A short drag counts if it is fast enough, but in the last row the
// long distance outweighs a speed in the opposite direction.
test.each([
  { distance: -60, speed: 0, weeks: 1 },
  { distance: 40, speed: 100, weeks: 0 },
  { distance: 10, speed: 400, weeks: -1 },
  { distance: 60, speed: 0, weeks: -1 },
  { distance: -60, speed: 400, weeks: 1 },
])('a drag of $distance px at $speed px/s moves $weeks weeks', ({ distance, speed, weeks }) => {
  expect(weekStep(distance, speed)).toBe(weeks);
});

test('days are counted on the calendar, over months and changes of the clock', () => {
  // Month 0 is January. Ninety days on is 1 May, where adding 90 times 24 hours would give 13:30
  // in a zone that has moved its clocks forward.
  const noon = new Date(2026, 0, 31, 12, 30);
  expect(toDayKey(addDays(noon, 7))).toBe('2026-02-07');
  expect(addDays(noon, 90).getHours()).toBe(12);
});

// Shares are held between 0 and 1, so 1.2 fills 100 % and not 120.
test.each([
  { share: -1, percent: 0, color: 'bg-primary' },
  { share: 0, percent: 0, color: 'bg-primary' },
  { share: 0.5, percent: 50, color: 'bg-yellow-500' },
  { share: 1.2, percent: 100, color: 'bg-green-500' },
])('a progress of $share fills $percent %', ({ share, ...progress }) => {
  expect(markOf('2026-01-01', { dateProgress: { '2026-01-01': share } }).progress).toEqual(
    progress,
  );
});
