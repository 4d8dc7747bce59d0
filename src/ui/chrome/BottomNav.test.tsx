// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { usePreferencesStore } from '@/core/preferences';
import type { ModuleId } from '@/core/system/settings';
import { serveTables } from '@/core/testing/tables';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { BottomNav } from './BottomNav';
import { usePinnedModules } from './modules';

// The labels are compared in Spanish, so the texts have to be there before the bar renders.
// Returning the promise makes the runner wait.
beforeEach(() => loadTexts('es', 'dashboard'));
// Without clearing the queries, a test could get the role and modules that were cached for the one
// before.
afterEach(() => {
  cleanup();
  queryClient.clear();
});

/**
 * Sets up tables, role and pinned modules before rendering, so that the bar's first render already
 * has the pins.
 */
function openAt(path: string, role = 'owner') {
  serveTables({
    app_modules: () => [
      { id: 'finance', is_active: true },
      { id: 'calendar', is_active: false },
    ],
    app_user_roles: () => [{ roles: { name: role } }],
  });
  const { preferences } = usePreferencesStore.getState();
  // One module that is active, one that isn't, and one that the served tables don't know.
  const pinned = ['finance', 'calendar', 'gone' as ModuleId];
  usePreferencesStore.setState({
    userId: 'ana',
    preferences: { ...preferences, bottom_nav_modules: pinned as ModuleId[] },
  });
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <MemoryRouter initialEntries={[path]}>
          <BottomNav />
        </MemoryRouter>
      </TranslationProvider>
    </QueryClientProvider>,
  );
}

const labels = () => screen.getAllByRole('link').map((link) => link.textContent);

// The inactive calendar shows up for the beta tester only, the unknown pin for neither, and
// `Inicio` comes first without being pinned.
test.each([
  ['owner', ['Inicio', 'Finanzas']],
  ['beta_tester', ['Inicio', 'Finanzas', 'Calendario']],
])('%s sees %j', async (role, shown) => {
  openAt('/finance', role);
  // `labels` reads the page just once, so the served tables must have arrived by then.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(labels()).toEqual(shown);
  expect(screen.getByRole('link', { current: 'page' }).textContent).toBe('Finanzas');
});

// On `/settings` there is no central button, so nothing is sent.
test.each([
  ['/dashboard', 'dashboard-settings-clicked'],
  ['/settings/finance', 'fab-clicked'],
  ['/settings', undefined],
])('at %s the central button sends %s', (path, event) => {
  // Each case has its own array, so a listener still waiting from an earlier case can't add to
  // this one.
  const sent: string[] = [];
  const note = ({ type }: Event) => sent.push(type);
  for (const name of ['fab-clicked', 'dashboard-settings-clicked']) {
    window.addEventListener(name, note, { once: true });
  }
  openAt(path);
  // `queryAllByRole` gives an empty list where `getAllByRole` would throw, which the case without
  // a button needs.
  for (const button of screen.queryAllByRole('button')) fireEvent.click(button);
  expect(sent).toEqual(event ? [event] : []);
});

// The fourth module is dropped, and a bare text is stored as an empty list instead of being split
// or kept.
test('the bar keeps three modules, and none of what is no list', () => {
  const updatePreferences = vi.fn();
  // Replaces the store's action before the hook is rendered, so that the hook picks up the mock.
  usePreferencesStore.setState({ updatePreferences });
  const { updatePinnedModules } = renderHook(usePinnedModules).result.current;
  updatePinnedModules(['recipes', 'fitness', 'finance', 'calendar']);
  updatePinnedModules('recipes');
  expect(updatePreferences.mock.calls).toEqual([
    [{ bottom_nav_modules: ['recipes', 'fitness', 'finance'] }],
    [{ bottom_nav_modules: [] }],
  ]);
});
