import { afterAll, describe, expect, test } from 'vitest';
import type { Sql } from '../../services/types';
import { findRows, insertRow, type Row, readTables, rowMaker, type Table } from './catalogue';
import { openTestDatabase } from './database';

/** Views that read past the rules of their tables, on purpose. */
const openViews = [
  'app_user_cards', // names and pictures, by which users find each other
];

const database = await openTestDatabase();
afterAll(() => database.close());
const tables = await readTables(database.sql);
const makeRow = rowMaker(database.sql, tables);

/** Runs what the caller should have no right to; any other failure would hide a missing rule. */
async function attempt(work: Promise<unknown>): Promise<void> {
  await work.catch((error: { code?: string }) => {
    if (error.code !== '42501') throw error;
  });
}

async function countVisible(sql: Sql, table: Table): Promise<number> {
  let count = 0;
  await attempt(
    sql<{ count: number }>(`select count(*)::int as count from public.${table.name}`).then(
      ([found]) => {
        count = found?.count ?? 0;
      },
    ),
  );
  return count;
}

/** Without a condition, because a condition would also ask for the right to read. */
async function changeEverything(sql: Sql, table: Table, row: Row): Promise<void> {
  const column = table.columns.find(({ updatable, inKey }) => updatable && !inKey);
  if (!column) return;
  await attempt(
    sql(
      `update public.${table.name} set "${column.name}" =
       (jsonb_populate_record(null::public.${table.name}, $1::text::jsonb))."${column.name}"`,
      [JSON.stringify(row)],
    ),
  );
}

/** Changes with every write, also one that leaves the values as they were. */
async function versionOf(table: Table, row: Row): Promise<unknown> {
  const [found] = await database.sql(
    `select xmin::text as version from public.${table.name} stored
     where to_jsonb(stored) = $1::text::jsonb`,
    [JSON.stringify(row)],
  );
  return found?.version;
}

async function removeRow(table: Table, row: Row): Promise<void> {
  await database.sql(
    `delete from public.${table.name} stored where to_jsonb(stored) = $1::text::jsonb`,
    [JSON.stringify(row)],
  );
}

test('every table has row-level security', () => {
  expect(tables.filter(({ secured }) => !secured).map(({ name }) => name)).toEqual([]);
});

test('the server may use every table, a later one too, and others only what they are granted', async () => {
  await database.sql('create table public.later (id int)');
  await database.sql('create table public.forgotten (id int)');
  await database.sql(`select private.protect('public.later')`);
  const wrong = await database.sql(
    `select distinct relname, role from pg_class,
       unnest(array['select', 'insert', 'update', 'delete']) as action,
       unnest(array['service_role', 'anon', 'authenticated']) as role
     where relnamespace = 'public'::regnamespace and relkind = 'r'
       and (role = 'service_role' or relname in ('later', 'forgotten'))
       and has_table_privilege(role, oid, action) <> (role = 'service_role' and relname <> 'forgotten')`,
  );
  await database.sql('drop table public.later, public.forgotten');
  expect(wrong).toEqual([]);
});

test('every function of the API is granted to somebody', async () => {
  const forgotten = await database.sql(
    `select proname from pg_proc
     where pronamespace = 'public'::regnamespace and prorettype <> 'trigger'::regtype
       and not exists (
         select from unnest(array['service_role', 'anon', 'authenticated']) as role
         where has_function_privilege(role, oid, 'execute'))`,
  );
  expect(forgotten).toEqual([]);
});

test("every view keeps to its reader's rights", async () => {
  const views = await database.sql<{ name: string }>(
    `select relname as name from pg_class
     where relnamespace = 'public'::regnamespace and relkind in ('v', 'm')
       and not coalesce(reloptions, '{}') @> '{security_invoker=true}' order by relname`,
  );
  expect(views.map(({ name }) => name)).toEqual(openViews);
});

describe('a row of one user is out of reach for others', () => {
  test.each(tables.filter(({ owned }) => owned))('$name', async (table) => {
    for (const [name, sql] of [
      ['a stranger', database.as(await database.newUser())],
      ['a visitor', database.as(null)],
    ] as const) {
      const row = await makeRow(table, await database.newUser(), await database.newUser());
      const version = await versionOf(table, row);
      await changeEverything(sql, table, row);
      expect(await versionOf(table, row), `${name} changed the row`).toBe(version);
      await attempt(sql(`delete from public.${table.name}`));
      expect(await versionOf(table, row), `${name} deleted the row`).toBe(version);

      const seen = await countVisible(sql, table);
      await removeRow(table, row);
      expect(seen, `${name} read the row`).toBe(await countVisible(sql, table));

      const allowed = table.columns.filter(({ insertable }) => insertable);
      const copy = Object.fromEntries(allowed.map(({ name }) => [name, row[name]]));
      if (allowed.length) await attempt(insertRow(sql, table, copy));
      expect(await findRows(database.sql, table, row), `${name} created the row`).toEqual([]);
    }
  });
});
