/// <reference lib="webworker" />

import { SYNC_FLUSH, SYNC_TAG } from '@/core/offline/workerProtocol';
import { isAnythingQueued, replayInBackground } from './backgroundSync';

declare const self: ServiceWorkerGlobalScope;

interface SyncEvent extends ExtendableEvent {
  tag: string;
}

self.addEventListener('sync', (event) => {
  const sync = event as SyncEvent;
  if (sync.tag === SYNC_TAG) sync.waitUntil(runBackgroundSync());
});

/** How long an open page has for sending the queue. */
const PAGE_TURN_MS = 10_000;

/** If this throws, the browser repeats the event later, a few times. */
async function runBackgroundSync() {
  console.info('Background sync started');
  const pages = await self.clients.matchAll({ type: 'window' });
  if (pages.length === 0) {
    const { stoppedBy } = await replayInBackground();
    if (stoppedBy) throw new Error(`Queued changes remain, stopped by the ${stoppedBy}`);
    return;
  }
  // An open page sends the queue itself, because it can also ask its user about conflicts.
  for (const page of pages) page.postMessage({ type: SYNC_FLUSH });
  await new Promise((resolve) => setTimeout(resolve, PAGE_TURN_MS));
  // The page may be closed before it could send everything: throwing makes the browser try again.
  if (await isAnythingQueued()) throw new Error('Queued changes remain');
}
