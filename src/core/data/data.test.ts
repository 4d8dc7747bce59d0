// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { dehydrate, type QueryClient, QueryObserver } from '@tanstack/react-query';
import { persistQueryClientRestore } from '@tanstack/react-query-persist-client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ObjectStore } from '../device/indexedDb';
import { loseConnection, refuse, serveTables, signInAs } from '../testing/tables';

/**
 * Resetting the modules gives each call its own query client and cache state, as a newly loaded
 * page has, while IndexedDB keeps its content. `cacheStore` takes its owner and starts reading the
 * copies at import, so a test must sign its user in before it calls this.
 */
async function openPage() {
  vi.resetModules();
  const data = await import('.');
  const { cacheStore } = await import('./cacheStore');
  const { db } = await import('./database');
  return { ...data, cacheStore, db };
}

test('allRows goes on where the service cuts an answer, also while the rows change', async () => {
  const stored = Array.from({ length: 2300 }, (_, id) => ({ id }));
  let changes = () => {};
  const calls = serveTables({
    recipes: ({ query }) => {
      const from = Number(query.get('offset'));
      // Changes come only before a later page, so that they fall between two answers of one read.
      if (from > 0) changes();
      // However many rows are asked for, at most 1000 come back, so 2300 rows need three answers.
      return stored.slice(from, from + Math.min(1000, Number(query.get('limit'))));
    },
  });
  const { allRows, db } = await openPage();
  const read = () => allRows(db.from('recipes').select('*').order('title'));
  expect(await read()).toEqual(stored);
  // The `id` after the title settles the order of rows with equal titles; without it, pages could
  // repeat or miss some of them.
  expect(calls.map(({ query }) => query.get('order'))).toEqual(Array(3).fill('title.asc,id.asc'));

  // A row added in front moves the others back, so that reading on by offset alone would repeat
  // one; a row removed there would make it skip one. The second change takes out the row that the
  // first has added.
  for (const change of [() => stored.unshift({ id: -1 }), () => stored.shift()]) {
    changes = () => {
      // Disarms itself first, so that the list changes once in a read and not before each further
      // page.
      changes = () => {};
      change();
    };
    // `stored` has changed by now: the result must show the list as it is after the change, with
    // the new first row or without the removed one.
    expect(await read()).toEqual(stored);
  }
});

test('allRows takes smaller pages where an answer would be too large, while that can help', async () => {
  const stored = Array.from({ length: 1100 }, (_, id) => ({ id }));
  let fitting = 300;
  serveTables({
    recipes: ({ query }) =>
      Number(query.get('limit')) > fitting
        ? Response.json({ code: '54000', message: 'too large' }, { status: 400 })
        : stored.slice(Number(query.get('offset'))).slice(0, Number(query.get('limit'))),
  });
  const { allRows, db } = await openPage();
  const read = () => allRows(db.from('recipes').select('*'));
  expect(await read()).toEqual(stored);
  // Single rows would still fit, but 1100 rows would take 1100 requests. The error of the server
  // is expected instead.
  fitting = 1;
  await expect(read()).rejects.toThrow('too large');
});

test('allRows keeps to a limit, and sorts a table without an id by its primary key', async () => {
  const stored = Array.from({ length: 2300 }, (_, at) => ({ user_id: at, role_id: 1 }));
  const calls = serveTables({
    app_user_roles: ({ query }) =>
      stored
        .slice(Number(query.get('offset')))
        .slice(0, Math.min(1000, Number(query.get('limit')))),
  });
  const { allRows, db } = await openPage();
  const roles = () => db.from('app_user_roles').select('*');
  // Less than one answer, exactly one, a part of a second one, and more than the 2300 rows that
  // exist.
  for (const limit of [5, 1000, 1500, 9000]) {
    expect(await allRows(roles().limit(limit))).toEqual(stored.slice(0, limit));
  }
  // `range` includes both ends: 10 to 1209 are 1200 rows, so this too needs a second answer, and
  // the offset must count from 10.
  expect(await allRows(roles().range(10, 1209))).toEqual(stored.slice(10, 1210));
  expect(calls[0]?.query.get('order')).toBe('user_id.asc,role_id.asc');
});

