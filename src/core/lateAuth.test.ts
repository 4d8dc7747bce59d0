// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import type { db } from './database';
import { AuthClient } from './lateAuth';
import { SESSION_KEY } from './session';
import { signInAs } from './testing/tables';

test('a session that turns out to be over at the start is told as a sign-out', async () => {
  // The clock stands a day back while the session is made, so that it has run out once real time
  // returns. Only `Date` is faked; timers keep running.
  vi.useFakeTimers({ now: Date.now() - 86_400_000, toFake: ['Date'] });
  signInAs('ana');
  vi.useRealTimers();
  const refuse = async () =>
    Response.json({ error_code: 'refresh_token_not_found' }, { status: 400 });
  const client = new AuthClient({
    url: 'https://x.example/auth/v1',
    storageKey: SESSION_KEY,
    fetch: refuse,
  }) as unknown as typeof db.auth;

  const events: string[] = [];
  client.onAuthStateChange((event) => void events.push(event));
  // The event comes only after the refused refresh, so the test waits for it.
  await vi.waitFor(() => expect(events).toContain('SIGNED_OUT'));
  expect((await client.getSession()).data.session).toBeNull();
});
