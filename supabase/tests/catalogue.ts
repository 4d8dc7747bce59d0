import { randomUUID } from 'node:crypto';
import type { Sql } from '../../services/types';

export type Row = Record<string, unknown>;

export interface Column {
  name: string;
  type: string;
  /** An insert has to name it. */
  needed: boolean;
  /** In a key of any kind: setting it to a constant can fail for other reasons than rights. */
  inKey: boolean;
  insertable: boolean;
  updatable: boolean;
}
export interface ForeignKey {
  columns: string[];
  target: string;
  targetColumns: string[];
}
export interface Table {
  name: string;
  secured: boolean;
  columns: Column[];
  foreignKeys: ForeignKey[];
  checks: string[];
  /** The conditions under which its policies let somebody in. */
  rules: string[];
  /** Names the user whom a row belongs to; without it the row belongs to its parent's owner. */
  ownerColumn?: string;
  owned: boolean;
}

const tablesQuery = `
  select
    relname as name,
    relrowsecurity as secured,
    (
      select json_agg(json_build_object(
        'name', attname,
        'type', format_type(atttypid, null),
        'needed', attnotnull and not atthasdef and attidentity = '',
        'inKey', exists (
          select from pg_index where indrelid = attrelid and indisunique and attnum = any (indkey)
        ) or exists (
          select from pg_constraint
          where conrelid = attrelid and contype = 'f' and attnum = any (conkey)
        ),
        'insertable', has_column_privilege('authenticated', attrelid, attnum, 'insert'),
        'updatable', has_column_privilege('authenticated', attrelid, attnum, 'update')
      ) order by attnum)
      from pg_attribute where attrelid = relation.oid and attnum > 0 and not attisdropped
    ) as columns,
    coalesce((
      select json_agg(json_build_object(
        'columns', (
          select json_agg(attname order by place)
          from unnest(conkey) with ordinality pair (number, place)
          join pg_attribute on attrelid = conrelid and attnum = number
        ),
        'target', confrelid::regclass::text,
        'targetColumns', (
          select json_agg(attname order by place)
          from unnest(confkey) with ordinality pair (number, place)
          join pg_attribute on attrelid = confrelid and attnum = number
        )
      ) order by conname)
      from pg_constraint where conrelid = relation.oid and contype = 'f'
    ), '[]') as "foreignKeys",
    coalesce((
      select json_agg(pg_get_constraintdef(oid))
      from pg_constraint where conrelid = relation.oid and contype = 'c'
    ), '[]') as checks,
    coalesce((
      select json_agg(condition)
      from pg_policies, unnest(array[qual, with_check]) as condition
      where schemaname = 'public' and tablename = relname and permissive = 'PERMISSIVE'
        and condition is not null
    ), '[]') as rules
  from pg_class relation
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'p')
  order by relname`;

/** Keys to these name a person. */
export const people = ['auth.users', 'app_users'];

const isNeeded = (table: Table, key: ForeignKey, given: Row = {}) =>
  table.columns.some(
    ({ name, needed }) => needed && key.columns.includes(name) && !(name in given),
  );

function findOwnerColumn(table: Table): string | undefined {
  if (table.name === 'app_users') return 'id';
  if (table.columns.some(({ name }) => name === 'user_id')) return 'user_id';
  return table.foreignKeys.find((key) => people.includes(key.target) && isNeeded(table, key))
    ?.columns[0];
}

/** All tables of the schema "public", as the catalogue tells them. */
export async function readTables(sql: Sql): Promise<Table[]> {
  const found = await sql<Omit<Table, 'owned'>>(tablesQuery);
  const tables = found.map((table) => ({ ...table, owned: false }));
  const isOwned = (table: Table, seen: string[] = []): boolean =>
    table.ownerColumn !== undefined ||
    table.foreignKeys.some((key) => {
      const parent = tables.find(({ name }) => name === key.target);
      return (
        parent !== undefined &&
        !seen.includes(parent.name) &&
        isNeeded(table, key) &&
        isOwned(parent, [...seen, table.name])
      );
    });
  for (const table of tables) Object.assign(table, { ownerColumn: findOwnerColumn(table) });
  for (const table of tables) table.owned = isOwned(table);
  return tables;
}

let days = 0;
const values: Record<string, () => unknown> = {
  uuid: randomUUID,
  // Short and different each time, for unique names.
  text: () => randomUUID().slice(0, 8),
  boolean: () => false,
  // A later one each time: a row's trigger may have taken its day in another table.
  date: () => new Date(Date.UTC(2026, 0, ++days)).toISOString().slice(0, 10),
  'timestamp with time zone': () => '2026-01-31T12:00:00Z',
  'time without time zone': () => '12:00',
  jsonb: () => ({}),
  bytea: () => '\\x00',
};

/** The texts that a check such as "mood = any (array['good', ...])" allows, if there is one. */
export function allowedTexts(table: Table, column: string): string[] {
  const check = table.checks.find((text) => new RegExp(`\\(\\(?${column} = `).test(text));
  return [...(check ?? '').matchAll(/'([^']*)'::text/g)].map(([, text = '']) => text);
}

export function makeValue(table: Table, column: Column): unknown {
  const [allowed] = allowedTexts(table, column.name);
  if (allowed !== undefined) return allowed;
  if (column.type.endsWith('[]')) return [];
  return (values[column.type] ?? (() => 1))();
}

/** Rows travel as one JSON document, so that no value needs a conversion of its own. */
export async function insertRow(sql: Sql, table: Table, row: Row): Promise<void> {
  const columns = Object.keys(row).map((name) => `"${name}"`);
  await sql(
    `insert into ${table.name} (${columns})
     select ${columns} from jsonb_populate_record(null::${table.name}, $1::text::jsonb)`,
    [JSON.stringify(row)],
  );
}

/** The rows of a table that hold these values. */
export async function findRows(sql: Sql, table: Table, fields: Row): Promise<Row[]> {
  const found = await sql<{ row: Row }>(
    `select to_jsonb(found) as row from ${table.name} found
     where to_jsonb(found) @> $1::text::jsonb`,
    [JSON.stringify(fields)],
  );
  return found.map(({ row }) => row);
}

/**
 * Gives the owner's row in any table, and makes it if there is none, with the parents that it needs. A
 * second person that a row has to name is the companion.
 */
export function rowMaker(sql: Sql, tables: Table[]) {
  return async function make(table: Table, owner: string, companion: string): Promise<Row> {
    const row: Row = {};
    if (table.ownerColumn) row[table.ownerColumn] = owner;
    const [existing] = table.ownerColumn ? await findRows(sql, table, row) : [];
    if (existing) return existing;

    for (const key of table.foreignKeys) {
      if (!isNeeded(table, key, row)) continue;
      const parent = tables.find(({ name }) => name === key.target);
      if (people.includes(key.target) || !parent) {
        for (const name of key.columns) row[name] = companion;
      } else {
        const parentRow = await make(parent, owner, companion);
        key.columns.forEach((name, place) => {
          row[name] = parentRow[key.targetColumns[place] ?? ''];
        });
      }
    }
    for (const column of table.columns) {
      if (column.needed && !(column.name in row)) row[column.name] = makeValue(table, column);
    }
    await insertRow(sql, table, row);
    const [made] = await findRows(sql, table, row);
    if (!made) throw new Error(`${table.name}: the new row is not as written`);
    return made;
  };
}
