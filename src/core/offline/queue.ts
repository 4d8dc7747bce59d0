import { decryptValue, encryptValue, isCryptoAvailable, isEnciphered } from './cipher';
import { deviceValues } from './deviceValues';
import { namedRowIds, type OfflineOperation } from './operation';

const QUEUE_KEY = 'offline_sync_queue_v1';
const STAMPS_KEY = 'offline_sync_stamps';

/*
 * One record for each write, so that pages and workers never overwrite each other's, and a long queue
 * costs no more at each step than a short one. The keys hold the owner and sort as the writes were made.
 */
const queueOf = (userId: string) => `${QUEUE_KEY}/${userId}/`;
const stampsOf = (userId: string) => `${STAMPS_KEY}/${userId}/`;

export const listPlaces = (userId: string) => deviceValues.keysFrom(queueOf(userId));

/** The user's queued writes, oldest first. Raises when the device's storage can't be read. */
export async function readQueue(userId: string): Promise<OfflineOperation[]> {
  const places = await listPlaces(userId);
  const operations = await Promise.all(places.map((place) => readOperation(place, userId)));
  return operations.filter((operation) => operation !== undefined);
}

/** Nothing when it has left the queue, or can't be read with this device's key. */
export async function readOperation(
  place: string,
  userId: string,
): Promise<OfflineOperation | undefined> {
  const text = await deviceValues.get<string>(place);
  const json = isEnciphered(text) ? await decryptValue(text, userId) : text;
  return json ? { ...JSON.parse(json), place } : undefined;
}

/** Puts a write at the end, or before one that the user made later. Raises when it can't be kept. */
export async function addOperation(operation: OfflineOperation, before?: string): Promise<string> {
  const text = await close(operation);
  const queue = queueOf(operation.userId);
  for (;;) {
    const places = await listPlaces(operation.userId);
    const index = before && places.includes(before) ? places.indexOf(before) : places.length;
    const place = queue + between(places[index - 1], places[index]);
    if (await deviceValues.replaceAll({ [place]: undefined }, { [place]: text })) return place;
  }
}

/** Changes one write as it stands on the device; one that has left the queue stays away. */
export async function changeOperation(
  place: string,
  userId: string,
  changes: Partial<OfflineOperation>,
): Promise<OfflineOperation | undefined> {
  for (;;) {
    const text = await deviceValues.get<string>(place);
    const operation = await readOperation(place, userId);
    if (!operation) return undefined;
    const changed = { ...operation, ...changes };
    const next = { [place]: await close(changed) };
    if (await deviceValues.replaceAll({ [place]: text }, next)) return changed;
  }
}

/** Takes a delivered write out, and notes how the server stamped its rows. */
export async function removeOperation(operation: OfflineOperation, stamp?: string): Promise<void> {
  const stamps = stamp ? stampKeys(operation).map((key) => [key, stamp]) : [];
  await deviceValues.replaceAll(
    {},
    { [operation.place]: undefined, ...Object.fromEntries(stamps) },
  );
}

/** The row's server stamp after an earlier write of this queue: no conflict up to here. */
export async function readStamp(operation: OfflineOperation): Promise<string | undefined> {
  const [key] = stampKeys(operation);
  return key ? deviceValues.get<string>(key) : undefined;
}

export const forgetStamps = (userId: string) => deviceValues.removeFrom(stampsOf(userId));

export async function emptyQueue(userId: string): Promise<void> {
  await deviceValues.removeFrom(queueOf(userId));
  await forgetStamps(userId);
}

const stampKeys = (operation: OfflineOperation) =>
  namedRowIds(operation).map((id) => `${stampsOf(operation.userId)}${operation.table}/${id}`);

async function close({ place: _, ...operation }: OfflineOperation): Promise<string> {
  const json = JSON.stringify(operation);
  return isCryptoAvailable() ? encryptValue(json, operation.userId) : json;
}

/** A number between two places, written so that texts sort like the numbers. */
function between(previous: string | undefined, next: string | undefined): string {
  const low = previous ? numberOf(previous) : 0;
  const place = next ? (low + numberOf(next)) / 2 : Math.floor(low) + 1;
  return place.toFixed(8).padStart(20, '0');
}

const numberOf = (place: string) => Number(place.slice(place.lastIndexOf('/') + 1));
