// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { signInAs } from '../testing/tables';
import { createAuthClient } from './lazyAuth';
import { SESSION_KEY } from './session';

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

test.each([
  ['leaves the address', '', () => Response.json({ id: 'ana' })],
  [
    'stays for a reload without a connection',
    '#access_token',
    () => Promise.reject(new TypeError()),
  ],
])('the session of a mailed link %s', async (_case, left, answer) => {
  const session = 'refresh_token=b&token_type=bearer&expires_in=3600';
  history.replaceState(null, '', `/email-confirmed#access_token=a&${session}`);
  const client = createAuthClient({
    url: 'https://x.example/auth/v1',
    storageKey: SESSION_KEY,
    fetch: async () => answer(),
  });
  await client.getSession();
  expect(location.hash.split('=')[0]).toBe(left);
});
