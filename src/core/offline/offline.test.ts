/*
 * Runs offline writes end to end: a simulated device with pages and a worker sends them to a
 * simulated server, whose rows and faults the tests set by hand. A typical test puts a row on the
 * server, cuts the connection, writes through the page, changes the server's row as another device
 * would, and reconnects. It then compares the page's store (pending writes, conflicts, stuck
 * writes) with the rows that the server holds. The helpers share `device`, `page` and `me`, which
 * are set anew before each test, and a test that opens another page assigns `page` so that the
 * helpers follow it.
 */
import 'fake-indexeddb/auto';
import { QueryClient } from '@tanstack/react-query';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { NOBODY } from '../auth/session';
import { useNotificationStore } from '../notices/history';
import { loadTexts } from '../texts/documents';
import { translator } from '../texts/lookup';
import { isNetworkError } from './failures';
import { nameOfTable } from './names';
import { markSeen, newOperation, type Row } from './operation';
import { keepPendingShown } from './optimistic';
import { readQueue } from './queue';
import { Device, type Page } from './soak.device';
import { type Fault, turns } from './soak.server';
import type { StuckWrite } from './store';
import { OFFLINE_TABLES } from './tables';

let device: Device;
let page: Page;
/**
 * Gives each test a user id of its own, `eva1`, then `eva2`, so that a queue kept under an earlier
 * test's user isn't taken for this one's.
 */
let users = 0;
let me: string;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  me = `eva${++users}`;
  device = new Device({ hasLocks: true });
  await device.signIn(me);
  page = await device.open(0);
});

afterEach(() => device.leave());

/**
 * A function and not a constant, because the store's state is replaced as writes come and go, and
 * because `page` itself may be another one later in a test.
 */
const state = () => page.layer.store.getState();
const transactions = () => page.from('finance_transactions');
/**
 * Hands out the server's own row object, so the tests imitate another device by assigning to it.
 * If the row is missing, `stored(id) ?? {}` makes such an assignment change nothing.
 */
const stored = (id: string) => device.server.rows.get(id);

/**
 * Puts the row straight into the server's map, past the queue and the faults. The values come
 * last, so a test can replace the owner too.
 */
function onServer(id: string, values: Row = {}) {
  const created_at = '2026-01-01T10:00:00Z';
  device.server.rows.set(id, { id, user_id: me, created_at, ...values });
}

/**
 * The result counts writes that were delivered and writes that were given up. One that stays
 * queued is in neither number and shows in `pending`.
 */
async function reconnect() {
  device.setReachable(true);
  return page.flush();
}

describe('without a connection', () => {
  beforeEach(() => device.setReachable(false));

  test('new rows get their ids on the device, in the answer and in the caller’s objects', async () => {
    // The insert writes the missing ids into these same objects, and the checks below read them
    // from here. The id that is given, `mine`, has to stay.
    const rows: Row[] = [{ user_id: me }, { id: 'mine', user_id: me }, { user_id: me }];
    const { data, error } = await transactions().insert(rows).select();
    expect(error).toBeNull();
    expect(data).toMatchObject(rows.map(({ id }) => ({ id, created_at: expect.any(String) })));
    // Without new ids the first and third row would both have undefined, and the set would hold 2
    // values. So 3 means that both got an id and that the two differ.
    expect(new Set(rows.map(({ id }) => id)).size).toBe(3);
    expect(state().pending).toBe(1);

    // The three rows were one insert, so they count as one write here as in `pending`.
    expect(await reconnect()).toEqual({ flushed: 1, failed: 0 });
    expect([...device.server.rows.keys()].sort()).toEqual(rows.map(({ id }) => id).sort());
  });

  test('answers have the form that was asked for', async () => {
    const insert = () => transactions().insert({ user_id: me, amount: 5 }).select();
    expect((await insert().single()).data).toMatchObject({ amount: 5 });
    expect((await insert().maybeSingle()).data).toMatchObject({ amount: 5 });
    const { data } = await transactions().update({ amount: 6 }).eq('user_id', me).select();
    // The filter names an owner and no id, so the answer carries the changed value with `id: null`
    // in place of the real rows.
    expect(data).toEqual([{ id: null, amount: 6 }]);
    expect((await transactions().delete().eq('id', 'a')).data).toBeNull();
  });

  // None of these may wait in the queue, so the caller gets the network error itself and nothing
  // is left pending.
  test.each([
    ['a table that lives online', () => page.from('support_chats').insert({ user_id: me })],
    ['an upsert', () => transactions().upsert({ user_id: me })],
    ['a delete that names no rows', () => transactions().delete()],
  ])('%s fails, and the page hears of it', async (_what, write) => {
    expect((await write()).error).toMatchObject({ message: 'TypeError: Failed to fetch' });
    expect(state().pending).toBe(0);
  });

  test('a write that the device can’t keep is no success', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    device.isStorageFull = true;
    expect((await transactions().insert({ user_id: me })).error).toBeTruthy();
    expect(state().pending).toBe(0);
  });

  test('lists show what is queued, also after they were read again', async () => {
    const cache = new QueryClient();
    const key = ['calendar_events', 'es'];
    page.layer.cache = cache;
    const stop = keepPendingShown(cache, () => page.layer.queue.operations);
    // `day1` stands for a row that is shown under an id of its own but belongs to `old`. An edit
    // of `old` has to appear on it, although no row in the list has that id.
    cache.setQueryData(key, [{ id: 'day1', original_id: 'old' }, { id: 'gone' }]);
    const events = () => page.from('calendar_events');
    await events().insert({ id: 'new', user_id: me });
    await events().update({ title: 'Exam' }).eq('id', 'old');
    await events().delete().eq('id', 'gone');
    const shown = [
      { id: 'new', user_id: me, created_at: expect.any(String) },
      { id: 'day1', original_id: 'old', title: 'Exam' },
    ];
    expect(cache.getQueryData(key)).toEqual(shown);

    // The server hasn't received any of the three writes, so its answer still has `gone`, the old
    // `day1` and no `new`. The list has to come out the same as before this fetch.
    const queryFn = async () => [{ id: 'day1', original_id: 'old' }, { id: 'gone' }];
    await cache.fetchQuery({ queryKey: key, queryFn });
    expect(cache.getQueryData(key)).toEqual(shown);
    stop();
    cache.clear();
  });
});

