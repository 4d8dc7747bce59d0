/*
 * Combines the parsed select list with the filters, order and limits given for each path into a
 * tree of plans. planList and planEmbed call each other down the nesting, and each list strikes
 * its path from a shared set; a path left over at the end belongs to no list and is refused. For
 * writes, neededColumns tells what the changed rows must supply to such a plan.
 */
import type { Catalogue, Table } from './catalogue.ts';
import { RestError } from './errors.ts';
import { findRelation, type Relation } from './relations.ts';
import type { ColumnItem, EmbedItem, SelectItem } from './select.ts';
import { emptyShape, type Shape } from './shape.ts';

/** One list of rows in a response: its columns, its filters and the lists embedded in it. */
export interface Plan {
  table: Table;
  shape: Shape;
  columns: ({ kind: 'all' } | ColumnItem)[];
  embeds: Embed[];
}

export interface Embed {
  key: string;
  isInner: boolean;
  /**
   * An embedded list without items isn't put out, but can still filter its parent when it is
   * inner.
   */
  isShown: boolean;
  relation: Relation;
  plan: Plan;
}

export function createPlan(
  catalogue: Catalogue,
  table: Table,
  items: SelectItem[],
  shapes: Map<string, Shape>,
): Plan {
  const unused = new Set(shapes.keys());

  function planList(listed: Table, parts: SelectItem[], path: string): Plan {
    unused.delete(path);
    return {
      table: listed,
      shape: shapes.get(path) ?? emptyShape(),
      columns: parts.filter((part) => part.kind !== 'embed'),
      embeds: parts
        .filter((part) => part.kind === 'embed')
        .map((part) => planEmbed(listed, part, path)),
    };
  }

  function planEmbed(from: Table, item: EmbedItem, path: string): Embed {
    const { name, hint, isInner, items: parts, alias = name } = item;
    const relation = findRelation(catalogue, from, name, hint);
    const pathOf = (key: string) => (path ? `${path}.${key}` : key);
    // Filters may use the alias or the name, and the alias wins: for author:users(name),
    // "author.age" is tried before "users.age".
    const ownPath = shapes.has(pathOf(alias)) ? pathOf(alias) : pathOf(name);
    const plan = planList(relation.target, parts, ownPath);
    return { key: alias, isInner, isShown: parts.length > 0, relation, plan };
  }

  const plan = planList(table, items, '');
  for (const path of unused) {
    throw new RestError(
      400,
      'PGRST108',
      `'${path}' is not an embedded resource in this request`,
      null,
      `Verify that '${path}' is included in the 'select' query parameter.`,
    );
  }
  return plan;
}

/** The columns that a changed row must give back for the plan; "all" when it has to be the whole row. */
export function neededColumns({ columns, embeds, shape }: Plan): Set<string> | 'all' {
  const needed = new Set<string>();
  for (const column of columns) {
    if (column.kind === 'all') return 'all';
    needed.add(column.field.name);
  }
  for (const { relation } of embeds) {
    if (relation.needs === 'all') return 'all';
    for (const name of relation.needs) needed.add(name);
  }
  // Sorting happens on the rows given back. Filters aren't counted, since readChangedSql doesn't
  // apply them again.
  for (const { field } of shape.order) needed.add(field.name);
  return needed;
}
