/*
 * Runs the data hooks of self-care against a real database, without the page. write turns a
 * mutation hook into a function to call, mount keeps a hook alive to watch its result, and connect
 * switches the connection off and on. Most cases compare the device's query cache with the rows on
 * the server, which may differ while writes wait in the offline queue. That is why many checks
 * wait or poll, and why the cache is cleared in places to stand for a reload.
 */
import { configure, waitFor } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { useOfflineStore } from '@/core/offline';
import { connect, createUser, mount, userPerTest, write } from '@/core/testing/services';
import { useClearings } from '../data/clearings';
import { useUpsertMenstrualSettings } from '../data/cycle';
import { useSelfCareRange, useSetWaterGlasses, useUpsertDailyEntry } from '../data/days';
import { useCreateHabit, useHabitLogs, useToggleHabitLog } from '../data/habits';
import { useClearSelfCareHistory } from '../data/history';
import { journalQuery, useSaveJournalEntry } from '../data/journal';
import { useLogPlannedMeal, useSaveMeal, useSelfCareMeals } from '../data/meals';
import { useCounters } from '../page/useCounters';
import { rangeAround } from '../rules/day';

// The hooks wait for a real database, which a busy machine keeps longer than the default second.
configure({ asyncUtilTimeout: 20_000 });

/**
 * stored takes the columns first and the table second.
 */
const { user, stored } = userPerTest();
const date = '2026-03-10';
/**
 * A function and not a constant, since each call has to be a new meal with its own id; a test that
 * saves the same meal twice keeps the object.
 */
const lunch = () => ({ id: crypto.randomUUID(), type: 'lunch', content: 'Sopa', meal_date: date });
/**
 * Holds a change and not a total, with an id of its own, so repeated steps of the same amount stay
 * distinct.
 */
const step = (amount: number, day = date) => ({ id: crypto.randomUUID(), date: day, amount });
const newHabit = () => write(useCreateHabit)({ id: crypto.randomUUID(), title: 'Leer' });

/**
 * Writes past the hooks, as another device would, so the query cache of this one does not hear of
 * it from a mutation.
 */
const elsewhere = (table: string, row: object) =>
  user.client
    .from(table)
    .insert({ user_id: user.id, date, ...row })
    .throwOnError();

test('steps add to what another device has logged, stop at 0 and keep the mood', async () => {
  const range = mount(() => useSelfCareRange('2026-03-01', '2026-03-31').data).result;
  // The empty month has to be read before the other device writes, so that the hooks start from
  // counts that are out of date.
  await waitFor(() => expect(range.current).toEqual({}));
  await elsewhere('selfcare_water_logs', { glasses: 7 });
  await elsewhere('selfcare_daily_entries', { mood: 'sad' });

  const addWater = write(useSetWaterGlasses);
  await Promise.all([1, 1, 1].map((amount) => addWater(step(amount))));
  const addSleep = write(useUpsertDailyEntry);
  // Stops at 0 and leaves no debt: the next step up gives 1 hour, where a stored -1 would give 0.
  await addSleep(step(-1));
  await addSleep(step(1));
  await addWater(step(-1, '2026-03-11'));

  // The three glasses are added to the 7 from elsewhere and make 10. The mood shares its row with
  // the sleep and is still there.
  await waitFor(() =>
    expect(range.current).toMatchObject({
      [date]: { mood: 'sad', sleepHours: 1, waterConsumed: 10 },
      '2026-03-11': { waterConsumed: 0 },
    }),
  );
});

test('a step down does not overtake the slow step up that it takes back', async () => {
  // Keeps the real fetch, which the mock calls below; through globalThis it would call itself.
  const { fetch } = globalThis;
  let letThrough = () => {};
  const slow = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  const up = step(1);
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, request) => {
    // Holds back just the request that carries the id of the step up; others pass at once.
    if (String(request?.body).includes(up.id)) await slow;
    return fetch(address, request);
  });
  onTestFinished(() => spy.mockRestore());
  const addWater = write(useSetWaterGlasses);
  const first = addWater(up);
  // Settles while the first step is still held, as it is let through only afterwards.
  await addWater(step(-1));
  letThrough();
  await first;
  await expect.poll(() => stored('id', 'selfcare_steps')).toHaveLength(2);
  // In the right order 0 goes to 1 and back to 0. Had the step down arrived first, it would have
  // stopped at 0 and the step up would leave 1.
  expect(await stored('glasses', 'selfcare_water_logs')).toEqual([{ glasses: 0 }]);
});

