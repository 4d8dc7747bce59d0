/*
 * Turns the call of a database function into SQL. findRoutine picks the function that fits the
 * given names; callSql takes its arguments from a JSON body, callByQuerySql from the query's
 * texts. Both write a clause named result, from which valueSql reads single values, while
 * resultTable lets rows be handled like a table's.
 */
import { type Catalogue, columnMap, type Routine, type Table } from './catalogue.ts';
import { RestError } from './errors.ts';
import { boundedSql } from './read.ts';
import { publicName, quote, type Statement } from './statement.ts';

/**
 * A function fits when its required parameters are all given. For the names a and b, f(a, b, c)
 * fits only if c is optional; outside GET, f(a) doesn't fit, because b would be lost.
 */
export function findRoutine(
  catalogue: Catalogue,
  name: string,
  given: string[],
  isGet: boolean,
): Routine {
  const found = catalogue.routines.filter(
    ({ name: own, parameters }) =>
      own === name &&
      parameters.every((parameter) => parameter.isOptional || given.includes(parameter.name)) &&
      // What a GET request names besides the parameters are filters.
      (isGet || given.every((key) => parameters.some((parameter) => parameter.name === key))),
  );
  const [routine, ...others] = found;
  const call = `public.${name}${given.length ? `(${given.join(', ')})` : ' without parameters'}`;
  if (!routine) {
    const message = `Could not find the function ${call} in the schema cache`;
    throw new RestError(404, 'PGRST202', message);
  }
  if (others.length) {
    throw new RestError(
      300,
      'PGRST203',
      `Could not choose the best candidate function for ${call}`,
    );
  }
  // Comes last, so that an unknown or ambiguous name is reported as such first.
  if (isGet && !routine.isReadOnly) {
    const message = `cannot execute ${name} in a read-only transaction`;
    throw new RestError(405, '25006', message);
  }
  return routine;
}

/** The rows of a function as if they were a table's. */
export const resultTable = (catalogue: Catalogue, { name, table, columns }: Routine): Table =>
  catalogue.tables.get(table ?? '') ?? { name, columns: columnMap(columns), primaryKey: [] };

/** "result" holds what the function gave, which is called once however often that is read. */
function resultSql({ name, result }: Routine, values: string[], source: string): string {
  const call = `${publicName(name)}(${values})`;
  // A single value gets the column name "value", which valueSql relies on; rows keep their own
  // column names.
  return `with result as materialized (
    select called.* from ${source}${call} called${result === 'row' ? '' : '(value)'})`;
}

/** PostgreSQL converts each value of the JSON object to its parameter's type. */
export function callSql(
  statement: Statement,
  routine: Routine,
  given: string[],
  body: string,
): string {
  // Parameters that weren't given are left out of the call, so that PostgreSQL fills in their
  // defaults.
  const used = routine.parameters.filter(({ name }) => given.includes(name));
  if (!used.length) return resultSql(routine, [], '');
  const types = used.map(({ name, type }) => `${quote(name)} ${type}`);
  const values = used.map(({ name }) => `${quote(name)} := given.${quote(name)}`);
  // "lateral" lets the call after it refer to the columns of given.
  const source = `json_to_record(${statement.value(body)}::json) given (${types}), lateral `;
  return resultSql(routine, values, source);
}

export function callByQuerySql(
  statement: Statement,
  routine: Routine,
  query: URLSearchParams,
): string {
  const values = routine.parameters.flatMap(({ name, type }) => {
    // Only null means absent; an empty text is passed on. Of repeated names, the first counts.
    const value = query.get(name);
    return value === null ? [] : `${quote(name)} := ${statement.value(value)}::text::${type}`;
  });
  return resultSql(routine, values, '');
}

/** Single values have no columns to choose or filter by. */
export const valueSql = ({ isSet, result }: Routine) =>
  result === 'void'
    ? 'select null as body, count(*)::int as rows, null as total from result'
    : boundedSql(`select ${isSet ? `coalesce(json_agg(value), '[]')::text` : `max(to_json(value)::text)`} as body,
         count(*)::int as rows, count(*)::int as total from result`);
