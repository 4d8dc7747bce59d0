/*
 * Runs queries and writes against the test services, switches the connection off and on, and
 * compares what screens show with what the database stores. Writes go through `ownRows` tables or
 * the preferences store; those made after `connect(false)` are queued, and the tests expect them
 * stored once `connect(true)` has been awaited. Queries are mounted as hooks, so `result.current`
 * follows the cache and `vi.waitFor` bridges the time until a refetch arrives. The rollback test
 * at the end needs no table, because it holds its mutations open itself.
 */
import { expect, test, vi } from 'vitest';
import { SESSION_KEY } from '../auth/session';
import { reasonFor } from '../notices/failure';
import { applyToRows, readQueue, useOfflineStore } from '../offline';
import { usePreferencesStore } from '../preferences';
import { connect, createUser, loseAnswers, mount, signIn, userPerTest } from '../testing/services';
import { defineQuery, patchQuery, queryClient, useUserMutation, useUserQuery } from '.';
import { ownRows } from './ownRows';

const projects = ownRows('dev_projects');
const tasks = ownRows('dev_project_tasks');

const { user, stored } = userPerTest();

test('an update sends only what it is given; a row that is gone is an error, and leaves the list', async () => {
  const web = await projects.insert(user.id, { title: 'Web', description: 'Old' });
  const { id } = web;
  const gone = await projects.insert(user.id, { title: 'Gone' });
  const list = defineQuery('dev_projects', (userId) => projects.list(userId));
  const { result } = mount(() => useUserQuery(list()).data?.length);
  await vi.waitFor(() => expect(result.current).toBe(2));
  // Deleted through the user's separate client instead of `projects`, as another device would do
  // it.
  await user.client.from('dev_projects').delete().eq('id', gone.id);
  const error = await projects.update(user.id, { id: gone.id, title: 'App' }).catch((one) => one);
  expect(reasonFor(error)).toBe('common.controls.deletedElsewhere');
  await vi.waitFor(() => expect(result.current).toBe(1));

  await connect(false);
  // An update with nothing but undefined values adds nothing to the queue, which holds just the
  // `App` write below.
  await projects.update(user.id, { id, title: undefined });
  await projects.update(user.id, { id, seen: web, title: 'App' });
  const queued = (await readQueue(user.id)).map(({ payload, seen }) => ({ payload, seen }));
  // Although the whole row was passed as `seen`, only the old value of the changed column and
  // `updated_at` are kept; `description` is left out.
  expect(queued).toEqual([{ payload: { title: 'App' }, seen: { title: 'Web', updated_at: null } }]);
  await connect(true);
  expect(await projects.list(user.id)).toMatchObject([{ title: 'App', description: 'Old' }]);
});

test('saving again under the same id ends as one row with the last values, but never another’s', async () => {
  const id = crypto.randomUUID();
  await projects.insertOnce(user.id, { id, title: 'Web' });
  expect(await projects.insertOnce(user.id, { id, title: 'App' })).toMatchObject({ title: 'App' });
  await connect(false);
  // Saved offline, so the id meets the existing row only when the queue is sent, and must still
  // end as an update of it.
  await projects.insertOnce(user.id, { id, title: 'Shop' });
  await connect(true);

  const other = await createUser(`other${id.slice(0, 8)}`);
  await signIn(other);
  // The id belongs to a row of the first user, so this save has to fail instead of overwriting it,
  // and the title stays `Shop`.
  await expect(projects.insertOnce(other.id, { id, title: 'Mine' })).rejects.toThrow('duplicate');
  expect(await stored('title', 'dev_projects')).toEqual([{ title: 'Shop' }]);
});

