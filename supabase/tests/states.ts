import type { Sql } from '../../services/types';
import { allowedTexts, type Column, makeValue, people, type Row, type Table } from './catalogue';
import type { TestDatabase } from './database';
import type { Belonging } from './reach';

const ownRow = /^\(\w+ = \( SELECT auth\.uid\(\) AS uid\)\)$/;

/** Whether the rules of the table ask for more than whose row it is. */
export const dependsOnState = ({ rules }: Table) => rules.some((rule) => !ownRow.test(rule));

/** The conditions of all policies, and those in the functions that they call. */
async function readConditions(sql: Sql, belongings: Belonging[]): Promise<string> {
  const rules = belongings.flatMap(({ table }) => table.rules).join();
  const called = await sql<{ body: string }>(
    `select prosrc as body from pg_proc
     where pronamespace = 'private'::regnamespace and $1 like '%private.' || proname || '(%'`,
    [rules],
  );
  return [rules, ...called.map(({ body }) => body)].join();
}

/** The texts that matter in a column: those that its check allows, or that conditions ask for. */
function textsOf(table: Table, { name, type, inKey }: Column, conditions: string): string[] {
  const allowed = allowedTexts(table, name);
  if (allowed.length > 0 || inKey || type !== 'text') return allowed;
  const comparison = new RegExp(`\\b${name} = '([^']*)'`, 'g');
  const asked = [...[...table.rules, conditions].join().matchAll(comparison)];
  return asked.length > 0 ? ['other', ...new Set(asked.map(([, text = '']) => text))] : [];
}

/**
 * Puts rows into another state: statuses and kinds take the text at this place (1 is the first) of those
 * that matter, and whatever was empty is filled, links as well.
 */
export async function enterState(
  { sql }: TestDatabase,
  belongings: Belonging[],
  companion: string,
  status: number,
  flags: boolean,
): Promise<void> {
  const conditions = await readConditions(sql, belongings);
  function linkOf(table: Table, column: string): unknown {
    const key = table.foreignKeys.find(({ columns }) => columns.includes(column));
    if (!key) return undefined;
    if (people.includes(key.target)) return companion;
    const parent = belongings.find(({ name }) => name === key.target);
    return parent?.row[key.targetColumns[key.columns.indexOf(column)] ?? ''];
  }
  function nextValue(table: Table, column: Column, row: Row): unknown {
    const { name, type } = column;
    const hasForm = type === 'jsonb' || table.checks.some((check) => check.includes(`(${name} ~ `));
    if (hasForm) return row[name];
    if (type === 'boolean') return flags;
    const texts = textsOf(table, column, conditions);
    if (texts.length > 0) return texts[(status - 1) % texts.length];
    return row[name] ?? linkOf(table, name) ?? makeValue(table, column);
  }

  // Without the triggers, which let a row reach some states only step by step.
  await sql(`set session_replication_role = 'replica'`);
  for (const belonging of belongings) {
    const { name, table, row } = belonging;
    const next: Row = {};
    for (const column of table.columns) {
      const value = nextValue(table, column, row);
      if (value !== row[column.name]) next[column.name] = value;
    }
    const columns = Object.keys(next).map((column) => `"${column}"`);
    if (columns.length === 0) continue;
    const [changed] = await sql<{ row: Row }>(
      `update ${table.name} stored set (${columns}) =
         (select ${columns} from jsonb_populate_record(stored, $2::text::jsonb))
       where to_jsonb(stored) = $1::text::jsonb returning to_jsonb(stored) as row`,
      [JSON.stringify(row), JSON.stringify(next)],
    );
    if (!changed) throw new Error(`${name}: the row to change is gone`);
    belonging.row = changed.row;
  }
  await sql('reset session_replication_role');
}
