/// <reference lib="webworker" />

import { SYNC_FLUSH, SYNC_TAG } from '@/core/offline/workerProtocol';
import { replayInBackground } from './backgroundSync';

declare const self: ServiceWorkerGlobalScope;

interface SyncEvent extends ExtendableEvent {
  tag: string;
}

self.addEventListener('sync', (event) => {
  const sync = event as SyncEvent;
  if (sync.tag === SYNC_TAG) sync.waitUntil(runBackgroundSync());
});

async function runBackgroundSync() {
  console.info('Background sync started');
  const pages = await self.clients.matchAll({ type: 'window' });
  // An open page replays by itself: it can also ask about conflicts.
  if (pages.length > 0) {
    for (const page of pages) page.postMessage({ type: SYNC_FLUSH });
    return;
  }
  const { stoppedBy } = await replayInBackground();
  // A failed event is repeated by the browser, later and a few times.
  if (stoppedBy) throw new Error(`Queued changes remain, stopped by the ${stoppedBy}`);
}
