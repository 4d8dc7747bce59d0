/*
 * Shows in-app notices one at a time and keeps the others in a queue. `announce` shows a notice or
 * adds it to the queue, and `dismiss` moves on to the next, whether a user or the timer calls it.
 * All share one timer, which belongs to the notice on the screen.
 */
import { create } from 'zustand';
import { type InAppNotificationDetail, useNotificationStore } from '@/core/notices';
import { uniqueMoment } from '@/core/notices/moment';

const FIRST_MS = 8500;
const NEXT_MS = 8000;
const AFTER_HOVER_MS = 5000;

/** A notice at the top of the screen, or waiting for its turn. */
export type IslandEntry = ReturnType<typeof toEntry>;

const toEntry = (detail: InAppNotificationDetail, defaultTitle: string) => ({
  id: `notif_${uniqueMoment()}`,
  title: detail.title || defaultTitle,
  body: detail.body || '',
  link: detail.url || null,
  icon: detail.icon || 'notifications',
  category: detail.category || detail.type || 'system',
  accountEmail: detail.accountEmail || null,
  targetUserId: detail.targetUserId || null,
  timestamp: new Date().toISOString(),
  actions: detail.actions ?? [],
});

interface Island {
  shown: IslandEntry | null;
  /** The oldest first. */
  queue: IslandEntry[];
  isExpanded: boolean;
  announce: (detail: InAppNotificationDetail, defaultTitle: string) => void;
  dismiss: (id: string) => void;
  setExpanded: (isExpanded: boolean) => void;
  /** Keeps the notice on the screen while the pointer is over it. */
  hold: () => void;
  release: () => void;
  clear: () => void;
}

export const useIsland = create<Island>()((set, get) => {
  let timer: ReturnType<typeof setTimeout> | undefined;

  // Each new notice starts out collapsed, whatever the last one was.
  function show(shown: IslandEntry | null, queue: IslandEntry[], duration: number) {
    set({ shown, queue, isExpanded: false });
    leaveAfter(duration);
  }

  // Drops the old timer first, so that two never run at once. With nothing shown, none is started.
  function leaveAfter(duration: number) {
    clearTimeout(timer);
    const id = get().shown?.id;
    if (id) timer = setTimeout(() => get().dismiss(id), duration);
  }

  return {
    shown: null,
    queue: [],
    isExpanded: false,

    announce(detail, defaultTitle) {
      // A notice with neither title nor body is ignored; the default title doesn't count.
      if (!detail.title && !detail.body) return;
      const entry = toEntry(detail, defaultTitle);
      // The drawer shows announcements apart from the history.
      if (entry.category !== 'announcement') useNotificationStore.getState().addNotification(entry);
      const { shown, queue } = get();
      if (shown) set({ queue: [...queue, entry] });
      else show(entry, [], FIRST_MS);
    },

    dismiss(id) {
      const { shown, queue } = get();
      // A late call for a notice that has already gone must not take its successor away.
      if (shown?.id !== id) return;
      const [next = null, ...waiting] = queue;
      show(next, waiting, NEXT_MS);
    },

    setExpanded: (isExpanded) => set({ isExpanded }),
    hold: () => clearTimeout(timer),
    // Starts a fresh 5 seconds, however much time was left before the hold.
    release: () => leaveAfter(AFTER_HOVER_MS),
    clear: () => show(null, [], 0),
  };
});
