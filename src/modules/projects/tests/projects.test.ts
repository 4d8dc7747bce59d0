/*
 * Runs the project hooks against a real database and checks that the stored rows and the list on
 * screen agree after stale saves, refused requests, lost answers and work done offline. A test
 * usually opens a project through openProject, disturbs things with refuse, connect or sql, and
 * then compares tables and list. The function that refuse returns lifts the refusal again, so the
 * same call can be repeated.
 */
import { act } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { connect, database, mount, refuse, userPerTest, write } from '@/core/testing/services';
import {
  useAddProjectCategory,
  useDeleteProjectCategory,
  useUpdateProjectCategory,
} from '../data/categories';
import {
  useCreateWorkspaceProject,
  useDeleteWorkspaceProject,
  useEmptyProjectBin,
  usePurgeAllProjects,
  useRestoreWorkspaceProject,
  useUpdateProjectPriority,
  useWorkspaceProjects,
} from '../data/projects';
import { useAddTaskFocusMinutes, useReplaceProjectTasks, useUpdateTaskStage } from '../data/tasks';
import { useProjectForm } from '../editors/useProjectForm';
import type { TaskDraft } from '../rules/projects';

/**
 * Each wrapped hook becomes a function that a test can await directly, and a failed write shows up
 * as a rejected promise.
 */
const create = write(useCreateWorkspaceProject);
const remove = write(useDeleteWorkspaceProject);
const restore = write(useRestoreWorkspaceProject);
const emptyBin = write(useEmptyProjectBin);
const replace = write(useReplaceProjectTasks);
const setStage = write(useUpdateTaskStage);
const setPriority = write(useUpdateProjectPriority);
const addMinutes = write(useAddTaskFocusMinutes);
const purge = write(usePurgeAllProjects);
const addCategory = write(useAddProjectCategory);
const updateCategory = write(useUpdateProjectCategory);
const deleteCategory = write(useDeleteProjectCategory);

// One failing wait gives up after 15 seconds, inside this limit, so the report names the check
// that failed and not just a timeout.
vi.setConfig({ testTimeout: 30_000 });

const { user, stored } = userPerTest();
/**
 * Repeats the check while it throws or rejects, then hands back its result. Checks may therefore
 * be plain assertions or async reads.
 */
const until = <Result>(check: () => Result) => vi.waitFor(check, { timeout: 15_000 });
/**
 * Goes past the app's hooks, so the mounted list doesn't learn of the change from them. Tests use
 * it to play another device.
 */
const sql = (text: string, ...values: unknown[]) => database.asPlatform((run) => run(text, values));

/**
 * The id is made here and not by the database, so a test can name a task before it is stored and
 * send the same one twice.
 */
const task = (text: string): TaskDraft => ({
  id: crypto.randomUUID(),
  text,
  stage: 'todo',
  priority: 'not_urgent_important',
});
/**
 * Each call makes a new project id. To repeat a failed create, keep the draft and pass it again,
 * as a second call would describe another project.
 */
const form = (...tasks: TaskDraft[]) =>
  ({
    id: crypto.randomUUID(),
    title: 'Tesis',
    description: '',
    status: 'Active',
    category: 'dev',
    tags: ['dev'] as string[],
    priority: 'not_urgent_important',
    tasks,
  }) as const;

/**
 * Every call is a new period with its own id, so two credits for one task add up. Repeating the
 * same period needs a fixed id instead.
 */
const credit = (taskId: string, minutes: number) =>
  addMinutes({ id: crypto.randomUUID(), taskId, minutes });

/**
 * The column may be any SQL expression, such as an array of several columns or the whole row as
 * JSON. Rows come by position, and by creation time where positions are equal.
 */
const storedTasks = async (column = 'title') =>
  (
    await stored<{ value: unknown }>(
      `${column} as value`,
      'dev_project_tasks',
      'position, created_at',
    )
  ).map(({ value }) => value);

/**
 * Starts as a function that does nothing, so the cleanup also works after a test that never
 * mounted the list.
 */
let unmount = () => {};
afterEach(() => {
  unmount();
  vi.restoreAllMocks();
});

/**
 * Mount the list once per test: only the latest one is remembered for cleanup.
 */
function watch() {
  const hook = mount(useWorkspaceProjects);
  unmount = hook.unmount;
  return hook.result;
}

/**
 * The returned project is a snapshot from the moment of opening, which tests use as stale data,
 * while shown() reads the list as it is now. With no project yet, shown() throws, which keeps the
 * wait going.
 */
async function openProject(...tasks: TaskDraft[]) {
  await create(form(...tasks));
  const list = watch();
  const shown = () => list.current.data?.[0] ?? expect.unreachable();
  return { project: await until(shown), shown, list };
}

