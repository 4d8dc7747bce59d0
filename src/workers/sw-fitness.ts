/// <reference lib="webworker" />

// Built and served, but not registered: a site has one worker for each scope, and that is `sw`.

import { config } from '@/core/config';
import { metrics, storeMetric, timed } from '@/core/performanceMetrics';

declare const self: ServiceWorkerGlobalScope;

// A new worker takes over at once, without waiting until the pages of the one before are closed.
self.addEventListener('install', () => void self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('message', (event) => {
  if (event.data?.type === 'record_performance') event.waitUntil(storeMetric(event.data.metric));
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { pathname, host } = new URL(request.url);
  // This test has to precede the one for `/api/`, which would match the same paths. A request that
  // fits no branch gets no `respondWith`, so the browser handles it as usual.
  if (pathname.startsWith('/api/exercises')) {
    event.respondWith(cacheFirst('exercises-v1', request));
  } else if (pathname.startsWith('/api/')) {
    event.respondWith(
      timed(() => fetch(request), { type: 'api_request', url: pathname, method: request.method }),
    );
  } else if (host === config.exerciseImageHost) {
    event.respondWith(cacheFirst('images-v1', request));
  }
});

self.addEventListener('periodicsync', (event) => {
  const sync = event as ExtendableEvent & { tag: string };
  if (sync.tag === 'send-performance-metrics') sync.waitUntil(uploadMetrics());
});

async function cacheFirst(name: string, request: Request) {
  const about = { cache: name, url: request.url };
  const cache = await caches.open(name);
  const stored = await cache.match(request);
  if (stored) {
    // Not awaited, so that counting a hit doesn't delay the answer.
    void storeMetric({ ...about, type: 'cache_hit', success: true });
    return stored;
  }
  // A network failure is noted and then thrown again, so the page still sees its request fail.
  const response = await fetch(request).catch(async (error: Error) => {
    await storeMetric({ ...about, type: 'cache_failure', error: error.message, success: false });
    throw error;
  });
  if (response.ok) {
    // A body can be read only once, so the cache gets a copy. If storing fails, for lack of space
    // for example, that leaves a warning and the page still gets its response.
    await cache.put(request, response.clone()).catch(console.warn);
    void storeMetric({ ...about, type: 'cache_miss', success: true });
  }
  return response;
}

async function uploadMetrics() {
  try {
    const records = await metrics.values<{ id: number }>();
    // Besides saving a request, this keeps the range below from being built on an undefined key,
    // which throws.
    if (records.length === 0) return;
    const { ok } = await fetch('/api/performance/metrics', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(records),
    });
    // Keys only grow, so records stored meanwhile lie beyond this range.
    if (ok) await metrics.remove(IDBKeyRange.upperBound(records.at(-1)?.id));
  } catch (error) {
    console.error('Error sending performance metrics:', error);
  }
}
