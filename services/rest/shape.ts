/*
 * Sorts the query's parameters into one Shape for each list of rows. parseShapes splits a
 * parameter's name into the path of the list and the rest, and apply enters the value there.
 * Conditions add up, whereas a later order, limit or offset for the same list replaces the earlier
 * one.
 */
import { type Condition, parseGroup, parseTest } from './conditions.ts';
import { RestError } from './errors.ts';
import { type Field, Reader, readField } from './reader.ts';

interface OrderTerm {
  field: Field;
  direction: 'asc' | 'desc';
  nulls: 'first' | 'last' | undefined;
}

/** What the query says of one list of rows: the main one, or an embedded one. */
export interface Shape {
  conditions: Condition[];
  order: OrderTerm[];
  limit: number | undefined;
  offset: number;
}

export const emptyShape = (): Shape => ({
  conditions: [],
  order: [],
  limit: undefined,
  offset: 0,
});

/**
 * name.desc.nullslast,id gives two terms: the first descending with nulls last, the second
 * ascending with its nulls left undefined.
 */
function parseOrder(text: string): OrderTerm[] {
  const reader = new Reader(text, 'order');
  const readTerm = (): OrderTerm => {
    const field = readField(reader);
    const direction = reader.match(/\.(asc|desc)/y)?.[1] === 'desc' ? 'desc' : 'asc';
    const nulls = reader.match(/\.nulls(first|last)/y)?.[1] as OrderTerm['nulls'];
    return { field, direction, nulls };
  };
  const terms = [readTerm()];
  while (reader.take(',')) terms.push(readTerm());
  reader.end();
  return terms;
}

/**
 * Fractions, negative numbers and whole numbers too large to be exact are refused, and so are
 * words, which become NaN.
 */
function parseCount(text: string): number {
  const count = Number(text);
  if (Number.isSafeInteger(count) && count >= 0) return count;
  throw new RestError(400, 'PGRST100', `"failed to parse limit or offset (${text})"`);
}

function apply(shape: Shape, name: string, value: string): void {
  // Matches and, or, not.and and not.or; the first group is set only when the condition is
  // negated.
  const group = name.match(/^(not\.)?(and|or)$/);
  if (group) {
    const kind = group[2] === 'or' ? 'or' : 'and';
    shape.conditions.push(parseGroup(kind, Boolean(group[1]), value));
  } else if (name === 'order') shape.order = parseOrder(value);
  else if (name === 'limit') shape.limit = parseCount(value);
  else if (name === 'offset') shape.offset = parseCount(value);
  else {
    const reader = new Reader(name, 'filter');
    const field = readField(reader);
    reader.end();
    shape.conditions.push(parseTest(field, value));
  }
}

const otherParameters = new Set(['select', 'columns', 'on_conflict']);

/** By the path of embedded names, joined with dots; the main list's path is empty. */
export function parseShapes(query: Iterable<[string, string]>): Map<string, Shape> {
  // The main list has a shape even when the query says nothing of it.
  const shapes = new Map([['', emptyShape()]]);
  for (const [key, value] of query) {
    if (otherParameters.has(key)) continue;
    // The dots before the last name lead into embedded lists; later ones belong to a JSON key.
    const [, path = '', name = key] =
      key.match(/^((?:[^.>]+\.)*?)((?:not\.)?[^.>]+(?:->.*)?)$/s) ?? [];
    // The path still ends in its dot, which is cut off: posts.not.or gives the list "posts" and
    // the name "not.or".
    const shape = shapes.get(path.slice(0, -1)) ?? emptyShape();
    shapes.set(path.slice(0, -1), shape);
    apply(shape, name, value);
  }
  return shapes;
}