test('a query that opts out or can’t be cloned isn’t persisted, and the others are', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  signInAs('ida');
  const { queryClient, cacheStore, defineQuery } = await openPage();
  await queryClient.fetchQuery(defineQuery('staff', async () => ['ana'], { persist: false })());
  // A function can't be cloned into IndexedDB, so the joint write fails and `saveNow` falls back
  // to storing each query by itself.
  queryClient.setQueryData(['broken'], [() => {}]);
  queryClient.setQueryData(['recipes'], ['soup']);
  const clientState = dehydrate(queryClient);
  await cacheStore.persistClient({ timestamp: Date.now(), buster: '', clientState });
  window.dispatchEvent(new Event('pagehide'));
  // The event starts the save without waiting for it. The first `restoreClient` may also get the
  // reading begun at import, before anything was stored; later tries read again.
  await vi.waitFor(async () => {
    const restored = await cacheStore.restoreClient();
    expect(restored?.clientState.queries.map(({ queryKey }) => queryKey)).toEqual([['recipes']]);
  });
});

test('an answer with an error is thrown, with its status', async () => {
  serveTables({ recipes: () => refuse(403) });
  const { must, db } = await openPage();
  await expect(must(db.from('recipes').select('*'))).rejects.toMatchObject({
    message: 'refused',
    status: 403,
  });
});

test('the stored cache opens for its own user only, with all its lists as they were last', async () => {
  // With 500 rows the list is over `LONG_LIST` and is stored packed; the nested object must
  // survive that too.
  const rows = Array.from({ length: 500 }, (_, id) => ({ id, account: { name: 'Efectivo' } }));
  const keep = async (lists: Record<string, unknown>) => {
    const { queryClient, cacheStore } = await openPage();
    // Restoring fills `kept`, by which the next save knows what the device has. Without it the
    // copy of `gone` would not be deleted.
    await persistQueryClientRestore({ queryClient, persister: cacheStore });
    queryClient.removeQueries({ queryKey: ['gone'] });
    for (const [name, list] of Object.entries(lists)) queryClient.setQueryData([name], list);
    await cacheStore.persistClient({
      timestamp: Date.now(),
      buster: '',
      clientState: dehydrate(queryClient),
    });
    window.dispatchEvent(new Event('pagehide'));
  };
  const restored = async () => {
    // A new page for each look, so that the lists come from the device and not from memory.
    const client = await (await openPage()).cacheStore.restoreClient();
    return client?.clientState.queries.map(({ queryKey, state }) => [queryKey[0], state.data]);
  };

  signInAs('ana');
  await keep({ accounts: ['old'], gone: [1], transactions: rows });
  await vi.waitFor(async () => expect(await restored()).toHaveLength(3));
  // Sets only `accounts`. `transactions` has to last because it was restored, and `gone` has to go
  // because `keep` removes it after restoring.
  await keep({ accounts: ['new'] });
  await vi.waitFor(async () =>
    expect(await restored()).toEqual([
      ['accounts', ['new']],
      ['transactions', rows],
    ]),
  );

  signInAs('ben');
  expect(await restored()).toBeUndefined();
});

