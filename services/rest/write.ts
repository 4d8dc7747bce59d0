/*
 * Builds the single SQL statement that inserts, updates or deletes rows and reports on them.
 * writeSql wraps the change in a clause named changed, from which the rest of the statement reads
 * the rows or just their number. The JSON body is parsed here for its shape and column names, but
 * travels to PostgreSQL as one bound value, which is converted to the table's types there. Column
 * names are checked against the table before they enter the SQL.
 */
import type { Table } from './catalogue.ts';
import { RestError } from './errors.ts';
import { neededColumns, type Plan } from './plan.ts';
import type { Preferences } from './prefer.ts';
import { readChangedSql, wheresOf } from './read.ts';
import { Reader } from './reader.ts';
import { publicName, quote, type Statement } from './statement.ts';

type Row = Record<string, unknown>;

/**
 * null and lists are objects to typeof as well, so both are ruled out by hand.
 */
const isRow = (value: unknown): value is Row =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new RestError(400, 'PGRST102', 'Empty or invalid json');
  }
}

/**
 * A single object counts as a list of one. An empty list passes and gives no rows.
 */
export function parseRows(text: string): Row[] {
  const value = parseJson(text);
  const rows = Array.isArray(value) ? value : [value];
  if (rows.every(isRow)) return rows;
  throw new RestError(400, 'PGRST102', 'The body must be an object or a list of objects');
}

function parseNames(text: string | null): string[] | undefined {
  if (!text) return undefined;
  // The added bracket ends the list for the reader: "a,b" is read as "a,b)".
  const reader = new Reader(`${text})`, 'list of columns');
  const names = reader.list(')', () => reader.name());
  reader.end();
  return names;
}

function checkColumns(table: Table, names: string[]): string[] {
  const unknown = names.find((name) => !table.columns.has(name));
  if (unknown === undefined) return names;
  const message = `Could not find the '${unknown}' column of '${table.name}' in the schema cache`;
  throw new RestError(400, 'PGRST204', message);
}

/** The columns that an insert fills: as announced, or those of the rows, which must be alike then. */
function insertedColumns(table: Table, rows: Row[], announced: string | null): string[] {
  // Without announced columns the first row decides. Only its set of keys must match the others:
  // {a, b} and {b, a} are alike.
  const columns = checkColumns(table, parseNames(announced) ?? Object.keys(rows[0] ?? {}));
  if (
    !announced &&
    rows.some((row) => Object.keys(row).sort().join() !== [...columns].sort().join())
  ) {
    throw new RestError(400, 'PGRST102', 'All object keys must match');
  }
  return columns;
}

/** The given rows as rows of the table. What single rows leave out becomes the column's default. */
function givenRows(
  statement: Statement,
  table: Table,
  rows: Row[],
  text: string,
  columns: string[],
) {
  // A single object is wrapped, because json_populate_recordset wants a list.
  const given = statement.value(text.trimStart().startsWith('[') ? text : `[${text}]`);
  const defaults = columns.flatMap((name) => {
    const expression = table.columns.get(name)?.default;
    // A key that is present with null counts as given and stays null. When callers pass no rows,
    // no defaults are filled in.
    return expression && rows.some((row) => !Object.hasOwn(row, name))
      ? `${statement.value(name)}::text, ${expression}`
      : [];
  });
  // The given row is merged last, so its own keys win: {"a": 1} with a default of 0 for b becomes
  // {"a": 1, "b": 0}. Defaults are worked out for each row, so generated ids differ.
  const list = defaults.length
    ? `(select coalesce(json_agg(jsonb_build_object(${defaults}) || given), '[]')
        from jsonb_array_elements(${given}::jsonb) given)`
    : `${given}::json`;
  return `json_populate_recordset(null::${publicName(table.name)}, ${list})`;
}

