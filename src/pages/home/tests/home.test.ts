/*
 * Runs the hooks and the backup of the home pages against the test services and then checks what
 * the database holds. Most tests open the checklist of one day, tick items and poll the stored
 * row, because writes arrive some time after the tick. The rest cover the full backup and the
 * profile, with requests refused or answers lost on purpose. Each test has to work with the
 * account from `userPerTest`, whose rows `stored` reads.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import {
  createUser,
  database,
  loseAnswers,
  mount,
  refuse,
  signIn,
  userPerTest,
  write,
} from '@/core/testing/services';

// Only `downloadJson` is replaced. The rest of the module stays real.
vi.mock('@/core/platform/files', async (original) => ({
  ...(await original<object>()),
  downloadJson: vi.fn(),
}));

/**
 * Dynamic imports run after all static ones, so the test services are set up before these modules
 * are loaded.
 */
const { db } = await import('@/core/data/database');
const { useFitnessDayStatuses, useUpsertFitnessDayStatus } = await import('@/modules/fitness');
const { useProfile } = await import('@/ui/chrome/profile');
const { useSaveProfile, useUploadAvatar } = await import('../profile/account');
const { useDayTicks } = await import('../routine/useDayTicks');
const { exportFullBackup } = await import('../settings/fullBackup');

const { user, stored } = userPerTest();
afterEach(() => void vi.restoreAllMocks());

const DAY = '2026-03-02';
/**
 * Without a row this is `undefined`, which fails the match, so a poll simply tries again.
 */
const storedDay = async () =>
  (await stored('status, progress::float, workout_logs', 'fitness_day_statuses'))[0];

/**
 * Waits until the stored days are loaded, so that no tick comes before them. It returns a function
 * because each render replaces `result.current`, and a value kept from earlier would be stale.
 */
async function openChecklist(items = ['a', 'b', 'c']) {
  const { result } = mount(() => ({
    ticks: useDayTicks(DAY, items),
    days: useFitnessDayStatuses(),
  }));
  await waitFor(() => expect(result.current.days.data).toBeDefined());
  return () => result.current.ticks;
}

test("the share of ticked items is the day's status, and ticks belong to one account", async () => {
  const ticks = await openChecklist();
  // Progress is the ticked share rounded to two decimals: 1 of 3 is 0.33, and 2 of 3 is 0.67 after
  // `b` is unticked. All ticked means done, none means pending.
  for (const [step, status, progress] of [
    [() => ticks().toggle('a'), 'in_progress', 0.33],
    [() => ticks().completeAll(), 'done', 1],
    [() => ticks().toggle('b'), 'in_progress', 0.67],
    [() => ticks().clearAll(), 'pending', 0],
    [() => ticks().toggle('c'), 'in_progress', 0.33],
  ] as const) {
    act(step);
    await expect.poll(storedDay, { timeout: 10_000 }).toMatchObject({ status, progress });
  }
  expect([...(await openChecklist())().completed]).toEqual(['c']);
  // The tick on `c` doesn't count in a list that lacks `c`.
  expect([...(await openChecklist(['a']))().completed]).toEqual([]);

  await signIn(await createUser('next_user'));
  expect([...(await openChecklist())().completed]).toEqual([]);
});

test.each([
  ['with sets', [{ name: 'Remo', reps: 8 }]],
  ['without sets', null],
])(
  'a workout finished %s stays so, also when this device has not heard of it',
  async (_, workout_logs) => {
    // 0.9 is a share that the checklist wouldn't write here, so an overwritten progress would
    // show.
    const finished = { status: 'done', progress: 0.9, workout_logs };
    const ticks = await openChecklist();
    // Inserted past the hooks and after the checklist has loaded its days, so the mounted page
    // doesn't know of this row.
    await user.client
      .from('fitness_day_statuses')
      .insert({ user_id: user.id, date: DAY, ...finished })
      .throwOnError();
    // Postgres changes `xmin` with every update of a row, even if its values stay the same. That
    // tells a write that arrived and kept the workout from one that hasn't arrived yet.
    const version = () => stored('xmin::text', 'fitness_day_statuses');

    // The workout had finished the day before the checklist did, so unticking must not undo that.
    for (const step of [() => ticks().completeAll(), () => ticks().toggle('a')]) {
      const before = await version();
      act(step);
      await expect.poll(version, { timeout: 10_000 }).not.toEqual(before);
      expect(await storedDay()).toEqual(finished);
    }
  },
);

