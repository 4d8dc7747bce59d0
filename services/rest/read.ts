import { columnSql, conditionSql, fieldSql } from './fields.ts';
import type { Embed, Plan } from './plan.ts';
import { publicName, quote, type Statement } from './statement.ts';

/** The hosted service cuts every list here, without saying so. */
const rowCap = 1000;

/** An alias that no column has: PostgreSQL would take the column of the same name instead. */
const list = '"all rows"';

function embedSql(statement: Statement, from: string, { relation, plan, key }: Embed): string {
  const to = statement.alias();
  const { source, condition } = relation.join(statement, from, to);
  const rows = rowsSql(statement, plan, { source, alias: to, where: [condition], cap: rowCap });
  const value = relation.isOne
    ? `select row_to_json(${list}) from (${rows.text}) ${list}`
    : `select coalesce(json_agg(${list}), '[]') from (${rows.text}) ${list}`;
  return `(${value}) as ${quote(key)}`;
}

/** Rows without any row in an inner embedded list are left out. */
function existsSql(statement: Statement, from: string, { relation, plan }: Embed): string {
  const to = statement.alias();
  const { source, condition } = relation.join(statement, from, to);
  return `exists (select from ${source} where ${[condition, ...wheresOf(statement, plan, to)].join(' and ')})`;
}

export const wheresOf = (statement: Statement, { table, shape, embeds }: Plan, alias: string) => [
  ...shape.conditions.map((condition) => conditionSql(statement, table, alias, condition)),
  ...embeds.filter(({ isInner }) => isInner).map((embed) => existsSql(statement, alias, embed)),
];

interface Source {
  source: string;
  alias: string;
  where: string[];
  cap: number | undefined;
}

interface Rows {
  text: string;
  /** All rows that fit, whatever the limit. */
  total: string;
}

function rowsSql(statement: Statement, plan: Plan, { source, alias, where, cap }: Source): Rows {
  const { table, shape, columns, embeds } = plan;
  const shown = [
    ...columns.map((column) =>
      column.kind === 'all' ? `${alias}.*` : columnSql(statement, table, alias, column),
    ),
    ...embeds.filter(({ isShown }) => isShown).map((embed) => embedSql(statement, alias, embed)),
  ];
  const order = shape.order.map(
    ({ field, direction, nulls }) =>
      `${fieldSql(statement, table, alias, field)} ${direction}${nulls ? ` nulls ${nulls}` : ''}`,
  );
  const limit = Math.min(shape.limit ?? Number.POSITIVE_INFINITY, cap ?? Number.POSITIVE_INFINITY);
  const from = `from ${source}${where.length ? ` where ${where.join(' and ')}` : ''}`;
  return {
    text: [
      `select ${shown} ${from}`,
      ...(order.length ? [`order by ${order}`] : []),
      ...(Number.isFinite(limit) ? [`limit ${limit}`] : []),
      ...(shape.offset ? [`offset ${shape.offset}`] : []),
    ].join(' '),
    total: `select count(*) ${from}`,
  };
}

export interface Answer {
  /** JSON text. */
  body: string | null;
  rows: number;
  total: number | null;
  /** The body is left out then. */
  isTooLarge?: boolean;
}

/** Bytes. Handing a body over holds up everybody, and no deadline reaches that. */
export const largestAnswer = 16 * 1024 * 1024;

/** "offset 0" keeps PostgreSQL from building the body once for each mention. */
export const boundedSql = (answer: string) =>
  `select case when octet_length(body) <= ${largestAnswer} then body end as body, rows, total,
     octet_length(body) > ${largestAnswer} as "isTooLarge"
   from (${answer} offset 0) answer`;

export interface ResultForm {
  /** One object in place of a list. */
  isSingle: boolean;
  isCounted: boolean;
}

const wrap = (rows: Rows, { isSingle, isCounted }: ResultForm) =>
  boundedSql(`select ${isSingle ? `(json_agg(${list}) -> 0)::text` : `coalesce(json_agg(${list}), '[]')::text`} as body,
     count(*)::int as rows, ${isCounted ? `(${rows.total})::int` : 'null'} as total
   from (${rows.text}) ${list}`);

export function readSql(
  statement: Statement,
  plan: Plan,
  form: ResultForm,
  source?: string,
): string {
  const alias = statement.alias();
  const where = wheresOf(statement, plan, alias);
  return wrap(
    rowsSql(statement, plan, {
      source: `${source ?? publicName(plan.table.name)} ${alias}`,
      alias,
      where,
      cap: rowCap,
    }),
    form,
  );
}

/** What a statement called "changed" gave back; its conditions were for the rows to change. */
export function readChangedSql(statement: Statement, plan: Plan, form: ResultForm): string {
  const alias = statement.alias();
  return wrap(
    rowsSql(statement, plan, { source: `changed ${alias}`, alias, where: [], cap: undefined }),
    form,
  );
}
