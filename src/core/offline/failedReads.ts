import type { Query, QueryClient } from '@tanstack/react-query';
import { isNetworkError } from './failures';
import type { Probe } from './probe';
import type { OfflineStore } from './store';

const FIRST_WAIT_MS = 2000;
const LONGEST_WAIT_MS = 5 * 60_000;

/**
 * Repeats failed reads of what is on the screen: it may be older than the user's last write. Each wait is twice as long
 * as the one before, so that pages don't hold down a server that is in trouble. Without a connection nothing is
 * repeated: the reads are made up for once it is back.
 */
export function repeatFailedReads(cache: QueryClient, store: OfflineStore, probe: Probe) {
  const failures = new WeakMap<Query, { count: number; timer: ReturnType<typeof setTimeout> }>();
  cache.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated') return;
    const { query, action } = event;
    if (action.type === 'success' && !action.manual) failures.delete(query);
    if (action.type !== 'error' || !store.getState().online) return;

    if (isNetworkError(action.error) && !store.getState().probing) void probe.run();
    const { count = 0, timer } = failures.get(query) ?? {};
    // Other reads of the query may fail as well, and each would begin a series of its own.
    clearTimeout(timer);
    const repeat = () => {
      if (!store.getState().online) return;
      // Where nothing is shown, the page says so and offers to try again.
      const isOutdated = ({ state }: Query) => state.status === 'error' && state.data !== undefined;
      const predicate = (one: Query) => one === query && isOutdated(one);
      void cache.refetchQueries({ type: 'active', predicate }, { cancelRefetch: false });
    };
    const wait = Math.min(FIRST_WAIT_MS * 2 ** count, LONGEST_WAIT_MS);
    failures.set(query, { count: count + 1, timer: setTimeout(repeat, wait) });
  });
}
