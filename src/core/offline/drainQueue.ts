import { exclusively } from '../device/locks';
import { flushQueue, useOfflineStore } from '.';
import { noConnection } from './fetchAnswer';
import { readQueue } from './queue';
import { undoTimeLeft } from './undoTime';

/**
 * Sends the queue before a server function that changes many rows at once, so that the function finds all
 * that the user has entered. Throws if a write still waits for a connection or for the user's choice. With
 * `tablePrefix`, only writes to tables with this prefix count. Unless the work `isAutomatic`, the user is
 * asked again about a write on which the database keeps failing.
 */
export async function drainQueue(tablePrefix = '', { isAutomatic = false } = {}) {
  // Read from the device, because right after the start the page doesn't know its queue yet.
  const readWaiting = async () =>
    (await readQueue().catch(() => [])).filter(({ table }) => table.startsWith(tablePrefix));
  const queued = await readWaiting();
  if (queued.length === 0) return;
  const undoTime = undoTimeLeft(...queued);
  if (undoTime > 0 && useOfflineStore.getState().online) {
    await new Promise((resolve) => setTimeout(resolve, undoTime));
    return drainQueue(tablePrefix, { isAutomatic });
  }
  await flushQueue();
  // A replay that was already under way, perhaps in another page, ends before this gets its turn.
  await exclusively('offline_replay', async () => {});
  const waiting = (await readWaiting()).map(({ id }) => id);
  if (waiting.length === 0) return;
  const { online, setStuckKept } = useOfflineStore.getState();
  if (!online) throw noConnection('earlier changes are still queued');
  if (!isAutomatic) setStuckKept(waiting, false);
  throw new Error('Earlier changes have not reached the server yet');
}