test('saves from the same stale list keep what each of them did', async () => {
  const [a, b, c] = [task('a'), task('b'), task('c')];
  const { project, shown } = await openProject(a, b, c);
  const from = { projectId: project.id, seen: project.tasks };
  await setStage({ taskId: a.id, stage: 'done' });
  // Compared with the list seen, a b c, this save removes b and adds d.
  await replace({ ...from, tasks: [a, c, task('d')] });
  // The list seen still holds b, so b is not new here and must not come back. It lacks d, so
  // leaving d out is not a deletion. Only e is added.
  await replace({ ...from, tasks: [a, b, c, task('e')] });
  await credit(a.id, 25);

  // An SQL array holds a single type, so the minutes are cast to text.
  expect(await storedTasks('array[title, stage, spent_minutes::text]')).toEqual([
    ['a', 'done', '25'],
    ['c', 'todo', '0'],
    ['d', 'todo', '0'],
    ['e', 'todo', '0'],
  ]);
  await until(() => expect(shown().tasks.map(({ text }) => text)).toEqual(['a', 'c', 'd', 'e']));
});

// The second value is what must be stored after the failure. A refused POST stops before a is
// deleted; a refused DELETE comes after c was added. New tasks thus go in before old ones go out,
// and a failure leaves too much rather than too little.
test.each([
  ['POST', ['a', 'b']],
  ['DELETE', ['a', 'b', 'c']],
])('a list whose %s fails loses nothing and can be saved again', async (method, meanwhile) => {
  const [a, b, c] = [task('a'), task('b'), task('c')];
  const { project, shown } = await openProject(a, b);
  const from = { projectId: project.id, seen: project.tasks };
  const allow = refuse(method, 'dev_project_tasks');
  await expect(replace({ ...from, tasks: [b, c] })).rejects.toThrow();
  expect(await storedTasks()).toEqual(meanwhile);
  await until(() => expect(shown().tasks.map(({ text }) => text)).toEqual(meanwhile));
  allow();
  // The retry still starts from the old list. In the DELETE case c is already stored and must not
  // appear twice.
  await replace({ ...from, tasks: [b, c, task('d')] });
  expect(await storedTasks()).toEqual(['b', 'c', 'd']);
});

test('after an edit that failed half way, the next Save stores what the form shows', async () => {
  const { project } = await openProject(task('a'));
  const form = mount(() => useProjectForm(project)).result;
  // The new task is the last in the list that addTask returns. Its id is kept so that the very
  // same row can be inserted by hand below.
  const [b] = form.current.addTask('b').slice(-1);
  act(() => form.current.set({ title: 'Novela' }));
  const allow = refuse('POST', 'dev_project_tasks');
  await act(() => expect(form.current.saveWorkspaceProject()).rejects.toThrow());
  allow();
  // The title was written before the tasks were refused, so a rejected save may already have
  // changed the project.
  expect(await stored('title', 'dev_projects')).toEqual([{ title: 'Novela' }]);
  // Its answer was lost: the row is there all the same.
  await sql(
    `insert into dev_project_tasks (id, user_id, project_id, title, position) values ($1, $2, $3, 'b', 1)`,
    b?.id,
    user.id,
    project.id,
  );
  // The form is back to what it was opened with. Comparing it only with the opened project would
  // find nothing to save and leave 'Novela' and b in the database.
  act(() => form.current.set({ title: 'Tesis', tasks: project.tasks }));
  await act(() => form.current.saveWorkspaceProject());
  expect(await stored('title', 'dev_projects')).toEqual([{ title: 'Tesis' }]);
  expect(await storedTasks()).toEqual(['a']);
});

test('a new project is stored with its tasks or not at all', async () => {
  const draft = form(task('a'));
  // The project itself is accepted and only its tasks are refused, so no project row may remain
  // after the failure.
  const allow = refuse('POST', 'dev_project_tasks');
  await expect(create(draft)).rejects.toThrow();
  expect(await stored('title', 'dev_projects')).toEqual([]);
  allow();
  await create(draft);
  expect(await storedTasks()).toEqual(['a']);
});

test('tasks that cannot be read are not shown as none, and more than a page is read whole', async () => {
  const { id } = await create(form());
  await sql(
    `insert into dev_project_tasks (user_id, project_id, title) select $1, $2, n::text from generate_series(1, 1200) n`,
    user.id,
    id,
  );
  // Refused before the list mounts, so its very first read fails. The data must stay undefined,
  // because a project shown with no tasks would look like a real answer.
  const allow = refuse('GET', 'dev_project_tasks');
  const list = watch();
  await until(() => expect(list.current).toMatchObject({ isPending: false, data: undefined }));
  allow();
  expect((await list.current.refetch())?.[0]?.tasks).toHaveLength(1200);
});