test('a day that was marked as done without sets stays done', async () => {
  // This is the same status and progress that a completed checklist has, but the row was there
  // before the checklist opened. Unticking `a` would otherwise leave 0.67 and `in_progress`.
  const row = { user_id: user.id, date: DAY, status: 'done', progress: 1 };
  await user.client.from('fitness_day_statuses').insert(row).throwOnError();
  const ticks = await openChecklist();
  act(() => ticks().completeAll());
  act(() => ticks().toggle('a'));

  // Days are sent in order, so once this one is stored, any earlier write is too.
  const later = mount(() => useDayTicks('2026-03-03', ['a']));
  act(() => later.result.current.toggle('a'));
  await expect
    .poll(() => stored('status', 'fitness_day_statuses', 'date'), { timeout: 10_000 })
    .toEqual([{ status: 'done' }, { status: 'done' }]);
});

test('a workout takes over a day that the checklist had finished', async () => {
  const ticks = await openChecklist();
  act(() => ticks().completeAll());
  await expect.poll(storedDay, { timeout: 10_000 }).toMatchObject({ status: 'done' });
  // The workout replaces the checklist's progress of 1 with 0.9. Unticking afterwards must leave
  // that alone.
  await write(useUpsertFitnessDayStatus)({ date: DAY, status: 'done', progress: 0.9 });
  act(() => ticks().toggle('a'));

  // A later day again serves as the marker: once it is stored, the effect of the untick on the
  // first day would be visible too.
  await write(useUpsertFitnessDayStatus)({ date: '2026-03-03', status: 'done', progress: 1 });
  await expect
    .poll(() => stored('progress::float', 'fitness_day_statuses', 'date'), { timeout: 10_000 })
    .toEqual([{ progress: 0.9 }, { progress: 1 }]);
});

test('the backup reads long lists to their end and names what it could not read', async () => {
  // One SQL statement creates all 1200 rows for this user, without a request for each.
  await database.asPlatform((sql) =>
    sql(
      `insert into public.dev_projects (user_id, title) select $1, 'P' || n from generate_series(1, 1200) n`,
      [user.id],
    ),
  );
  const whole = await exportFullBackup();
  expect(whole).toMatchObject({ missing: [], unsent: [] });
  expect(whole.envelope.data.projects.projects).toHaveLength(1200);
  expect(whole.envelope.user.profile?.id).toBe(user.id);

  vi.spyOn(console, 'warn').mockImplementation(() => {});
  refuse('GET', 'dev_projects');
  const partial = await exportFullBackup();
  // The gap is named by its key in the backup, not by its table, and the list is there but empty.
  expect(partial.missing).toEqual(['projects']);
  expect(partial.envelope.data.projects.projects).toEqual([]);
});

test('a write that still waits does not stop the backup, which tells of it', async () => {
  // The insert returns although its answer is lost, and the row then counts as unsent, not as
  // missing.
  loseAnswers('POST', 'dev_projects');
  await db.from('dev_projects').insert({ user_id: user.id, title: 'Casa' });
  expect(await exportFullBackup()).toMatchObject({
    missing: [],
    unsent: [{ table: 'dev_projects', payload: { title: 'Casa' } }],
  });
});

test('a name that others would not get to see is a failed save', async () => {
  refuse('PATCH', 'app_users');
  await expect(write(useSaveProfile)({ name: 'Ana' })).rejects.toThrow('Refused');
});

test('a second picture is shown under a new address, and stored under a safe one', async () => {
  const profile = mount(useProfile).result;
  // Holds every address seen so far. The wait in each round ends only when the profile has one
  // that isn't among them, so the second upload can't pass with the address of the first.
  const shown = [profile.current.avatar_url];
  for (const content of ['one', 'two']) {
    await write(useUploadAvatar)(new File([content], 'me.p/../ng?', { type: 'image/png' }));
    await waitFor(() => expect(shown).not.toContain(profile.current.avatar_url), {
      timeout: 10_000,
    });
    shown.push(profile.current.avatar_url);
  }
  const { data } = await user.client.from('app_users').select('avatar_url').single();
  // None of the odd characters in the file's name may reach the path. The closing `$` also rules
  // out anything after the extension in the stored address.
  expect(data?.avatar_url).toMatch(new RegExp(`/avatars/${user.id}/avatar\\.png$`));
});