describe('conflicts', () => {
  const SEEN = '2026-01-02T10:00:00Z';
  // The second argument is the row as the editor saw it. By default that is the title `Old`, even
  // after earlier edits, which imitates an editor with an outdated list.
  const rename = (title: string, seen: Row = { title: 'Old', updated_at: null }) =>
    transactions().update(markSeen({ title }, seen)).eq('id', 'a').select();

  // The order matters: the edit is queued while the server still has the version that was seen,
  // and the other device's change comes before the reconnect. The server's `updated_at` stays as
  // it was unless `elsewhere` brings a new one.
  async function changeOfflineAndElsewhere(elsewhere: Row) {
    onServer('a', { title: 'Old', note: 'Old', updated_at: SEEN });
    device.setReachable(false);
    await rename('Mine', { title: 'Old', updated_at: SEEN });
    Object.assign(stored('a') ?? {}, elsewhere);
    await reconnect();
  }
  // One second after SEEN, so the server's row counts as a later version than the one the edit was
  // made from.
  const later = { updated_at: '2026-01-02T10:00:01Z', title: 'Theirs', note: 'Theirs' };

  // One clock is years behind the rows' stamps and the other years ahead. Both have to give the
  // same outcome, so the device's own time can't decide what is newer.
  test.each(['2020-01-01', '2040-01-01'])(
    'the version that was seen is none, a later one is, also with the clock at %s',
    async (now) => {
      vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] });
      onTestFinished(() => void vi.useRealTimers());
      // Without a new `updated_at` the row still has the version that was seen, so the edit goes
      // through and leaves their note alone.
      await changeOfflineAndElsewhere({ note: 'Theirs' });
      expect(stored('a')).toMatchObject({ title: 'Mine', note: 'Theirs' });
      page = await device.open(0);
      await changeOfflineAndElsewhere(later);
      expect(state()).toMatchObject({
        pending: 1,
        conflicts: [{ serverRow: { title: 'Theirs' } }],
      });
    },
  );

  test.each([true, false])(
    'an edit merges with another field’s, but replaces nothing unseen; online: %s',
    async (isOnline) => {
      onServer('a', { title: 'Old', note: 'Old', updated_at: null });
      device.setReachable(isOnline);
      const theirs = stored('a') ?? {};
      // Their change is to the note and mine to the title, so both can stand and no question is
      // needed.
      device.server.update(theirs, { note: 'Theirs' });
      await rename('Mine');
      // From a list that doesn't show the first edit yet.
      await rename('Mine too');
      await reconnect();
      expect(state()).toMatchObject({ pending: 0, conflicts: [] });
      expect(stored('a')).toMatchObject({ title: 'Mine too', note: 'Theirs' });

      device.setReachable(isOnline);
      // Now both sides have changed the title, and the edit below claims to have seen `Old` where
      // the server has `Theirs`.
      device.server.update(theirs, { title: 'Theirs' });
      expect((await rename('Mine again')).error).toBeNull();
      // Its caller mustn't report the edit as saved while the user is asked about it.
      if (isOnline) expect(state().conflicts).toHaveLength(1);
      // Reconnecting once more must not push the edit through: it stays pending until the user
      // chooses, and the server keeps `Theirs`.
      await reconnect();
      await turns(100);
      expect(stored('a')).toMatchObject({ title: 'Theirs' });
      expect(state()).toMatchObject({
        pending: 1,
        conflicts: [{ localRow: { title: 'Mine again' }, serverRow: { title: 'Theirs' } }],
      });
    },
  );

  test('the user’s own edits of one row follow one another', async () => {
    onServer('a', { title: 'Old' });
    device.setReachable(false);
    // Both edits say that they saw `Old`. When the second is sent, the server already has `One`,
    // which has to be recognised as the user's own and not as somebody else's change.
    await rename('One');
    await rename('Two');
    // Faults are used up one for each request, in order: the first edit passes, and the second
    // gets no answer. The second reconnect settles that one.
    device.server.faults = ['none', 'answer lost'];
    await reconnect();
    await reconnect();
    expect(state()).toMatchObject({ pending: 0, conflicts: [] });
    expect(stored('a')).toMatchObject({ title: 'Two' });

    // From an editor that was opened before those two edits arrived.
    device.setReachable(false);
    await rename('Three');
    await reconnect();
    expect(stored('a')).toMatchObject({ title: 'Three' });

    // In two tabs, of which the second hasn't read the list again.
    await rename('Four');
    await turns(10);
    // From here on `rename` and `state()` go through the second tab, so the first one needs a name
    // of its own.
    page = await device.open(1);
    const first = device.pages.get(0) as Page;
    const five = markSeen({ title: 'Five' }, { title: 'Four', updated_at: SEEN });
    await first.from('finance_transactions').update(five).eq('id', 'a');
    await turns(10);
    // This edit claims to have seen `Old` while the server has `Five` from the other tab. It
    // counts as the same user's work on the same device, so no question comes up.
    await rename('Six');
    expect(state().conflicts).toEqual([]);
    expect(stored('a')).toMatchObject({ title: 'Six' });
  });

  test('of several cached copies of a row, the newest is what the user saw', async () => {
    onServer('a', { title: 'Mine', updated_at: SEEN });
    const cache = new QueryClient();
    page.layer.cache = cache;
    // Fills the cache with one copy of the row. The metadata says which tables the query reads
    // and, unless it is null, whose rows its items are.
    const read = (name: string, row: Row, rowsOf: string | null) =>
      cache.fetchQuery({
        queryKey: [name],
        queryFn: () => [{ id: 'a', ...row }],
        meta: { rowsOf, tables: ['finance_transactions'] },
      });
    await read('nested', { title: 'Mine', updated_at: SEEN }, null);
    // Read last, but with an older stamp than the nested copy. If this one counted as seen, `Old`
    // would differ from the server's `Mine` and raise a conflict.
    await read('plain', { title: 'Old', updated_at: null }, 'finance_transactions');
    // Marked with no seen version, so the layer has to find it among the cached copies.
    await transactions().update({ title: 'Mine too' }).eq('id', 'a');
    expect(state().conflicts).toEqual([]);
    expect(stored('a')).toMatchObject({ title: 'Mine too' });
    cache.clear();
  });

  test('a new row that was edited before it arrived isn’t newer than its edit', async () => {
    device.server.stampsInserts = true;
    device.setReachable(false);
    await transactions().insert({ id: 'a', user_id: me, title: 'Old' });
    // The edit has seen `updated_at: null`, since the row existed on the device alone. The stamp
    // that the row gets on arrival must not look like somebody else's change.
    await rename('Mine');
    await turns(20);
    await reconnect();
    expect(state()).toMatchObject({ pending: 0, conflicts: [] });
    expect(stored('a')).toMatchObject({ title: 'Mine' });
  });

  // The edits touch the title and not the note, so the newest note survives each choice. The
  // choice decides about the title: `Theirs` for the server's row, `Mine` for the other two.
  test.each([
    ['server', { title: 'Theirs', note: 'Newest' }],
    ['merge', { title: 'Mine', note: 'Newest' }],
    ['local', { title: 'Mine', note: 'Newest' }],
  ] as const)('the choice "%s" settles it', async (choice, row) => {
    onServer('a', { title: 'Old', note: 'Old', updated_at: SEEN });
    device.setReachable(false);
    // Two queued edits of one row lead to one question, and one choice has to settle both. The
    // later title, `Mine`, stands for them.
    for (const title of ['First', 'Mine']) await rename(title, { title: 'Old', updated_at: SEEN });
    Object.assign(stored('a') ?? {}, later);
    await reconnect();
    // The other device goes on while the question is open.
    Object.assign(stored('a') ?? {}, { note: 'Newest' });
    await page.run(() => state().resolveConflict(state().conflicts[0]?.id ?? '', choice));
    await turns(100);
    expect(state()).toMatchObject({ pending: 0, conflicts: [] });
    expect(stored('a')).toMatchObject(row);
  });

  test('what the other device changes while the question is open is asked about too', async () => {
    onServer('a', { title: 'Old', updated_at: SEEN });
    device.setReachable(false);
    await rename('Mine', { title: 'Old', updated_at: SEEN });
    Object.assign(stored('a') ?? {}, later, { title: 'Theirs' });
    await reconnect();
    // The title changes again after the question was put, so the user hasn't seen the value that a
    // merge would replace now.
    device.server.update(stored('a') ?? {}, { title: 'Newest' });
    const merge = () =>
      page.run(() => state().resolveConflict(state().conflicts[0]?.id ?? '', 'merge'));
    // The first merge writes nothing over `Newest` but asks again with the new row. The second one
    // goes through, as nothing has changed since that question.
    await merge();
    await turns(100);
    expect(state().conflicts).toMatchObject([{ serverRow: { title: 'Newest' } }]);
    await merge();
    await turns(100);
    expect(stored('a')).toMatchObject({ title: 'Mine' });
  });

  test.each(['server', 'merge'] as const)(
    'the question names what later edits replace too, and no choice deletes the row: %s',
    async (choice) => {
      const seen = { title: 'Old', note: 'Old', updated_at: SEEN };
      onServer('a', seen);
      device.setReachable(false);
      await rename('Mine', seen);
      await transactions()
        .update(markSeen({ note: 'Mine' }, seen))
        .eq('id', 'a');
      // The deletion waits behind both edits. It has to go with either choice, because the user
      // made it before knowing of the other device's version.
      await transactions().delete().eq('id', 'a');
      Object.assign(stored('a') ?? {}, later);
      await reconnect();
      const [conflict] = state().conflicts;
      // The question arises at the title's edit, but shows the note of the later edit as well,
      // since a merge would replace both.
      expect(conflict?.localRow).toEqual({ title: 'Mine', note: 'Mine' });
      await page.run(() => state().resolveConflict(conflict?.id ?? '', choice));
      await turns(100);
      expect(state()).toMatchObject({ pending: 0, conflicts: [] });
      expect(stored('a')).toMatchObject(choice === 'server' ? later : (conflict?.localRow ?? {}));
    },
  );

  // With `server`, the queued change to the part is dropped together with the edit it followed.
  // With `merge`, it is sent after that edit.
  test.each([
    ['server', 'Old'],
    ['merge', 'Mine'],
  ] as const)('what belongs to the row waits for the choice "%s" too', async (choice, title) => {
    onServer('a', { title: 'Old', updated_at: SEEN });
    onServer('part', { title: 'Old', category_id: 'a' });
    device.setReachable(false);
    await rename('Mine', { title: 'Old', updated_at: SEEN });
    // This update finds its rows by `category_id`, not by id, and still has to be recognised as
    // tied to row `a`.
    await transactions().update({ title: 'Mine' }).eq('category_id', 'a');
    Object.assign(stored('a') ?? {}, later);
    await reconnect();
    // The connection is back, but the change is held until the question about `a` is answered.
    expect(stored('part')).toMatchObject({ title: 'Old' });
    await page.run(() => state().resolveConflict(state().conflicts[0]?.id ?? '', choice));
    await turns(100);
    expect(state().pending).toBe(0);
    expect(stored('part')).toMatchObject({ title });
  });

  test('lists of days merge without a question, through a later edit too', async () => {
    const seen = { recurrence_exceptions: ['1', '8'], updated_at: SEEN };
    onServer('a', seen);
    device.setReachable(false);
    // Both edits start from 1 and 8. Together they take out 8 and add 15 and 29, while the other
    // device adds 22. The merge gives 1, 15, 29 and then 22: the removal holds although the server
    // still had 8.
    for (const recurrence_exceptions of [
      ['1', '8', '15'],
      ['1', '15', '29'],
    ]) {
      await transactions().update(markSeen({ recurrence_exceptions }, seen)).eq('id', 'a');
    }
    Object.assign(stored('a') ?? {}, later, { recurrence_exceptions: ['1', '8', '22'] });
    await reconnect();
    expect(state()).toMatchObject({ pending: 0, conflicts: [] });
    expect(stored('a')).toMatchObject({ recurrence_exceptions: ['1', '15', '29', '22'] });
  });

  test('days that merge by themselves hide no other conflict of the row', async () => {
    const seen = { recurrence_exceptions: ['1'], title: 'Old', updated_at: SEEN };
    onServer('a', seen);
    device.setReachable(false);
    await transactions()
      .update(markSeen({ recurrence_exceptions: ['1', '8'] }, seen))
      .eq('id', 'a');
    await rename('Mine', seen);
    Object.assign(stored('a') ?? {}, later, { recurrence_exceptions: ['1', '22'] });
    await reconnect();
    expect(state().conflicts).toMatchObject([{ localRow: { title: 'Mine' } }]);
    // The list's edit was queued first and is already merged on the server: 8 is mine and 22
    // theirs. The title keeps `Theirs` while its question is open.
    expect(stored('a')).toMatchObject({
      title: 'Theirs',
      recurrence_exceptions: ['1', '8', '22'],
    });
  });

  test.each([
    ['merge', 'mon sat wed', 'mon tue wed'],
    ['local', 'mon fri sat', 'mon tue'],
  ] as const)('the choice "%s" of lists, with a later edit too', async (choice, ...lists) => {
    const slots = (...days: string[]) => days.map((day) => ({ day }));
    const seen = {
      recurrence_exceptions: ['mon', 'fri'],
      schedule: slots('mon'),
      updated_at: SEEN,
    };
    onServer('a', seen);
    device.setReachable(false);
    // Each edit carries the whole list, so the second one's exceptions replace the first one's and
    // `tue` is gone from them. The schedule of the first edit stays in force.
    for (const change of [
      { recurrence_exceptions: ['mon', 'tue', 'fri'], schedule: slots('mon', 'tue') },
      { recurrence_exceptions: ['mon', 'fri', 'sat'] },
    ]) {
      await transactions().update(markSeen(change, seen)).eq('id', 'a');
    }
    Object.assign(stored('a') ?? {}, {
      ...later,
      recurrence_exceptions: ['mon', 'wed'],
      schedule: slots('mon', 'wed'),
    });
    await reconnect();
    await page.run(() => state().resolveConflict(state().conflicts[0]?.id ?? '', choice));
    await turns(100);
    // The first string of a case is the expected exceptions, the second the expected schedule. For
    // `merge`, `fri` goes because they removed it, `sat` is mine and `wed` theirs. For `local`, my
    // last lists stand as they are, without `wed`.
    const [exceptions, days] = lists.map((list) => list.split(' ')) as [string[], string[]];
    expect(stored('a')).toMatchObject({
      recurrence_exceptions: exceptions,
      schedule: slots(...days),
    });
  });

  test('the worker leaves them to the page, and delivers the rest', async () => {
    // The stamp is far in the future, so the server's row is newer than the version that the edit
    // saw.
    onServer('a', { updated_at: '2999-01-01T00:00:00Z', title: 'Theirs' });
    device.setReachable(false);
    await rename('Mine');
    await transactions().insert({ id: 'b', user_id: me });
    device.close(0);
    device.setReachable(true);
    // The one delivered write is the insert of `b`. The edit of `a` stays queued without holding
    // it up, and the page that is opened next puts the question.
    expect(await device.wakeWorker()).toMatchObject({ flushed: 1 });
    expect([...device.server.rows.keys()]).toEqual(['a', 'b']);
    page = await device.open(0);
    await page.flush();
    expect(state()).toMatchObject({ pending: 1, conflicts: [{ table: 'finance_transactions' }] });
  });
});

