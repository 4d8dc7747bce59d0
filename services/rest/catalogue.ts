/*
 * Reads PostgreSQL's system catalogues for the public schema and turns them into one in-memory
 * Catalogue. Three queries run in turn through the same sql function, and nested lists come back
 * as JSON, so that one row describes one table, key or function. Column lists of tables then
 * become maps, and the two name lists of a foreign key become pairs; functions are used as they
 * come.
 */
import type { Database } from '../types.ts';

export interface Column {
  name: string;
  type: string;
  /** The expression that fills the column when an insert leaves it out. */
  default: string | null;
}

export interface Table {
  name: string;
  columns: Map<string, Column>;
  primaryKey: string[];
}

export interface ForeignKey {
  name: string;
  from: string;
  to: string;
  /** Pairs of the own column and the one it refers to. */
  pairs: [string, string][];
  /** At most one row refers to another. */
  isUnique: boolean;
}

export interface Routine {
  /**
   * Overloaded functions share a name, so it doesn't identify one by itself.
   */
  name: string;
  parameters: { name: string; type: string; isOptional: boolean }[];
  result: 'void' | 'value' | 'row';
  isSet: boolean;
  /** Announced as a set of at most one row. */
  isOne: boolean;
  isReadOnly: boolean;
  /** The table whose rows come back, or their columns when they are of no table. */
  table: string | null;
  columns: Column[];
}

export interface Catalogue {
  tables: Map<string, Table>;
  foreignKeys: ForeignKey[];
  routines: Routine[];
}

/**
 * The argument is spliced in as SQL, so it must be an expression for a relation's oid. Dropped
 * columns keep their row in pg_attribute and system columns have negative numbers, hence the
 * conditions. A generated column gets a null default.
 */
const columnsOf = (relation: string) => `
  (select coalesce(json_agg(json_build_object(
     'name', attname, 'type', format_type(atttypid, atttypmod),
     'default', case when attgenerated = '' then pg_get_expr(adbin, adrelid) end
   ) order by attnum), '[]')
   from pg_attribute left join pg_attrdef on adrelid = attrelid and adnum = attnum
   where attrelid = ${relation} and attnum > 0 and not attisdropped)`;

/**
 * Keeps the order of the numbers, not of the table: {3,1} gives the name of column 3 first.
 */
const namesOf = (relation: string, numbers: string) => `
  (select json_agg(attname order by place)
   from unnest(${numbers}::int2[]) with ordinality key (number, place)
   join pg_attribute on attrelid = ${relation} and attnum = number)`;

/**
 * Views and tables without a primary key find no constraint, which the coalesce turns into an
 * empty list.
 */
const tablesQuery = `
  select relname as name, ${columnsOf('relation.oid')} as columns,
    coalesce((
      select ${namesOf('relation.oid', 'conkey')} from pg_constraint
      where conrelid = relation.oid and contype = 'p'
    ), '[]') as "primaryKey"
  from pg_class relation
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm', 'f')`;

/**
 * Containment both ways compares columns as sets: a key on (a, b) is unique through a constraint
 * on (b, a), but not through one on (a) alone. Constraints that partitions inherit have a parent
 * and are left out.
 */
const foreignKeysQuery = `
  select conname as name, source.relname as "from", target.relname as "to",
    ${namesOf('conrelid', 'conkey')} as own, ${namesOf('confrelid', 'confkey')} as theirs,
    exists (
      select from pg_constraint other
      where other.conrelid = key.conrelid and other.contype in ('p', 'u')
        and other.conkey @> key.conkey and other.conkey <@ key.conkey
    ) as "isUnique"
  from pg_constraint key
  join pg_class source on source.oid = conrelid and source.relnamespace = 'public'::regnamespace
  join pg_class target on target.oid = confrelid and target.relnamespace = 'public'::regnamespace
  where contype = 'f' and conparentid = 0`;

/**
 * Defaults belong to the last parameters: of 3 with 1 default, only place 3 exceeds 3 - 1 and is
 * optional. A result of a standalone composite type has columns but a null table.
 */
const routinesQuery = `
  select proname as name,
    coalesce((
      select json_agg(json_build_object(
        'name', coalesce(proargnames[place], ''), 'type', format_type(type, null),
        'isOptional', place > pronargs - pronargdefaults
      ) order by place)
      from unnest(proargtypes::oid[]) with ordinality parameter (type, place)
    ), '[]') as parameters,
    case
      when prorettype = 'void'::regtype then 'void'
      when typtype = 'c' or prorettype = 'record'::regtype or proargmodes && '{o,b,t}' then 'row'
      else 'value'
    end as result,
    proretset as "isSet", proretset and prorows = 1 as "isOne", provolatile <> 'v' as "isReadOnly",
    (select relname from pg_class
     where oid = typrelid and relnamespace = 'public'::regnamespace and relkind <> 'c') as "table",
    case when typtype = 'c' then ${columnsOf('typrelid')} else (
      select coalesce(json_agg(json_build_object('name', name, 'type', format_type(type, null))), '[]')
      from unnest(proallargtypes, proargnames, proargmodes) output (type, name, mode)
      where mode in ('o', 'b', 't')
    ) end as columns
  from pg_proc join pg_type on pg_type.oid = prorettype
  where pronamespace = 'public'::regnamespace and prokind = 'f'
    and prorettype not in ('trigger'::regtype, 'event_trigger'::regtype)`;

export const columnMap = (columns: Column[]) =>
  new Map(columns.map((column) => [column.name, column]));

type TableRow = Omit<Table, 'columns'> & { columns: Column[] };
type KeyRow = Omit<ForeignKey, 'pairs'> & { own: string[]; theirs: string[] };

export function readCatalogue(database: Database): Promise<Catalogue> {
  return database.asPlatform(async (sql) => {
    const tables = await sql<TableRow>(tablesQuery);
    const keys = await sql<KeyRow>(foreignKeysQuery);
    // Both lists follow the key's own order, so equal positions belong together: own [a, b] and
    // theirs [x, y] become [a, x] and [b, y].
    return {
      tables: new Map(
        tables.map((table) => [table.name, { ...table, columns: columnMap(table.columns) }]),
      ),
      foreignKeys: keys.map(({ own, theirs, ...key }) => ({
        ...key,
        pairs: own.map((column, at): [string, string] => [column, theirs[at] ?? '']),
      })),
      routines: await sql<Routine>(routinesQuery),
    };
  });
}
