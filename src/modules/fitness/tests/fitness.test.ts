/*
 * Checks routines, day statuses and workouts from the hooks that save them down to the rows in the
 * database. Saves go through `storeDay`, `saveWeek` and `upsertDay`, `flushQueue` sends what is
 * waiting on the device, and `stored` reads back what the server holds. Tests cut the connection,
 * answer fetch themselves or write SQL as another device would, then compare rows or mounted
 * hooks. The spies sit on globals, so they are restored after each test, and within a test before
 * requests may reach the server again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  connect,
  createUser,
  database,
  mount,
  signIn,
  userPerTest,
  write,
} from '@/core/testing/services';
import { useExerciseCatalog, useExercisePage } from '../data/catalog';
import {
  useFitnessDayProgress,
  useFitnessDayStatuses,
  useUpsertFitnessDayStatus,
  useWorkoutLogs,
} from '../data/days';
import {
  type DayRoutine,
  useFitnessWeeklyRoutine,
  useSaveDayRoutine,
  useSaveWeeklyRoutine,
  useWeeklyRoutine,
} from '../data/routine';
import { flushQueue } from '../data/syncQueue';
import { sessionKey } from '../data/workoutSession';
import { readExercises } from '../rules/week';

const storeDay = write(useSaveDayRoutine);
const saveWeek = write(useSaveWeeklyRoutine);
const upsertDay = write(useUpsertFitnessDayStatus);
const { user, stored } = userPerTest();

afterEach(() => vi.restoreAllMocks());

/**
 * The name doubles as the id, and `readExercises` fills in the rest: `plan('Squat')` comes out
 * with 3 sets. Without names it is an empty training day.
 */
const plan = (...names: string[]) => ({
  isRest: false,
  exercises: readExercises(names.map((name) => ({ exerciseId: name, name }))),
});
/**
 * `seen` is the day as the user knew it before the change. What is stored but not in `seen` came
 * from elsewhere and has to survive the save.
 */
const saveDay = (day: Omit<DayRoutine, 'seen'>, seen = plan()) => storeDay({ ...day, seen });
const routine = () => stored('day_of_week as day, name', 'fitness_routines', 'day_of_week');
const days = () => stored('status, workout_logs', 'fitness_day_statuses', 'date');
const set = {
  name: 'Squat',
  setIndex: 0,
  weight: 80,
  reps: 5,
  completedAt: '2026-03-10T18:00:00.000Z',
};
const workout = { date: '2026-03-10', status: 'done', progress: 0.5, workout_logs: [set] };

/** Answers in the server's place, to the requests of one method. */
function intercept(method: string, answer: () => Promise<Response>) {
  // Taken before the spy goes in. Looked up inside the mock, fetch would be the mock itself, and a
  // request of another method would call itself without end.
  const real = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation((address, init) =>
    init?.method === method ? answer() : real(address, init),
  );
}
/**
 * The response is built anew for each request, because a body can be read only once.
 */
const refuse = (method: string, status: number) =>
  intercept(method, async () => Response.json({ message: 'No' }, { status }));

test('days saved offline show at once, and undo neither each other nor another device', async () => {
  await saveWeek({ monday: plan('Old') });
  const { result, unmount } = mount(() => ({
    week: useWeeklyRoutine().data,
    listed: useFitnessWeeklyRoutine().data,
  }));
  // A day can only be saved offline once the week is known, so wait for it before the connection
  // goes.
  await vi.waitFor(() => expect(result.current.listed).toBeDefined());
  await connect(false);
  // Monday held "Old" when the user changed it, so "Old" is what this save may remove.
  await saveDay({ dayOfWeek: 1, ...plan('Squat') }, plan('Old'));
  await saveDay({ dayOfWeek: 2, ...plan('Row') });
  // A lost connection is no attempt.
  for (let turn = 0; turn < 4; turn++) await flushQueue();
  expect(result.current.week?.monday.exercises).toMatchObject([{ name: 'Squat', sets: 3 }]);
  expect(result.current.listed?.tuesday.exercises).toMatchObject([{ name: 'Row' }]);

  // Plays the other device: it adds an exercise to Monday, which has a change waiting here, and to
  // Friday, which has none.
  await database.asPlatform((sql) =>
    sql(
      `insert into fitness_routine_exercises (routine_id, position, name)
       select id, 9, 'Elsewhere' from fitness_weekly_routines
       where user_id = $1 and day_of_week in (1, 5)`,
      [user.id],
    ),
  );
  await connect(true);
  // Tuesday now has two changes in a row, "Row" from the offline time and "Newer" on top. Only the
  // last may remain.
  await saveDay({ dayOfWeek: 2, ...plan('Newer') }, plan('Row'));
  await flushQueue();
  // "Old" was in `seen` and is gone. "Elsewhere" was not, so it stays beside "Squat".
  expect(await routine()).toEqual([
    { day: 1, name: 'Elsewhere, Squat' },
    { day: 2, name: 'Newer' },
    { day: 5, name: 'Elsewhere' },
  ]);
  unmount();
});