test('a refused write goes and the user is told; a passing failure keeps it and all after it', async () => {
  device.setReachable(false);
  for (const id of ['a', 'b', 'c']) await transactions().insert({ id, user_id: me });
  await transactions().insert({ id: 'd', user_id: 'somebody else' });
  // `a` arrives, and `b` meets the 500. That ends the flush, so `b`, `c` and `d` are pending, yet
  // the device still counts as online.
  device.server.faults = ['none', 500];
  expect(await reconnect()).toEqual({ flushed: 1, failed: 0 });
  expect(state()).toMatchObject({ online: true, pending: 3 });
  // `b` and `c` arrive. `d` belongs to another user and is refused for good, so it leaves the
  // queue and is reported with a single notice.
  expect(await reconnect()).toEqual({ flushed: 2, failed: 1 });
  expect(state().pending).toBe(0);
  expect(device.refusals).toBe(1);
  expect(useNotificationStore.getState().notifications).toHaveLength(1);
});

test('a statement that times out stays queued, and holds up only what is tied to it', async () => {
  device.setReachable(false);
  await page.from('finance_accounts').insert({ id: 'slow', user_id: me });
  await transactions().insert({ id: 'child', account_id: 'slow', user_id: me });
  await transactions().update({ title: 'Edited' }).eq('id', 'child');
  await transactions().insert({ id: 'refused', user_id: 'somebody else' });
  await transactions().insert({ id: 'free', user_id: me });
  device.server.faults = ['statement timeout'];
  // `free` has no tie to the slow account and gets through. `child` refers to that account and the
  // edit refers to `child`, so they wait; with `slow` and `refused` that makes 4 pending.
  expect(await reconnect()).toEqual({ flushed: 1, failed: 0 });
  expect([...device.server.rows.keys()]).toEqual(['free']);
  expect(state()).toMatchObject({ online: true, pending: 4 });

  expect(await reconnect()).toEqual({ flushed: 3, failed: 1 });
  expect(stored('child')).toMatchObject({ title: 'Edited' });
});

