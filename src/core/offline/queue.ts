import { decryptValue, encryptValue, isCryptoAvailable, isEnciphered } from './cipher';
import { deviceValues } from './deviceValues';
import { exclusively } from './locks';
import type { OfflineOperation } from './operation';

const QUEUE_KEY = 'offline_sync_queue_v1';
/** Texts that the present user can't read: other accounts' queues, kept until they come back. */
const OTHERS_KEY = `${QUEUE_KEY}_others`;

type Stored = Record<typeof QUEUE_KEY | typeof OTHERS_KEY, string | undefined>;

interface Sorted {
  own: OfflineOperation[];
  others: string[];
}

/** The user's queued writes, oldest first. Raises when the device's storage can't be read. */
export async function readQueue(userId: string): Promise<OfflineOperation[]> {
  return (await sortOut(await readStored(), userId)).own;
}

/**
 * Changes the user's queue as it stands on the device, not as somebody remembers it, and gives the
 * new one. Raises when it can't be stored; the queue then is what it was.
 */
export function changeQueue(
  userId: string,
  change: (queue: OfflineOperation[]) => OfflineOperation[],
): Promise<OfflineOperation[]> {
  return exclusively('offline_queue', async () => {
    for (;;) {
      const stored = await readStored();
      const { own, others } = await sortOut(stored, userId);
      const queue = change(own);
      const next: Stored = {
        [QUEUE_KEY]: queue.length > 0 ? await close(JSON.stringify(queue), userId) : undefined,
        [OTHERS_KEY]: others.length > 0 ? JSON.stringify(others) : undefined,
      };
      if (await deviceValues.replaceAll(stored, next)) return queue;
    }
  });
}

const readStored = (): Promise<Stored> => deviceValues.getAll([QUEUE_KEY, OTHERS_KEY]);

async function sortOut(stored: Stored, userId: string): Promise<Sorted> {
  const texts: string[] = stored[OTHERS_KEY] ? JSON.parse(stored[OTHERS_KEY]) : [];
  if (stored[QUEUE_KEY]) texts.push(stored[QUEUE_KEY]);
  const sorted: Sorted = { own: [], others: [] };
  for (const text of texts) {
    const operations = await open(text, userId);
    if (operations) sorted.own.push(...operations);
    else sorted.others.push(text);
  }
  return sorted;
}

/** Nothing when the text isn't a queue of this user. */
async function open(text: string, userId: string): Promise<OfflineOperation[] | undefined> {
  const json = isCryptoAvailable() && isEnciphered(text) ? await decryptValue(text, userId) : text;
  const operations = parse(json);
  // Only a plain text can be read by the wrong user.
  const isOwn = operations?.every((operation) => !operation.userId || operation.userId === userId);
  return isOwn ? operations : undefined;
}

function parse(json: string | null): OfflineOperation[] | undefined {
  try {
    const value = JSON.parse(json ?? 'null');
    return Array.isArray(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

const close = async (json: string, userId: string) =>
  isCryptoAvailable() ? encryptValue(json, userId) : json;
