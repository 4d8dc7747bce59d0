import { create } from 'zustand';
import { db } from '../data/database';
import type { Json } from '../data/database.types';
import { readLocal, readLocalJson, removeLocal, writeLocal } from '../platform/localValues';
import {
  devicePreferences,
  firstDocument,
  lastPreferences,
  normalise,
  type UserPreferences,
} from './document';
import { readMirrors, writeMirrors } from './mirrors';
import { applyTheme } from './theme';

export type { UserPreferences } from './document';

type Changes = Partial<UserPreferences>;

interface PreferencesStore {
  preferences: UserPreferences;
  userId: string | null;
  loading: boolean;
  /** The user's row, or its absence, was read in this page: only then may the whole document be sent. */
  confirmed: boolean;
  init: () => void;
  setUserId: (userId: string | null) => void;
  setLoading: (loading: boolean) => void;
  fetchPreferences: (userId?: string | null) => Promise<void>;
  updatePreferences: (changes: Changes) => Promise<void>;
}

const OWNER_KEY = 'preferences_owner';
const unsavedKey = (userId: string) => `${userId}_preferences_unsaved`;

/** Changes whose write hasn't reached the server; they survive the page. */
const readUnsaved = (userId: string) => (readLocalJson(unsavedKey(userId)) ?? {}) as Changes;
const hasUnsaved = (userId: string) => Object.keys(readUnsaved(userId)).length > 0;

function writeUnsaved(userId: string, changes: Changes) {
  if (Object.keys(changes).length) writeLocal(unsavedKey(userId), JSON.stringify(changes));
  else removeLocal(unsavedKey(userId));
}

function forgetSaved(userId: string, saved: Changes) {
  const left = Object.entries(readUnsaved(userId)).filter(
    ([key, value]) => JSON.stringify(value) !== JSON.stringify(saved[key as keyof Changes]),
  );
  writeUnsaved(userId, Object.fromEntries(left));
}

/** The read under way; changes made meanwhile must outlive the row it brings. */
let reading: { userId: string; changes: Changes; done: Promise<void> } | undefined;
let lastSave: Promise<void> = Promise.resolve();

/** One write after another: two at once could arrive in the wrong order. */
function save(userId: string): Promise<void> {
  const next = lastSave.then(() => send(userId));
  lastSave = next.catch(() => {});
  return next;
}

async function send(userId: string) {
  const { preferences, userId: present } = usePreferencesStore.getState();
  if (present !== userId) return;
  // Some of them may have been made in another tab, whose document this one doesn't know.
  const sent = readUnsaved(userId);
  const { data } = await db
    .from('app_user_preferences')
    .update({ preferences: { ...preferences, ...sent } as Json })
    .eq('user_id', userId)
    .select('id');
  // A write that was only queued on this device answers without the row's id.
  if (data?.some((row) => row.id)) forgetSaved(userId, sent);
}

async function readActiveModules(): Promise<string[]> {
  const { data } = await db.from('app_modules').select('id').eq('is_active', true);
  return data?.map((row) => row.id) ?? [];
}

/** Whose choices the store and the device hold; the next user starts from the defaults. */
let owner = readLocal(OWNER_KEY);

export const usePreferencesStore = create<PreferencesStore>()((set, get) => {
  /** The user's last known values, before any request. */
  function showKnown(userId: string, unsaved: Changes) {
    const mirrors = readMirrors(userId);
    const known = Object.keys(mirrors).length > 0;
    const start = owner && owner !== userId ? devicePreferences() : get().preferences;
    const newcomer = get().userId !== userId;
    owner = userId;
    writeLocal(OWNER_KEY, userId);
    set({
      userId,
      preferences: { ...start, ...mirrors, ...unsaved },
      loading: known ? false : newcomer || get().loading,
      confirmed: get().confirmed && !newcomer,
    });
  }

  async function readRow(userId: string, changes: Changes) {
    const { data, error } = await db
      .from('app_user_preferences')
      .select('preferences')
      .eq('user_id', userId)
      .maybeSingle();
    if (error) return undefined;
    const stored = data?.preferences as Changes | null | undefined;
    if (stored) return normalise({ ...get().preferences, ...stored, ...changes });

    const first = firstDocument(get().preferences, await readActiveModules());
    if (get().userId !== userId) return undefined;
    await db.from('app_user_preferences').insert({ user_id: userId, preferences: first as Json });
    return { ...devicePreferences(), ...first, ...changes };
  }

  async function read(userId: string, changes: Changes) {
    const preferences = await readRow(userId, changes).catch(() => undefined);
    // Somebody else may have signed in while the row was on its way.
    if (reading?.changes !== changes) return;
    reading = undefined;
    if (!preferences) return set({ loading: false });

    writeMirrors(preferences, userId);
    applyTheme(preferences.theme);
    set({ preferences, loading: false, confirmed: true });
    if (hasUnsaved(userId)) await save(userId);
  }

  return {
    preferences: lastPreferences(),
    userId: null,
    loading: true,
    confirmed: false,

    init: () => applyTheme(get().preferences.theme),
    setUserId: (userId) => set({ userId }),
    setLoading: (loading) => set({ loading }),

    async fetchPreferences(userId) {
      if (!userId) {
        reading = undefined;
        return set({ loading: false, userId: null, confirmed: false });
      }
      if (reading?.userId === userId) return reading.done;
      const changes = readUnsaved(userId);
      showKnown(userId, changes);
      const done = read(userId, changes);
      reading = { userId, changes, done };
      return done;
    },

    async updatePreferences(part) {
      const changes = normalise(part);
      const { userId, preferences } = get();
      set({ preferences: { ...preferences, ...changes } });
      writeMirrors(changes, userId);
      if ('theme' in changes) applyTheme(changes.theme);
      if (!userId) return;

      writeUnsaved(userId, { ...readUnsaved(userId), ...changes });
      if (reading?.userId === userId) {
        Object.assign(reading.changes, changes);
        await reading.done;
        // It was sent together with the row that came, if one came.
        if (!hasUnsaved(userId)) return;
      }
      if (get().confirmed) await save(userId);
    },
  };
});

usePreferencesStore.getState().init();

/** For the moment when the connection is back and the queue of writes is empty. */
export async function settlePreferences() {
  const { userId, confirmed, fetchPreferences } = usePreferencesStore.getState();
  if (!userId) return;
  if (!confirmed || hasUnsaved(userId)) await fetchPreferences(userId);
}