test.each(['discarded', 'kept'])(
  'a write that times out again and again is put to the user: %s',
  async (choice) => {
    device.setReachable(false);
    await transactions().insert({ id: 'slow', user_id: me });
    // Sets a fault for one request, so a plain `reconnect()` afterwards meets none and can deliver
    // the write.
    const fail = () => {
      device.server.faults = ['statement timeout'];
      return reconnect();
    };
    await fail();
    // One timeout is no reason to ask. The write is checked again after the third.
    expect(state().stuck).toEqual([]);
    await fail();
    await fail();
    const [{ op }] = state().stuck as [StuckWrite];

    if (choice === 'discarded') await page.run(() => page.layer.discard(op));
    else {
      // A kept write is still tried at each flush and stays in the list after another failure,
      // marked as kept, until it is delivered.
      state().setStuckKept([op.id], true);
      await fail();
      expect(state()).toMatchObject({ pending: 1, stuck: [{ isKept: true }] });
      await reconnect();
    }
    expect(state()).toMatchObject({ pending: 0, stuck: [] });
    expect(device.server.rows.has('slow')).toBe(choice === 'kept');
  },
);

test.each(['by the page', 'by the worker, once the page is closed'])(
  'a deletion that can be undone for a moment holds up nothing, and is sent then: %s',
  async (sender) => {
    // With `Date` alone faked, the time for undoing doesn't run out while the test works, and real
    // timers still drive the rest.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    onServer('a');
    device.setReachable(false);
    await page.from('calendar_events').delete().eq('id', 'a');
    await page.from('calendar_events').insert({ id: 'b', user_id: me });
    await reconnect();
    // The deletion was queued first, but the insert after it has already arrived, so the wait
    // blocks nothing.
    expect([...device.server.rows.keys()]).toEqual(['a', 'b']);

    if (sender === 'by the page') vi.setSystemTime(Date.now() + 10_000);
    else {
      // The clock isn't moved in this case: once the page is closed nobody can undo the deletion
      // there, so the worker sends it.
      device.close(0);
      await device.wakeWorker();
    }
    await vi.waitFor(() => expect([...device.server.rows.keys()]).toEqual(['b']));
  },
);

