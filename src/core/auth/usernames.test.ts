/*
 * Checks the username rules against tables of typed names and of dates, without a database.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getUsernameChangeCooldown, sanitizeUsername, validateUsername } from './usernameRules';

// A clock left standing would carry over into the tests that follow.
afterEach(() => vi.useRealTimers());

test.each([
  ['@@ana perez', 'anaperez', null],
  ['ana.perez', 'anaperez', null],
  ['Añá_1', 'A_1', null],
  ['admin1', 'admin1', null],
  ['x'.repeat(40), 'x'.repeat(30), null],
  ['ADMIN', 'ADMIN', 'user.username.reserved'],
  ['!!!', '', 'user.username.short'],
  ['', '', 'user.username.empty'],
  [undefined, '', 'user.username.empty'],
])('%j becomes %j: %s', (typed, name, error) => {
  expect(sanitizeUsername(typed)).toBe(name);
  expect(validateUsername(typed)).toEqual({ isValid: error === null, error });
});

test.each([
  ['2026-05-01T00:00:00Z', 0],
  ['2026-05-01T00:00:00.001Z', 1],
  ['2026-05-30T12:00:00Z', 30],
  ['soon', 0],
  [null, 0],
])('a name changed at %s waits %i days', (lastChange, daysRemaining) => {
  // At this moment a change of 1 May, 00:00 is exactly 30 days old and waits no more; one made a
  // millisecond later has 1 ms left, which is rounded up to a day.
  vi.useFakeTimers({ now: new Date('2026-05-31T00:00:00Z') });
  expect(getUsernameChangeCooldown(lastChange)).toMatchObject({
    canChange: daysRemaining === 0,
    daysRemaining,
  });
});
