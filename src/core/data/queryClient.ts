import { type Query, QueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '../auth/session';
import { isNetworkError } from '../offline/failures';
import { cacheStore, isCacheOwner, KEPT_MS, setCacheOwner } from './cacheStore';

const MINUTE = 60_000;
/** However old a list is, without a connection it is all that the user has. */
export const CACHE_AGE_MS = Number.POSITIVE_INFINITY;

export function shouldRetry(failures: number, error: Error): boolean {
  return failures < 2 && !isNetworkError(error);
}

/** Reads that were under way when their query was marked as stale: their answers may be older than the change. */
const outdated = new WeakSet<Promise<unknown>>();

/**
 * The library ends such a read and begins a new one only where older data is on the screen. Everywhere else it would
 * take the answer for fresh, so the query is marked again once that has come.
 */
class Client extends QueryClient {
  override invalidateQueries(...[filters, options]: Parameters<QueryClient['invalidateQueries']>) {
    const queries = this.getQueryCache().findAll(filters);
    const reads = new Map(queries.map((query) => [query, query.promise]));
    const refetching = super.invalidateQueries(filters, options);
    for (const [query, read] of reads) {
      if (!read || read !== query.promise || outdated.has(read)) continue;
      outdated.add(read);
      const markAgain = () => super.invalidateQueries({ predicate: (one) => one === query });
      // A failed read leaves its query stale.
      read.then(markAgain, () => {});
    }
    return refetching;
  }
}

export const queryClient = new Client({
  defaultOptions: {
    queries: {
      gcTime: CACHE_AGE_MS,
      staleTime: 5 * MINUTE,
      refetchOnWindowFocus: false,
      networkMode: 'offlineFirst',
      retry: shouldRetry,
    },
    // The offline layer queues writes, so mutations are never paused.
    mutations: { networkMode: 'always' },
    // A query whose last refetch failed is persisted too: the next offline start needs its data.
    dehydrate: {
      shouldDehydrateQuery: ({ state, meta }) =>
        state.data !== undefined && meta?.persist !== false,
    },
  },
});

/**
 * Once the server has answered, removes the lists that weren't refreshed for 30 days, also from the device. The
 * answer for which it waits is that of the system settings: every page behind the gates fetches them, and unlike
 * other queries they never succeed without the server.
 */
const stopWaiting = queryClient.getQueryCache().subscribe((event) => {
  if (event.type !== 'updated' || event.action.type !== 'success' || event.action.manual) return;
  if (event.query.queryKey[0] !== 'system_settings') return;
  stopWaiting();
  const isOld = ({ state }: Query) => state.dataUpdatedAt < Date.now() - KEPT_MS;
  queryClient.removeQueries({ type: 'inactive', predicate: isOld });
});

/** Clears the cache and its persisted copy. Await it before a page load that ends a session. */
export async function emptyCache(nextUserId = getCurrentUserId()) {
  setCacheOwner(nextUserId);
  queryClient.clear();
  await cacheStore.removeClient();
}

/** Empties the cache if it belongs to another user, so that no account sees rows that another has fetched. */
export async function bindCacheTo(userId: string) {
  if (!isCacheOwner(userId)) await emptyCache(userId);
}
