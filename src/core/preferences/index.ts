import { create } from 'zustand';
import { db } from '../data/database';
import type { Json } from '../data/database.types';
import { readLocal, writeLocal } from '../device/localValues';
import { type Change, changesOf, withChanges } from './changes';
import {
  devicePreferences,
  firstDocument,
  lastPreferences,
  normalise,
  type UserPreferences,
} from './document';
import {
  documentKey,
  forgetUser,
  readDocument,
  readMirrors,
  writeDocument,
  writeMirrors,
} from './mirrors';
import { applyTheme } from './theme';
import { addUnsent, readQueued, readUnsent, sendUnsent } from './unsent';

export type { UserPreferences } from './document';

type Part = Partial<UserPreferences>;

interface PreferencesStore {
  preferences: UserPreferences;
  userId: string | null;
  loading: boolean;
  /** The user's row, or its absence, was read in this page. */
  confirmed: boolean;
  /** `preferences` are the user's own, read in this page or earlier on this device, and not defaults. */
  known: boolean;
  init: () => void;
  setUserId: (userId: string | null) => void;
  setLoading: (loading: boolean) => void;
  fetchPreferences: (userId?: string | null) => Promise<void>;
  updatePreferences: (part: Part) => Promise<void>;
}

const OWNER_KEY = 'preferences_owner';

/** The request for the row that is under way. `changes` made meanwhile are applied to its answer. */
let reading: { userId: string; changes: Change[]; done: Promise<void> } | undefined;
let lastSave: Promise<void> = Promise.resolve();

/** Sends the unsent changes and shows the answer, in which they are merged with those of other devices. */
async function sendChanges(userId: string) {
  const isPresent = () => usePreferencesStore.getState().userId === userId;
  const stored = isPresent() ? await sendUnsent(userId) : undefined;
  if (!stored || !isPresent()) return;
  const { preferences } = usePreferencesStore.getState();
  const { theme, language } = preferences;
  const merged = { ...preferences, ...stored, theme, language };
  const next = normalise(withChanges(merged, readUnsent(userId)));
  writeDocument(userId, next);
  usePreferencesStore.setState({ preferences: next });
}

/** One write after another: two at once could arrive in the wrong order. */
function save(userId: string): Promise<void> {
  const next = lastSave.then(() => sendChanges(userId));
  lastSave = next.catch(() => {});
  return next;
}

async function readActiveModules(): Promise<string[]> {
  const { data } = await db.from('app_modules').select('id').eq('is_active', true);
  return data?.map((row) => row.id) ?? [];
}

/** The user whose choices the store and the device hold. Any other user starts from the defaults. */
let owner = readLocal(OWNER_KEY);

export const usePreferencesStore = create<PreferencesStore>()((set, get) => {
  /** The user's last known values, before any request. */
  function showKnown(userId: string, unsent: Change[]) {
    const document = readDocument(userId);
    const kept = { ...readMirrors(userId), ...document };
    const start = owner && owner !== userId ? devicePreferences() : get().preferences;
    // These two may have been changed on this device while nobody was signed in.
    const { theme, language } = start;
    const newcomer = get().userId !== userId;
    owner = userId;
    writeLocal(OWNER_KEY, userId);
    set({
      userId,
      preferences: withChanges({ ...start, ...kept, theme, language }, unsent),
      loading: Object.keys(kept).length > 0 ? false : newcomer || get().loading,
      confirmed: get().confirmed && !newcomer,
      known: document !== undefined || (get().known && !newcomer),
    });
  }

  async function readRow(userId: string) {
    // Read before the row: a write that is sent in between may still be missing from the row.
    const queued = await readQueued(userId);
    const { data, error } = await db
      .from('app_user_preferences')
      .select('preferences')
      .eq('user_id', userId)
      .maybeSingle();
    if (error) return undefined;
    const stored = data?.preferences as Part | null | undefined;
    if (stored) return withChanges({ ...get().preferences, ...stored }, queued);

    // The link that confirms an address may open on a device that never had the account's language.
    const { session } = (await db.auth.getSession()).data;
    const language = session?.user.user_metadata.language ?? get().preferences.language;
    const first = firstDocument({ ...get().preferences, language }, await readActiveModules());
    if (get().userId !== userId) return undefined;
    await db.from('app_user_preferences').insert({ user_id: userId, preferences: first as Json });
    return { ...devicePreferences(), ...first };
  }

  async function read(userId: string, changes: Change[]) {
    const stored = await readRow(userId).catch(() => undefined);
    // Somebody else may have signed in while the row was on its way.
    if (reading?.changes !== changes) return;
    reading = undefined;
    if (!stored) return set({ loading: false });

    const preferences = normalise(withChanges(stored, changes));
    writeDocument(userId, preferences);
    writeMirrors(preferences, userId);
    applyTheme(preferences.theme);
    set({ preferences, loading: false, confirmed: true, known: true });
    await save(userId);
  }

  return {
    preferences: lastPreferences(),
    userId: null,
    loading: true,
    confirmed: false,
    known: false,

    init: () => applyTheme(get().preferences.theme),
    setUserId: (userId) => set({ userId }),
    setLoading: (loading) => set({ loading }),

    async fetchPreferences(userId) {
      if (owner && owner !== userId) forgetUser(owner);
      if (!userId) {
        reading = undefined;
        return set({ loading: false, userId: null, confirmed: false, known: false });
      }
      if (reading?.userId === userId) return reading.done;
      const changes = [...readUnsent(userId)];
      showKnown(userId, changes);
      const done = read(userId, changes);
      reading = { userId, changes, done };
      return done;
    },

    async updatePreferences(part) {
      const values = normalise(part);
      const { userId, preferences } = get();
      set({ preferences: { ...preferences, ...values } });
      writeMirrors(values, userId);
      if ('theme' in values) applyTheme(values.theme);
      if (!userId) return;

      const changes = changesOf(preferences, values);
      addUnsent(userId, changes);
      const kept = readDocument(userId);
      if (kept) writeDocument(userId, withChanges(kept, changes));
      if (reading?.userId === userId) {
        reading.changes.push(...changes);
        if (!kept) await reading.done;
      }
      // Otherwise there may be no row to change yet: the first successful read sends them.
      if (kept || get().confirmed) await save(userId);
    },
  };
});

usePreferencesStore.getState().init();

/** Another tab has changed the document, or read it again. */
globalThis.window?.addEventListener('storage', ({ key }) => {
  const { userId, preferences } = usePreferencesStore.getState();
  if (!userId || key !== documentKey(userId)) return;
  const next = { ...preferences, ...readDocument(userId) };
  if (next.theme !== preferences.theme) applyTheme(next.theme);
  usePreferencesStore.setState({ preferences: next });
});

globalThis.window?.addEventListener('changed-elsewhere', ({ detail }) => {
  const { userId, fetchPreferences } = usePreferencesStore.getState();
  if (userId && detail.includes('app_user_preferences')) void fetchPreferences(userId);
});

/** To be called once the connection is back: makes up for a failed reading, and sends unsent changes. */
export async function settlePreferences() {
  const { userId, confirmed, fetchPreferences } = usePreferencesStore.getState();
  if (!userId) return;
  if (!confirmed || readUnsent(userId).length > 0) await fetchPreferences(userId);
}

/** Shown at once and kept on the device until the server has it, so callers needn't wait. */
export const savePreferences = (changes: Partial<UserPreferences>) =>
  usePreferencesStore.getState().updatePreferences(changes);
