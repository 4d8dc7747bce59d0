/*
 * Turns parsed columns and conditions into SQL for one table under a given alias. Conditions are
 * walked recursively down to single tests, and tests and selected columns alike resolve their
 * field against the table's known columns. Values are handed to the Statement, while operators,
 * casts and states reach the text only by way of the fixed lists here.
 */
import type { Table } from './catalogue.ts';
import { type Condition, parseList, type Test } from './conditions.ts';
import { RestError, unsupported } from './errors.ts';
import type { Field } from './reader.ts';
import type { ColumnItem } from './select.ts';
import { arrayText, quote, type Statement } from './statement.ts';

/**
 * Each step wraps the text so far in one more arrow. The cast on the key picks PostgreSQL's
 * operator: "0" becomes an int and indexes an array, "city" stays text and names a key. Columns
 * that aren't JSON are converted first, because arrows work on nothing else.
 */
export function fieldSql(statement: Statement, table: Table, alias: string, field: Field): string {
  const column = table.columns.get(field.name);
  if (!column) {
    throw new RestError(400, '42703', `column ${table.name}.${field.name} does not exist`);
  }
  const own = `${alias}.${quote(column.name)}`;
  if (!field.path.length) return own;
  return field.path.reduce(
    (document, { asText, key }) =>
      `${document} ${asText ? '->>' : '->'} ${statement.value(key)}::${/^-?\d+$/.test(key) ? 'int' : 'text'}`,
    column.type.startsWith('json') ? own : `to_jsonb(${own})`,
  );
}

/**
 * A cast goes into the SQL as it was written, so only these names may pass.
 */
const casts = new Set(
  `text varchar int int2 int4 int8 integer smallint bigint numeric real float4 float8 bool boolean
   date time timestamp timestamptz interval uuid json jsonb`.split(/\s+/),
);

export function columnSql(
  statement: Statement,
  table: Table,
  alias: string,
  { field, cast, alias: key }: ColumnItem,
): string {
  if (cast && !casts.has(cast)) {
    throw new RestError(400, '42704', `type "${cast}" does not exist`);
  }
  const value = fieldSql(statement, table, alias, field);
  // Without an alias the last step names the result: address->>city comes back as "city".
  const name = key ?? field.path.at(-1)?.key ?? field.name;
  // The brackets matter: "::" binds tighter than an arrow and would otherwise cast the last key.
  return `${cast ? `(${value})::${cast}` : value} as ${quote(name)}`;
}

const operators = new Map([
  ['eq', '='],
  ['neq', '<>'],
  ['gt', '>'],
  ['gte', '>='],
  ['lt', '<'],
  ['lte', '<='],
  ['like', 'like'],
  ['ilike', 'ilike'],
  ['match', '~'],
  ['imatch', '~*'],
  ['cs', '@>'],
  ['cd', '<@'],
  ['ov', '&&'],
  ['sl', '<<'],
  ['sr', '>>'],
  ['nxl', '&>'],
  ['nxr', '&<'],
  ['adj', '-|-'],
  ['isdistinct', 'is distinct from'],
]);

const patternOperators = new Set(['like', 'ilike', 'match', 'imatch', 'cs', 'cd', 'ov']);

const searches = new Map([
  ['fts', 'to_tsquery'],
  ['plfts', 'plainto_tsquery'],
  ['phfts', 'phraseto_tsquery'],
  ['wfts', 'websearch_to_tsquery'],
]);

const states = new Set(['null', 'not_null', 'true', 'false', 'unknown']);

function searchSql(statement: Statement, table: Table, field: string, test: Test): string {
  const words = statement.pattern(test.value);
  const language = test.option ? `${statement.value(test.option)}::regconfig, ` : '';
  // A tsvector column is searched as it is; the language then applies to the words alone.
  const isVector = table.columns.get(test.field.name)?.type === 'tsvector';
  const document = isVector ? field : `to_tsvector(${language}${field})`;
  return `${document} @@ ${searches.get(test.operator)}(${language}${words})`;
}

function testSql(statement: Statement, table: Table, alias: string, test: Test): string {
  const { operator, option, value } = test;
  const field = fieldSql(statement, table, alias, test.field);
  if (operator === 'is') {
    const state = value.toLowerCase();
    if (!states.has(state)) {
      throw new RestError(400, 'PGRST100', `"failed to parse filter (is.${value})"`);
    }
    return `${field} is ${state.replace('_', ' ')}`;
  }
  // The whole list travels as one array value, however many entries it has.
  if (operator === 'in') return `${field} = any (${statement.value(arrayText(parseList(value)))})`;
  if (searches.has(operator)) return searchSql(statement, table, field, test);
  const sign = operators.get(operator);
  if (!sign) throw unsupported(`the operator "${operator}"`);
  // Covers "ilike" too. With an option the value is an array: like(any).{a*,b*} compares with any
  // of {a%,b%}.
  const text = operator.endsWith('like') ? value.replaceAll('*', '%') : value;
  const given = patternOperators.has(operator) ? statement.pattern(text) : statement.value(text);
  if (!option) return `${field} ${sign} ${given}`;
  if (option !== 'any' && option !== 'all') throw unsupported(`"${operator}(${option})"`);
  return `${field} ${sign} ${option} (${given})`;
}

export function conditionSql(
  statement: Statement,
  table: Table,
  alias: string,
  condition: Condition,
): string {
  // An empty group joins to an empty string and falls back to its neutral value: true for "and",
  // false for "or". The brackets keep a nested "or", or a "not", from binding to its neighbours
  // wrongly.
  const sql =
    condition.kind === 'test'
      ? testSql(statement, table, alias, condition)
      : condition.parts
          .map((part) => conditionSql(statement, table, alias, part))
          .join(` ${condition.kind} `) || String(condition.kind === 'and');
  return `${condition.isNegated ? 'not ' : ''}(${sql})`;
}
