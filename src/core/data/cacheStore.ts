import { type DehydratedState, hashKey, type QueryKey } from '@tanstack/react-query';
import type { PersistedClient, Persister } from '@tanstack/react-query-persist-client';
import { getCurrentUserId } from '../auth/session';
import { config } from '../config';
import { ObjectStore } from '../device/indexedDb';
import { isReachable } from '../offline/probe';
import { type PackedRows, packRows, type Row, unpackRows } from './packedRows';

/** A hash that the build makes of all queries and table types: lists stored under another may lack columns. */
declare const DATA_SHAPE: string;

const SAVE_DELAY_MS = 500;
const ANSWER_MS = 2000;
/** Shorter lists gain nothing by being packed. */
const LONG_LIST = 200;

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
/** The persisted state of each query, by its hash. */
let kept = new Map<string, Query['state']>();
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
  kept = new Map(clientState.queries.map(({ queryHash, state }) => [queryHash, state]));
  const changed = clientState.queries.filter(
    ({ queryHash, state }) => !isSame(before.get(queryHash), state),
  );
  const removed = [...before.keys()].filter((hash) => !kept.has(hash));
  if (changed.length + removed.length === 0) return;
  const save = async (queries: Query[], hashes: string[] = []) =>
    copies.setAll(
      Object.fromEntries([
        ...hashes.map((hash) => [placeOf(owner, hash), undefined]),
        ...queries.map((query) => [placeOf(owner, query.queryHash), toCopy(query, timestamp)]),
      ]),
    );
  const saving = kept;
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

function toCopy(query: Query, savedAt: number): Copy {
  const { data, ...state } = query.state;
  if (!isLongList(data)) return { savedAt, shape: DATA_SHAPE, query };
  const rows = packedLists.get(data) ?? packRows(data);
  packedLists.set(data, rows);
  const emptied = { ...query, state: { ...state, data: undefined } };
  return { savedAt, shape: DATA_SHAPE, query: emptied, rows };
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

/**
 * Leaves out the lists that another release has stored, because this release might fail on them. While the server
 * can't be reached they stay: then they are all that the user has.
 */
async function withoutOtherShapes(found: Copy[]) {
  const current = found.filter(({ shape }) => shape === DATA_SHAPE);
  if (current.length === found.length) return found;
  const { databaseUrl, publicKey } = config;
  return (await isReachable(databaseUrl, publicKey, ANSWER_MS)) ? current : found;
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
    const found = await withoutOtherShapes(stored);
    if (reader !== owner) return undefined;
    const queries = found.map(toQuery);
    // This includes the copies that were left out: the next save deletes what is in `kept` and not in the cache.
    kept = new Map(
      [...stored.map(({ query }) => query), ...queries].map((query) => [
        query.queryHash,
        query.state,
      ]),
    );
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