test('a day is refused while the week is unknown, or when it is no weekday', async () => {
  // Monday is 1, and 7 is refused rather than taken for a Sunday.
  await expect(saveDay({ dayOfWeek: 7, ...plan('Row') })).rejects.toThrow('Invalid dayOfWeek: 7');
  await connect(false);
  await expect(saveDay({ dayOfWeek: 1, ...plan('Row') })).rejects.toThrow();
});

test("one user's waiting changes are neither sent as another's nor thrown away", async () => {
  // Taken while the first user is signed in, to compare with the key for the same date under the
  // second.
  const ownKey = sessionKey('2026-03-10');
  await connect(false);
  await saveWeek({ monday: plan('Squat') });
  await upsertDay(workout);
  // Routines travel by PUT, so this keeps the week waiting although the connection is back, and
  // the queue isn't empty when the user changes.
  refuse('PUT', 503);
  await connect(true);
  await flushQueue();
  vi.restoreAllMocks();

  const other = await createUser('other');
  await signIn(other);
  await flushQueue();
  const { result, unmount } = mount(() => useFitnessDayStatuses().data);
  await vi.waitFor(() => expect(result.current).toEqual({}));
  // Asks with the second user's own client, where a routine sent under the wrong account would
  // turn up.
  expect((await other.client.from('fitness_routines').select()).data).toEqual([]);
  expect(sessionKey('2026-03-10')).not.toBe(ownKey);
  unmount();

  await signIn(user);
  // The first user's changes waited through the other's session and go out now.
  await flushQueue();
  expect(await routine()).toEqual([{ day: 1, name: 'Squat' }]);
  expect(await days()).toHaveLength(1);
});

test('a refused routine fails its save; one from the queue is dropped aloud at the third refusal', async () => {
  const toasts: string[] = [];
  addEventListener('show-toast', (event) => toasts.push((event as CustomEvent).detail.message));
  // A 503 doesn't fail the save as a 500 does: the week is put in the queue.
  refuse('PUT', 503);
  await saveWeek({ monday: plan('Queued') });
  vi.restoreAllMocks();
  // As long as the account is suspended, it waits.
  refuse('PUT', 403);
  // Four refusals with 403 are more than the three that drop a change, yet none of them counts,
  // and neither did the 503 before.
  for (let turn = 0; turn < 4; turn++) await flushQueue();
  vi.restoreAllMocks();
  refuse('PUT', 500);
  await flushQueue();
  await flushQueue();
  expect(toasts).toEqual([]);
  await flushQueue();
  expect(toasts).toEqual([expect.stringContaining('no se guardó')]);

  // A save refused outright with a 500 rejects and isn't queued, so the flush below has nothing to
  // send and the table stays empty.
  await expect(saveWeek({ monday: plan('Refused') })).rejects.toMatchObject({ status: 500 });
  vi.restoreAllMocks();
  await flushQueue();
  expect(await routine()).toEqual([]);
});

test('a workout outlives any number of refusals, and marking the day again keeps its sets', async () => {
  refuse('POST', 403);
  await upsertDay(workout);
  // Carries no sets. Had it replaced the waiting workout instead of merging with it, the set would
  // be lost.
  await upsertDay({ date: workout.date, status: 'done', progress: 1 });
  // One more than the three refusals at which a routine is given up.
  for (let turn = 0; turn < 4; turn++) await flushQueue();
  const { result, unmount } = mount(() => [useFitnessDayProgress().data, useWorkoutLogs().data]);
  await vi.waitFor(() =>
    expect(result.current).toEqual([{ [workout.date]: 1 }, { [workout.date]: [set] }]),
  );

  vi.restoreAllMocks();
  await flushQueue();
  // The day is already done on the server, so a later "in_progress" must not set it back.
  await upsertDay({ date: workout.date, status: 'in_progress', progress: 0.2 });
  await flushQueue();
  expect(await days()).toEqual([{ status: 'done', workout_logs: [set] }]);
  unmount();
});

test('a workout replaces only those that its user was told about, and arrives twice without harm', async () => {
  // A workout is told apart by the `completedAt` of its sets, and `replaces` lists the times of
  // those it may remove.
  const finishedAt = (completedAt: string, replaces?: string[]) =>
    upsertDay({ ...workout, progress: 0.2, workout_logs: [{ ...set, completedAt }], replaces });
  await upsertDay(workout);
  await finishedAt('later');
  // The same workout sent again, as after a lost answer. It must be stored once, beside the first,
  // which was not named in `replaces`.
  await finishedAt('later');
  expect(await days()).toEqual([
    { status: 'done', workout_logs: [set, { ...set, completedAt: 'later' }] },
  ]);

  await connect(false);
  // Removes "later" alone. The first workout was not named and stays, and "very last" is added
  // because it names none: three remain.
  await finishedAt('last', ['later']);
  await finishedAt('very last');
  const { result, unmount } = mount(() => useWorkoutLogs().data?.[workout.date]);
  await connect(true);
  await flushQueue();
  const times = ['2026-03-10T18:00:00.000Z', 'last', 'very last'];
  await vi.waitFor(() =>
    expect(result.current?.map(({ completedAt }) => completedAt)).toEqual(times),
  );
  // The later workouts report 0.2, which doesn't lower the 0.5 of the first.
  expect(await stored('progress', 'fitness_day_statuses')).toEqual([{ progress: '0.50' }]);
  unmount();
});

