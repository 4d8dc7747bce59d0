import type { DehydratedState } from '@tanstack/react-query';
import type { PersistedClient, Persister } from '@tanstack/react-query-persist-client';
import { getCurrentUserId } from '../auth/session';
import { ObjectStore } from '../offline/indexedDb';
import { type PackedRows, packRows, type Row, unpackRows } from './packedRows';

const SAVE_DELAY_MS = 500;
/** Shorter lists gain nothing by being packed. */
const LONG_LIST = 200;

type Query = DehydratedState['queries'][number];

interface Copy {
  savedAt: number;
  query: Query;
  /** The data of the query, where it is a long list. */
  rows?: PackedRows;
}

/** A record for each query, so that a change writes only the lists that it concerns. */
const copies = new ObjectStore('corvelle_cache', 'copies');
const placeOf = (userId: string, hash = '') => `${userId} ${hash}`;

/** Whose rows the page holds. It changes only together with the emptying of the cache. */
let owner = getCurrentUserId();
/** What the device has of each query, by its hash. */
let kept = new Map<string, Query['state']>();
let waiting: { client: PersistedClient; timer: ReturnType<typeof setTimeout> } | undefined;

const readCopies = () => copies.valuesFrom<Copy>(placeOf(owner)).catch(() => []);
/** Begun at once: the copies arrive while the page is still starting. */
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
  const changes: Record<string, Copy | undefined> = {};
  for (const hash of before.keys()) if (!kept.has(hash)) changes[placeOf(owner, hash)] = undefined;
  for (const query of clientState.queries) {
    if (!isSame(before.get(query.queryHash), query.state)) {
      changes[placeOf(owner, query.queryHash)] = toCopy(query, timestamp);
    }
  }
  if (Object.keys(changes).length === 0) return;
  await copies.setAll(changes).catch((error) => {
    kept = new Map();
    console.warn('The copy for the next start could not be kept:', error);
  });
}

const isSame = (one: Query['state'] | undefined, other: Query['state']) =>
  one?.data === other.data &&
  one?.dataUpdatedAt === other.dataUpdatedAt &&
  one?.isInvalidated === other.isInvalidated &&
  one?.status === other.status;

function toCopy(query: Query, savedAt: number): Copy {
  const { data, ...state } = query.state;
  if (!isLongList(data)) return { savedAt, query };
  return {
    savedAt,
    query: { ...query, state: { ...state, data: undefined } },
    rows: packRows(data),
  };
}

const isLongList = (data: unknown): data is Row[] =>
  Array.isArray(data) &&
  data.length >= LONG_LIST &&
  data.every((row) => typeof row === 'object' && row !== null && !Array.isArray(row));

const toQuery = ({ query, rows }: Copy): Query =>
  rows ? { ...query, state: { ...query.state, data: unpackRows(rows) } } : query;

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
    const found = await reading;
    if (found.length === 0 || reader !== owner) return undefined;
    const queries = found.map(toQuery);
    kept = new Map(queries.map(({ queryHash, state }) => [queryHash, state]));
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

export const isCacheOwner = (userId: string) => userId === owner;

export function setCacheOwner(userId: string) {
  forgetWaiting();
  owner = userId;
  firstReading = undefined;
}

// A row entered offline just before the page closes must stand in the lists of the next start. Phones
// close hidden pages without another word.
globalThis.addEventListener?.('pagehide', saveNow);
globalThis.document?.addEventListener('visibilitychange', saveNow);
