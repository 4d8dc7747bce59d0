import type { Sql } from '../../services/types';
import {
  type ForeignKey,
  findRows,
  insertRow,
  makeValue,
  people,
  type Row,
  rowMaker,
  type Table,
} from './catalogue';
import type { TestDatabase } from './database';

/** Something that belongs to one user. */
export interface Belonging {
  name: string;
  table: Table;
  row: Row;
}

/** One table holds the files of all buckets. */
const files: Table = {
  name: 'storage.objects',
  secured: true,
  columns: ['bucket_id', 'name', 'metadata'].map((name) => {
    const inKey = name !== 'metadata';
    const type = inKey ? 'text' : 'jsonb';
    return { name, type, needed: inKey, inKey, insertable: true, updatable: true };
  }),
  foreignKeys: [],
  checks: [],
  rules: ['by bucket'],
  owned: true,
};

/** Keys are compared after the policies have let a row in. */
const alreadyThere = '23505';

/**
 * Lets the companion take part in what the owner has, wherever somebody else can: as a member, as one who
 * was invited, with a like. Gives the companion's rows.
 */
async function takePart(
  sql: Sql,
  belongings: Belonging[],
  owner: string,
  companion: string,
): Promise<Belonging[]> {
  const swapped = new Map<unknown, unknown>([
    [owner, companion],
    [companion, owner],
  ]);
  const project = belongings.find(({ name }) => name === 'academic_projects')?.row.id;
  const parts: Belonging[] = [];
  for (const { name, table, row } of belongings) {
    const { ownerColumn, foreignKeys } = table;
    const needed = table.columns.filter((column) => column.needed);
    const links = foreignKeys.flatMap(({ columns }) => columns);
    const others = foreignKeys.filter(({ columns }) => !columns.includes(ownerColumn ?? ''));
    const isOpen = others.some(({ columns }) =>
      needed.some((column) => columns.includes(column.name)),
    );
    if (!ownerColumn || !isOpen) continue;

    const part: Row = {};
    for (const column of needed) {
      const value = row[column.name];
      part[column.name] = links.includes(column.name)
        ? (swapped.get(value) ?? value)
        : makeValue(table, column);
    }
    // No key ties an invitation to what it is for.
    if (name === 'app_collaboration_invites') {
      Object.assign(part, { type: 'academic_project', target_id: project });
    }
    try {
      await insertRow(sql, table, part);
      parts.push({ name, table, row: part });
    } catch (error) {
      // The parent has room for one row, which is the owner's.
      if ((error as { code?: string }).code !== alreadyThere) throw error;
    }
  }
  return parts;
}

/** Puts words into the columns that may stay empty: a function could tell a single one of them. */
async function fillTexts(sql: Sql, table: Table, key: Row) {
  await sql(`set session_replication_role = 'replica'`);
  for (const column of table.columns.filter(({ type, inKey }) => type === 'text' && !inKey)) {
    await sql(
      `update ${table.name} stored set "${column.name}" = $2
       where "${column.name}" is null and to_jsonb(stored) @> $1::text::jsonb`,
      [JSON.stringify(key), makeValue(table, column)],
    ).catch((error) => {
      // A check asks for something else than a word.
      if (error.code !== '23514') throw error;
    });
  }
  await sql('reset session_replication_role');
}

/**
 * Gives the owner a row in every table and a file in every bucket, and the companion a part in them.
 */
export async function settle(
  { sql }: TestDatabase,
  tables: Table[],
  owner: string,
  companion: string,
): Promise<{ belongings: Belonging[]; parts: Belonging[] }> {
  const makeRow = rowMaker(sql, tables);
  const belongings: Belonging[] = [];
  for (const table of tables) {
    belongings.push({ name: table.name, table, row: await makeRow(table, owner, companion) });
  }
  // Named as a publication's photo must be; the other buckets ask for the folder alone.
  const publication = belongings.find(({ name }) => name === 'recipe_publications')?.row.id;
  for (const { id } of await sql('select id from storage.buckets')) {
    const row = { bucket_id: id, name: `${owner}/${publication}.png` };
    await insertRow(sql, files, row);
    belongings.push({ name: `files in ${id}`, table: files, row });
  }
  // Among the rows is a second factor, which the owner's session has to pass.
  await sql('insert into private.verified_sessions values ($1, $2)', [owner, owner]);

  const parts = await takePart(sql, belongings, owner, companion);

  for (const belonging of [...belongings, ...parts]) {
    const { table, row } = belonging;
    const keys = table.columns.filter(({ inKey }) => inKey).map(({ name }) => [name, row[name]]);
    const key = Object.fromEntries(keys);
    await fillTexts(sql, table, key);
    // As it is now: triggers of the later ones may have changed it, too.
    [belonging.row = row] = await findRows(sql, table, key);
  }
  return { belongings, parts };
}

interface Trial {
  right: 'read' | 'change' | 'remove' | 'add';
  /** Whether the caller could read or write the row. */
  succeeds(sql: Sql, asCaller: Sql): Promise<boolean>;
  afterReading?: boolean;
}