test('a deletion takes the version that was seen, but any version once it is queued', async () => {
  onServer('a', { updated_at: '2026-01-02T10:00:00Z' });
  const remove = () =>
    transactions()
      .delete(markSeen({}, { updated_at: null }))
      .eq('id', 'a')
      .select();
  // The deletion saw `updated_at: null` while the server's row has a stamp, so it matches nothing.
  // The empty list, without an error, is how the caller can tell.
  expect(await remove()).toMatchObject({ data: [], error: null });
  expect(stored('a')).toBeDefined();

  device.server.faults = ['answer lost'];
  // Here `data` is null and not an empty list, because the write was queued. When it is sent
  // again, the version that was seen no longer limits it and the row goes.
  expect(await remove()).toMatchObject({ data: null, error: null });
  await vi.waitFor(() => expect(state().pending).toBe(0));
  expect(stored('a')).toBeUndefined();
});

test.each(['es', 'en'] as const)('every queued table has a name in %s', async (language) => {
  await loadTexts(language, 'modules');
  const t = translator(language);
  // `nameOfTable` gives back the table's own name if no beginning in its list matches. Comparing
  // against an empty list makes a failure show which tables lack a name.
  expect([...OFFLINE_TABLES].filter((table) => nameOfTable(table, t) === table)).toEqual([]);
});

