// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { serveTables, signInAs } from '@/core/testing/tables';
import { ErrorBoundary } from './ErrorBoundary';

function Broken({ error }: { error: Error }): never {
  throw error;
}

/**
 * Unmounts the previous boundary first. One that has caught an error keeps it in its state and
 * would not render the new child.
 */
function breakWith(message: string) {
  cleanup();
  render(
    <ErrorBoundary>
      <Broken error={new Error(message)} />
    </ErrorBoundary>,
  );
}

afterEach(() => {
  cleanup();
  sessionStorage.clear();
  localStorage.clear();
  vi.useRealTimers();
});

test('a page whose code can’t be fetched reloads once, and then says so', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Only `Date` is faked. The real `setTimeout` has to go on running, or `settle` would never
  // resolve.
  vi.useFakeTimers({ now: 1_000_000, toFake: ['Date'] });
  const reload = vi.fn();
  vi.stubGlobal('location', { ...location, reload });
  serveTables({});

  const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
  // Milliseconds since the first failure, and the reloads expected in total by then. A failure
  // after 3 seconds causes no second reload; one after 6 seconds does.
  for (const [wait, reloads] of [
    [0, 1],
    [3000, 1],
    [6000, 2],
  ] as const) {
    vi.setSystemTime(1_000_000 + wait);
    breakWith('Failed to fetch dynamically imported module: /assets/Finance.js');
    await settle();
    expect(reload).toHaveBeenCalledTimes(reloads);
  }
  breakWith('Something else');
  // The reloaded page fails again, after a slow start.
  vi.stubGlobal('performance', { timeOrigin: 1_006_100 });
  // This is 12 seconds after the last reload, but that page only started at 1,006,100, a tenth of
  // a second after it. The failure therefore belongs to the reloaded page: the count stays at 2
  // and the notice appears.
  vi.setSystemTime(1_018_000);
  breakWith('Unable to preload CSS for /assets/Finance.css');
  await settle();
  expect(reload).toHaveBeenCalledTimes(2);
  screen.getByRole('button', { name: 'Volver a intentar' });
});

test.each([
  ['admin', 1],
  ['owner', 0],
])('the details are for admins: %s', async (name, shown) => {
  vi.spyOn(console, 'error').mockReturnValue();
  localStorage.setItem('app_language', 'en');
  signInAs('ana');
  serveTables({ app_user_roles: () => [{ roles: { name } }] });
  breakWith('The sum is wrong');
  screen.getByRole('heading', { name: 'Something went wrong' });
  // The heading is there before the role has been read. Without this wait the admin's details
  // would be missing, and the owner's case would pass without proving anything.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(screen.queryAllByText(/The sum is wrong/)).toHaveLength(shown);
});
