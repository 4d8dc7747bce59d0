/*
 * Tables of inputs and expected results for the pure helpers for times, days, sizes, file
 * extensions and searching. No case depends on another.
 */
import { expect, test } from 'vitest';
import { daysBetween, minuteOfDay } from './dates';
import { finderOf, formatFileSize, searchPattern } from './formats';
import { extensionOf } from './platform/files';

test.each([
  ['18:30:00', 1110],
  ['6:30 PM', 1110],
  ['12:05 AM', 5],
  ['12:05 p. m.', 725],
  ['All Day', undefined],
])('%s is minute %s of the day', (time, minute) => {
  expect(minuteOfDay(time)).toBe(minute);
});

test('days are counted between midnights, whatever the hours', () => {
  expect(daysBetween(new Date(2026, 2, 1, 23, 59), new Date(2026, 3, 1, 0, 1))).toBe(31);
  // Two minutes apart, yet a midnight lies between them and the second day is the earlier one,
  // hence -1.
  expect(daysBetween(new Date(2026, 0, 1, 0, 1), new Date(2025, 11, 31, 23, 59))).toBe(-1);
});

test.each([
  [null, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [1024 ** 2, '1 MB'],
  [1024 ** 4, '1024 GB'],
])('%s bytes are %s', (bytes, text) => {
  // 1024 ** 4 would be step 4, but the units end at step 3, so it stays 1024 GB.
  expect(formatFileSize(bytes)).toBe(text);
});

test.each([
  [{ name: 'Foto.final.PNG' }, 'png'],
  [{ name: 'Guía final', type: 'application/pdf' }, 'pdf'],
  [{ name: 'a./../b', type: 'image/jpeg' }, 'jpg'],
  [{ name: 'a.ñ', type: 'application/octet-stream' }, 'bin'],
])('%j is stored as .%s', (file, extension) => {
  expect(extensionOf(file)).toBe(extension);
});

test.each([
  ['fisica', 'Educación FÍSICA', true],
  ['Droguería', 'drogueria', true],
  ['nandu', 'n\u0303andu\u0301', true],
  ['', null, true],
  ['a', null, false],
  ['fisico', 'Física', false],
])('%j is found in %j: %s', (typed, text, isFound) => {
  expect(finderOf(typed)(null, text)).toBe(isFound);
});

test('a long title is searched for whole, and a very long one never ends within an escaped letter', () => {
  const title =
    'Introducción a la economía política de América Latina (2.ª edición), primera parte';
  // The pattern is built from lower-case text, so it needs the `i` flag to find capitals.
  const finds = (typed: string, text: string) => new RegExp(searchPattern(typed), 'i').test(text);
  expect(finds(title, title.toUpperCase())).toBe(true);
  expect(finds(title, title.replace('primera', 'segunda'))).toBe(false);
  // An escaped bracket takes two characters, so 80 of them fill the 160 exactly. With `b` in
  // front, 79 make 159 and the next would pass the limit. `á` becomes a dot.
  for (const endless of ['('.repeat(500), `b${'('.repeat(500)}`, 'á'.repeat(500)]) {
    expect(searchPattern(endless).length).toBeLessThanOrEqual(160);
    expect(finds(endless, endless)).toBe(true);
  }
});
