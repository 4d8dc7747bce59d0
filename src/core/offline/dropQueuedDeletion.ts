import { exclusively } from '../device/locks';
import { discardWrite, readQueue } from '.';
import { getTargetId } from './operation';
import { undoTimeLeft } from './undoTime';

/**
 * For an undo: removes the deletion of a row from the queue. Returns true if it was never sent, so that the
 * row is still on the server, and false if the row may be gone and must be restored. Takes the lock of the
 * replay, which could otherwise be sending the deletion at this moment.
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
