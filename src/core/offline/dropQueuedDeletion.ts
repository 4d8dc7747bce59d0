import { discardWrite, readQueue } from '.';
import { exclusively } from './locks';
import { getTargetId } from './operation';
import { undoTimeLeft } from './undoTime';

/**
 * For an undo: a row whose deletion was never sent is still there, as other devices have left it. Takes
 * the lock of the replay, which could otherwise be sending the deletion at this moment. False when the
 * deletion may have reached the server, so that the row must be restored.
 */
export const dropQueuedDeletion = (table: string, id: string) =>
  exclusively('offline_replay', async () => {
    const deletion = (await readQueue()).find(
      (write) => write.table === table && write.method === 'delete' && getTargetId(write) === id,
    );
    if (!deletion) return false;
    const isUnsent = !deletion.underway && undoTimeLeft(deletion) > 0;
    await discardWrite(deletion);
    return isUnsent;
  });
