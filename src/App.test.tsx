// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { SESSION_KEY } from '@/core/auth/session';
import { loseConnection, refuse, serveTables, signInAs } from '@/core/testing/tables';

// These tests are about the gates, not about the page behind them.
vi.mock('@/pages/home/Dashboard', () => ({ default: () => <h1>Inicio</h1> }));

/**
 * One table row as the fake tables return it, with column names as keys.
 */
type Row = Record<string, unknown>;

/** The rows that the stand-in tables return; a test changes them to close a gate. */
let status: Row;
/**
 * Setting values by key; openApp turns each entry into a key and value row, so { maintenance_mode:
 * 'true' } becomes one row.
 */
let settings: Row;
let roles: string[];
let preferences: Row;
/**
 * While set, it answers the requests to all four tables in place of their rows. It is looked up on
 * each request, so a test can break or mend the service while the app is running.
 */
let fault: (() => Response) | undefined;

// A busy machine takes its time to read the whole application.
beforeAll(() => Promise.all([import('./App'), import('./pages/home/Dashboard')]), 60_000);
// The defaults describe an account that passes the gates: not suspended, terms version 1 accepted,
// onboarding done. Each test then changes only what it is about.
beforeEach(() => {
  localStorage.clear();
  history.replaceState(null, '', '/dashboard');
  // An empty class keeps the app from opening real sockets.
  vi.stubGlobal('WebSocket', class {});
  status = { is_suspended: false, accepted_terms_version: 1 };
  settings = {};
  roles = [];
  preferences = { hasCompletedOnboarding: true };
  fault = undefined;
});
afterEach(cleanup);

/**
 * Starts the app on a fresh set of modules and returns the query client it uses. Sign in and set
 * the rows or the fault first, because loading begins with the render.
 */
async function openApp() {
  // Module state such as the query client would otherwise leak from one test into the next. The
  // imports below must come after this call, so that they share the same new instances.
  vi.resetModules();
  serveTables({
    app_users: () => fault?.() ?? [status],
    app_user_roles: () => fault?.() ?? roles.map((name) => ({ roles: { name } })),
    app_system_settings: () =>
      fault?.() ?? Object.entries(settings).map(([key, value]) => ({ key, value })),
    app_user_preferences: () => fault?.() ?? [{ id: 'row', preferences }],
  });
  const { queryClient } = await import('@/core/data');
  const { configureOfflineSync } = await import('@/core/offline');
  const { TranslationProvider } = await import('@/core/texts');
  const { App } = await import('./App');
  // A failed query shows its error at once instead of after several delayed retries.
  queryClient.setDefaultOptions({ queries: { retry: false } });
  configureOfflineSync({ queryClient });
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <App />
      </TranslationProvider>
    </QueryClientProvider>,
  );
  return queryClient;
}

const heading = (name: string) => screen.findByRole('heading', { name }, { timeout: 20_000 });
/**
 * Version 3 is above the accepted version 1, so the terms count as outdated. The value is JSON in
 * a string.
 */
const legalDocs = { legal_docs: '{"version":3}' };

test.each([
  ['an ordinary user', {}, [], 'Inicio'],
  ['a suspended user', {}, [], 'Cuenta Suspendida'],
  ['newer terms', legalDocs, ['owner'], 'Términos y Condiciones Actualizados'],
  ['newer terms, for an admin', legalDocs, ['admin'], 'Inicio'],
  ['maintenance', { maintenance_mode: 'true' }, ['support'], '¡Estamos mejorando!'],
  ['maintenance, for a tester', { maintenance_mode: true }, ['beta_tester'], 'Modo Beta Activo'],
])('%s', async (who, given, names, title) => {
  signInAs('ana');
  status.is_suspended = who === 'a suspended user';
  settings = given;
  roles = names;
  await openApp();
  await heading(title);
  if (title === 'Modo Beta Activo') {
    await screen.findByText('Acceso de prueba anticipado activo', {}, { timeout: 20_000 });
  }
});

test('a service that refuses is not taken for a lost connection, and can be asked again', async () => {
  signInAs('ana');
  fault = () => refuse(400);
  await openApp();
  await heading('Error de conexión');
  fault = undefined;
  // The fault is lifted before the click, so the retry itself has to bring the page back.
  act(() => screen.getByRole('button', { name: 'Reintentar' }).click());
  await heading('Inicio');
});

test('one failed look at the account does not take the page away', async () => {
  signInAs('ana');
  const queryClient = await openApp();
  await heading('Inicio');
  fault = () => refuse(500);
  await act(() => queryClient.refetchQueries());
  // Proves that the refetch really failed; without it the heading below would show nothing.
  expect(queryClient.getQueryState(['user', 'ana'])?.status).toBe('error');
  await heading('Inicio');
});

test('without a connection the device shows what it holds, or says that it holds nothing', async () => {
  signInAs('ana');
  fault = loseConnection;
  // Failing requests alone leave navigator.onLine true in jsdom, so the getter is overridden as
  // well.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await openApp();
  await heading('Sin conexión');
});

test('a session ended elsewhere empties the cache, keeps a running workout, and says so', async () => {
  signInAs('ana');
  const queryClient = await openApp();
  await heading('Inicio');
  queryClient.setQueryData(['finance_accounts'], ['secret']);
  localStorage.setItem('active_workout_session_ana_2026-03-10', '{}');
  // Listening has to start before the sign-out, since an event that has been dispatched is not
  // repeated.
  const toast = new Promise<Event>((resolve) => {
    window.addEventListener('show-toast', resolve, { once: true });
  });

  const { db } = await import('@/core/data/database');
  await act(() => db.auth.signOut({ scope: 'local' }));
  expect(await toast).toMatchObject({
    detail: { message: 'Tu sesión fue cerrada en otro dispositivo', duration: 5000 },
  });
  expect(queryClient.getQueryData(['finance_accounts'])).toBeUndefined();
  expect(localStorage.getItem('active_workout_session_ana_2026-03-10')).toBe('{}');
});

test('an account that another tab has left is closed here, too', async () => {
  signInAs('ana');
  const queryClient = await openApp();
  await heading('Inicio');
  queryClient.setQueryData(['finance_accounts'], ['secret']);

  localStorage.removeItem(SESSION_KEY);
  // Browsers send storage events only to the other tabs, so the test dispatches the one this tab
  // would receive.
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: SESSION_KEY })));
  expect(queryClient.getQueryData(['finance_accounts'])).toBeUndefined();
  // The cache has to be empty right after the event, while the change of route may follow later.
  await vi.waitFor(() => expect(location.pathname).toBe('/login'));
});

test("a device that doesn't know the account takes over its language", async () => {
  signInAs('ana');
  preferences.language = 'en';
  await openApp();
  await heading('Inicio');
  await expect.poll(() => document.documentElement.lang, { timeout: 3000 }).toBe('en');
});
