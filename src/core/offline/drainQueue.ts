import { flushQueue, useOfflineStore } from '.';
import { noConnection } from './fetchAnswer';
import { exclusively } from './locks';
import { readQueue } from './queue';

/** Read from the device, because right after the start the page doesn't know its queue yet. */
const isWaiting = async () => (await readQueue().catch(() => [])).length > 0;

/**
 * For server functions that change many rows at once: whatever the user entered before must be among
 * them, not arrive later. Throws while some of it still waits for a connection or a decision.
 */
export async function drainQueue() {
  if (!(await isWaiting())) return;
  await flushQueue();
  // A replay that was already under way, perhaps in another page, ends before this gets its turn.
  await exclusively('offline_replay', async () => {});
  if (!(await isWaiting())) return;
  if (!useOfflineStore.getState().online) throw noConnection('earlier changes are still queued');
  throw new Error('Earlier changes have not reached the server yet');
}
