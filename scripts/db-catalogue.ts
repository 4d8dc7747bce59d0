// What the schema "public" holds, read from PostgreSQL's own catalogue.

import type { PGlite } from '@electric-sql/pglite';

export interface Column {
  name: string;
  type: string;
  nullable: boolean;
  /** Filled by the database when an insert leaves it out. */
  optional: boolean;
}
export interface Relation {
  name: string;
  kind: 'table' | 'view' | 'composite';
  columns: Column[];
  foreignKeys: {
    name: string;
    columns: string[];
    /**
     * True if a primary key or unique constraint covers exactly these columns, so at most one row
     * can refer to a given target row.
     */
    unique: boolean;
    target: string;
    /**
     * In step with `columns`: the first column refers to the first target column, and so on.
     */
    targetColumns: string[];
  }[];
}
export interface Routine {
  name: string;
  inputs: { name: string; type: string; optional: boolean }[];
  /**
   * Filled from `out`, `inout` and `returns table` arguments; empty for a function that declares
   * none.
   */
  outputs: { name: string; type: string }[];
  returns: string;
  returnsSet: boolean;
  /** Announced as "rows 1": a set of at most one row. */
  returnsOne: boolean;
}
export interface Enumeration {
  name: string;
  values: string[];
}

/**
 * Each row is a whole relation, with its columns and keys nested as JSON. Columns count as
 * optional if they are nullable, have a default or are identity columns. For `unique`, containment
 * is tested both ways, so the order of columns doesn't matter: a key on (a, b) matches a
 * constraint on (b, a), but not one on (a) alone. Keys to tables of other schemas are left out by
 * the join. Sorting with collation "C" keeps the order independent of the database's locale.
 */
const relationsQuery = `
  select
    relation.relname as name,
    case relation.relkind when 'v' then 'view' when 'c' then 'composite' else 'table' end as kind,
    (
      select json_agg(json_build_object(
        'name', attname,
        'type', (select typname from pg_type where oid = atttypid),
        'nullable', not attnotnull,
        'optional', not attnotnull or atthasdef or attidentity <> ''
      ) order by attnum)
      from pg_attribute
      where attrelid = relation.oid and attnum > 0 and not attisdropped
    ) as columns,
    coalesce((
      select json_agg(json_build_object(
        'name', key.conname,
        'columns', names.own,
        'unique', exists (
          select from pg_constraint other
          where other.conrelid = key.conrelid and other.contype in ('p', 'u')
            and other.conkey @> key.conkey and other.conkey <@ key.conkey
        ),
        'target', target.relname,
        'targetColumns', names.theirs
      ) order by key.conname)
      from pg_constraint key
      join pg_class target on target.oid = key.confrelid
        and target.relnamespace = 'public'::regnamespace
      cross join lateral (
        select json_agg(own.attname order by place) as own,
          json_agg(theirs.attname order by place) as theirs
        from unnest(key.conkey, key.confkey) with ordinality pair (own_number, their_number, place)
        join pg_attribute own on own.attrelid = key.conrelid and own.attnum = own_number
        join pg_attribute theirs on theirs.attrelid = key.confrelid and theirs.attnum = their_number
      ) names
      where key.conrelid = relation.oid and key.contype = 'f'
    ), '[]') as "foreignKeys"
  from pg_class relation
  where relation.relnamespace = 'public'::regnamespace and relation.relkind in ('r', 'p', 'v', 'c')
  order by relation.relname collate "C"`;

/**
 * PostgreSQL leaves the modes null when all arguments are inputs, hence the default 'i'. An
 * `inout` argument appears in both lists. Defaults belong to the last inputs: of three inputs with
 * one default, only place 3 exceeds 3 - 1 and is optional. The left join keeps functions without
 * arguments, which get empty lists. Grouping by oid keeps overloads apart, as rows of the same
 * name. Trigger functions, procedures and aggregates are left out.
 */
const routinesQuery = `
  select
    proname as name,
    (select typname from pg_type where oid = prorettype) as returns,
    proretset as "returnsSet",
    prorows = 1 as "returnsOne",
    coalesce(json_agg(json_build_object(
      'name', coalesce(argument.name, ''),
      'type', (select typname from pg_type where oid = argument.type),
      'optional', place > pronargs - pronargdefaults
    ) order by place) filter (where argument.type is not null and coalesce(mode, 'i') in ('i', 'b', 'v')), '[]') as inputs,
    coalesce(json_agg(json_build_object(
      'name', argument.name,
      'type', (select typname from pg_type where oid = argument.type)
    ) order by place) filter (where mode in ('o', 'b', 't')), '[]') as outputs
  from pg_proc
  left join lateral unnest(
    coalesce(proallargtypes, proargtypes::oid[]), proargnames, proargmodes
  ) with ordinality argument (type, name, mode, place) on argument.type is not null
  where pronamespace = 'public'::regnamespace and prokind = 'f'
    and prorettype <> 'trigger'::regtype
  group by pg_proc.oid, proname, prorettype, proretset, prorows
  order by proname collate "C", pg_proc.oid`;

/**
 * The values keep the order in which the type sorts them, not that of the alphabet. The inner join
 * leaves out types without labels.
 */
const enumerationsQuery = `
  select typname as name, json_agg(enumlabel order by enumsortorder) as values
  from pg_type join pg_enum on enumtypid = pg_type.oid
  where typnamespace = 'public'::regnamespace
  group by typname order by typname collate "C"`;

/**
 * The database must already hold the schema.
 */
export async function readCatalogue(database: PGlite) {
  // The type argument isn't checked at run time, so the column names in a query must match the
  // interface's fields. That is why names such as "foreignKeys" are quoted: PostgreSQL would turn
  // them into lower case.
  const read = async <Found>(query: string) => (await database.query<Found>(query)).rows;
  return {
    relations: await read<Relation>(relationsQuery),
    routines: await read<Routine>(routinesQuery),
    enums: await read<Enumeration>(enumerationsQuery),
  };
}
