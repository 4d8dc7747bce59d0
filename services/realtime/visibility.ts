/*
 * Decides which changes a subscriber may see, by asking the database with the subscriber's own
 * claims which of the changed rows it finds. Inserts and updates are grouped by table, looked up
 * by primary key and cut down to the columns that the role may read; deletions pass as they are.
 * Separately, sessions can be compared by their state, so that those in the same state share one
 * such question. Descriptions of tables are kept for each role and reused.
 */
import { isSessionRefusal } from '../http/refusal.ts';
import type { Change, Claims, Database, Sql } from '../types.ts';

interface Table {
  keys: string[];
  /** The columns that the role may read. */
  columns: string[];
}

/**
 * Doubles quotation marks inside a name, so a"b becomes "a""b" and stays one identifier.
 */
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

/**
 * 42501 is the PostgreSQL code for insufficient privilege.
 */
const isRefused = (error: unknown) => (error as { code?: unknown }).code === '42501';

/** Tells which changes row-level security lets a subscriber read; deletions always. */
export function createVisibility(database: Database) {
  const tables = new Map<string, Table>();

  async function tableOf(change: Change, role: string): Promise<Table> {
    const name = nameOf(change);
    // The role is part of the key because the readable columns differ between roles.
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
    // Only the key values are sent. The database turns them into the column types before it
    // compares them.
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
        // A caller without the right, or whose session is refused, simply sees no rows. Other
        // errors go up to whoever delivers the changes.
        if (isRefused(error) || isSessionRefusal(error)) return [];
        throw error;
      });
    // Arrays in a set are compared by identity, so each key becomes a text: [7] is found again as
    // "[7]".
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
    // Without a key there is no way to find the row again, so its changes are shown to nobody.
    if (!keys.length) return [];
    const found = await readableKeys(claims, name, keys, group);
    return group
      .filter(({ record }) => found.has(JSON.stringify(keys.map((key) => record?.[key]))))
      .map((change) => [change, { ...change, record: pick(change.record ?? {}, columns) }]);
  }

  async function readable(claims: Claims, changes: Change[]): Promise<Change[]> {
    const written = changes.filter(({ record }) => record);
    const records = new Map<Change, Change>();
    for (const name of new Set(written.map(nameOf))) {
      const group = written.filter((change) => nameOf(change) === name);
      for (const [change, shown] of await readableRecords(claims, name, group)) {
        records.set(change, shown);
      }
    }
    // Goes through the original list to keep its order. An unreadable change becomes an empty list
    // and disappears.
    return changes.flatMap((change) => (change.record ? (records.get(change) ?? []) : change));
  }

  /**
   * Whether each session is open, has ended or owes its second factor, by its id: row-level security
   * shows other rows to each of the three. Empty for a single session, which needs no comparison.
   */
  async function statesOf(callers: Claims[]): Promise<Map<unknown, string>> {
    const sessions = new Map(callers.map((claims) => [claims.session_id, JSON.stringify(claims)]));
    // With an empty map every session looks up undefined, so all members still fall into one
    // group.
    if (sessions.size < 2) return new Map();
    // The condition runs before the result, so each session's claims are set when its standing is
    // asked. They last only for this transaction.
    const found = await database.asPlatform((sql) =>
      sql<{ session: string; state: string }>(
        `select claims::jsonb ->> 'session_id' as session,
           case when set_config('request.jwt.claims', claims, true) <> ''
             then private.session_standing() end as state
         from unnest($1::text[]) as claims`,
        [[...sessions.values()]],
      ),
    );
    return new Map(found.map(({ session, state }) => [session, state]));
  }

  return { readable, statesOf };
}
