// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { MemoryRouter, Route, Routes } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { usePreferencesStore } from '@/core/preferences';
import { type Change, withChanges } from '@/core/preferences/changes';
import { serveTables, signInAs, type TableCall } from '@/core/testing/tables';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { moduleCards } from './modules';
import Onboarding from './Onboarding';

/**
 * Filled by the fake tables during each test, and read by saved.
 */
let calls: TableCall[];

// Preferences are fetched before rendering, so the wizard starts from a store that already says it
// isn't finished. The socket is replaced by an empty class, so no live connection is opened.
beforeEach(async () => {
  localStorage.clear();
  vi.stubGlobal('WebSocket', class {});
  signInAs('ana');
  calls = serveTables({
    // The stored theme is dark while the wizard starts out light, so the tests can tell the
    // preview from what is stored.
    app_user_preferences: ({ method }) =>
      method === 'GET'
        ? [{ preferences: { theme: 'dark', hasCompletedOnboarding: false } }]
        : [{ id: 'row' }],
    app_modules: () => [{ id: 'projects', name: 'Proyectos', is_active: false }],
  });
  await Promise.all([loadTexts('es', 'onboarding'), loadTexts('es', 'dashboard')]);
  await usePreferencesStore.getState().fetchPreferences('ana');
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <MemoryRouter initialEntries={['/onboarding']}>
          <Routes>
            <Route path="/onboarding" element={<Onboarding />} />
            <Route path="/dashboard" element="Inicio" />
          </Routes>
        </MemoryRouter>
      </TranslationProvider>
    </QueryClientProvider>,
  );
});
afterEach(cleanup);

/**
 * Finds a button by its accessible name and throws if there is none, so each press also checks
 * that the step is on screen.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
/**
 * Takes the last PATCH and applies its changes to an empty object, which leaves just the values
 * that were written. It throws if nothing was saved.
 */
function saved() {
  const body = calls.findLast(({ method }) => method === 'PATCH')?.body as { changes: Change[] };
  return { preferences: withChanges({}, body.changes) };
}
const isDark = () => document.documentElement.classList.contains('dark');

// Skipping saves the wizard's current state, not the stored one: the theme becomes light although
// dark was stored, and the modules include projects although it is switched off.
test('skipping at once keeps the light theme and every module', async () => {
  press('Saltar');
  await screen.findByText('Inicio');
  expect(saved()).toMatchObject({
    preferences: {
      hasCompletedOnboarding: true,
      theme: 'light',
      dashboard_modules: moduleCards.map(({ id }) => id),
    },
  });
});

test('the look follows the choice, also when the stored one is read again', async () => {
  expect(isDark()).toBe(false);
  // As whenever the page comes back to the front.
  await act(() => usePreferencesStore.getState().fetchPreferences('ana'));
  // Fetching brings the dark theme back into the store, and the preview has to win over it again.
  expect(isDark()).toBe(false);
  // Unmounting ends the preview, so the stored dark theme shows.
  cleanup();
  expect(isDark()).toBe(true);
});

test('a module that staff switched off is not offered, but stays chosen', async () => {
  // The dot with this name jumps to the last slide, so the two presses after it lead through the
  // theme step to the modules.
  press('Progreso y Metas');
  press('Siguiente');
  press('Siguiente');
  // The pressed button is gone; a screen reader goes on with the step's name.
  expect(document.activeElement?.textContent).toBe('¿Por dónde empezamos?');
  // The card is there at first and goes once the module rows have arrived.
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Proyectos' })).toBeNull());
  // Collected before the first click, so the list doesn't shrink while the loop unpresses the
  // cards. What stays chosen is projects, which had no card to click.
  for (const card of screen.getAllByRole('button', { pressed: true })) fireEvent.click(card);
  press('Saltar');
  await screen.findByText('Inicio');
  expect(saved()).toMatchObject({ preferences: { dashboard_modules: ['projects'] } });
});
