// Stores the writes that wait for a connection on the device, in one encrypted list for each user.

import { getCurrentUserId } from '../auth/session';
import { decryptValue, encryptValue, isCryptoAvailable, isEncrypted } from '../device/cipher';
import { deviceValues } from '../device/deviceValues';
import { exclusively } from '../device/locks';
import type { OfflineOperation } from './operation';

const QUEUE_KEY = 'offline_sync_queue_v1';
/** The queues of other accounts. The present user can't decrypt them; they wait for their owners. */
const OTHERS_KEY = `${QUEUE_KEY}_others`;

export type QueueChange = (queue: OfflineOperation[]) => OfflineOperation[];

/** The user's queued writes, oldest first. Throws when the device's storage can't be read. */
export const readQueue = (userId = getCurrentUserId()): Promise<OfflineOperation[]> =>
  exclusively('offline_queue', async () => (await sortOut(userId)).own);

/** Changes the user's queue on the device. Throws, and changes nothing, if the result can't be stored. */
export const changeQueue = (userId: string, change: QueueChange): Promise<OfflineOperation[]> =>
  exclusively('offline_queue', async () => {
    const { own, others } = await sortOut(userId);
    const queue = change(own);
    await deviceValues.setAll({
      [QUEUE_KEY]: queue.length > 0 ? await close(queue, userId) : undefined,
      [OTHERS_KEY]: others.length > 0 ? JSON.stringify(others) : undefined,
    });
    return queue;
  });

/** The queue under `QUEUE_KEY` may still be that of another account, so all are tried. */
async function sortOut(userId: string) {
  const [present, aside] = await Promise.all(
    [QUEUE_KEY, OTHERS_KEY].map((key) => deviceValues.get<string>(key)),
  );
  const records: string[] = aside ? JSON.parse(aside) : [];
  if (present) records.push(present);
  const own: OfflineOperation[] = [];
  const others: string[] = [];
  for (const record of records) {
    const queue = await open(record, userId);
    if (queue) own.push(...queue);
    else others.push(record);
  }
  return { own, others };
}

/** Undefined when the record isn't a queue of this user. */
async function open(record: string, userId: string): Promise<OfflineOperation[] | undefined> {
  const isReadable = isCryptoAvailable() && isEncrypted(record);
  const queue = parse(isReadable ? await decryptValue(record, userId) : record);
  // Without encryption every record can be read, so its writes tell whose it is.
  const isOwn = queue?.every((operation) => !operation.userId || operation.userId === userId);
  return isOwn ? queue : undefined;
}

function parse(json: string | null): OfflineOperation[] | undefined {
  try {
    const value: unknown = JSON.parse(json ?? '');
    return Array.isArray(value) ? value.map(withSeen) : undefined;
  } catch {
    return undefined;
  }
}

/** Earlier versions of Corvelle kept only the `updated_at` that the user had seen. */
const withSeen = (operation: OfflineOperation & { seenAt?: string | null }): OfflineOperation =>
  operation.seenAt === undefined || operation.seen
    ? operation
    : { ...operation, seen: { updated_at: operation.seenAt } };

async function close(queue: OfflineOperation[], userId: string): Promise<string> {
  const json = JSON.stringify(queue);
  return isCryptoAvailable() ? encryptValue(json, userId) : json;
}