function conflictSql(table: Table, columns: string[], query: URLSearchParams, way: string): string {
  const keys = parseNames(query.get('on_conflict'));
  const target = (keys ? checkColumns(table, keys) : table.primaryKey).map(quote);
  // Without columns there is nothing to update, so a duplicate can only be skipped.
  if (way === 'ignore' || !columns.length) {
    return `on conflict ${target.length ? `(${target})` : ''} do nothing`;
  }
  const changes = columns.map((name) => `${quote(name)} = excluded.${quote(name)}`);
  // "do update" needs to know which columns clash. With neither on_conflict nor a primary key it
  // is left out, and a duplicate fails as in a plain insert.
  return target.length ? `on conflict (${target}) do update set ${changes}` : '';
}

export interface Write {
  method: string;
  query: URLSearchParams;
  body: string;
  preferences: Preferences;
}

function insertSql(statement: Statement, table: Table, target: string, write: Write): string {
  const { query, body, preferences } = write;
  const rows = parseRows(body);
  const columns = insertedColumns(table, rows, query.get('columns'));
  const names = columns.map(quote);
  // Passing no rows switches the defaults off; what a row leaves out then becomes null.
  const source = givenRows(statement, table, preferences.fillsDefaults ? rows : [], body, columns);
  // For the body {} both lists of columns are empty, and PostgreSQL inserts a row made of
  // defaults.
  return `insert into ${target} ${names.length ? `(${names})` : ''} select ${names} from ${source}
    ${preferences.onConflict ? conflictSql(table, columns, query, preferences.onConflict) : ''}`;
}

function updateSql(statement: Statement, table: Table, target: string, body: string): string {
  // An empty list falls back to {}, which is then refused for having no keys.
  const [row = {}, ...others] = parseRows(body);
  const columns = checkColumns(table, Object.keys(row)).map(quote);
  if (others.length || !columns.length) {
    throw new RestError(400, 'PGRST102', 'The body must be one object with at least one key');
  }
  // Only the keys of the body are set, so the nulls that given holds for all other columns never
  // reach the table.
  return `update ${target} set ${columns.map((name) => `${name} = given.${name}`)}
    from ${givenRows(statement, table, [], body, [])} given`;
}

/** Forgotten filters are the commonest way to lose a whole table; the hosted service refuses them too. */
function changedRows(statement: Statement, plan: Plan, alias: string, method: string): string {
  // The embeds are taken out first, so that what is asked of an embedded list can't stand in for a
  // filter on the table itself.
  const where = wheresOf(statement, { ...plan, embeds: [] }, alias);
  if (where.length) return `where ${where.join(' and ')}`;
  const verb = method === 'PATCH' ? 'UPDATE' : 'DELETE';
  throw new RestError(400, '21000', `${verb} requires a WHERE clause`);
}

export function writeSql(statement: Statement, plan: Plan, write: Write): string {
  const { method, body, preferences } = write;
  const { table } = plan;
  // The target, the conditions and the returned columns must all use this same alias.
  const alias = statement.alias();
  const target = `${publicName(table.name)} as ${alias}`;
  const needed = preferences.wantsRows ? neededColumns(plan) : new Set<string>();
  const returned =
    needed === 'all' ? `${alias}.*` : [...needed].map((name) => `${alias}.${quote(name)}`);
  // Whatever is neither POST nor PATCH deletes, so callers must let nothing but DELETE through
  // besides these two.
  const change =
    method === 'POST'
      ? insertSql(statement, table, target, write)
      : method === 'PATCH'
        ? updateSql(statement, table, target, body)
        : `delete from ${target}`;
  const where = method === 'POST' ? '' : changedRows(statement, plan, alias, method);
  const rows = preferences.wantsRows
    ? readChangedSql(statement, plan, preferences)
    : 'select null as body, count(*)::int as rows, count(*)::int as total from changed';
  // "returning" needs at least one expression. The 1 keeps a row in changed for each changed row,
  // so that they can still be counted.
  return `with changed as (${change} ${where} returning ${returned.length ? returned : 1}) ${rows}`;
}
