// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { refuse, serveTables, type TableCall } from '../testing/tables';
import { type Change, withChanges } from './changes';

type Row = Record<string, unknown>;

/** One row per user, as the server keeps them. */
let rows: Record<string, Row>;
/**
 * While false, requests for the preferences are refused with 500, but `navigator.onLine` doesn't
 * change.
 */
let connected: boolean;

/**
 * The filter arrives as `eq.ana`, which gives `ana`. An insert names its user in the body instead.
 */
const userOf = ({ query }: TableCall) => query.get('user_id')?.replace('eq.', '') ?? '';

function serve() {
  return serveTables({
    app_modules: () => [{ id: 'calendar' }, { id: 'finance' }],
    app_user_preferences: (call) => {
      if (!connected) return refuse(500);
      const { preferences, user_id, changes } = (call.body ?? {}) as {
        preferences: Row;
        user_id: string;
        changes: Change[];
      };
      if (call.method === 'POST') rows[user_id] = preferences;
      // Applies the changes with the client's own `withChanges`, so keys that no change names stay
      // in the row.
      if (call.method === 'PATCH')
        rows[userOf(call)] = withChanges(rows[userOf(call)] ?? {}, changes);
      const stored = rows[userOf(call)];
      // No row gives an empty answer and not an error, which is what makes `readRow` insert a
      // first document.
      return stored ? [{ id: 'row', preferences: stored }] : [];
    },
  });
}

/** A page load: the modules start again, the device's storage stays. */
async function openPage() {
  // A fresh import gets its own store, `owner`, `reading` and `lastSave`. `store` is the getter
  // itself, so that each call sees the current state.
  vi.resetModules();
  const { usePreferencesStore, settlePreferences } = await import('.');
  return { store: usePreferencesStore.getState, settlePreferences };
}

beforeEach(() => {
  localStorage.clear();
  document.documentElement.className = '';
  connected = true;
  // `fitness_profile` and `finance_currency` are missing from the defaults, so they can reach the
  // store only from the row or a copy of it.
  rows = { ana: { theme: 'light', fitness_profile: { weight: '61' }, finance_currency: 'EUR' } };
});

test('a change made before the row was read keeps the keys of the other modules', async () => {
  const calls = serve();
  connected = false;
  const { store, settlePreferences } = await openPage();
  await store().fetchPreferences('ana');
  expect(store().known).toBe(false);
  await store().updatePreferences({ theme: 'rose' });
  // With no stored document and no confirmed row, `updatePreferences` only notes the change, as
  // there might be no row to patch.
  expect(calls.filter(({ method }) => method !== 'GET')).toEqual([]);

  connected = true;
  // The failed reading left `confirmed` false, so this reads the row first and then sends the
  // theme.
  await settlePreferences();
  expect(store().known).toBe(true);
  expect(rows.ana).toMatchObject({
    theme: 'rose',
    fitness_profile: { weight: '61' },
    finance_currency: 'EUR',
  });
});

test('an unsent change survives the page, and a sent one yields to other devices', async () => {
  serve();
  connected = false;
  let { store } = await openPage();
  await store().fetchPreferences('ana');
  await store().updatePreferences({ finance_currency: 'USD' });

  connected = true;
  ({ store } = await openPage());
  // A successful reading ends with a save, so no further change is needed to send the one from the
  // former page.
  await store().fetchPreferences('ana');
  expect(rows.ana?.finance_currency).toBe('USD');

  // Stands for another device. If the sent change were still listed as unsent, the next reading
  // would put USD over GBP again.
  rows.ana = { ...rows.ana, finance_currency: 'GBP' };
  await store().fetchPreferences('ana');
  expect(store().preferences.finance_currency).toBe('GBP');
});

test('a row on its way does not undo a change made meanwhile', async () => {
  serve();
  const { store } = await openPage();
  const read = store().fetchPreferences('ana');
  // `fetchPreferences` sets `reading` before it returns, so this change joins that reading's
  // `changes` and is applied over the EUR in the answer.
  const change = store().updatePreferences({ finance_currency: 'USD' });
  await Promise.all([read, change]);
  expect(store().preferences.finance_currency).toBe('USD');
  expect(rows.ana).toMatchObject({ finance_currency: 'USD', fitness_profile: { weight: '61' } });
});

test('a change made during a reading that fails is sent all the same', async () => {
  serve();
  const { store } = await openPage();
  await store().fetchPreferences('ana');
  const sent = vi.fn(() => [{ id: 'row' }]);
  serveTables({
    app_user_preferences: ({ method }) => (method === 'GET' ? refuse(500) : sent()),
  });
  // Not awaited, so that the change falls into the reading. The first fetch stored a document, so
  // the update doesn't wait for this one.
  void store().fetchPreferences('ana');
  await store().updatePreferences({ finance_currency: 'USD' });
  // Once, because a failed reading returns before its own save.
  expect(sent).toHaveBeenCalledOnce();
});

