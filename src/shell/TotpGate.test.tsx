// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import type { Session } from '@supabase/supabase-js';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useOfflineStore } from '@/core/offline';
import { refuse, signInAs } from '@/core/testing/tables';
import { TranslationProvider } from '@/core/texts';
import { askAhead } from '@/core/totp/secondFactor';
import { rememberVerified } from '@/core/totp/verifiedSession';
import { TotpGate } from './TotpGate';

/**
 * The gate reads nothing of a session but `user.id`, hence the cast.
 */
const session = { user: { id: 'ana' } } as Session;

/** The server's response to the question whether the session has passed its second factor. */
let isVerified: () => Response;
/**
 * The account's second factors: one row means that it has one, an empty list that it has none and
 * the pages may open.
 */
let factors: () => Response;

// Clears what the device remembers, so that no test starts out as passed because of an earlier
// one. `isVerified` isn't reset here; each test sets its own before it renders. Requests to other
// addresses fail as `fetch` does without a network.
beforeEach(() => {
  localStorage.clear();
  signInAs('ana');
  useOfflineStore.setState({ online: true });
  factors = () => Response.json([{ user_id: 'ana' }]);
  vi.stubGlobal('fetch', async (input: RequestInfo | URL) => {
    const address = String(input);
    if (address.includes('/app_user_totp')) return factors();
    if (address.includes('/totp_session_verified')) return isVerified();
    throw new TypeError('Failed to fetch');
  });
});
afterEach(cleanup);

const open = () => render(<TotpGate session={session}>pages</TotpGate>, { wrapper: MemoryRouter });
// The challenge is a part of its own, and a busy machine takes its time to load it.
const challenge = () => screen.findByPlaceholderText('000000', {}, { timeout: 4000 });

// With nothing remembered on the device, an error 500 counts like a plain no. The opposite case,
// where the device remembers a pass, is tested further down.
test('a session that has not passed, or of which nobody can say, is asked for the code', async () => {
  isVerified = () => Response.json(false);
  open();
  await challenge();
  cleanup();
  isVerified = () => Response.json({ message: 'broken' }, { status: 500 });
  open();
  await challenge();
  expect(screen.queryByText('pages')).toBeNull();
});

test('nobody is asked for a code before it is known that the account has a second factor', async () => {
  isVerified = () => Response.json(false);
  factors = () => refuse(429);
  open();
  const retry = await screen.findByRole('button');
  expect(screen.queryByText('pages')).toBeNull();
  factors = () => Response.json([]);
  // The retry raises `tries`, which starts the gate's effect anew instead of waiting 12 seconds
  // for the next question.
  fireEvent.click(retry);
  await screen.findByText('pages');
});

// Verifying the code runs into the stub's `TypeError`. The provider is there because this test
// compares a translated text.
test('a lost connection is not taken for a wrong code', async () => {
  isVerified = () => Response.json(false);
  render(
    <TranslationProvider>
      <TotpGate session={session}>pages</TotpGate>
    </TranslationProvider>,
    { wrapper: MemoryRouter },
  );
  const field = await challenge();
  fireEvent.change(field, { target: { value: '123456' } });
  fireEvent.submit(field);
  await screen.findByText('Problema de red. Revisa tu conexión a internet.');
  // The error is thrown before the form gets to empty the field, so the user can send the same
  // code again.
  expect(field).toHaveProperty('value', '123456');
});

test('a valid code opens the pages though the device can’t be remembered', async () => {
  isVerified = () => Response.json(false);
  // Taken before it is replaced, so that the other requests still reach the stub of `beforeEach`.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (input: RequestInfo | URL) => {
    const address = String(input);
    if (address.includes('/verify_totp_challenge')) return Response.json({ valid: true });
    // This promise never settles, so only the form's limit of 2000 ms can end the wait for it. The
    // search for the pages below allows 4000 ms.
    return address.includes('/trust_device') ? new Promise(() => {}) : fetch(input);
  });
  open();
  const field = await challenge();
  fireEvent.change(field, { target: { value: '123456' } });
  fireEvent.click(screen.getByRole('checkbox'));
  fireEvent.submit(field);
  await screen.findByText('pages', {}, { timeout: 4000 });
});

