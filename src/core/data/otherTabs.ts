import { getCurrentUserId } from '../auth/session';
import { isCacheOwner } from './cacheStore';

const actions = new Map<string, (...args: never[]) => void>();
let channel: BroadcastChannel | undefined;

/**
 * Returns `action`, a change to the query cache, so that each call also runs it in the user's other tabs. The first
 * argument must be the table or the query key: a tab that hasn't loaded the action refetches those queries instead.
 */
export function inEveryTab<Args extends unknown[]>(name: string, action: (...args: Args) => void) {
  actions.set(name, action as never);
  return (...args: Args) => {
    action(...args);
    channel?.postMessage({ userId: getCurrentUserId(), name, args });
  };
}

/** Called once, at start-up. */
export function connectTabs() {
  if (typeof BroadcastChannel === 'undefined') return;
  channel = new BroadcastChannel('query_cache');
  channel.addEventListener('message', ({ data: { userId, name, args } }) => {
    if (!isCacheOwner(userId)) return;
    // A tab that hasn't loaded the file with this action may still hold lists of the table.
    const action = actions.get(name) ?? actions.get('invalidate');
    action?.(...(args as never[]));
  });
}
