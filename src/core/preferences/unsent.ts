import { db } from '../data/database';
import type { Json } from '../data/database.types';
import { readLocalJson, removeLocal, writeLocal } from '../device/localValues';
import { rowsOf } from '../offline/operation';
import { readQueue } from '../offline/queue';
import { type Change, followedBy, without } from './changes';

const TABLE = 'app_user_preferences';
const keyOf = (userId: string) => `${userId}_preferences_unsaved`;

/** For a device whose localStorage is full or disabled. */
const inMemory = new Map<string, Change[]>();

/** Changes that neither the server nor the offline queue has taken yet; they survive the page. */
export function readUnsent(userId: string): Change[] {
  const stored = readLocalJson(keyOf(userId));
  return inMemory.get(userId) ?? (Array.isArray(stored) ? stored : []);
}

function writeUnsent(userId: string, changes: Change[]) {
  inMemory.delete(userId);
  if (changes.length === 0) return removeLocal(keyOf(userId));
  const text = JSON.stringify(changes);
  writeLocal(keyOf(userId), text);
  if (JSON.stringify(readUnsent(userId)) !== text) inMemory.set(userId, changes);
}

export const addUnsent = (userId: string, changes: Change[]) =>
  writeUnsent(userId, followedBy(readUnsent(userId), changes));

/** Changes that wait in the offline queue. */
export async function readQueued(userId: string): Promise<Change[]> {
  const queue = await readQueue(userId).catch(() => []);
  return queue
    .filter(({ table }) => table === TABLE)
    .flatMap((operation) => (rowsOf(operation)[0]?.changes ?? []) as Change[]);
}

/** Sends the changes of every tab. The database merges them into the document, which is returned. */
export async function sendUnsent(userId: string) {
  const changes = readUnsent(userId);
  if (changes.length === 0) return undefined;
  const { data } = await db
    .from(TABLE)
    .update({ changes: changes as unknown as Json })
    .eq('user_id', userId)
    .select('preferences');
  if (!data?.length) return undefined;
  writeUnsent(userId, without(readUnsent(userId), changes));
  // A queued update returns only what it sent.
  return data[0]?.preferences as object | undefined;
}
