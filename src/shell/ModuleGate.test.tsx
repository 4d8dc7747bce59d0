// @vitest-environment jsdom
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, render, screen } from '@testing-library/react';
import { MemoryRouter, Route, Routes } from 'react-router';
import { afterEach, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { serveTables, signInAs } from '@/core/testing/tables';
import { TranslationProvider } from '@/core/texts';
import { ModuleGate } from './ModuleGate';
import { StaffRouteGuard } from './StaffRouteGuard';

// The query client is shared by all cases. Without clearing it, the roles cached for one case
// could answer for the next. The page is unmounted first, so that no mounted component watches the
// cache while it is emptied.
afterEach(() => {
  cleanup();
  queryClient.clear();
});

function open(path: string, role: string) {
  // An empty class stands in for the browser's WebSocket, so nothing here can open a real
  // connection.
  vi.stubGlobal('WebSocket', class {});
  signInAs('ana');
  serveTables({
    // The value is the string 'off', not a boolean, and the first case relies on it counting as
    // closed.
    app_modules: () => [{ id: 'finance', name: 'Finanzas', is_active: 'off' }],
    app_user_roles: () => [{ roles: { name: role } }],
  });
  const page = (name: string) => <h1>{name}</h1>;
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <MemoryRouter initialEntries={[path]}>
          <Routes>
            <Route path="/dashboard" element={page('Dashboard')} />
            <Route
              path="/finance"
              element={<ModuleGate moduleId="finance">{page('Finance')}</ModuleGate>}
            />
            <Route
              path="/admin"
              element={<StaffRouteGuard userId="ana">{page('Console')}</StaffRouteGuard>}
            />
          </Routes>
        </MemoryRouter>
      </TranslationProvider>
    </QueryClientProvider>,
  );
}

// The two roles are opposites: support may enter the console but not a closed module, a beta
// tester the other way round. A check that mixed up the two rights would fail a case.
test.each([
  ['/finance', 'support', '¡Estamos mejorando!'],
  ['/finance', 'beta_tester', 'Finance'],
  ['/admin', 'support', 'Console'],
  ['/admin', 'beta_tester', 'Dashboard'],
])('%s shows the role %s: %s', async (path, role, heading) => {
  open(path, role);
  // Waits for the heading, because the roles arrive later and the maintenance page's code is
  // imported on demand.
  await screen.findByRole('heading', { name: heading }, { timeout: 20_000 });
});
