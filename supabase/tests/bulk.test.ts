/*
 * Guards requests with many rows against work that grows out of proportion. Each test prepares a
 * situation in which the database could choose badly, runs the request inside `growthOf`, and
 * compares the growth of a counter with a limit. Only differences count, so what earlier tests did
 * in the shared database doesn't matter.
 */
import { afterAll, expect, test } from 'vitest';
import { openTestDatabase } from './database';

const database = await openTestDatabase();
afterAll(() => database.close());

/** How much a counter of PostgreSQL's statistics grows: the work done, whatever the machine. */
async function growthOf(counter: string, table: string, work: () => Promise<unknown>) {
  const read = async () => {
    // PostgreSQL reports its statistics with a delay; without this, the counter could lack the
    // latest work.
    await database.sql('select pg_stat_force_next_flush()');
    // The counter becomes part of the statement's text and may therefore be an expression, such as
    // a sum of two columns. It must come from the test's own code.
    const [found] = await database.sql<{ count: number }>(
      `select ${counter}::int as count from pg_stat_all_tables where relid = $1::regclass`,
      [table],
    );
    return Number(found?.count);
  };
  const before = await read();
  await work();
  return (await read()) - before;
}

test("a large restore after small ones doesn't read the table once for every row", async () => {
  const user = database.as(await database.newUser());
  const account = { id: crypto.randomUUID(), name: 'Cash' };
  const row = {
    account_id: account.id,
    amount: 1,
    type: 'expense',
    title: 'Tea',
    date: '2026-01-31',
  };
  const restore = (length: number) =>
    user('select restore_finance_backup($1, $2)', [
      JSON.stringify([account]),
      JSON.stringify(Array.from({ length }, () => ({ ...row, id: crypto.randomUUID() }))),
    ]);
  await restore(3);
  // Records statistics while the table is tiny, when reading it whole looks cheapest.
  await database.sql('vacuum (analyze)');
  await restore(10);
  const rowsRead = await growthOf('seq_tup_read', 'finance_transactions', async () => {
    await restore(500);
    await restore(500);
  });
  // Reading some 500 rows for each of 500 new ones would make 250,000, far above the limit.
  expect(rowsRead).toBeLessThan(10_000);
});

test('a request of many audit rows ends at the limit, and stores none', async () => {
  const countRows = (rows: number) =>
    database.as(null)(
      `insert into app_audit_logs (action, details)
       select 'download_click', '{"platform": "mac"}' from generate_series(1, $1::int)`,
      [rows],
    );
  const updates = await growthOf('n_tup_upd', 'private.request_counts', () =>
    expect(countRows(500)).rejects.toMatchObject({ code: '54000' }),
  );
  // The insert stops at the limit instead of counting all 500 rows. The failure also undoes its
  // counting, which is why 30 rows still fit afterwards and the next one doesn't.
  expect(updates).toBe(30);
  await countRows(30);
  await expect(countRows(1)).rejects.toMatchObject({ code: '54000' });
  expect(await database.sql('select from app_audit_logs')).toHaveLength(30);
});

test("a large import doesn't look through the recipes once for every ingredient", async () => {
  const id = await database.newUser();
  const user = database.as(id);
  await database.sql('vacuum (analyze)');
  await user(
    `insert into recipes (user_id, title) select $1, 'Soup' from generate_series(1, 200)`,
    [id],
  );
  const rowsRead = await growthOf('(seq_tup_read + idx_tup_fetch)', 'recipes', () =>
    user(`insert into recipe_ingredients (recipe_id, name) select id, 'Salt' from recipes`),
  );
  // Going through 200 recipes for each of 200 ingredients would read 40,000 rows; the limit leaves
  // fewer than ten for each ingredient.
  expect(rowsRead).toBeLessThan(2000);
});
