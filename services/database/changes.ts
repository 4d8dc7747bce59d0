import type { PGlite } from '@electric-sql/pglite';
import type { Change } from '../types.ts';

export const channel = 'changes';

/**
 * Notifications reach us after the commit and never for what was rolled back. One holds less than
 * 8,000 bytes, so that a change travels in pieces; equal ones of a transaction are sent only once,
 * hence the random beginning. Then follow the transaction and whether this is the last piece.
 * The pieces are cut from bytes: a text would be counted from its beginning for each of them.
 */
const tellChange = `
create or replace function realtime.tell_change() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  change bytea;
  size constant integer := 5400;
begin
  if not exists (
    select from pg_catalog.pg_listening_channels() channel where channel = '${channel}'
  ) then
    return null;
  end if;
  change := pg_catalog.convert_to(pg_catalog.jsonb_build_object(
    'schema', tg_table_schema,
    'table', tg_table_name,
    'type', tg_op,
    'record', case when tg_op <> 'DELETE' then pg_catalog.to_jsonb(new) end,
    'old', case when tg_op <> 'INSERT' then (
      select pg_catalog.jsonb_object_agg(key, pg_catalog.to_jsonb(old) -> key)
      from pg_catalog.unnest(tg_argv) key
    ) end
  )::text, 'UTF8');
  for start in 1..pg_catalog.length(change) by size loop
    perform pg_catalog.pg_notify('${channel}', pg_catalog.concat_ws(' ',
      pg_catalog.gen_random_uuid(), pg_catalog.pg_current_xact_id(),
      start + size > pg_catalog.length(change),
      pg_catalog.encode(pg_catalog.substr(change, start, size), 'base64')));
  end loop;
  return null;
end $$;`;

/** Here and not in the migrations: the hosted platform reads its own log of changes. */
const watchTables = `
do $$
declare
  published record;
begin
  for published in
    select relation.oid::regclass as name, (
      select string_agg(quote_literal(attname), ', ')
      from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
      where indrelid = relation.oid and indisprimary
    ) as keys
    from pg_publication_tables
    join pg_namespace on nspname = schemaname
    join pg_class relation on relnamespace = pg_namespace.oid and relname = tablename
    where pubname = 'supabase_realtime' and not exists (
      select from pg_trigger where tgrelid = relation.oid and tgname = 'zz_tell_change'
    )
  loop
    execute format(
      'create trigger zz_tell_change after insert or update or delete on %s
       for each row execute function realtime.tell_change(%s)', published.name, published.keys);
  end loop;
end $$;`;

export async function watchPublishedTables(postgres: PGlite): Promise<void> {
  await postgres.exec(`create schema if not exists realtime; ${tellChange} ${watchTables}`);
}

/** Puts the pieces together; gives the changes of each transaction, in the order of commits. */
export function collectChanges(deliver: (changes: Change[]) => void) {
  let transactions = new Map<string, Change[]>();
  let pieces: Buffer[] = [];

  function flush(): void {
    const committed = transactions;
    transactions = new Map();
    for (const changes of committed.values()) deliver(changes);
  }

  return (_: string, payload: string) => {
    const [, transaction = '', isLast, piece = ''] =
      payload.match(/^\S+ (\d+) ([tf]) (.*)$/s) ?? [];
    pieces.push(Buffer.from(piece, 'base64'));
    if (isLast === 'f') return;
    // All notifications of a commit come at once, before anything else gets its turn.
    if (!transactions.size) setImmediate(flush);
    const changes = transactions.get(transaction) ?? [];
    const committedAt = changes[0]?.committedAt ?? new Date().toISOString();
    changes.push({ ...JSON.parse(Buffer.concat(pieces).toString()), committedAt });
    transactions.set(transaction, changes);
    pieces = [];
  };
}