test('work done offline shows at once and arrives exactly once', async () => {
  const [a, b, c] = [task('a'), task('b'), task('c')];
  const list = watch();
  // The empty list has to be loaded before the connection goes, since the offline changes below
  // build on it.
  await until(() => expect(list.current.data).toEqual([]));
  const shown = () => list.current.data?.[0] ?? expect.unreachable();
  await connect(false);
  const { id: projectId } = await create(form(a, b));
  await until(() => expect(shown().tasks).toHaveLength(2));
  await replace({ projectId, seen: shown().tasks, tasks: [b, c] });
  await setStage({ taskId: c.id, stage: 'done' });
  await setPriority({ projectId, priority: 'urgent_important' });
  await credit(b.id, 25);
  await credit(b.id, 5);
  // Taken just before the removal, because the undo needs the project as it was last shown.
  const project = shown();
  await remove(project.id);
  await restore(project);
  // Of a, b and c, the replacement leaves b and c. The periods of 25 and 5 minutes make 30 for b,
  // the stage done ticks c, and the project's priority reaches both.
  const expected = [
    { title: 'b', completed: false, priority: 'urgent_important', spent_minutes: 30 },
    { title: 'c', completed: true, priority: 'urgent_important', spent_minutes: 0 },
  ];
  await until(() => expect(shown().tasks).toMatchObject(expected));

  await connect(true);
  // Matching an array also compares its length, so a task that arrived twice would fail here, and
  // so would minutes counted twice.
  await until(async () =>
    expect(await storedTasks('to_jsonb(dev_project_tasks)')).toMatchObject(expected),
  );
});

// The two flags are the connection at the deletion and at the undo. In the third case the server
// has carried out the deletion, but the undo has to wait.
test.each([
  ['online', true, true],
  ['offline', false, false],
  ['offline after a delete that arrived', true, false],
])('an undone deletion changes nothing (%s)', async (_, isOnlineBefore, isOnlineAfter) => {
  const [a, b] = [task('a'), task('b')];
  const { project, shown } = await openProject(a, b);
  // Whole rows are compared, so an undo that rebuilt the project from the stale snapshot would
  // show up in any column it changed.
  const everything = async () => [
    await stored('*', 'dev_projects'),
    await storedTasks('to_jsonb(dev_project_tasks)'),
  ];
  // Another device goes on, which this one hasn't seen.
  await sql(`update dev_projects set title = 'Tesis doctoral' where id = $1`, project.id);
  await sql('update dev_project_tasks set completed = true, spent_minutes = 9 where id = $1', a.id);
  await sql(
    `insert into dev_project_tasks (user_id, project_id, title, position) values ($1, $2, 'c', 2)`,
    user.id,
    project.id,
  );
  const before = await everything();

  await connect(isOnlineBefore);
  await remove(project.id);
  await connect(isOnlineAfter);
  await restore(project);
  // Offline the list can know only a and b; c appears once the server has been read again. Hence
  // at least two.
  await until(() => expect(shown().tasks.length).toBeGreaterThanOrEqual(2));
  await connect(true);
  await until(async () => expect(await everything()).toEqual(before));
  await until(() => expect(shown()).toMatchObject({ title: 'Tesis doctoral' }));
  await until(() => expect(shown().tasks.map(({ text }) => text)).toEqual(['a', 'b', 'c']));
});

test('an undo without a connection revives no project that another device has deleted', async () => {
  const { project, list } = await openProject(task('a'));
  await connect(false);
  await remove(project.id);
  await sql('delete from dev_projects');
  // The bin is emptied second, so that anything the first deletion put there goes too and nothing
  // is left to restore from.
  await sql('delete from dev_project_bin');
  await restore(project);
  // Until the server can answer, the undo shows the project again on this device alone. After
  // reconnecting it must disappear.
  await until(() => expect(list.current.data).toMatchObject([{ title: 'Tesis' }]));
  await connect(true);
  await until(() => expect(list.current.data).toEqual([]));
  expect(await stored('id', 'dev_projects')).toEqual([]);
});

test('a failed undo can be repeated, and what was deleted for good is gone', async () => {
  const { project } = await openProject(task('a'));
  await remove(project.id);
  const allow = refuse('POST', 'dev_projects');
  await expect(restore(project)).rejects.toThrow();
  allow();
  // The same snapshot is passed again: the failed attempt must not have used up what the undo
  // needs.
  await restore(project);
  expect(await storedTasks()).toEqual(['a']);
  await remove(project.id);
  await emptyBin(project.id);
  expect(await stored('id', 'dev_project_bin', 'id')).toEqual([]);
});

