// What the migrations add up to, as SQL to read: the tables with their rules, then the functions.

import type { PGlite } from '@electric-sql/pglite';

const ours = `in ('public'::regnamespace, 'private'::regnamespace)`;

/** Rights as "select, update (name) to authenticated", from a list of those who hold them. */
const rights = (list: string) => `
  select string_agg(names || ' to ' || holder, '; ' order by holder)
  from (
    select holder, string_agg(distinct name, ', ' order by name) as names
    from (
      select case grantee when 0 then 'public' else pg_get_userbyid(grantee) end as holder, name
      from (${list}) as granted (grantee, name)
    ) named
    where holder in ('public', 'anon', 'authenticated')
    group by holder
  ) grouped`;

const tablesQuery = `
  select
    relation.oid::regclass::text as name,
    relation.relkind = 'v' as "isView",
    case when relation.relkind = 'v' then pg_get_viewdef(relation.oid, true) end as definition,
    (${rights(`
      select grantee, lower(privilege_type) from aclexplode(relation.relacl)
      union all
      select granted.grantee, lower(granted.privilege_type) || ' (' || attname || ')'
      from pg_attribute, aclexplode(attacl) granted where attrelid = relation.oid`)}) as rights,
    (
      select json_agg(concat_ws(' ', attname, format_type(atttypid, atttypmod),
        case when attnotnull then 'not null' end,
        case
          when attidentity <> '' then 'generated as identity'
          when attgenerated <> '' then 'generated always as (' || pg_get_expr(adbin, adrelid) || ') stored'
          else 'default ' || pg_get_expr(adbin, adrelid)
        end
      ) order by attnum)
      from pg_attribute left join pg_attrdef on adrelid = attrelid and adnum = attnum
      where attrelid = relation.oid and attnum > 0 and not attisdropped
    ) as columns,
    (
      select json_agg(pg_get_constraintdef(oid, true)
        order by position(contype::text in 'pufcx'), conname collate "C")
      from pg_constraint where conrelid = relation.oid and contype in ('p', 'u', 'f', 'c', 'x')
    ) as constraints,
    (
      select json_agg(pg_get_indexdef(indexrelid)
        order by indexrelid::regclass::text collate "C")
      from pg_index
      where indrelid = relation.oid
        and not exists (select from pg_constraint where conindid = indexrelid and contype in ('p', 'u', 'x'))
    ) as indexes,
    (
      select json_agg(concat_ws(' ',
        'policy', '"' || polname || '"',
        case when not polpermissive then 'as restrictive' end,
        'for', case polcmd when 'r' then 'select' when 'a' then 'insert' when 'w' then 'update'
          when 'd' then 'delete' else 'all' end,
        'to', (select string_agg(case role when 0 then 'public' else pg_get_userbyid(role) end, ', ')
          from unnest(polroles) role),
        'using (' || pg_get_expr(polqual, polrelid) || ')',
        'with check (' || pg_get_expr(polwithcheck, polrelid) || ')'
      ) order by polname collate "C")
      from pg_policy where polrelid = relation.oid
    ) as policies,
    (
      select json_agg(pg_get_triggerdef(oid, true)
        order by tgname collate "C")
      from pg_trigger where tgrelid = relation.oid and not tgisinternal
    ) as triggers,
    exists (
      select from pg_publication_tables
      where schemaname = relation.relnamespace::regnamespace::text and tablename = relation.relname
    ) as "isPublished"
  from pg_class relation
  where relation.relkind in ('r', 'p', 'v') and (
    relation.relnamespace ${ours}
    or exists (select from pg_policy where polrelid = relation.oid)
    or exists (
      select from pg_trigger join pg_proc on pg_proc.oid = tgfoid
      where tgrelid = relation.oid and pronamespace ${ours}
    )
  )
  order by array_position('{public,private}', relation.relnamespace::regnamespace::text),
    relation.oid::regclass::text collate "C"`;

const functionsQuery = `
  select pg_get_functiondef(oid) as definition,
    (${rights('select grantee, lower(privilege_type) from aclexplode(proacl)')}) as rights
  from pg_proc
  where pronamespace ${ours} and prokind = 'f'
  order by pronamespace::regnamespace::text desc, proname collate "C",
    pg_get_function_identity_arguments(oid) collate "C"`;

interface Table {
  name: string;
  isView: boolean;
  definition: string | null;
  rights: string | null;
  columns: string[];
  constraints: string[] | null;
  indexes: string[] | null;
  policies: string[] | null;
  triggers: string[] | null;
  isPublished: boolean;
}

/** What PostgreSQL prints in capitals, with its additions to "(select function())" taken out. */
const plain = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replace(/^CREATE (UNIQUE )?INDEX .* USING btree /, '$1index ')
    .replace(/^CREATE TRIGGER (\w+) (.*?) ON \S+ /, 'trigger $1 $2 ')
    .replace(/\( ?SELECT ([\w.]+\([^()]*\)) AS \w+\)/g, '$1')
    .split(/('[^']*'|"[^"]*")/)
    .map((piece) =>
      /^['"]/.test(piece) ? piece : piece.replace(/\b[A-Z]+\b/g, (word) => word.toLowerCase()),
    )
    .join('');

/** Stands on nearly every table, so only the tables without it say so. */
const USUAL = ['policy "not suspended"', 'policy "signed in"', 'trigger need_session'];
const STAMP = 'trigger touch_updated_at';

function printTable(table: Table): string {
  const { name, isView, definition, columns, constraints, rights, isPublished } = table;
  const lines = [...columns, ...(constraints ?? [])].map((line) => `  ${plain(line)}`);
  const isPlatforms = /^(auth|storage)\./.test(name);
  const rules = [isPlatforms ? null : table.indexes, table.triggers, table.policies].flatMap(
    (list) => (list ?? []).map(plain),
  );
  if (isPlatforms) {
    return [`-- ${name} is the platform's, with these rules of ours:`, ...rules].join('\n-- ');
  }
  const isUsual = (rule: string) => [...USUAL, STAMP].some((usual) => rule.startsWith(usual));
  const missing = USUAL.filter(
    (usual) =>
      !isView && !name.startsWith('private.') && !rules.some((rule) => rule.startsWith(usual)),
  );
  return [
    isView
      ? `create view ${name} as\n${definition}`
      : `create table ${name} (\n${lines.join(',\n')}\n);`,
    ...rules.filter((rule) => !isUsual(rule)).map((rule) => `-- ${rule}`),
    missing.length > 0 && `-- without ${missing.join(', ')}`,
    rights && `-- granted: ${rights}`,
    isPublished && '-- sends live changes',
  ]
    .filter(Boolean)
    .join('\n');
}

export async function readSchema(database: PGlite): Promise<string> {
  const { rows: tables } = await database.query<Table>(tablesQuery);
  const { rows: functions } = await database.query<{ definition: string; rights: string | null }>(
    functionsQuery,
  );
  const texts = [
    [
      '-- Written by `npm run db:types` from the migrations, to be read: it is never applied.',
      '--',
      '-- Row-level security is on for every table. Unless a table says "without", it also has the policies',
      '-- "not suspended" and "signed in" and the trigger need_session, which keep out suspended accounts,',
      '-- ended sessions and those that owe their second factor. Each update stamps a column updated_at.',
      '-- service_role may do everything in "public". Only functions reach the tables of "private".',
    ].join('\n'),
    ...tables.map(printTable),
    ...functions.map(
      ({ definition, rights: granted }) =>
        `${definition.trim()};${granted ? `\n-- granted: ${granted}` : ''}`,
    ),
  ];
  return `${texts.join('\n\n')}\n`;
}
