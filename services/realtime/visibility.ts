import { isSessionRefusal } from '../http/refusal.ts';
import type { Change, Claims, Database, Sql } from '../types.ts';

interface Table {
  keys: string[];
  /** The columns that the role may read. */
  columns: string[];
}

const quote = (name: string) => `"${name.replaceAll('"', '""')}"`;
const nameOf = ({ schema, table }: Change) => `${quote(schema)}.${quote(table)}`;

async function describeTable(sql: Sql, name: string, role: string): Promise<Table> {
  const columns = await sql<{ name: string; isKey: boolean }>(
    `select a.attname::text as name, coalesce(a.attnum = any(i.indkey), false) as "isKey"
     from pg_attribute a
     left join pg_index i on i.indrelid = a.attrelid and i.indisprimary
     where a.attrelid = $1::regclass and a.attnum > 0 and not a.attisdropped
       and has_column_privilege($2, a.attrelid, a.attnum, 'select')`,
    [name, role],
  );
  return {
    keys: columns.filter(({ isKey }) => isKey).map((column) => column.name),
    columns: columns.map((column) => column.name),
  };
}

const pick = (row: Record<string, unknown>, names: string[]) =>
  Object.fromEntries(names.map((name) => [name, row[name]]));

const isRefused = (error: unknown) => (error as { code?: unknown }).code === '42501';

/** Shows a subscriber the changes that row-level security lets it read, deletions always. */
export function createVisibility(database: Database) {
  const tables = new Map<string, Table>();

  async function tableOf(change: Change, role: string): Promise<Table> {
    const name = nameOf(change);
    const known = tables.get(`${role} ${name}`);
    if (known) return known;
    const table = await database.asPlatform((sql) => describeTable(sql, name, role));
    tables.set(`${role} ${name}`, table);
    return table;
  }

  /** The keys, as JSON texts, of those changed rows that the caller may read now. */
  async function readableKeys(
    claims: Claims,
    name: string,
    keys: string[],
    changes: Change[],
  ): Promise<Set<string>> {
    const columns = keys.map(quote);
    const rows = changes.map(({ record }) => pick(record ?? {}, keys));
    const found = await database
      .asCaller(claims, (sql) =>
        sql<{ key: unknown[] }>(
          `select jsonb_build_array(${columns.map((column) => `t.${column}`)}) as key
           from ${name} t where (${columns.map((column) => `t.${column}`)}) in
             (select ${columns} from jsonb_populate_recordset(null::${name}, $1))`,
          [JSON.stringify(rows)],
        ),
      )
      .catch((error: unknown) => {
        if (isRefused(error) || isSessionRefusal(error)) return [];
        throw error;
      });
    return new Set(found.map(({ key }) => JSON.stringify(key)));
  }

  async function readableRecords(
    claims: Claims,
    name: string,
    group: Change[],
  ): Promise<[Change, Change][]> {
    const [first] = group;
    if (!first) return [];
    const { keys, columns } = await tableOf(first, claims.role);
    if (!keys.length) return [];
    const found = await readableKeys(claims, name, keys, group);
    return group
      .filter(({ record }) => found.has(JSON.stringify(keys.map((key) => record?.[key]))))
      .map((change) => [change, { ...change, record: pick(change.record ?? {}, columns) }]);
  }

  return async (claims: Claims, changes: Change[]): Promise<Change[]> => {
    const written = changes.filter(({ record }) => record);
    const readable = new Map<Change, Change>();
    for (const name of new Set(written.map(nameOf))) {
      const group = written.filter((change) => nameOf(change) === name);
      for (const [change, shown] of await readableRecords(claims, name, group)) {
        readable.set(change, shown);
      }
    }
    return changes.flatMap((change) => (change.record ? (readable.get(change) ?? []) : change));
  };
}