test('a step without a connection is added to the day as it was read, and arrives once', async () => {
  await elsewhere('selfcare_water_logs', { glasses: 7 });
  // TanStack Query renders again only for the fields that were read. Spreading reads them all, so
  // a change of isError is noticed too.
  const range = mount(() => ({ ...useSelfCareRange(date, date) })).result;
  await waitFor(() => expect(range.current.data).toBeDefined());
  await connect(false);
  await write(useSetWaterGlasses)(step(1));
  // The failed read must not take the data away: 7 as read plus the waiting step is 8.
  await waitFor(() => expect(range.current.isError).toBe(true));
  expect(range.current.data).toMatchObject({ [date]: { waterConsumed: 8 } });
  await connect(true);
  await expect.poll(() => stored('glasses', 'selfcare_water_logs')).toEqual([{ glasses: 8 }]);
});

test('steps in a month that was never read wait, and do not pass for its counts', async () => {
  // These 6 glasses stay unknown to the device, which goes offline before it has read the month.
  await elsewhere('selfcare_water_logs', { glasses: 6 });
  await connect(false);
  const page = mount(() => ({
    range: useSelfCareRange(...rangeAround(new Date(2026, 2, 10))),
    counters: useCounters(new Date(2026, 2, 10), { water: 2, sleep: 8 }),
  })).result;
  // An update time of 0 means that the month was never read, however many steps are shown in it.
  const shown = () => [page.current.range.data?.[date], page.current.range.dataUpdatedAt];
  page.current.counters.addWater(1);
  page.current.counters.addWater(1);
  await waitFor(() => expect(shown()).toMatchObject([{ waterConsumed: 2 }, 0]));
  // The two taps equal the goal of 2, but without the stored count nobody can say that it was
  // reached just now.
  expect(page.current.counters.reached).toBeUndefined();

  await connect(true);
  await waitFor(() => expect(shown()).toMatchObject([{ waterConsumed: 8 }, expect.any(Number)]));
  // Needed beside the check above, as any number would also accept 0.
  expect(page.current.range.dataUpdatedAt).toBeGreaterThan(0);
  expect(await stored('glasses', 'selfcare_water_logs')).toEqual([{ glasses: 8 }]);
});

test('a meal logged offline shows on a day that was never read, and arrives once', async () => {
  await connect(false);
  const meals = mount(() => useSelfCareMeals(date).data).result;
  await write(useSaveMeal)(lunch());
  await waitFor(() => expect(meals.current).toMatchObject([{ content: 'Sopa' }]));

  // As after a reload that came before the cache was stored.
  queryClient.clear();
  const again = mount(() => useSelfCareMeals(date).data).result;
  await waitFor(() => expect(again.current).toMatchObject([{ content: 'Sopa' }]));
  // The waiting meal shows on its own day only. Another unread day stays undefined, which is not
  // the same as a day without meals.
  expect(mount(() => useSelfCareMeals('2026-03-11').data).result.current).toBeUndefined();
  await connect(true);
  await expect.poll(() => stored('content', 'selfcare_meals')).toEqual([{ content: 'Sopa' }]);
});

test('a planned meal that was eaten on two devices is logged once, as the first one left it', async () => {
  const log = write(useLogPlannedMeal);
  // The slot stays the same through the test, so each call logs the same planned meal.
  const planned = { slotId: crypto.randomUUID(), type: 'lunch', content: 'Sopa', meal_date: date };
  await log(planned);
  await user.client.from('selfcare_meals').update({ content: 'Sopa y pan' }).eq('type', 'lunch');
  // Makes the device forget the logged meal, so the repeat has to be recognised by the server.
  queryClient.clear();
  await log(planned);
  queryClient.clear();
  await connect(false);
  await log(planned);
  await connect(true);
  // Waits for the queue to empty; before that, a single row would prove nothing about the offline
  // repeat.
  await expect.poll(() => useOfflineStore.getState().pending).toBe(0);
  expect(await stored('content', 'selfcare_meals')).toEqual([{ content: 'Sopa y pan' }]);

  // Once it has become the dinner, there can be a lunch again.
  await user.client.from('selfcare_meals').update({ type: 'dinner' }).eq('type', 'lunch');
  const meals = mount(() => useSelfCareMeals(date).data).result;
  // The device has to know the meal as a dinner before the slot is logged again, which then adds a
  // lunch beside it.
  await waitFor(() => expect(meals.current).toHaveLength(1));
  await log(planned);
  expect(await stored('type', 'selfcare_meals')).toEqual([{ type: 'dinner' }, { type: 'lunch' }]);
});

