import { describe, expect, test } from 'vitest';
import { addDays, toDayKey } from '@/core/dates';
import { formatAmount, parseAmount } from './amount';
import { avatarColor, initialsOf } from './avatar';
import { resolveColorBackground, resolveColorStyle } from './colors';
import { clockText } from './dates/clock';
import { markOf } from './dates/marks';
import { weekStep } from './dates/useWeekSwipe';

test.each([
  { text: '12,5', es: 12.5, en: 12.5 },
  { text: '12.5', es: 12.5, en: 12.5 },
  { text: '1.234,56', es: 1234.56, en: 1234.56 },
  { text: '1,234.56', es: 1234.56, en: 1234.56 },
  { text: '1.500', es: 1500, en: 1.5 },
  { text: '1,500', es: 1.5, en: 1500 },
  { text: '1.234.567', es: 1234567, en: 1234567 },
  { text: '0.125', es: 0.125, en: 0.125 },
  { text: '-3,', es: -3, en: -3 },
  { text: '.5', es: 0.5, en: 0.5 },
  { text: ' 1 000 ', es: 1000, en: 1000 },
  { text: '', es: null, en: null },
  { text: ',', es: null, en: null },
  { text: '12 euros', es: null, en: null },
])('the amount "$text" is $es in Spanish and $en in English', ({ text, es, en }) => {
  expect(parseAmount(text, 'es')).toBe(es);
  expect(parseAmount(text, 'en')).toBe(en);
});

test.each([0, 7, 1234, 12345.5, 0.05, -1500])('%s is read back as it was written', (amount) => {
  for (const language of ['es', 'en'] as const) {
    expect(parseAmount(formatAmount(amount, language), language)).toBe(amount);
  }
});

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

test.each([
  ['07:00', '07:00 AM'],
  ['00:30', '12:30 AM'],
  ['12:00', '12:00 PM'],
  ['18:00', '06:00 PM'],
  ['7', '07:00 AM'],
  ['soon', 'soon'],
])('the clock time %s reads %s', (time, text) => expect(clockText(time)).toBe(text));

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
  const noon = new Date(2026, 0, 31, 12, 30);
  expect(toDayKey(addDays(noon, 7))).toBe('2026-02-07');
  expect(addDays(noon, 90).getHours()).toBe(12);
});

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
