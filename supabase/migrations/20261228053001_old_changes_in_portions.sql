-- After a long absence the first write had to delete all old changes at once, and could run out of time.
create or replace function private.note_changes() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  noted integer;
begin
  -- An account that is being deleted takes its rows along, and nobody is left to be told.
  execute format(
    'insert into public.app_changes (user_id, table_name, row_ids)
     select owner, %L, case when count(id) between 1 and 100 then array_agg(id) end
     from (select %s as owner, %s as id from changed) change
     where exists (select from auth.users account where account.id = owner)
     group by owner',
    tg_table_name, tg_argv[0], tg_argv[1]);
  -- Many statements of other triggers change nothing.
  get diagnostics noted = row_count;
  if noted = 0 then
    return null;
  end if;
  -- As an array, because a subquery may be carried out several times, with other rows each time.
  delete from public.app_changes where id = any (array(
    select id from public.app_changes
    where user_id = (select auth.uid()) and changed_at < now() - interval '1 day'
    limit 1000
    for update skip locked
  ));
  return null;
end $$;