test('saving a new meal or habit again corrects it instead of doubling it', async () => {
  const meal = lunch();
  await write(useSaveMeal)(meal);
  // The same id with other content updates the row.
  await write(useSaveMeal)({ ...meal, content: 'Sopa y pan' });
  expect(await stored('content', 'selfcare_meals')).toEqual([{ content: 'Sopa y pan' }]);

  const { id } = await newHabit();
  await write(useCreateHabit)({ id, title: 'Leer más' });
  expect(await stored('title', 'selfcare_habits')).toEqual([{ title: 'Leer más' }]);
});

test('of quick ticks on one habit the last is stored, and none counts for the next day', async () => {
  const { id } = await newHabit();
  const toggle = write(useToggleHabitLog);
  const nextDay = mount(() => useHabitLogs('2026-03-11')).result;
  await waitFor(() => expect(nextDay.current.data).toEqual([]));
  await toggle({ habit_id: id, date, completed: true });
  // Read again from the server, so a tick that was stored under the wrong day would appear.
  expect((await nextDay.current.refetch()).data).toEqual([]);
  // Sent without waiting for one another; they share one row for the habit and day, and the order
  // of the calls decides.
  await Promise.all(
    [true, false, true, false].map((completed) => toggle({ habit_id: id, date, completed })),
  );
  expect(await stored('completed', 'selfcare_habit_logs')).toEqual([{ completed: false }]);
});

test('clearing the history is all or nothing, on the server and on the device', async () => {
  // A second user whose row has to outlive the clearing.
  const stranger = await createUser('stranger');
  await stranger.client
    .from('selfcare_water_logs')
    .insert({ user_id: stranger.id, date, glasses: 2 })
    .throwOnError();
  await write(useUpsertMenstrualSettings)({ is_enabled: true });
  await write(useSetWaterGlasses)(step(1));
  await write(useUpsertDailyEntry)(step(1));
  await write(useSaveJournalEntry)({ date, reflection_text: 'Secreto' });
  await write(useToggleHabitLog)({ habit_id: (await newHabit()).id, date, completed: true });
  await write(useSaveMeal)(lunch());
  const counts = (tables: string[]) =>
    Promise.all(tables.map(async (table) => (await stored('user_id', table, 'user_id')).length));
  const history = [
    'water_logs',
    'daily_entries',
    'journal_entries',
    'habit_logs',
    'meals',
    'steps',
  ].map((name) => `selfcare_${name}`);

  await connect(false);
  // This meal waits in the queue, while clearing without a connection is refused instead of
  // queued.
  await write(useSaveMeal)(lunch());
  await expect(write(useClearSelfCareHistory)()).rejects.toThrow();
  await connect(true);
  // Nothing was cleared, and the waiting meal has arrived as the second one. The two steps are the
  // glass and the hour.
  await expect.poll(() => counts(history)).toEqual([1, 1, 1, 1, 2, 2]);

  await write(useClearSelfCareHistory)();
  expect(await counts(history)).toEqual([0, 0, 0, 0, 0, 0]);
  expect(await counts(['selfcare_habits', 'app_menstrual_settings'])).toEqual([1, 1]);
  expect(queryClient.getQueryData(journalQuery(date).queryKey)).toBeUndefined();
  expect((await stranger.client.from('selfcare_water_logs').select()).data).toHaveLength(1);
});

test('a history cleared on another device leaves this one when it is back', async () => {
  // Looks into the query cache of the device here, unlike the stored of the other tests, which
  // reads the database.
  const stored = () => queryClient.getQueryData(journalQuery(date).queryKey);
  await write(useSaveJournalEntry)({ date, reflection_text: 'Secreto' });
  const page = mount(useClearings);
  // null is the answer that there has been no clearing yet. It must be in the cache before the
  // history is cleared, to be compared with later.
  await waitFor(() => expect(queryClient.getQueryData(['selfcare_clearing'])).toBeNull());
  page.unmount();
  await user.client.rpc('clear_selfcare_history').throwOnError();
  // With the hook unmounted, nothing on this device has noticed the clearing.
  expect(stored()).toMatchObject({ reflection_text: 'Secreto' });

  mount(useClearings);
  await waitFor(() => expect(stored()).toBeUndefined());
  // Seen once, it takes nothing that is written later.
  await write(useSaveJournalEntry)({ date, reflection_text: 'Nuevo' });
  mount(useClearings);
  // Lets the check for clearings finish first, since the entry would be there in any case before
  // it.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(stored()).toMatchObject({ reflection_text: 'Nuevo' });
});