function trialsOf({ table, row }: Belonging, caller: string | null): Trial[] {
  const { name, columns, foreignKeys } = table;
  const given = JSON.stringify(row);
  const itself = 'where to_jsonb(stored) = $1::text::jsonb';
  async function drop(sql: Sql) {
    const dropped = await sql(`delete from ${name} stored ${itself} returning 1`, [given]);
    if (dropped.length !== 1) throw new Error(`${name}: the row to reach is gone`);
  }
  /** Changes with every write, also one that leaves the values as they were. */
  const versionOf = async (sql: Sql) =>
    (await sql(`select xmin::text as version from ${name} stored ${itself}`, [given]))[0]?.version;
  const count = async (sql: Sql) =>
    (await sql<{ count: number }>(`select count(*)::int as count from ${name}`))[0]?.count ?? 0;

  const read: Trial = {
    right: 'read',
    async succeeds(sql, asCaller) {
      const before = await count(asCaller);
      await drop(sql);
      return (await count(asCaller)) < before;
    },
  };

  const write = (right: Trial['right'], text: string): Trial => ({
    right,
    async succeeds(sql, asCaller) {
      const before = await versionOf(sql);
      await asCaller(text, text.includes('$1') ? [given] : []);
      return (await versionOf(sql)) !== before;
    },
  });
  // Tried twice: without a condition, because a condition also needs the right to read; and with one,
  // because otherwise a single refused row of somebody else's makes the whole statement fail.
  const writes = (right: Trial['right'], text: string) => [
    write(right, text),
    { ...write(right, `${text} ${itself}`), afterReading: true },
  ];
  const column = columns.find(({ updatable, inKey }) => updatable && !inKey)?.name;
  const value = `(jsonb_populate_record(null::${name}, $1::text::jsonb))."${column}"`;

  const add = (copy: Row): Trial => ({
    right: 'add',
    async succeeds(sql, asCaller) {
      await drop(sql);
      await insertRow(asCaller, table, copy);
      return (await findRows(sql, table, copy)).length > 0;
    },
  });
  const insertable = columns.filter((column) => column.insertable).map((column) => column.name);
  const copy = Object.fromEntries(insertable.map((name) => [name, row[name]]));
  const keys = columns.filter(({ updatable, inKey }) => updatable && inKey).map(({ name }) => name);
  /** Gives the caller's own rows away, into the place of the other's. */
  const giveAway: Trial = {
    right: 'add',
    async succeeds(sql, asCaller) {
      await drop(sql);
      // Rows that hang on the caller's would hold it back, and not every row has some.
      await sql(`set local session_replication_role = 'replica'`);
      await asCaller(
        `update ${name} set (${keys}) =
           (select ${keys} from jsonb_populate_record(null::${name}, $1::text::jsonb))`,
        [given],
      );
      const place = columns.filter(({ inKey }) => inKey).map(({ name }) => [name, row[name]]);
      return (await findRows(sql, table, Object.fromEntries(place))).length > 0;
    },
  };
  const isPerson = ({ target }: ForeignKey) => people.includes(target);
  const signatures = foreignKeys.filter(isPerson).flatMap((key) => key.columns);
  const signed = Object.fromEntries(
    insertable.map((name) => [name, signatures.includes(name) ? caller : row[name]]),
  );
  const hasParent = foreignKeys.some(
    (key) => !isPerson(key) && key.columns.every((column) => row[column]),
  );

  return [
    read,
    ...(column ? writes('change', `update ${name} stored set "${column}" = ${value}`) : []),
    ...writes('remove', `delete from ${name} stored`),
    ...(insertable.length > 0 ? [add(copy)] : []),
    // In the caller's own name, but under the other's parent.
    ...(insertable.length > 0 && hasParent ? [add(signed)] : []),
    ...(keys.length > 0 ? [giveAway] : []),
    // Into the other's folder, under a folder with the caller's name.
    ...(table === files ? [add({ ...copy, name: `${row.name}/${caller}/photo.png` })] : []),
  ];
}

/**
 * Row-level security refuses with the first code, a foreign key to somebody else's row with the second, and a
 * table that is closed to suspended accounts with the last.
 */
const refusals = ['42501', '23503', 'PT401'];

/** What the caller could do with somebody else's belonging. Nothing of it is kept. */
export async function rightsTo(
  { rehearse }: TestDatabase,
  belonging: Belonging,
  caller: string | null,
): Promise<string> {
  const rights = new Set<string>();
  for (const { right, succeeds, afterReading } of trialsOf(belonging, caller)) {
    if (rights.has(right) || (afterReading && !rights.has('read'))) continue;
    const succeeded = await rehearse(({ sql, as }) => succeeds(sql, as(caller))).catch((error) => {
      // Any other failure would hide a missing rule.
      if (![...refusals, alreadyThere].includes(error.code)) throw error;
      return error.code === alreadyThere;
    });
    if (succeeded) rights.add(right);
  }
  return [...rights].join(', ');
}
