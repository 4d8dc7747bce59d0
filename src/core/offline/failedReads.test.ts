// @vitest-environment jsdom
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, test, vi } from 'vitest';
import { repeatFailedReads } from './failedReads';
import type { Probe } from './probe';
import { createOfflineStore } from './store';

test('a query that always fails is read every five minutes, however often others tried', async () => {
  vi.useFakeTimers();
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  repeatFailedReads(
    client,
    createOfflineStore(async () => {}),
    { run: async () => {} } as Probe,
  );
  const queryFn = vi.fn(() => Promise.reject(new Error('denied')));
  // Only queries that have data to show are repeated, so without this the count would be 0.
  client.setQueryData(['modules'], []);
  const stop = new QueryObserver(client, { queryKey: ['modules'], queryFn }).subscribe(() => {});
  // Twenty failures are more than enough to reach the longest wait: doubling from 2 s gives 256 s
  // at the eighth, and the ninth is capped at 300 s.
  for (let visit = 0; visit < 20; visit++) {
    void client.refetchQueries();
    await vi.advanceTimersByTimeAsync(31_300);
  }
  queryFn.mockClear();
  await vi.advanceTimersByTimeAsync(3_600_000);
  // One hour at five minutes each makes 12 reads.
  expect(queryFn).toHaveBeenCalledTimes(12);
  stop();
});
