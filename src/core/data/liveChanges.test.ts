/*
 * Checks against running services that a mounted list follows changes made elsewhere, without
 * losing changes of its own that are under way. `openDevices` sets up the page and a second
 * client, and returns only once a change has come through the feed, so the tests can count reads
 * and make changes from a known state. The last test looks at the stored changes instead of a
 * page.
 */
import { expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { testPassword } from '../../../services/testing.ts';
import { connect, database, mount, services, userPerTest } from '../testing/services';
import { defineQuery, patchQuery, useUserMutation, useUserQuery } from '.';
import { ownRows } from './ownRows';

vi.stubGlobal('WebSocket', WebSocket);
vi.mock('../platform/idle', () => ({ whenPageIdle: async () => {} }));
/**
 * A static import would run before the stub above, so the module is loaded here.
 */
const { useLiveChanges } = await import('./liveChanges');
vi.setConfig({ testTimeout: 60_000 });

const { user, stored } = userPerTest();
const rows = ownRows('dev_projects');
/**
 * Polls for up to 20 seconds instead of the default of one, as the answers come from real
 * services.
 */
const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000 });

/** A page that lists the projects, and a client that stands for another device. */
async function openDevices(projects: number) {
  const titles = Array.from({ length: projects }, (_, n) => ({ title: `Old ${n}` }));
  const old = await rows.insertMany(user.id, titles);
  const read = vi.fn((userId: string) => rows.list(userId));
  const query = defineQuery('dev_projects', read);
  const page = mount(() => {
    useLiveChanges(user.id);
    return useUserQuery(query());
  });
  // The first read has to be done before the other device writes, or the new row could arrive with
  // it and prove nothing about the feed.
  await eventually(() => page.result.current.data?.length).toBe(projects);
  const other = services.createClient();
  await other.auth.signInWithPassword({ email: user.email, password: testPassword });
  const add = (title: string) =>
    other.from('dev_projects').insert({ user_id: user.id, title }).throwOnError();
  // The feed is open once a change arrives.
  await add('First');
  await eventually(() => page.result.current.data?.length).toBe(projects + 1);
  // Reads made while opening are subtracted, so `reads()` starts from 0 in each test.
  const reads = read.mock.calls.length;
  const shown = () => page.result.current.data?.map(({ title }) => title) ?? [];
  return { old, other, add, query, shown, reads: () => read.mock.calls.length - reads, ...page };
}

test.each([
  { length: 2, reads: 1 },
  // Only the changed rows are read.
  { length: 250, reads: 0 },
])('a list of $length rows shows what another device stores after $reads reads', async (one) => {
  const page = await openDevices(one.length);
  const [changed, gone] = page.old;
  await rows.insert(user.id, { title: 'Own' });
  await page.other.from('dev_projects').delete().eq('id', gone?.id).throwOnError();
  await page.other.from('dev_projects').update({ title: 'New' }).eq('id', changed?.id);
  // The deletion was finished before the rename was sent, so once the new title shows, the deleted
  // row is expected to be gone without another wait.
  await eventually(page.shown).toContain('New');
  expect(page.shown()).not.toContain(gone?.title);
  expect(page.reads()).toBe(one.reads);
});

test.each([2, 250])('in a list of %i rows, changes that are under way stay', async (length) => {
  const page = await openDevices(length);
  const [first, second] = page.old;
  // Will hold the `resolve` of the mutation's promise, which keeps the write unanswered until the
  // test calls it.
  let store = () => {};
  const rename = mount(() =>
    useUserMutation(() => new Promise<void>((resolve) => (store = resolve)), {
      optimistic: () => [
        patchQuery(page.query, (list) =>
          list.map((row) => (row.id === first?.id ? { ...row, title: 'Optimistic' } : row)),
        ),
      ],
    }),
  );
  const renaming = rename.result.current.mutateAsync();
  await eventually(page.shown).toContain('Optimistic');
  await page.add('Meanwhile');
  // Gives the other device's row time to arrive; a list simply replaced by stored rows would lose
  // the optimistic title here, since the mutation stores nothing.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(page.shown()).toContain('Optimistic');
  store();
  await renaming;
  await eventually(page.shown).toContain('Meanwhile');

  await connect(false);
  await rows.update(user.id, { id: String(second?.id), title: 'Queued' });
  // Written directly in the database while the page is disconnected, so the page can learn of this
  // row only after it connects again.
  await database.asPlatform((sql) =>
    sql(`insert into dev_projects (user_id, title) values ($1, 'Unread')`, [user.id]),
  );
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(page.shown()).toContain('Queued');
  await connect(true);
  // Both titles must show together: the page's own offline change and the row it missed. Order and
  // other rows don't matter.
  await eventually(page.shown).toEqual(expect.arrayContaining(['Queued', 'Unread']));
});

test('a write clears a thousand of the changes that nobody asks for any more', async () => {
  await database.asPlatform((sql) =>
    sql(
      `insert into app_changes (user_id, table_name, changed_at)
       select $1, 'dev_projects', now() - interval '2 days' from generate_series(1, 1500)`,
      [user.id],
    ),
  );
  const oldAfterWrite = async () => {
    await rows.insert(user.id, { title: 'New' });
    const dates = await stored<{ changed_at: Date }>('changed_at', 'app_changes', 'changed_at');
    // Counts only changes older than a day (86,400,000 ms), so the seeded ones, two days old,
    // count and those recorded by the new writes don't.
    return dates.filter(({ changed_at }) => Date.now() - Number(changed_at) > 86_400_000).length;
  };
  // The calls run one after the other: 1500 less 1000 leaves 500, and the second write clears the
  // rest.
  expect([await oldAfterWrite(), await oldAfterWrite()]).toEqual([500, 0]);
});
