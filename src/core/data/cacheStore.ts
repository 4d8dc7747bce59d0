import {
  type DehydratedState,
  hashKey,
  hydrate,
  type QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import type { PersistedClient, Persister } from '@tanstack/react-query-persist-client';
import { getCurrentUserId } from '../auth/session';
import { config } from '../config';
import { ObjectStore } from '../device/indexedDb';
import { isReachable } from '../offline/probe';
import { isPlatformOnline } from '../offline/store';
import { type PackedRows, packRows, type Row, unpackRows } from './packedRows';

/** A hash that the build makes of all queries and table types: lists stored under another may lack columns. */
declare const DATA_SHAPE: string;

const SAVE_DELAY_MS = 500;
const ANSWER_MS = 2000;
/** Shorter lists gain nothing by being packed. */
const LONG_LIST = 200;
/** Lists that weren't read for so long are removed. */
export const KEPT_MS = 30 * 24 * 60 * 60_000;

type Query = DehydratedState['queries'][number];

interface Copy {
  savedAt: number;
  /** The `DATA_SHAPE` of the release that stored it. */
  shape: string;
  query: Query;
  /** The data of the query, where it is a long list. */
  rows?: PackedRows;
}

/** A record for each query, so that a change writes only the lists that it concerns. */
const copies = new ObjectStore('corvelle_cache', 'copies');
const placeOf = (userId: string, hash = '') => `${userId} ${hash}`;

/** The user whose rows the cache holds. Whoever changes it also empties the cache: see `emptyCache`. */
let owner = getCurrentUserId();
/** The persisted state of each query, and the shape of its data, by its hash. */
let kept = new Map<string, Pick<Query, 'state'> & Pick<Copy, 'shape'>>();
let waiting: { client: PersistedClient; timer: ReturnType<typeof setTimeout> } | undefined;

const readCopies = () => copies.valuesFrom<Copy>(placeOf(owner)).catch(() => []);
/** Started at import, so that IndexedDB is read while the page is still starting. */
let firstReading: Promise<Copy[]> | undefined = readCopies();

function forgetWaiting() {
  clearTimeout(waiting?.timer);
  waiting = undefined;
}

async function saveNow() {
  if (!waiting) return;
  const { timestamp, clientState } = waiting.client;
  forgetWaiting();
  // Another page may have signed this user out, and emptied the store.
  if (getCurrentUserId() !== owner) return;
  const before = kept;
  const saving: typeof kept = new Map(
    clientState.queries.map(({ queryHash, state }) => {
      const stored = before.get(queryHash);
      // An entry made without a connection changes another release's list, but not its shape.
      const isReadAgain = stored?.state.dataUpdatedAt !== state.dataUpdatedAt;
      return [queryHash, { state, shape: !stored || isReadAgain ? DATA_SHAPE : stored.shape }];
    }),
  );
  kept = saving;
  const changed = clientState.queries.filter(
    ({ queryHash, state }) => !isSame(before.get(queryHash)?.state, state),
  );
  const removed = [...before.keys()].filter((hash) => !kept.has(hash));
  if (changed.length + removed.length === 0) return;
  const save = async (queries: Query[], hashes: string[] = []) =>
    copies.setAll(
      Object.fromEntries([
        ...hashes.map((hash) => [placeOf(owner, hash), undefined]),
        ...queries.map((query) => [
          placeOf(owner, query.queryHash),
          toCopy(query, timestamp, saving.get(query.queryHash)?.shape),
        ]),
      ]),
    );
  const savingFor = owner;
  try {
    await save(changed, removed);
  } catch {
    // If the user has signed out meanwhile, or a newer save has begun, this data is out of date. Nothing then
    // counts as stored, so that the next save writes everything.
    if (kept !== saving || owner !== savingFor) {
      kept = new Map();
      return;
    }
    // One query may be too large, or hold what can't be cloned: store the others without it.
    const warn = (error: unknown) => console.warn('A query could not be persisted:', error);
    await Promise.all([
      save([], removed).catch(warn),
      ...changed.map((query) =>
        save([query]).catch((error) => {
          warn(error);
          const stored = before.get(query.queryHash);
          if (stored) saving.set(query.queryHash, stored);
          else saving.delete(query.queryHash);
        }),
      ),
    ]);
  }
}

const isSame = (one: Query['state'] | undefined, other: Query['state']) =>
  one?.data === other.data &&
  one?.dataUpdatedAt === other.dataUpdatedAt &&
  one?.isInvalidated === other.isInvalidated &&
  one?.status === other.status;

/** Lists that are packed already: a refetch that finds nothing new keeps the same list. */
const packedLists = new WeakMap<Row[], PackedRows>();

function toCopy(query: Query, savedAt: number, shape = DATA_SHAPE): Copy {
  const { data, ...state } = query.state;
  if (!isLongList(data)) return { savedAt, shape, query };
  const rows = packedLists.get(data) ?? packRows(data);
  packedLists.set(data, rows);
  const emptied = { ...query, state: { ...state, data: undefined } };
  return { savedAt, shape, query: emptied, rows };
}

function toList(rows: PackedRows) {
  const list = unpackRows(rows);
  packedLists.set(list, rows);
  return list;
}

const isLongList = (data: unknown): data is Row[] =>
  Array.isArray(data) &&
  data.length >= LONG_LIST &&
  data.every((row) => typeof row === 'object' && row !== null && !Array.isArray(row));

/**
 * A restored query is shown at once but marked as stale: it may lack what another tab or device has changed, or
 * what this page changed just before it was reloaded.
 */
const toQuery = ({ query, rows }: Copy): Query => ({
  ...query,
  state: { ...query.state, ...(rows && { data: toList(rows) }), isInvalidated: true },
});

const isCurrent = ({ shape }: Copy) => shape === DATA_SHAPE;

/** Whether the device has lists that only another release has read, and that aren't in the cache. */
let hasFormer = false;

/**
 * Leaves out the lists that another release has stored, because this release might fail on them. They stay on the
 * device until they have been read again. While the server can't be reached they are shown, since they are all that
 * the user has. Only the first start after an update waits to find that out: see `restoreFormer`.
 */
async function withoutFormer(found: Copy[]) {
  const current = found.filter(isCurrent);
  if (current.length === found.length || !isPlatformOnline()) return found;
  const { databaseUrl, publicKey } = config;
  hasFormer = current.length > 0 || (await isReachable(databaseUrl, publicKey, ANSWER_MS));
  return hasFormer ? current : found;
}

/** Called when the connection is lost: shows the lists that were left out. */
export async function restoreFormer(client: QueryClient) {
  if (!hasFormer) return;
  hasFormer = false;
  const reader = owner;
  const found = await readCopies();
  if (reader !== owner) return;
  const former = found.filter((copy) => !isCurrent(copy) && !kept.has(copy.query.queryHash));
  hydrate(client, { queries: keep(former) });
}

/** Counts the copies as stored, so that a save writes only what has changed since. */
function keep(found: Copy[]): Query[] {
  return found.map((copy) => {
    const query = toQuery(copy);
    kept.set(query.queryHash, { state: query.state, shape: copy.shape });
    return query;
  });
}

/** Keeps the query cache between starts, and gives it back only to the user it belongs to. */
export const cacheStore: Persister = {
  persistClient(client) {
    if (waiting) waiting.client = client;
    else waiting = { client, timer: setTimeout(saveNow, SAVE_DELAY_MS) };
  },
  async restoreClient() {
    const reader = owner;
    const reading = firstReading ?? readCopies();
    firstReading = undefined;
    const stored = await reading;
    const found = await withoutFormer(stored);
    if (reader !== owner) return undefined;
    kept = new Map();
    const queries = keep(found);
    // The next save deletes what is in `kept` and not in the cache.
    const isOld = ({ query }: Copy) => query.state.dataUpdatedAt < Date.now() - KEPT_MS;
    keep(stored.filter((copy) => !found.includes(copy) && isOld(copy)));
    if (found.length === 0) return undefined;
    return {
      timestamp: Math.max(...found.map(({ savedAt }) => savedAt)),
      buster: '',
      clientState: { queries, mutations: [] },
    };
  },
  async removeClient() {
    forgetWaiting();
    firstReading = undefined;
    kept = new Map();
    await copies.removeFrom('').catch(() => {});
  },
};

/**
 * Deletes the stored copies of all queries whose keys begin with `queryKey`, also of those that only a closed tab
 * has read.
 */
export const removeCopies = (queryKey: QueryKey) =>
  copies.removeFrom(placeOf(owner, hashKey(queryKey).slice(0, -1))).catch(() => {});

export const isCacheOwner = (userId: string) => userId === owner;

export function setCacheOwner(userId: string) {
  forgetWaiting();
  owner = userId;
  firstReading = undefined;
}

// Phones kill hidden pages without an event, so pending changes are saved when the page is hidden.
globalThis.addEventListener?.('pagehide', saveNow);
globalThis.document?.addEventListener('visibilitychange', saveNow);
