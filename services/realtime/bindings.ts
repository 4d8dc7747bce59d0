import type { Change } from '../types.ts';

/** One listener of a client: which changes it wants to hear of. */
export interface Binding {
  id: number;
  event: string;
  schema: string;
  table?: string;
  filter?: string;
  /** What the filter says. A function, and so left out when the rest is sent as JSON. */
  matches?(row: Record<string, unknown> | null): boolean;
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

/** Characters; most hold one id. */
const longestFilter = 200;

function readFilter(filter: string): Binding['matches'] {
  const [, column = '', name = '', wanted = ''] = /^(\w+)=(\w+)\.(.*)$/s.exec(filter) ?? [];
  const test = Object.hasOwn(tests, name) ? tests[name] : undefined;
  if (!test || filter.length > longestFilter) return undefined;
  return (row) => {
    const value = row?.[column];
    // No JSON value matches: to turn a large one into text takes too long.
    return value !== undefined && typeof value !== 'object' && test(value, wanted);
  };
}

const optionalText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

/** Undefined for a listener that this service can't serve. */
export function readBinding(value: unknown, id: number): Binding | undefined {
  const { event, schema, table, filter } = (value ?? {}) as Record<string, unknown>;
  if (!['*', 'INSERT', 'UPDATE', 'DELETE'].includes(String(event))) return undefined;
  const text = optionalText(filter);
  const matches = text ? readFilter(text) : undefined;
  if (text && !matches) return undefined;
  return {
    id,
    event: String(event),
    schema: optionalText(schema) ?? '*',
    table: optionalText(table),
    filter: text,
    matches,
  };
}

export function wants({ event, schema, table, matches }: Binding, change: Change): boolean {
  if (event !== '*' && event !== change.type) return false;
  if (schema !== '*' && schema !== change.schema) return false;
  if (table && table !== '*' && table !== change.table) return false;
  // Of a deleted row its key alone is known.
  return !matches || matches(change.record ?? change.old);
}
