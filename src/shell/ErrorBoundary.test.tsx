// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { serveTables, signInAs } from '@/core/testing/tables';
import { ErrorBoundary } from './ErrorBoundary';

function Broken({ error }: { error: Error }): never {
  throw error;
}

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

test('a page that a release has replaced reloads once within five seconds', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.useFakeTimers({ now: 1_000_000, toFake: ['Date'] });
  const reload = vi.fn();
  vi.stubGlobal('location', { ...location, reload });
  serveTables({});

  const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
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
  vi.setSystemTime(1_018_000);
  breakWith('Unable to preload CSS for /assets/Finance.css');
  await settle();
  expect(reload).toHaveBeenCalledTimes(2);
});

test('a lost file is waited for, and after a while the user is told', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.useFakeTimers({ now: 1_000_000 });
  const reload = vi.fn();
  vi.stubGlobal('location', { ...location, reload });
  vi.stubGlobal('performance', { timeOrigin: 1_000_000 });
  let isThere = false;
  const ask = vi.fn(async () => new Response(null, { status: isThere ? 200 : 404 }));
  vi.stubGlobal('fetch', ask);
  sessionStorage.setItem('last-chunk-error-refresh', '999000');
  const link = Object.assign(document.createElement('link'), { href: '/assets/Finance.css' });
  document.head.append(link);

  breakWith('Unable to preload CSS for /assets/Finance.css');
  await vi.advanceTimersByTimeAsync(7000);
  expect(ask).toHaveBeenCalledWith(link.href, expect.objectContaining({ method: 'HEAD' }));
  expect(screen.queryByRole('heading')).toBeNull();
  await vi.advanceTimersByTimeAsync(60_000);
  await vi.waitFor(() => screen.getByRole('heading', { name: 'Algo salió mal' }));
  expect(reload).not.toHaveBeenCalled();
  isThere = true;
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce(), { timeout: 15_000 });
});

test('without a connection, a page that cannot be fetched waits for it', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const reload = vi.fn();
  vi.stubGlobal('location', { ...location, reload });
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  breakWith('Failed to fetch dynamically imported module: /assets/Login.js');
  screen.getByRole('heading', { name: 'Sin conexión' });
  expect(reload).not.toHaveBeenCalled();

  onLine.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  expect(reload).toHaveBeenCalledOnce();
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
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(screen.queryAllByText(/The sum is wrong/)).toHaveLength(shown);
});