test('lists of another release stay on the device until they are read again, and show only offline', async () => {
  signInAs('lea');
  const isOnline = vi.spyOn(navigator, 'onLine', 'get');
  const copies = new ObjectStore('corvelle_cache', 'copies');
  const stored = async () => {
    type Copy = { shape: string; query: { queryHash: string } };
    const found = await copies.valuesFrom<Copy>('lea ');
    return found.map(({ shape, query }) => `${query.queryHash} ${shape}`);
  };
  /** Opens a page, changes its cache, and returns what it shows and stores. */
  const open = async (change = (_client: QueryClient) => {}) => {
    const { queryClient, cacheStore } = await openPage();
    const { restoreFormer } = await import('./cacheStore');
    await persistQueryClientRestore({ queryClient, persister: cacheStore });
    const shows = () =>
      queryClient
        .getQueryCache()
        .getAll()
        .map(({ queryHash }) => queryHash);
    const first = shows();
    change(queryClient);
    const clientState = dehydrate(queryClient);
    await cacheStore.persistClient({ timestamp: Date.now(), buster: '', clientState });
    window.dispatchEvent(new Event('pagehide'));
    // Nothing returns the promise of the save that the event starts, so this gives it time before
    // the copies are read.
    await new Promise((resolve) => setTimeout(resolve, 50));
    return {
      first,
      stored: await stored(),
      loseConnection: () => restoreFormer(queryClient),
      shows,
    };
  };
  const [present] = (await open((client) => client.setQueryData(['a'], 1))).stored;
  // The part after the hash is the `DATA_SHAPE` of this build, which the test can't know
  // beforehand.
  const shape = present?.split(' ')[1];
  // One day more than `KEPT_MS`.
  const updatedAt = Date.now() - 31 * 86_400_000;
  await open((client) => {
    for (const name of ['b', 'c']) client.setQueryData([name], [{ id: name }]);
    client.setQueryData(['old'], 1, { updatedAt });
  });
  // Relabels all four copies, so that the next page takes them for those of another release.
  for (const copy of await copies.valuesFrom<{ query: { queryHash: string } }>('lea ')) {
    await copies.set(`lea ${copy.query.queryHash}`, { ...copy, shape: 'older' });
  }

  // The first start after the update, while the server doesn't answer.
  vi.stubGlobal('fetch', loseConnection);
  expect((await open()).first).toHaveLength(4);
  vi.stubGlobal('fetch', async () => new Response());
  const started = await open((client) => client.setQueryData(['a'], 2));
  expect(started.first).toEqual([]);
  // `a` was written again and has the present shape. `old` was past its time, so it counted as
  // stored without being in the cache, and the save deleted it. `b` and `c` were left out of both
  // and remain.
  expect(started.stored).toEqual([`["a"] ${shape}`, '["b"] older', '["c"] older']);
  await started.loseConnection();
  expect(started.shows()).toEqual(['["a"]', '["b"]', '["c"]']);

  // Without a connection, a queued write changes one of them.
  isOnline.mockReturnValue(false);
  const changed = await open((client) => {
    const { dataUpdatedAt } = client.getQueryState(['b']) ?? {};
    // Keeping the time of the last read marks this as a change made on the device: `saveNow` then
    // stores the new data under the old shape. With a new time the list would count as read again.
    client.setQueryData(['b'], [], { updatedAt: dataUpdatedAt });
  });
  expect(changed.first).toHaveLength(3);
  expect(changed.stored).toEqual(started.stored);
  isOnline.mockRestore();
  // A copy of the present shape exists, so the others are left out without asking the server.
  expect((await open()).first).toEqual(['["a"]']);
});

test('lists that weren’t refreshed for 30 days go once the server has answered', async () => {
  const { queryClient } = await openPage();
  const daysAgo = (days: number) => ({ updatedAt: Date.now() - days * 86_400_000 });
  // These two lie on either side of the limit of 30 days.
  queryClient.setQueryData(['day', 1], 'old', daysAgo(31));
  queryClient.setQueryData(['day', 2], 'recent', daysAgo(29));
  const settings = { queryKey: ['system_settings'], retry: false };
  await queryClient.fetchQuery({ ...settings, queryFn: loseConnection }).catch(() => {});
  queryClient.setQueryData(['day', 3], 'entered without a connection');
  // A failed request removes nothing: without the server, the old list may be all that the user
  // has.
  expect(queryClient.getQueryData(['day', 1])).toBe('old');
  await queryClient.fetchQuery({ ...settings, queryFn: async () => ({}) });
  expect(queryClient.getQueriesData({ queryKey: ['day'] })).toHaveLength(2);
});

test('a page whose user has signed out in another one keeps nothing any more', async () => {
  signInAs('eva');
  const { queryClient, cacheStore } = await openPage();
  queryClient.setQueryData(['finance_transactions'], ['secret']);
  const clientState = dehydrate(queryClient);
  await cacheStore.persistClient({ timestamp: Date.now(), buster: '', clientState });
  // Changes the signed-in user but not the owner that this page's cache has in memory. `saveNow`
  // compares the two and drops what was waiting.
  signInAs('ben');
  window.dispatchEvent(new Event('pagehide'));

  signInAs('eva');
  expect(await (await openPage()).cacheStore.restoreClient()).toBeUndefined();
});