test('queued writes show in plain, filtered and nested lists; dependent queries refetch', async () => {
  const web = await projects.insert(user.id, { title: 'Web' });
  const app = await projects.insert(user.id, { title: 'App' });
  await tasks.insert(user.id, { project_id: web.id, title: 'Old' });
  const tasksOf = (userId: string, id: string) =>
    tasks.list(userId, (query) => query.eq('project_id', id));
  const all = defineQuery('dev_project_tasks', (userId) => tasks.list(userId));
  const filtered = defineQuery('tasks_of', tasksOf, {
    table: 'dev_project_tasks',
    // Decides from the row and the query's arguments whether a queued row belongs in the list, so
    // `New` shows up under `web` and not under `app`.
    matches: (task, id) => task.project_id === id,
  });
  const nested = defineQuery('project', async (userId) => ({ tasks: await tasks.list(userId) }), {
    dependsOn: ['dev_project_tasks'],
    // The data is an object around the rows and not a plain list, so the query itself says where a
    // write goes.
    applyWrite: (data, write) => ({ tasks: applyToRows(data.tasks, write) }),
  });
  // Without `applyWrite` this list of strings can't show queued writes: it keeps `Old` while
  // offline and changes only when it is fetched again.
  const titles = defineQuery(
    'titles',
    async (userId) => (await tasks.list(userId)).map(({ title }) => title),
    { dependsOn: ['dev_project_tasks'] },
  );
  const { result } = mount(() => {
    const lists = [
      useUserQuery(all()).data,
      useUserQuery(filtered(web.id)).data,
      useUserQuery(filtered(app.id)).data,
      useUserQuery(nested()).data?.tasks,
    ];
    return [...lists.map((list) => list?.map(({ title }) => title)), useUserQuery(titles()).data];
  });
  const shows = (lists: string[][]) => vi.waitFor(() => expect(result.current).toEqual(lists));
  await shows([['Old'], ['Old'], [], ['Old'], ['Old']]);

  await connect(false);
  await tasks.removeWhere(user.id, { project_id: web.id });
  const { id } = await tasks.insert(user.id, { project_id: web.id, title: 'New' });
  await shows([['New'], ['New'], [], ['New'], ['Old']]);
  await connect(true);
  await shows([['New'], ['New'], [], ['New'], ['New']]);

  await connect(false);
  await tasks.update(user.id, { id, project_id: app.id });
  // The queued move takes the task out of one filtered list and into the other before the database
  // knows of it.
  await shows([['New'], [], ['New'], ['New'], ['New']]);
});

test('a list that could not be read again after a write is read once more', async () => {
  const { id } = await projects.insert(user.id, { title: 'Old' });
  const list = defineQuery('dev_projects', (userId) => projects.list(userId));
  const { result } = mount(() => useUserQuery(list()));
  await vi.waitFor(() => expect(result.current.data).toHaveLength(1));
  // Only GET requests are affected, so the update below still succeeds and just the refetch after
  // it fails.
  const reconnect = loseAnswers('GET', 'dev_projects');
  const { mutateAsync } = mount(() =>
    useUserMutation(projects.update, { refreshes: ['dev_projects'] }),
  ).result.current;
  await mutateAsync({ id, title: 'New' });
  await vi.waitFor(() => expect(result.current.isError).toBe(true));
  reconnect();
  // The failed refetch leaves the earlier rows in place. The new title then has to arrive within
  // four seconds, without another mutation.
  expect(result.current.data).toMatchObject([{ title: 'Old' }]);
  await vi.waitFor(() => expect(result.current.data).toMatchObject([{ title: 'New' }]), 4000);
});

test('an expired token counts as no connection, until it has been renewed', async () => {
  await connect(false);
  const session = JSON.parse(localStorage.getItem(SESSION_KEY) ?? '');
  // `expires_at` counts seconds since 1970, so 1 makes the stored session long expired.
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...session, expires_at: 1 }));
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const list = defineQuery('dev_projects', (userId) => projects.list(userId));
  const { result } = mount(() => {
    // Only changes of what has been read render the hook again.
    const { data, error } = useUserQuery(list());
    return { data, error };
  });
  await vi.waitFor(() => expect(result.current.error?.message).toMatch('could not be renewed'));
  // Written while the token can't be renewed, so the row has to wait in the queue; later it must
  // reach the list and leave nothing pending.
  await projects.insert(user.id, { title: 'Web' });

  onLine.mockRestore();
  await connect(true);
  await vi.waitFor(() => expect(result.current.data).toMatchObject([{ title: 'Web' }]));
  await vi.waitFor(() =>
    expect(useOfflineStore.getState()).toMatchObject({ online: true, pending: 0 }),
  );
});

