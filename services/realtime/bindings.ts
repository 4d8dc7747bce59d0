import type { Change } from '../types.ts';

/** One listener of a client: which changes it wants to hear of. */
export interface Binding {
  id: number;
  event: string;
  schema: string;
  table?: string;
  filter?: string;
}

type Test = (value: unknown, wanted: string) => boolean;

const order = (value: unknown, wanted: string) =>
  typeof value === 'number'
    ? value - Number(wanted)
    : String(value) < wanted
      ? -1
      : Number(String(value) > wanted);

const tests: Record<string, Test> = {
  eq: (value, wanted) => String(value) === wanted,
  neq: (value, wanted) => String(value) !== wanted,
  lt: (value, wanted) => order(value, wanted) < 0,
  lte: (value, wanted) => order(value, wanted) <= 0,
  gt: (value, wanted) => order(value, wanted) > 0,
  gte: (value, wanted) => order(value, wanted) >= 0,
  in: (value, wanted) =>
    wanted
      .replace(/^\(|\)$/g, '')
      .split(',')
      .includes(String(value)),
};

function readFilter(filter: string) {
  const [, column = '', name = '', wanted = ''] = /^(\w+)=(\w+)\.(.*)$/s.exec(filter) ?? [];
  const test = Object.hasOwn(tests, name) ? tests[name] : undefined;
  return test && { column, test, wanted };
}

const optionalText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** Undefined for a listener that this service can't serve. */
export function readBinding(value: unknown, id: number): Binding | undefined {
  const { event, schema, table, filter } = (value ?? {}) as Record<string, unknown>;
  if (!['*', 'INSERT', 'UPDATE', 'DELETE'].includes(String(event))) return undefined;
  const text = optionalText(filter);
  if (text && !readFilter(text)) return undefined;
  return {
    id,
    event: String(event),
    schema: optionalText(schema) ?? '*',
    table: optionalText(table),
    filter: text,
  };
}

export function wants({ event, schema, table, filter }: Binding, change: Change): boolean {
  if (event !== '*' && event !== change.type) return false;
  if (schema !== '*' && schema !== change.schema) return false;
  if (table && table !== '*' && table !== change.table) return false;
  const read = filter && readFilter(filter);
  if (!read) return true;
  // Of a deleted row its key alone is known.
  const value = (change.record ?? change.old)?.[read.column];
  return value !== undefined && value !== null && read.test(value, read.wanted);
}