test.each<Fault[]>([
  ['answer lost'],
  ['stored, then 502'],
  ['sent twice'],
  ['sent twice', 'statement timeout'],
  ['hangs'],
  ['answer hangs'],
  ['error page'],
  ['empty 404'],
  ['session ended'],
])('an insert is answered as saved and stored once: %s (%#)', async (...faults) => {
  device.server.faults = faults;
  const { data } = await transactions().insert({ user_id: me }).select();
  // The insert may be answered as saved while it is still queued, so the queue has to empty before
  // the rows are compared.
  await vi.waitFor(() => expect(state().pending).toBe(0));
  // The one stored row has the id that the caller was given, so sending the insert again made no
  // second row.
  expect([...device.server.rows.keys()]).toEqual([data?.[0].id]);
});

// Both rows have the id `a`, but one has another owner and the other another title. Neither can be
// this insert arriving twice, so the error reaches the caller and nothing is queued.
test.each([{ user_id: 'somebody else' }, { title: 'Earlier' }])(
  'a duplicate that isn’t the row itself is refused at once: %j',
  async (other) => {
    onServer('a', other);
    expect((await transactions().insert({ id: 'a', user_id: me, title: 'Mine' })).error?.code).toBe(
      '23505',
    );
    expect(await readQueue(me)).toEqual([]);
  },
);

