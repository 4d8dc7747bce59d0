/*
 * Fixes when a stored value counts as the one sent: a number matches its text and equal instants
 * match, but two texts of digits must agree in every character.
 */
import { expect, test } from 'vitest';
import { isSame } from './sameValues';

test.each([
  [true, 1.5, '1.50'],
  [true, '1.50', 1.5],
  [true, '2026-01-02T08:00:00+00:00', '2026-01-02T08:00:00.000Z'],
  [true, { a: 1, b: [null, '2'] }, { b: [null, '2'], a: 1, c: undefined }],
  [false, '0101', '101'],
  [false, '1.50', '1.5'],
  [false, ' ', ''],
  [false, 0, ''],
  [false, null, 0],
  [false, '2026-01-02 (Ana)', '2026-01-02 (Eva)'],
])('%s: %j is what %j was stored as', (isStored, stored, sent) => {
  expect(isSame(stored, sent)).toBe(isStored);
});