test('a day takes a megabyte of sets, and a longer one that is stored can still be marked', async () => {
  const { date } = workout;
  // The long name brings a set to somewhat under a kilobyte, so 1100 sets exceed the megabyte and
  // 600 fit.
  const sets = (completedAt: string, length: number) =>
    Array.from({ length }, (_, setIndex) => ({
      ...set,
      setIndex,
      completedAt,
      name: 'a'.repeat(900),
    }));
  const finish = async (logs: object[]) => {
    const row = { user_id: user.id, date, status: 'done', workout_logs: logs };
    const table = user.client.from('fitness_day_statuses');
    return (await table.upsert(row, { onConflict: 'user_id,date' })).error?.code;
  };
  const counts = () => stored('jsonb_array_length(workout_logs)', 'fitness_day_statuses');
  // 23514 is PostgreSQL's code for a violated check.
  expect(await finish(sets('first', 1100))).toBe('23514');
  expect(await finish(sets('first', 600))).toBeUndefined();
  // The limit holds for the sum: 600 stored and 600 new are too many, while 600 and 100 fit and
  // give the 700 counted below.
  expect(await finish(sets('second', 600))).toBe('23514');
  expect(await finish(sets('second', 100))).toBeUndefined();
  expect(await counts()).toEqual([{ jsonb_array_length: 700 }]);

  await database.asPlatform(async (sql) => {
    // In the replica role ordinary triggers don't fire, so the oversized row gets in. `set local`
    // ends with the transaction.
    await sql('set local session_replication_role = replica');
    await sql('update fitness_day_statuses set workout_logs = $2 where user_id = $1', [
      user.id,
      JSON.stringify(sets('long ago', 1100)),
    ]);
  });
  await upsertDay({ date, status: 'done', progress: 1 });
  expect(await stored('progress::int', 'fitness_day_statuses')).toEqual([{ progress: 1 }]);
});

test('a request that hangs does not hold up the finish', async () => {
  // Does nothing until the POST is intercepted, which puts the real reject here.
  let giveUp = () => {};
  intercept(
    'POST',
    () =>
      new Promise((_, reject) => {
        giveUp = () => reject(new TypeError('Failed to fetch'));
      }),
  );
  // Has to resolve while its request is still open. Otherwise the test never gets past this line.
  await upsertDay(workout);
  vi.restoreAllMocks();
  giveUp();
  await flushQueue();
  expect(await days()).toEqual([{ status: 'done', workout_logs: [set] }]);
}, 20_000);

test('with full storage a save goes straight to the server, or fails', async () => {
  // Nothing can be put in the queue now, so the row below must have arrived without a flush.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  await upsertDay(workout);
  expect(await days()).toHaveLength(1);
  await connect(false);
  await expect(upsertDay(workout)).rejects.toThrow();
});

test('more than a thousand days are all read', async () => {
  await database.asPlatform((sql) =>
    sql(
      `insert into fitness_day_statuses (user_id, date, status)
       select $1, date '2020-01-01' + n, 'done' from generate_series(1, 1100) n`,
      [user.id],
    ),
  );
  // Days without sets have an entry in the logs too, hence 1100 keys in both.
  const { result, unmount } = mount(() => [useFitnessDayStatuses().data, useWorkoutLogs().data]);
  await vi.waitFor(
    () => expect(result.current.map((map) => Object.keys(map ?? {}).length)).toEqual([1100, 1100]),
    10_000,
  );
  unmount();
}, 20_000);

test('the catalogue is kept on the device, where the library searches it as the server does', async () => {
  const open = () =>
    mount(() => ({
      all: useExerciseCatalog().exercises,
      found: ['BANCAS barras', 'push ups', 'peso muerto'].map(
        (text) => useExercisePage({ text, page: 0 }).data?.content,
      ),
    }));
  const online = open();
  await vi.waitFor(() => {
    // Makes sure that there is something to compare: two empty results would also be equal
    // offline.
    expect(online.result.current.all.length).toBeGreaterThan(100);
    for (const rows of online.result.current.found) expect(rows?.length).toBeGreaterThan(0);
  }, 10_000);
  online.unmount();
  // Empties the query cache.
  await signIn(user);
  await connect(false);
  const offline = open();
  await vi.waitFor(() => expect(offline.result.current).toEqual(online.result.current));
  offline.unmount();
}, 20_000);
