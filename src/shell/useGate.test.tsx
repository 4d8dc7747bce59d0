// @vitest-environment jsdom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queryClient, refresh } from '@/core/data';
import { useOfflineStore } from '@/core/offline';
import { usePreferencesStore } from '@/core/preferences';
import { loseConnection, refuse, serveTables, signInAs } from '@/core/testing/tables';
import { useGate } from './useGate';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The client is the application's own and is shared by the tests, so a test that needs an empty
 * cache clears it.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('an open page stays while a lookup that failed is repeated, or the connection lost', async () => {
  signInAs('ana');
  // The handler below reads this variable at each request, so assigning it changes what the server
  // answers next.
  let status: () => unknown[] | Promise<unknown[]> = loseConnection;
  serveTables({ app_users: () => status() });
  usePreferencesStore.setState({ loading: false });
  const { result } = renderHook(() => useGate('ana', true).gate, { wrapper });
  expect(result.current).toBe('loading');
  // The client has tried several times by then.
  await pass(10_000);
  // A network error doesn't count as a failed lookup, so once the tries are over the page opens
  // without the user's status.
  expect(result.current).toBe('open');

  // Offline, a lookup without data counts as loading again. The page stays only because it was
  // open and each lookup has been tried.
  useOfflineStore.setState({ online: false });
  await pass(100);
  expect(result.current).toBe('open');
  useOfflineStore.setState({ online: true });

  const answer = [{ is_suspended: true, accepted_terms_version: 1 }];
  // `setTimeout` hands its third argument to `resolve`, so the rows arrive after 1000 ms of fake
  // time.
  status = () => new Promise((resolve) => setTimeout(resolve, 1000, answer));
  refresh(['user']);
  await pass(500);
  // A query that never had data becomes pending again when repeated. This is the moment in which
  // the page could fall back to loading.
  expect(queryClient.getQueryState(['user', 'ana'])?.status).toBe('pending');
  expect(result.current).toBe('open');
  // At 1500 ms the answer is there, and a suspension does close the open page.
  await pass(1000);
  expect(result.current).toBe('suspended');
});

test('a visitor’s form stays though the settings can’t be read', async () => {
  localStorage.clear();
  queryClient.clear();
  serveTables({ app_system_settings: () => refuse(503) });
  // Without a user, in a browser and online, the hook leaves the settings out of its lookups, so
  // their error can't shut the gate.
  const { result } = renderHook(() => useGate(undefined, true).gate, { wrapper });
  await pass(60_000);
  // Makes sure that the tries have really ended in an error, since a pending query would prove
  // nothing.
  expect(queryClient.getQueryState(['system_settings'])?.status).toBe('error');
  expect(result.current).toBe('open');
});

test('a start that was refused goes on by itself once the server answers again', async () => {
  signInAs('ana');
  queryClient.clear();
  // Refuses while it returns a response. Once it returns undefined, `??` turns that into an empty
  // list of rows.
  let answer: () => Response | undefined = () => refuse(503);
  const seen: string[] = [];
  const account = { is_suspended: false, accepted_terms_version: 1 };
  serveTables({
    app_users: () => [account],
    app_user_roles: () => answer() ?? [],
    app_system_settings: () => answer() ?? [],
  });
  usePreferencesStore.setState({ loading: false });
  // Records the gate of every render, so that even a brief change of screen is caught.
  renderHook(() => seen.push(useGate('ana', true).gate), { wrapper });
  await pass(90_000);
  expect(seen.at(-1)).toBe('failed');
  answer = () => undefined;
  // Nobody calls `retry` here: a lookup repeated by itself gets an answer, which makes the hook
  // ask again for those that failed.
  await pass(31_000);
  // The screen with its button doesn't go and come with each try.
  expect([...new Set(seen)]).toEqual(['loading', 'failed', 'open']);
  // After the first failure `loading` must not return, which the set of distinct values above
  // can't show.
  expect(seen.lastIndexOf('loading')).toBeLessThan(seen.indexOf('failed'));
});