test.each([true, false])(
  'preferences keep what another device changed; online: %s',
  async (isOnline) => {
    const { fetchPreferences, updatePreferences } = usePreferencesStore.getState();
    const elsewhere = (preferences: object) =>
      user.client
        .from('app_user_preferences')
        .upsert({ user_id: user.id, preferences: preferences as never })
        .throwOnError();
    await elsewhere({ profile: { weight: 60, height: 170, goal: 'run' } });
    await fetchPreferences(user.id);
    // The page read height 170 before this change, so its own copy is out of date when it saves.
    await elsewhere({ profile: { weight: 60, height: 171, goal: 'run' }, currency: 'EUR' });

    await connect(isOnline);
    // Compared with the copy read before, `weight`, `days` and `note` differ, `goal` is gone and
    // `height` is the same. Only these differences may be stored, so the other device's 171 and
    // `currency` survive while `goal` disappears.
    await updatePreferences({
      profile: { weight: 61, height: 170, days: [1, 3], note: null },
    } as never);
    expect(useOfflineStore.getState().pending).toBe(isOnline ? 0 : 1);
    await connect(true);
    expect(await stored('preferences', 'app_user_preferences')).toEqual([
      {
        preferences: {
          profile: { weight: 61, height: 171, days: [1, 3], note: null },
          currency: 'EUR',
        },
      },
    ]);
  },
);

test.each([true, false])(
  'a changed list keeps what other devices have added to it or removed from it; online: %s',
  async (isOnline) => {
    const { fetchPreferences, updatePreferences } = usePreferencesStore.getState();
    const elsewhere = (dashboard_modules: string[]) =>
      user.client
        .from('app_user_preferences')
        .upsert({ user_id: user.id, preferences: { dashboard_modules } })
        .throwOnError();
    await elsewhere(['finance', 'academic', 'recipes']);
    await fetchPreferences(user.id);
    await elsewhere(['academic', 'recipes', 'fitness']);

    await connect(isOnline);
    // Against the list read before, this removes `recipes` and nothing else; leaving `finance` in
    // is no request to add it again.
    await updatePreferences({ dashboard_modules: ['finance', 'academic'] });
    const shown = usePreferencesStore.getState().preferences.dashboard_modules;
    // Starts from the list shown now, which may already be the merged one when online, so that the
    // only new change is `calendar` in front.
    await updatePreferences({ dashboard_modules: ['calendar', ...shown] });
    await connect(true);
    // `recipes` was removed here and `finance` elsewhere, `calendar` was added here and `fitness`
    // elsewhere, so `academic` alone remains of the first list.
    const kept = { dashboard_modules: ['calendar', 'academic', 'fitness'] };
    expect(await stored('preferences', 'app_user_preferences')).toEqual([{ preferences: kept }]);
    // After a write that was answered at once, the page has the merged list already.
    if (!isOnline) await fetchPreferences(user.id);
    expect(usePreferencesStore.getState().preferences).toMatchObject(kept);
  },
);

test.each([
  ['a', 'b'],
  ['b', 'a'],
])('optimistic changes are rolled back one by one: %s fails before %s', async (first, second) => {
  const day = defineQuery('day', async (_userId, _date: string) => ['stored']);
  const total = defineQuery('total', async () => 1);
  await Promise.all([day('mon'), day('tue')].map((query) => queryClient.fetchQuery(query)));
  await queryClient.fetchQuery(total());
  const fail = new Map<string, (error: Error) => void>();
  // Each mutation stays pending until its stored `reject` is called, which lets the test choose
  // the order of the failures.
  const { mutate } = mount(() =>
    useUserMutation((_userId, name: string) => new Promise((_, reject) => fail.set(name, reject)), {
      // `day` without arguments patches the lists of both days, while `total()` names a single
      // query.
      optimistic: (name) => [
        patchQuery(day, (names) => [...names, name]),
        patchQuery(total(), (count) => count + 1),
      ],
    }),
  ).result.current;
  // The total starts at 1, like the lists with their one entry, so it must equal their length at
  // each step: 3, then 2, then 1.
  const shows = (names: string[]) =>
    vi.waitFor(() =>
      expect(
        [day('mon'), day('tue'), total()].map(({ queryKey }) =>
          queryClient.getQueryData([...queryKey]),
        ),
      ).toEqual([names, names, names.length]),
    );

  mutate('a');
  mutate('b');
  await shows(['stored', 'a', 'b']);
  // Both functions must have stored their `reject` by now, or the optional calls below would do
  // nothing.
  await vi.waitFor(() => expect(fail.size).toBe(2));
  fail.get(first)?.(new Error('refused'));
  // Restoring a snapshot from before `a` would also drop `b`, so only the failed change may be
  // undone.
  await shows(['stored', second]);
  fail.get(second)?.(new Error('refused'));
  await shows(['stored']);
});