test.each<Fault>(['error page', 'empty 404', 'session ended'])(
  '%s drops no queued write',
  async (fault) => {
    device.setReachable(false);
    await transactions().insert({ user_id: me });
    device.server.faults = [fault];
    // Zero in both numbers means that the write was neither delivered nor given up, so the next
    // flush can send it.
    expect(await reconnect()).toEqual({ flushed: 0, failed: 0 });
    expect(await reconnect()).toEqual({ flushed: 1, failed: 0 });
  },
);

test('a write outlives a page that is closed while it hangs', async () => {
  device.server.faults = ['hangs'];
  // Not awaited, because the hanging request would hold the test up.
  void page.run(async () => transactions().insert({ id: 'a', user_id: me }));
  await turns(60);
  expect(state().pending).toBe(0);
  page = await device.open(0);
  await page.flush();
  expect(stored('a')).toBeDefined();
});

// In the first case 230 remain: the parent and 229 rows, since the row deleted elsewhere isn't
// brought back. In the second, the refused row takes all the others of its insert with it, and the
// parent, an insert of its own, is the 1 that stays.
test.each([
  ['the page is closed after the first requests', '', 230],
  ['one row is refused after that', 'somebody else', 1],
])('writes that belong together arrive whole, each or not at all: %s', async (_, owner, count) => {
  const answer = { filters: [], select: null, single: false, maybeSingle: false };
  const rows = Array.from({ length: 230 }, (_row, n) => ({ id: `row ${n}`, user_id: me }));
  if (owner) rows[220] = { id: 'not mine', user_id: owner };
  const inserts = [[{ id: 'parent', user_id: me }], rows].map((payload) =>
    newOperation({ table: 'recipes', method: 'insert', payload, ...answer }, me),
  );
  // The first request carries the parent, the second the first 100 rows, and the third hangs. That
  // explains the 101 rows below, and `row 220` hasn't been sent by then.
  device.server.faults = ['none', 'none', 'hangs'];
  void page.run(() => page.layer.sendTogether(me, inserts));
  while (device.server.faults.length > 0) await turns(1);
  expect(device.server.rows.size).toBe(101);
  // Another device deletes one of the rows that have arrived.
  device.server.rows.delete('row 5');
  page = await device.open(0);
  await page.flush();
  expect(device.server.rows.size).toBe(count);
  expect(state().pending).toBe(0);
});

test('a write whose loss shows late still comes before what the user did after it', async () => {
  onServer('a');
  device.server.faults = ['request lost, noticed late', 'request lost'];
  // `Promise.resolve` starts the update without waiting for its outcome, so the next two writes
  // are made before its loss is noticed.
  const first = Promise.resolve(transactions().update({ title: 'One' }).eq('id', 'a'));
  await transactions().insert({ user_id: me });
  await transactions().update({ title: 'Two' }).eq('id', 'a');
  expect((await first).error).toBeNull();
  await turns(200);
  expect(state()).toMatchObject({ pending: 0, conflicts: [] });
  // If the first update were sent again after the later one, `One` would stand here.
  expect(stored('a')).toMatchObject({ title: 'Two' });
});

