import { exclusively } from '@/core/device/locks';
import { openChannel } from '@/core/offline/changes';
import { readQueue } from '@/core/offline/queue';
import { rememberRefusal } from '@/core/offline/refusals';
import { type ReplayResult, replayQueue } from '@/core/offline/replay';
import { readSessionCopy } from '@/core/offline/sessionCopy';

/** Whether the user who was signed in last has writes on the device. */
export async function isAnythingQueued(): Promise<boolean> {
  const access = await readSessionCopy();
  return access !== null && (await readQueue(access.userId)).length > 0;
}

/** Sends the queue of the user who was signed in last, while no page is open to do it. */
export async function replayInBackground(): Promise<ReplayResult> {
  const access = await readSessionCopy();
  if (!access) return { flushed: 0, failed: 0 };
  const changes = openChannel();
  try {
    return await exclusively('offline_replay', () =>
      replayQueue(access, {
        // Writes about which a page has to ask its user stay queued.
        isHeld: ({ held }) => held === true,
        settled: async () => {},
        queueChanged: () => changes?.postMessage(null),
        stored: () => {},
        delivered: () => {},
        refused: ({ table }) => rememberRefusal(table),
        failed: () => {},
        conflicts: () => {},
      }),
    );
  } finally {
    changes?.close();
  }
}
