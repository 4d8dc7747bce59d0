/*
 * Checks which stored metrics survive an upload, by firing the worker's periodic sync against an
 * in-memory IndexedDB and a stubbed `fetch`.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { metrics, storeMetric } from '@/core/performanceMetrics';

const listeners = new Map<string, (event: object) => void>();
vi.stubGlobal('self', { addEventListener: listeners.set.bind(listeners) });
await import('./sw-fitness');

/**
 * The promise's own resolve function serves as `waitUntil`: resolved with the upload's promise, it
 * settles only when the upload does.
 */
const sync = () =>
  new Promise((waitUntil) =>
    listeners.get('periodicsync')?.({ tag: 'send-performance-metrics', waitUntil }),
  );

test('an upload removes the metrics that the server took, and no others', async () => {
  await storeMetric({ type: 'before', success: true });
  vi.stubGlobal('fetch', async () => new Response(null, { status: 500 }));
  await sync();
  expect(await metrics.values()).toHaveLength(1);

  vi.stubGlobal('fetch', async () => {
    await storeMetric({ type: 'meanwhile', success: true });
    return new Response();
  });
  await sync();
  expect(await metrics.values()).toMatchObject([{ type: 'meanwhile' }]);
});
