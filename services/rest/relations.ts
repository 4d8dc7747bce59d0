/*
 * Finds the one way that leads from a table's rows to others, so that a query can embed them.
 * Foreign keys are tried from both ends and then as half of a way through a table between;
 * functions that take a row of the table count as well. Each match becomes a Relation, whose join
 * writes SQL only when it is called, with the aliases the caller chose. No match, or more than
 * one, ends in an error.
 */
import type { Catalogue, ForeignKey, Table } from './catalogue.ts';
import { RestError } from './errors.ts';
import { publicName, quote, type Statement } from './statement.ts';

/** A relationship: how the rows of one table are joined to those of another. */
export interface Relation {
  target: Table;
  isOne: boolean;
  /** Columns of the first table that the join needs; "all" when it needs the whole row. */
  needs: string[] | 'all';
  /** What stands after "from", and the condition that ties it to the row named by the first alias. */
  join(statement: Statement, from: string, to: string): { source: string; condition: string };
}

/**
 * The pairs ['a', 'x'] and ['b', 'y'] between t0 and t1 give t0."a" = t1."x" and t0."b" = t1."y".
 */
const match = (pairs: [string, string][], own: string, theirs: string) =>
  pairs.map(([a, b]) => `${own}.${quote(a)} = ${theirs}.${quote(b)}`).join(' and ');

/**
 * A key's pairs start with its own column. Read from the table it points to, ['author_id', 'id']
 * must become ['id', 'author_id'].
 */
const turned = ({ pairs }: ForeignKey) => pairs.map(([a, b]): [string, string] => [b, a]);

const toTarget = (target: Table, pairs: [string, string][], isOne: boolean): Relation => ({
  target,
  isOne,
  needs: pairs.map(([own]) => own),
  join: (_, from, to) => ({
    source: `${publicName(target.name)} ${to}`,
    condition: match(pairs, from, to),
  }),
});

/**
 * Both keys belong to the table between: near points back to the first table, far on to the
 * target. So the first table's columns are the second ones in near's pairs.
 */
function throughTable(target: Table, near: ForeignKey, far: ForeignKey): Relation {
  return {
    target,
    isOne: false,
    needs: near.pairs.map(([, own]) => own),
    join(statement, from, to) {
      // Drawn anew for each join, so that one statement can pass through the same table twice.
      const middle = statement.alias();
      return {
        source: `${publicName(target.name)} ${to} join ${publicName(near.from)} ${middle}
          on ${match(far.pairs, middle, to)}`,
        condition: match(turned(near), from, middle),
      };
    },
  };
}

/**
 * A key over several columns answers only to its own name.
 */
const names = (key: ForeignKey) => [
  key.name,
  ...(key.pairs.length === 1 ? [key.pairs[0]?.[0]] : []),
];

/** All relationships of a table under this name; the hint must name the key, its column or the table between. */
function findRelations(
  catalogue: Catalogue,
  table: Table,
  name: string,
  hint?: string,
): Relation[] {
  const { tables, foreignKeys, routines } = catalogue;
  const fits = (key: ForeignKey, more: string[] = []) =>
    hint === undefined || [...names(key), ...more].includes(hint);
  const found: Relation[] = [];
  for (const key of foreignKeys) {
    const [from, to] = [tables.get(key.from), tables.get(key.to)];
    if (!from || !to) continue;
    // A key that points to its own table fits here and below when the table's name is asked for,
    // which makes two matches. Asked for by its single column, it fits only here.
    if (key.from === table.name && [key.to, ...names(key)].includes(name) && fits(key, [key.to])) {
      found.push(toTarget(to, key.pairs, true));
    }
    // From this end a key gives a list, unless its own columns are unique.
    if (key.to === table.name && [key.from, key.name].includes(name) && fits(key, [key.from])) {
      found.push(toTarget(from, turned(key), key.isUnique));
    }
    // A table between two others holds both keys in its primary key.
    const { primaryKey } = from;
    const isPart = ({ pairs }: ForeignKey) => pairs.every(([own]) => primaryKey.includes(own));
    if (key.to !== table.name || !isPart(key)) continue;
    for (const far of foreignKeys) {
      const target = tables.get(far.to);
      // The target must be named as a table here; the far key's name only serves as a hint.
      if (far === key || far.from !== key.from || far.to !== name || !target) continue;
      if (isPart(far) && (fits(key, [key.from]) || fits(far))) {
        found.push(throughTable(target, key, far));
      }
    }
  }
  for (const routine of routines) {
    const [parameter, ...others] = routine.parameters;
    const target = tables.get(routine.table ?? '');
    if (routine.name !== name || others.length || parameter?.type !== table.name || !target)
      continue;
    found.push({
      target,
      isOne: routine.isOne || !routine.isSet,
      needs: 'all',
      // The row is tied to the function by its argument, so the condition has nothing left to
      // check. This is also why the whole row is needed.
      join: (_, from, to) => ({
        source: `${publicName(name)}(row(${from}.*)::${publicName(table.name)}) ${to}`,
        condition: 'true',
      }),
    });
  }
  return found;
}

export function findRelation(
  catalogue: Catalogue,
  table: Table,
  name: string,
  hint?: string,
): Relation {
  const [relation, ...others] = findRelations(catalogue, table, name, hint);
  if (!relation) {
    throw new RestError(
      400,
      'PGRST200',
      `Could not find a relationship between '${table.name}' and '${name}' in the schema cache`,
      `Searched for a foreign key relationship between '${table.name}' and '${name}'${hint ? ` using the hint '${hint}'` : ''} in the schema 'public', but no matches were found.`,
    );
  }
  if (others.length) {
    throw new RestError(
      300,
      'PGRST201',
      `Could not embed because more than one relationship was found for '${table.name}' and '${name}'`,
      null,
      `Name the column of the foreign key, as in '${name}!column'.`,
    );
  }
  return relation;
}