test('what another tab could not send goes with the next change', async () => {
  serve();
  const { store: oneTab } = await openPage();
  // Each tab has its own store, but both use the same local storage, where unsent changes are
  // kept.
  const { store: otherTab } = await openPage();
  await oneTab().fetchPreferences('ana');
  await otherTab().fetchPreferences('ana');
  connected = false;
  await oneTab().updatePreferences({ finance_currency: 'USD' });
  connected = true;
  await otherTab().updatePreferences({ theme: 'rose' });
  expect(rows.ana).toMatchObject({ finance_currency: 'USD', theme: 'rose' });
});

test.each(['in the same page', 'after a reload'])(
  'the next user inherits nothing %s',
  async (when) => {
    serve();
    let { store } = await openPage();
    await store().fetchPreferences('ana');
    await store().updatePreferences({ recipes_diet: 'vegan', dashboard_modules: ['selfcare'] });
    await store().fetchPreferences(null);

    // In the same page the store still holds ana's values, and `owner` tells that they aren't
    // ben's. After a reload `owner` comes from local storage.
    if (when === 'after a reload') ({ store } = await openPage());
    await store().fetchPreferences('ben');
    expect(store().preferences).not.toHaveProperty('fitness_profile');
    // The active modules are calendar and finance, so academic drops out of the pinned defaults.
    // The dashboard list isn't filtered.
    expect(rows.ben).toMatchObject({
      recipes_diet: 'omnivore',
      dashboard_modules: ['calendar', 'projects', 'fitness', 'finance'],
      bottom_nav_modules: ['finance', 'calendar'],
    });
  },
);

test.each([null, 'ben'])(
  'what is personal leaves the device with its user; next: %s',
  async (next) => {
    serve();
    rows.ana = {
      ...rows.ana,
      recipes_diet: 'vegan',
      finance_custom_categories: [{ name: 'Bets' }],
    };
    const { store } = await openPage();
    await store().fetchPreferences('ana');
    // Shows that the values did reach the device; otherwise their absence below would prove
    // nothing. They may occur in several copies, hence `arrayContaining`.
    expect(JSON.stringify(localStorage).match(/weight|vegan|Bets/g)).toEqual(
      expect.arrayContaining(['weight', 'vegan', 'Bets']),
    );
    // The removal must not depend on an answer from the server.
    connected = false;
    await (await openPage()).store().fetchPreferences(next);
    expect(JSON.stringify(localStorage)).not.toMatch(/weight|vegan|Bets/);
    expect(localStorage.getItem('theme')).toBe('light');
  },
);

test('a late row of the former user is not shown to the next', async () => {
  let answer = (_rows: Row[]) => {};
  serveTables({
    app_user_preferences: ({ query }) =>
      query.get('user_id') === 'eq.ana'
        ? new Promise<Row[]>((resolve) => {
            // Keeps ana's request open until the test calls `answer`.
            answer = resolve;
          })
        : [{ preferences: { theme: 'ocean' } }],
  });
  const { store } = await openPage();
  const late = store().fetchPreferences('ana');
  // Replaces ana's entry in `reading`. Her `read` later finds that its `changes` are no longer the
  // current ones, and drops the row.
  await store().fetchPreferences('ben');
  answer([{ preferences: { theme: 'light', fitness_profile: {} } }]);
  // Her answer must have been handled before the store is checked.
  await late;
  expect(store()).toMatchObject({ userId: 'ben', preferences: { theme: 'ocean' } });
  expect(store().preferences).not.toHaveProperty('fitness_profile');
});

test('a known user sees the last values before the server answers', async () => {
  serve();
  rows.ana = {
    hasCompletedOnboarding: true,
    bottom_nav_modules: ['finances', 'fitness', 'recipes', 'calendar'],
  };
  let { store } = await openPage();
  await store().fetchPreferences('ana');

  ({ store } = await openPage());
  expect(store().loading).toBe(true);
  const read = store().fetchPreferences('ana');
  // Checked without awaiting: `showKnown` runs before the first request. The stored document was
  // normalised when it was written, so `finances` is renamed and the fourth id is cut.
  expect(store()).toMatchObject({
    loading: false,
    preferences: {
      hasCompletedOnboarding: true,
      bottom_nav_modules: ['finance', 'fitness', 'recipes'],
    },
  });
  // Lets the request end within this test.
  await read;
});

test('a start without a connection knows every preference of its user', async () => {
  serve();
  let { store } = await openPage();
  await store().fetchPreferences('ana');
  // This key has no mirror of its own, so offline it can come only from the stored document.
  await store().updatePreferences({ finance_budget_limit: 500 });

  connected = false;
  ({ store } = await openPage());
  await store().fetchPreferences('ana');
  expect(store().preferences).toMatchObject({ ...rows.ana, finance_budget_limit: 500 });
});

test('quick changes reach the server in their order', async () => {
  serve();
  const { store } = await openPage();
  await store().fetchPreferences('ana');
  // All three calls start before any save ends. The saves run in a chain, so an older theme can't
  // arrive last.
  await Promise.all(
    ['light', 'amber', 'rose'].map((theme) => store().updatePreferences({ theme })),
  );
  expect(rows.ana?.theme).toBe('rose');
  // Each call applies its theme at once, without waiting for its save.
  expect(document.documentElement.dataset.theme).toBe('rose');
});
