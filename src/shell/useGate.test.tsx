// @vitest-environment jsdom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { queryClient, refresh } from '@/core/data';
import { usePreferencesStore } from '@/core/preferences';
import { loseConnection, serveTables, signInAs } from '@/core/testing/tables';
import { useGate } from './useGate';

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('an open page stays while a lookup that failed is repeated', async () => {
  vi.useFakeTimers();
  signInAs('ana');
  let status: () => unknown[] | Promise<unknown[]> = loseConnection;
  serveTables({ app_users: () => status() });
  usePreferencesStore.setState({ loading: false });
  const { result } = renderHook(() => useGate('ana', true).gate, {
    wrapper: ({ children }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  expect(result.current).toBe('loading');
  // The client has tried several times by then.
  await pass(10_000);
  expect(result.current).toBe('open');

  const answer = [{ is_suspended: true, accepted_terms_version: 1 }];
  status = () => new Promise((resolve) => setTimeout(resolve, 1000, answer));
  refresh(['user']);
  await pass(500);
  expect(queryClient.getQueryState(['user', 'ana'])?.status).toBe('pending');
  expect(result.current).toBe('open');
  await pass(1000);
  expect(result.current).toBe('suspended');
  vi.useRealTimers();
});
