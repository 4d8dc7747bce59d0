import { discardWrite, readQueue } from '.';
import { exclusively } from './locks';
import { getTargetId } from './operation';

/**
 * For an undo: a row whose deletion was never sent is still there, as other devices have left it. Takes
 * the lock of the replay, which could otherwise be sending the deletion at this moment.
 */
export const dropQueuedDeletion = (table: string, id: string) =>
  exclusively('offline_replay', async () => {
    const deletion = (await readQueue()).find(
      (write) => write.table === table && write.method === 'delete' && getTargetId(write) === id,
    );
    if (deletion) await discardWrite(deletion);
  });