test('another user in the same page finds an empty cache, in memory and on the device', async () => {
  signInAs('ana');
  const { queryClient, cacheStore, bindCacheTo } = await openPage();
  queryClient.setQueryData(['finance_transactions'], ['secret']);
  // Binding the cache to the user it already belongs to must not empty it.
  await bindCacheTo('ana');
  expect(queryClient.getQueryData(['finance_transactions'])).toEqual(['secret']);

  await bindCacheTo('ben');
  expect(queryClient.getQueryData(['finance_transactions'])).toBeUndefined();
  expect(await cacheStore.restoreClient()).toBeUndefined();
});

test('forgotten data leaves the device, also what only a closed tab has read', async () => {
  signInAs('ana');
  // Comes from a page of its own whose cache never held the journal, so the copies must be found
  // by their keys on the device.
  const { forget } = await openPage();
  const { queryClient, cacheStore } = await openPage();
  queryClient.setQueryData(['journal', '2026-03-10'], 'secret');
  // Guards against matching by letters alone: `removeCopies` looks for `["journal"`, with the
  // closing quote, which begins `["journal","2026-03-10"]` but not `["journals"]`.
  queryClient.setQueryData(['journals'], 'other');
  const clientState = dehydrate(queryClient);
  await cacheStore.persistClient({ timestamp: Date.now(), buster: '', clientState });
  window.dispatchEvent(new Event('pagehide'));
  const kept = async () =>
    (await cacheStore.restoreClient())?.clientState.queries.map(({ queryKey }) => queryKey[0]);
  await vi.waitFor(async () => expect(await kept()).toEqual(['journal', 'journals']));
  forget(['journal']);
  await vi.waitFor(async () => expect(await kept()).toEqual(['journals']));
});

test('a list that could not be read again is kept for the next start', async () => {
  const { queryClient } = await openPage();
  const read = vi.fn(async () => ['row']).mockRejectedValueOnce(new Error('Failed to fetch'));
  queryClient.setQueryData(['recipes'], ['older row']);
  await queryClient
    .fetchQuery({ queryKey: ['recipes'], queryFn: read, staleTime: 0 })
    .catch(() => {});
  expect(queryClient.getQueryState(['recipes'])?.status).toBe('error');
  // By default `dehydrate` takes only queries with the status `success`, which would drop this
  // list from the device after one failed read.
  expect(dehydrate(queryClient).queries.map(({ state }) => state.data)).toEqual([['older row']]);
});

// A shown list without data lets its first read finish and is read once more for both changes. One
// with data starts anew at each change: 1 + 2 reads. A list that isn't shown isn't read again, but
// stays marked as stale.
test.each([
  { isShown: true, isKnown: false, reads: 2 },
  // Each change ends the read that is under way.
  { isShown: true, isKnown: true, reads: 3 },
  { isShown: false, isKnown: false, reads: 1 },
  { isShown: false, isKnown: true, reads: 1 },
])('an answer that is older than a change doesn’t count as new: %j', async (list) => {
  const { queryClient, refresh } = await openPage();
  let stored = 1;
  const queryFn = vi.fn(async () => {
    // Taken before the delay, so a read that began before the change answers with the old 1.
    const answer = stored;
    await new Promise((resolve) => setTimeout(resolve, 20));
    return answer;
  });
  const query = { queryKey: ['accounts'], queryFn };
  if (list.isKnown) {
    queryClient.setQueryData(query.queryKey, 0);
    // Marks the 0 as stale, so that the query is read although it has data.
    refresh(['accounts']);
  }
  if (list.isShown) onTestFinished(new QueryObserver(queryClient, query).subscribe(() => {}));
  else void queryClient.prefetchQuery(query);
  stored = 2;
  refresh(['accounts']);
  refresh(['accounts']);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(queryFn).toHaveBeenCalledTimes(list.reads);
  expect(queryClient.getQueryState(query.queryKey)).toMatchObject(
    list.isShown ? { data: 2, isInvalidated: false } : { data: 1, isInvalidated: true },
  );
});

test('a lost connection is not asked again, anything else twice', async () => {
  const { shouldRetry } = await openPage();
  // The capitals show that the message is compared without regard to case.
  expect(shouldRetry(0, new TypeError('FAILED TO FETCH'))).toBe(false);
  // The number counts earlier failures: after 0 and 1 another try follows, after 2 none, which
  // makes three tries in all.
  expect([0, 1, 2].map((failures) => shouldRetry(failures, new Error('broken')))).toEqual([
    true,
    true,
    false,
  ]);
});
