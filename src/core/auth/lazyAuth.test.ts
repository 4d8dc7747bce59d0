// @vitest-environment jsdom
import type { Session } from '@supabase/supabase-js';
import { expect, test, vi } from 'vitest';
import { readLocalJson } from '../platform/localValues';
import { loseConnection, signInAs } from '../testing/tables';
import { createAuthClient } from './lazyAuth';
import { getCurrentUserId, SESSION_KEY } from './session';

test('a session that turns out to be over at the start is told as a sign-out', async () => {
  vi.useFakeTimers({ now: Date.now() - 86_400_000, toFake: ['Date'] });
  signInAs('ana');
  vi.useRealTimers();
  const client = createAuthClient({
    url: 'https://x.example/auth/v1',
    storageKey: SESSION_KEY,
    fetch: async () => Response.json({ error_code: 'refresh_token_not_found' }, { status: 400 }),
  });

  const events: string[] = [];
  client.onAuthStateChange((event) => void events.push(event));
  expect((await client.getSession()).data.session).toBeNull();
  expect(events).toContain('SIGNED_OUT');
});

const unknown = () => Response.json({ error_code: 'session_not_found' }, { status: 403 });

const known = () => Response.json({ id: 'bea' });

test.each([
  ['leaves the address', '/', 'navigate', '', 'bea', known],
  [
    'leaves its owner’s address without a connection',
    '/',
    'navigate',
    '#email',
    'ana',
    loseConnection,
  ],
  ['takes nobody’s place when Back leads to it', '/', 'back_forward', '#email', 'ana', known],
  [
    'stays for a new password',
    '/reset-password',
    'navigate',
    '#access_token',
    'ana',
    loseConnection,
  ],
  [
    'is over when Back leads to its form',
    '/reset-password',
    'back_forward',
    '#error_code',
    'ana',
    known,
  ],
  ['ends nobody else’s when it is over', '/', 'navigate', '#error_code', 'ana', unknown],
])('the session of a mailed link %s', async (_case, path, type, left, user, answer) => {
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ type } as never]);
  signInAs('bea');
  const { access_token } = readLocalJson(SESSION_KEY) as Session;
  signInAs('ana');
  history.replaceState(null, '', `${path}#access_token=${access_token}&refresh_token=b`);
  const client = createAuthClient({
    url: 'https://x.example/auth/v1',
    storageKey: SESSION_KEY,
    fetch: async () => answer(),
  });
  const events: string[] = [];
  client.onAuthStateChange((event) => void events.push(event));
  await client.getSession();
  expect(location.hash.split('=')[0]).toBe(left);
  expect(getCurrentUserId()).toBe(user);
  expect(events).not.toContain('SIGNED_OUT');
});
