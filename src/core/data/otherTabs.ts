import { getCurrentUserId } from '../auth/session';
import { isCacheOwner } from './cacheStore';

const actions = new Map<string, (...args: never[]) => void>();
let channel: BroadcastChannel | undefined;

/**
 * Makes a change to the query cache happen in the user's other tabs as well. Its first argument names
 * the table or query.
 */
export function inEveryTab<Args extends unknown[]>(name: string, action: (...args: Args) => void) {
  actions.set(name, action as never);
  return (...args: Args) => {
    action(...args);
    channel?.postMessage({ userId: getCurrentUserId(), name, args });
  };
}

/** Once at start-up. */
export function connectTabs() {
  if (typeof BroadcastChannel === 'undefined') return;
  channel = new BroadcastChannel('query_cache');
  channel.addEventListener('message', ({ data: { userId, name, args } }) => {
    if (!isCacheOwner(userId)) return;
    // A tab that hasn't loaded the action yet may still hold the table's lists.
    const action = actions.get(name) ?? actions.get('invalidate');
    action?.(...(args as never[]));
  });
}
