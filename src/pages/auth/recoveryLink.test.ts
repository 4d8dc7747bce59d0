// @vitest-environment jsdom
import type { Session } from '@supabase/supabase-js';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SESSION_KEY } from '@/core/auth/session';
import { db } from '@/core/data/database';
import { readLocalJson } from '@/core/device/localValues';
import { signInAs } from '@/core/testing/tables';
import { isLinkGood, isSessionLost, takeLinkSession } from './recoveryLink';

// `isLinkGood` may wait before its second look, so the tests move the clock by hand. The `void`
// keeps the hook from returning the `vi` object.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
});

// The first three rows are turned down by the address alone. The last one has nothing to judge by,
// so it is false only after the second look has found no session either.
test.each([
  ['reported as expired', '', '#error=access_denied&error_code=otp_expired', false],
  ['reported as failed', '?error_description=no', '', false],
  ['marked as expired', '?expired=true', '#access_token=x', false],
  ['without anything', '', '', false],
])('a link %s', async (_, search, hash, good) => {
  const answer = isLinkGood({ search, hash });
  await vi.advanceTimersByTimeAsync(1200);
  expect(await answer).toBe(good);
});

// The session begins at 1000 ms, after the first look has failed, and the next 200 ms reach the
// second look at 1200 ms. The password row shows that being signed in isn't enough: the session
// must come from a mail.
test.each([
  ['a link opened', ['otp'], true],
  ['a hosted link opened', [{ method: 'otp', timestamp: 1 }], true],
  ['a password opened', ['password'], false],
])('a session that %s, also one that comes late', async (_, amr, good) => {
  const answer = isLinkGood({ search: '', hash: '' });
  await vi.advanceTimersByTimeAsync(1000);
  signInAs('ana', { amr });
  await vi.advanceTimersByTimeAsync(200);
  expect(await answer).toBe(good);
});

// Both calls start before either has its answer, so the second must find the promise of the first
// in the map. The link names no type, which is why `recovery` is expected.
test('a token is used once, however often its page is rendered', async () => {
  const verify = vi
    .spyOn(db.auth, 'verifyOtp')
    .mockResolvedValue({ data: { user: null, session: null }, error: null });
  const link = { search: '?token_hash=abc', hash: '' };
  expect(await Promise.all([isLinkGood(link), isLinkGood(link)])).toEqual([true, true]);
  expect(verify.mock.calls).toEqual([[{ token_hash: 'abc', type: 'recovery' }]]);
});

// The first call takes the tokens out of the address, so the second finds nothing to open and
// `setSession` is still called once.
test('a session that stayed in the address is opened once', async () => {
  const take = vi
    .spyOn(db.auth, 'setSession')
    .mockResolvedValue({ data: { user: null, session: null }, error: null });
  vi.spyOn(db.auth, 'getSession').mockResolvedValue({ data: { session: null }, error: null });
  signInAs('ana', { amr: ['otp'] });
  const { access_token } = readLocalJson(SESSION_KEY) as Session;
  const tokens = { access_token, refresh_token: 'b' };
  history.replaceState(null, '', `/reset-password#${new URLSearchParams(tokens)}&type=recovery`);
  await takeLinkSession();
  await takeLinkSession();
  expect(take.mock.calls).toEqual([[tokens]]);
  expect(location.hash).toBe('');
});

// The last message is about the password itself and contains none of the words looked for, so a
// new link wouldn't help.
test('only refusals about the session ask for a new link', () => {
  expect(isSessionLost('Auth session missing!')).toBe(true);
  expect(isSessionLost('Password update requires reauthentication')).toBe(true);
  expect(isSessionLost('New password should be different from the old password.')).toBe(false);
});
