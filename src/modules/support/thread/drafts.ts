import { useSyncExternalStore } from 'react';

/** By conversation: a line may fail after its sender has left the thread. */
const drafts = new Map<string, string>();
const listeners = new Set<() => void>();

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function changeDraft(id: string, change: (typed: string) => string) {
  drafts.set(id, change(drafts.get(id) ?? ''));
  for (const listener of listeners) listener();
}

/** What is typed in a conversation, but not sent yet. */
export const useUnsentText = (id: string) =>
  useSyncExternalStore(subscribe, () => drafts.get(id) ?? '');