test('without a connection nothing opens for a session that never passed here', async () => {
  isVerified = () => Response.json(false);
  useOfflineStore.setState({ online: false });
  open();
  await screen.findByRole('button');
  expect(screen.queryByText('pages')).toBeNull();
  // `online` is a dependency of the gate's effect, so the change alone makes it ask; nobody
  // presses the button.
  act(() => useOfflineStore.setState({ online: true }));
  await challenge();
});

// Being offline keeps the standing at `presumed`. Back online, the server's `false` outweighs what
// the device remembers.
test('without a connection the pages stay for one that did, until it returns', async () => {
  rememberVerified();
  isVerified = () => Response.json(false);
  useOfflineStore.setState({ online: false });
  open();
  await screen.findByText('pages');
  act(() => useOfflineStore.setState({ online: true }));
  await challenge();
});

test('a session that passed before shows the pages at once, but not if it no longer holds', async () => {
  rememberVerified();
  const broken = vi.fn(() => Response.json({ message: 'broken' }, { status: 500 }));
  isVerified = broken;
  open();
  // `getByText` doesn't wait: the pages must be there in the very first render, before any answer.
  screen.getByText('pages');
  // The gate waits 100 ms for the browser to paint before it asks, so the call can't be expected
  // right away.
  await vi.waitFor(() => expect(broken).toHaveBeenCalled());
  // Lets the gate deal with the error, so that the next line shows that the pages outlast it.
  await act(async () => {});
  screen.getByText('pages');
  cleanup();
  isVerified = () => Response.json(false);
  open();
  screen.getByText('pages');
  await challenge();
});

test('a new session of the same account is asked at once, though the last question just failed', async () => {
  rememberVerified();
  const broken = vi.fn(() => Response.json({ message: 'broken' }, { status: 500 }));
  isVerified = broken;
  const { rerender } = open();
  await vi.waitFor(() => expect(broken).toHaveBeenCalled());
  await act(async () => {});
  isVerified = () => Response.json(false);
  signInAs('ana', { session_id: 'next' });
  // A rerender keeps the gate's state and its pending timer, which a new `open()` would not. The
  // challenge has to come within 4 seconds, well before that timer's 12 are over.
  rerender(<TotpGate session={{ ...session }}>pages</TotpGate>);
  await challenge();
});

test('what was asked ahead is taken once, and for the same session only', async () => {
  isVerified = () => Response.json(false);
  const none = vi.fn(() => Response.json([]));
  const some = factors;
  // Asks ahead while the account seems to have no second factor, then puts the factor back.
  // Whoever sees the pages has therefore used the early answer, and whoever sees the challenge has
  // asked anew.
  const ask = async () => {
    factors = none;
    askAhead();
    await vi.waitFor(() => expect(none).toHaveBeenCalled());
    // Otherwise the second round would be content with the call of the first.
    none.mockClear();
    factors = some;
  };
  await ask();
  open();
  await screen.findByText('pages');
  cleanup();
  // The first opening noted the session as passed; with that note left, the pages would show at
  // once.
  localStorage.removeItem('totp_verified_session');
  open();
  await challenge();
  cleanup();
  await ask();
  signInAs('ana', { session_id: 'next' });
  open();
  await challenge();
});

test('a code given in another tab opens this one too', async () => {
  isVerified = () => Response.json(false);
  open();
  await challenge();
  localStorage.setItem('totp_verified_session', 'ana');
  // Browsers send this event only to the other tabs, so the test has to dispatch it itself.
  act(() => void window.dispatchEvent(new StorageEvent('storage')));
  await screen.findByText('pages');
});