test.each(['queued', 'on its way', 'in conflict'])(
  'an account is closed only after a payment that is still %s',
  async (standing) => {
    const [SEEN, later] = ['2026-01-01T11:00:00Z', '2026-01-01T12:00:00Z'];
    onServer('account');
    // The server has amount 1 with a later stamp, while the edit below saw 0 and wants 2. All
    // three differ, so the user has to be asked.
    if (standing === 'in conflict') onServer('payment', { amount: 1, updated_at: later });
    if (standing === 'on its way') device.server.faults = ['request lost, noticed late'];
    else device.setReachable(false);
    const payment = { amount: 2, account_id: 'account' };
    const paying = Promise.resolve(
      standing === 'in conflict'
        ? transactions()
            .update(markSeen(payment, { amount: 0, account_id: 'old', updated_at: SEEN }))
            .eq('id', 'payment')
        : transactions().insert({ id: 'payment', user_id: me, ...payment }),
    );
    // A payment on its way isn't awaited, since the account has to be closed before its loss
    // shows. In the other cases the answer comes once the payment is queued.
    await (standing === 'on its way' ? turns(5) : paying);
    device.setReachable(true);
    await page.from('finance_accounts').update({ is_active: false }).eq('id', 'account');
    await paying;
    await page.flush();
    await turns(100);
    // Runs in the conflict case alone, as the others leave no conflicts. Until the user chooses,
    // the account must not be touched either.
    for (const { id } of state().conflicts) {
      expect(stored('account')).not.toHaveProperty('is_active');
      await page.run(() => state().resolveConflict(id, 'merge'));
    }
    await vi.waitFor(() => expect(state().pending).toBe(0));
    expect(stored('payment')).toMatchObject(payment);
    expect(stored('account')).toMatchObject({ is_active: false });
    // The order on the server is the point: the payment comes before the account it belongs to is
    // closed.
    expect(device.server.written.slice(-2)).toEqual(['payment', 'account']);
  },
);

test('a queue outlives another account’s, even on a full device', async () => {
  device.setReachable(false);
  await transactions().insert({ id: 'a', user_id: me });
  await device.signIn(`${me}’s brother`);
  expect(state().pending).toBe(0);
  device.isStorageFull = true;
  // Tries to empty the second user's queue while nothing can be stored. Whether or not this
  // rejects, the first user's write has to be there afterwards.
  await page.run(() => page.layer.queue.change(() => [])).catch(() => {});
  device.isStorageFull = false;
  await device.signIn(me);
  expect(state().pending).toBe(1);

  await device.signIn(NOBODY);
  // Nobody is signed in, so nothing is pending, but the write that waits for its owner is counted
  // as left behind.
  expect(state()).toMatchObject({ pending: 0, leftBehind: 1 });
  await device.signIn(me);
  expect(state()).toMatchObject({ pending: 1, leftBehind: 0 });
});

test('a write that names its rows in any way reaches these rows only', async () => {
  for (const id of ['a', 'b', 'c']) onServer(id, { project_id: id });
  device.setReachable(false);
  // Both filters have to be kept in the queue: all three rows belong to the user, and it is the
  // project that spares `c`.
  await transactions().delete().eq('user_id', me).in('project_id', ['a', 'b']);
  await transactions().update({ done: true }).match({ project_id: 'c' });
  await reconnect();
  expect([...device.server.rows.values()]).toMatchObject([{ id: 'c', done: true }]);
});

test.each([true, false])('two pages take turns; browser locks: %s', async (hasLocks) => {
  // The device from `beforeEach` has locks, so it is replaced by one made for this case.
  device.leave();
  device = new Device({ hasLocks });
  await device.signIn(me);
  const pages = [await device.open(0), await device.open(1)];
  device.setReachable(false);
  await Promise.all(
    pages.flatMap((each) =>
      [1, 2, 3].map(() => each.run(() => each.from('calendars').insert({ user_id: me }))),
    ),
  );
  device.setReachable(true);
  const results = await Promise.all(pages.map((each) => each.flush()));
  // Two pages with three inserts each make 6. Rows are stored by id, so a write sent by both pages
  // would still leave 6 rows; it is this sum that would show it.
  expect(results.reduce((sum, { flushed }) => sum + flushed, 0)).toBe(6);
  expect(device.server.rows.size).toBe(6);
});

// The text counts in any case of letters, but `57014` shows that the word timeout alone isn't
// enough: there the database has answered, so the connection stands.
test.each([
  [{ message: 'Request TIMEOUT' }, true],
  [{ code: 'ECONNABORTED' }, true],
  [{ code: '23505', message: 'duplicate key value' }, false],
  [{ code: '57014', message: 'canceling statement due to statement timeout' }, false],
  [null, false],
])('%j is a lost connection: %s', (error, isLost) => {
  expect(isNetworkError(error)).toBe(isLost);
});
