// @vitest-environment jsdom
import type { Session } from '@supabase/supabase-js';
import { expect, test, vi } from 'vitest';
import { readLocalJson } from '../device/localValues';
import { loseConnection, signInAs } from '../testing/tables';
import { createAuthClient } from './lazyAuth';
import { getCurrentUserId, SESSION_KEY } from './session';

/**
 * Every request of the client gets `answer`, whatever its address. `events` goes on filling after
 * the return, so the tests read it late.
 */
function start(answer: () => Response | Promise<Response>) {
  const client = createAuthClient({
    url: 'https://x.example/auth/v1',
    storageKey: SESSION_KEY,
    fetch: async () => answer(),
  });
  const events: string[] = [];
  client.onAuthStateChange((event) => void events.push(event));
  return { client, events };
}

test('a session that turns out to be over at the start is told as a sign-out', async () => {
  // Sets the clock back by 24 hours while the session is written, so that it is a day old once
  // real time returns. Only Date is faked, so timers go on running.
  vi.useFakeTimers({ now: Date.now() - 86_400_000, toFake: ['Date'] });
  signInAs('ana');
  vi.useRealTimers();
  const { client, events } = start(() =>
    Response.json({ error_code: 'refresh_token_not_found' }, { status: 400 }),
  );
  expect((await client.getSession()).data.session).toBeNull();
  expect(events).toContain('SIGNED_OUT');
});

const unknown = () => Response.json({ error_code: 'session_not_found' }, { status: 403 });

/**
 * The link's token is bea's in every case below, hence her id.
 */
const known = () => Response.json({ id: 'bea' });

const CONFIRMED = '/email-confirmed';
const RESET = '/reset-password';

test.each([
  // Who is signed in, how the page was opened, then what stays in the address and who is signed in.
  ['opens for a visitor', CONFIRMED, '', 'navigate', known, '', 'bea'],
  ['opens for its owner', CONFIRMED, 'bea', 'navigate', known, '', 'bea'],
  [
    'leaves its owner’s address to the sign-in form',
    CONFIRMED,
    'ana',
    'navigate',
    known,
    '#email',
    'ana',
  ],
  ['waits for consent to set a password', RESET, 'ana', 'navigate', known, '#access_token', 'ana'],
  ['counts on no other page', '/dashboard', '', 'navigate', known, '#access_token', 'anon'],
  [
    'leaves its owner’s address without a connection',
    CONFIRMED,
    '',
    'navigate',
    loseConnection,
    '#email',
    'anon',
  ],
  ['stays for a new password', RESET, '', 'navigate', loseConnection, '#access_token', 'anon'],
  [
    'takes nobody’s place when Back leads to it',
    CONFIRMED,
    '',
    'back_forward',
    known,
    '#email',
    'anon',
  ],
  [
    'is over when Back leads to its form',
    RESET,
    'ana',
    'back_forward',
    known,
    '#error_code',
    'ana',
  ],
  [
    'is refused where only a mail’s link counts',
    RESET,
    '',
    'navigate',
    known,
    '#error_code',
    'anon',
    'password',
  ],
  ['ends no other when it is over', CONFIRMED, 'bea', 'navigate', unknown, '#error_code', 'bea'],
])(
  'the session of a mailed link %s',
  async (_case, path, here, type, answer, left, user, method = 'otp') => {
    // Stands in for how the page was opened: `back_forward` is a return by Back, `navigate` a
    // fresh visit.
    vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ type } as never]);
    // bea is signed in just to obtain a token of hers with `method` in its claims. Clearing the
    // storage then leaves her signed out, with the token in the link only.
    signInAs('bea', { amr: [{ method }] });
    const { access_token } = readLocalJson(SESSION_KEY) as Session;
    localStorage.clear();
    // Its owner's device has an older session.
    if (here) signInAs(here, { session_id: 'older' });
    history.replaceState(null, '', `${path}#access_token=${access_token}&refresh_token=b`);
    const { client, events } = start(answer);
    await client.getSession();
    // Compares just the name of the first parameter: `#access_token=x&refresh_token=b` gives
    // `#access_token`, and an address without a fragment gives an empty text.
    expect(location.hash.split('=')[0]).toBe(left);
    expect(getCurrentUserId()).toBe(user);
    // Whatever becomes of the link, no listener may take it for a sign-out.
    expect(events).not.toContain('SIGNED_OUT');
  },
);

test('an expired token with the user’s id, which anybody can write, brings no other session', async () => {
  // `exp` counts in seconds, so 1 is long past. This sign-in only yields the expired token; the
  // second one gives ana the session that the link must leave alone.
  signInAs('ana', { exp: 1 });
  const { access_token } = readLocalJson(SESSION_KEY) as Session;
  signInAs('ana');
  history.replaceState(null, '', `${CONFIRMED}#access_token=${access_token}&refresh_token=b`);
  const renew = vi.fn(known);
  await start(renew).client.getSession();
  expect(renew).not.toHaveBeenCalled();
});

test('a visitor’s page hears of sign-ins and sign-outs although the client was lost at first', async () => {
  localStorage.clear();
  history.replaceState(null, '', '/login');
  // `doMock` isn't hoisted, so it counts for imports from here on: loading the sign-in client
  // fails until `doUnmock`.
  vi.doMock('./signInClient', () => {
    throw new Error('Failed to fetch dynamically imported module');
  });
  const { client, events } = start(() => Response.json({}));
  signInAs('ana');
  // Browsers send `storage` only to other windows than the one that wrote, so the test sends it
  // itself, as if ana had signed in in another tab.
  window.dispatchEvent(new StorageEvent('storage', { key: SESSION_KEY }));
  await vi.waitFor(() => expect(events).toEqual(['SIGNED_IN']));
  // Started while the client can't be loaded, and still pending when the second listener is added.
  // It must reject, yet both listeners must hear of the sign-out below.
  const fetching = client.getUser();
  const later: string[] = [];
  client.onAuthStateChange((event) => void later.push(event));
  await expect(fetching).rejects.toThrow();

  vi.doUnmock('./signInClient');
  // The failed load must not be final: with the module back, this call has to succeed.
  await client.signOut({ scope: 'local' });
  expect([events.at(-1), later.at(-1)]).toEqual(['SIGNED_OUT', 'SIGNED_OUT']);
});
