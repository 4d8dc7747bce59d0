/*
 * Keeps the list of notifications in a zustand store and mirrors it in localStorage. The list is
 * read once when the store is created; after that each change goes through one function that cuts
 * it to the limit, updates the store and writes it back. A storage event from another tab replaces
 * the list in memory with the stored one.
 */
import { create } from 'zustand';
import { readLocalJson, writeLocal } from '../device/localValues';
import type { NotificationAction } from './inApp';
import { uniqueMoment } from './moment';

export interface NotificationItem {
  id: string;
  title: string;
  body: string;
  icon: string;
  /** A path inside the application or a full address. */
  link: string;
  category: string;
  accountEmail: string | null;
  timestamp: string;
  read: boolean;
  actions: NotificationAction[];
}

/**
 * Null counts as missing, and `url` is used only where `link` is empty. A given `read` is ignored:
 * new entries start unread.
 */
type NewEntry = { [Field in keyof NotificationItem]?: NotificationItem[Field] | null } & {
  url?: string | null;
};

interface NotificationStore {
  /** The newest first. They belong to the device, whoever is signed in. */
  notifications: NotificationItem[];
  addNotification: (entry: NewEntry) => void;
  markAsRead: (id: string) => void;
  markAllAsRead: () => void;
  deleteNotification: (id: string) => void;
  clearAll: () => void;
  getUnreadCount: () => number;
}

const KEY = 'corvelle_notifications_v1';
const LIMIT = 50;

/**
 * Anything but an array counts as an empty list, and items without a text id are dropped.
 */
function read(): NotificationItem[] {
  const stored = readLocalJson(KEY);
  return Array.isArray(stored) ? stored.filter((item) => typeof item?.id === 'string') : [];
}

/**
 * The random part can be shorter than five characters: 0.5 gives `i`, padded to `i0000`.
 */
const newId = () =>
  `notif_${uniqueMoment()}_${Math.random().toString(36).slice(2, 7).padEnd(5, '0')}`;

const toItem = (entry: NewEntry): NotificationItem => ({
  id: entry.id || newId(),
  title: entry.title || '',
  body: entry.body || '',
  icon: entry.icon || 'notifications',
  link: entry.link || entry.url || '/dashboard',
  category: entry.category || 'system',
  accountEmail: entry.accountEmail || null,
  timestamp: entry.timestamp || new Date().toISOString(),
  read: false,
  actions: entry.actions ?? [],
});

export const useNotificationStore = create<NotificationStore>()((set, get) => {
  const change = (next: (items: NotificationItem[]) => NotificationItem[]) => {
    // New items stand in front, so the cut drops the oldest: a 51st pushes out the last.
    const notifications = next(get().notifications).slice(0, LIMIT);
    set({ notifications });
    writeLocal(KEY, JSON.stringify(notifications));
  };
  const asRead = (item: NotificationItem) => ({ ...item, read: true });

  return {
    notifications: read(),
    addNotification: (entry) => {
      // An id that is still in the list is not added twice; once deleted or pushed out, it can
      // come again.
      if (entry.id && get().notifications.some(({ id }) => id === entry.id)) return;
      change((items) => [toItem(entry), ...items]);
    },
    markAsRead: (id) =>
      change((items) => items.map((item) => (item.id === id ? asRead(item) : item))),
    markAllAsRead: () => change((items) => items.map(asRead)),
    deleteNotification: (id) => change((items) => items.filter((item) => item.id !== id)),
    clearAll: () => change(() => []),
    getUnreadCount: () => get().notifications.filter((item) => !item.read).length,
  };
});

// Another tab has changed the list. Unless it is read again, the next change here would undo that.
globalThis.addEventListener?.('storage', ({ key }: StorageEvent) => {
  if (key === KEY) useNotificationStore.setState({ notifications: read() });
});
