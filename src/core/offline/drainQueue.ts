import { flushQueue, useOfflineStore } from '.';
import { exclusively } from './locks';

const isWaiting = () => useOfflineStore.getState().pending > 0;

/**
 * For server functions that change many rows at once: whatever the user entered before must be among
 * them, not arrive later. Throws while some of it still waits for a connection or a decision.
 */
export async function drainQueue() {
  if (!isWaiting()) return;
  await flushQueue();
  // A replay that was already under way, perhaps in another page, ends before this gets its turn.
  await exclusively('offline_replay', async () => {});
  if (isWaiting()) throw new Error('Earlier changes have not reached the server yet');
}
