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

type Test = (value: unknown) => boolean;

const order = (value: unknown, wanted: string) =>
  typeof value === 'number'
    ? value - Number(wanted)
    : String(value) < wanted
      ? -1
      : Number(String(value) > wanted);

/** Each is made once for a filter, and runs for every changed row. */
const tests: Record<string, (wanted: string) => Test> = {
  eq: (wanted) => (value) => String(value) === wanted,
  neq: (wanted) => (value) => String(value) !== wanted,
  lt: (wanted) => (value) => order(value, wanted) < 0,
  lte: (wanted) => (value) => order(value, wanted) <= 0,
  gt: (wanted) => (value) => order(value, wanted) > 0,
  gte: (wanted) => (value) => order(value, wanted) >= 0,
  in(wanted) {
    const list = new Set(wanted.replace(/^\(|\)$/g, '').split(','));
    return (value) => list.has(String(value));
  },
};

/** Characters; most hold one id. */
const longestFilter = 200;

function readFilter(filter: string): Binding['matches'] {
  const [, column = '', name = '', wanted = ''] = /^(\w+)=(\w+)\.(.*)$/s.exec(filter) ?? [];
  const test = Object.hasOwn(tests, name) ? tests[name]?.(wanted) : undefined;
  if (!test || filter.length > longestFilter) return undefined;
  return (row) => {
    const value = row?.[column];
    // No JSON value matches: to turn a large one into text takes too long.
    return value !== undefined && typeof value !== 'object' && test(value);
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
