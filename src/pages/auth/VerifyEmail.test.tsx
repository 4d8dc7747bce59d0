// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { db } from '@/core/data/database';
import { loadTexts, TranslationProvider } from '@/core/texts';
import VerifyEmail from './VerifyEmail';

// The texts are loaded while the clock is still real, so that loading can't wait on a timer that
// nobody advances.
beforeEach(async () => {
  await loadTexts('es', 'auth');
  vi.useFakeTimers();
});
// Unmounting comes first, so the component's timers are cleared on the same fake clock that set
// them.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Looked up anew each time, and it throws if there is more than one button on the page.
 */
const button = () => screen.getByRole('button');
/**
 * Moves the fake clock inside act, so promises settle and React renders before the next check.
 * Zero milliseconds is enough to let an answered request finish.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('the mail can be sent again once a minute, a failed try at once', async () => {
  const resend = vi.spyOn(db.auth, 'resend');
  // Queues the answer for one call: with a message the service reports an error, without one it
  // succeeds.
  const answer = (message?: string) =>
    resend.mockResolvedValueOnce({ data: {}, error: message ? { message } : null } as never);
  render(
    <TranslationProvider>
      <MemoryRouter initialEntries={[{ pathname: '/', state: { email: 'ana@example.org' } }]}>
        <VerifyEmail />
      </MemoryRouter>
    </TranslationProvider>,
  );
  expect(button().textContent).toBe('Espera 60s para reenviar');
  await pass(1000);
  expect(button().textContent).toBe('Espera 59s para reenviar');

  // In the background a phone stops the timers, but not the time.
  vi.setSystemTime(Date.now() + 300_000);
  // Setting the time fires no timer, so one more tick is needed for the countdown to notice that
  // its 59 seconds are long past.
  await pass(1000);
  expect(button().textContent).toBe('Volver a enviar');

  answer('over the limit');
  fireEvent.click(button());
  await pass(0);
  expect(screen.getByRole('alert').textContent).toBe('Error al reenviar el correo.');
  // The second click works without waiting, since the failed try started no new countdown.
  answer();
  fireEvent.click(button());
  await pass(0);
  expect(screen.queryByRole('alert')).toBeNull();
  expect(screen.getByRole('status').textContent).toContain('reenviado exitosamente');
  expect(button().textContent).toBe('Espera 60s para reenviar');
  // The address came in through the router state, as it does after signing up.
  expect(resend.mock.lastCall?.[0]).toMatchObject({ type: 'signup', email: 'ana@example.org' });
});
