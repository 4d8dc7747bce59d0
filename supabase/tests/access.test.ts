import { afterAll, describe, expect, test } from 'vitest';
import type { Sql } from '../../services/types';
import { findRows, insertRow, type Row, readTables, rowMaker, type Table } from './catalogue';
import { openTestDatabase } from './database';

/** Values for columns whose rules the catalogue doesn't tell in a readable form. */
const hints: Row = {};

/** Tables whose rows others may see on purpose. */
const readByOthers: string[] = [];

const database = await openTestDatabase();
afterAll(() => database.close());
const tables = await readTables(database.sql);
const makeRow = rowMaker(database.sql, tables, hints);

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
      if (!readByOthers.includes(table.name)) {
        expect(seen, `${name} read the row`).toBe(await countVisible(sql, table));
      }

      const allowed = table.columns.filter(({ insertable }) => insertable);
      const copy = Object.fromEntries(allowed.map(({ name }) => [name, row[name]]));
      if (allowed.length) await attempt(insertRow(sql, table, copy));
      expect(await findRows(database.sql, table, row), `${name} created the row`).toEqual([]);
    }
  });
});