test.each([true, false])('minutes of two devices add up, online or not (%s)', async (isOnline) => {
  const a = task('a');
  const { shown } = await openProject(a);
  await connect(isOnline);
  // Another device's 50 minutes are stored as a row of their own. Adding 25 has to give 75, where
  // overwriting the total would give 25.
  await sql(
    'insert into dev_project_minutes (user_id, task_id, minutes) values ($1, $2, 50)',
    user.id,
    a.id,
  );
  await credit(a.id, 25);
  // Offline this device can't know of the 50, so it shows only its own 25.
  if (!isOnline) await until(() => expect(shown().tasks[0]?.spent_minutes).toBe(25));
  await connect(true);
  await until(async () => expect(await storedTasks('spent_minutes')).toEqual([75]));
  await until(() => expect(shown().tasks[0]?.spent_minutes).toBe(75));
});

test('minutes whose write was stored under an error count once', async () => {
  const a = task('a');
  await openProject(a);
  // The id is fixed here, unlike in credit(), because both attempts must stand for the same
  // period.
  const period = { id: crypto.randomUUID(), taskId: a.id, minutes: 25 };
  const send = globalThis.fetch;
  // The request does reach the server and only its answer is swapped for a 403. The app thus sees
  // a failure although the minutes are stored, and repeating must leave 25, not 50.
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const answer = await send(url, init);
    const isMinutes = init?.method === 'POST' && String(url).includes('/dev_project_minutes');
    return isMinutes ? Response.json({ code: '42501', message: '' }, { status: 403 }) : answer;
  });
  await expect(addMinutes(period)).rejects.toThrow();
  spy.mockRestore();
  await addMinutes(period);
  expect(await storedTasks('spent_minutes')).toEqual([25]);
});

test('a project passes its priority on to its own tasks only', async () => {
  await create({ ...form(task('other')), title: 'Huerto' });
  const { id: projectId } = await create(form(task('a')));
  await setPriority({ projectId, priority: 'urgent_important' });
  expect(await storedTasks('array[title, priority]')).toEqual([
    ['other', 'not_urgent_important'],
    ['a', 'urgent_important'],
  ]);
});

test('deleting everything reports a failure, and is never left for later', async () => {
  await openProject(task('a'));
  const allow = refuse('DELETE', 'dev_projects');
  await expect(purge()).rejects.toThrow();
  allow();
  // Offline the deletion must fail at once instead of waiting for a connection. That a is still
  // stored after reconnecting shows nothing was queued.
  await connect(false);
  await expect(purge()).rejects.toThrow();
  await connect(true);
  expect(await storedTasks()).toEqual(['a']);
  await purge();
  expect(await storedTasks()).toEqual([]);
  expect(await stored('id', 'dev_project_bin', 'id')).toEqual([]);
});

test('a category change builds on the stored list, or fails', async () => {
  const { usePreferencesStore } = await import('@/core/preferences');
  // Loads the preferences before they are changed below, so this device holds an outdated copy
  // from here on.
  await usePreferencesStore.getState().fetchPreferences(user.id);
  const elsewhere = {
    theme: 'ocean',
    project_custom_categories: [{ id: 'custom_1', name: 'Casa' }],
  };
  await sql(
    'update app_user_preferences set preferences = $2 where user_id = $1',
    user.id,
    JSON.stringify(elsewhere),
  );
  const document = async () =>
    (await stored('preferences', 'app_user_preferences', 'user_id'))[0]?.preferences;

  // A change has to read the stored list first. If that read fails, the change fails too, rather
  // than overwriting the list with the outdated copy.
  const allow = refuse('GET', 'app_user_preferences');
  await expect(addCategory({ name: 'Viajes', icon: 'star' })).rejects.toThrow();
  allow();
  // The name loses its leading space and is cut from 60 characters to 50.
  await addCategory({ name: ` ${'x'.repeat(60)}`, icon: 'star' });
  // The other device goes on, which this one doesn't know.
  await sql(
    `update app_user_preferences set preferences = jsonb_set(preferences, '{project_custom_categories,0,name}', '"Piso"') where user_id = $1`,
    user.id,
  );
  await updateCategory({ id: 'custom_1', name: 'Hogar', icon: 'home' });
  // The theme and the category added in between survive. Only the entry with the given id changes,
  // where 'Hogar' replaces the unseen 'Piso'.
  expect(await document()).toMatchObject({
    theme: 'ocean',
    project_custom_categories: [{ name: 'Hogar', icon: 'home' }, { name: 'x'.repeat(50) }],
  });
  await deleteCategory('custom_1');
  expect(await document()).toMatchObject({ project_custom_categories: [{ icon: 'star' }] });
});
