-- Each page names itself in this header, which every host lets through.
create function private.calling_page() returns text
language sql stable set search_path = '' as $$
  select nullif(current_setting('request.headers', true), '')::jsonb ->> 'x-client-info'
$$;
grant execute on function private.calling_page() to authenticated;

-- What has changed lately: the owner's other pages, on any device, read that again.
-- One row for each statement and table. Rows are only ever added, so that two transactions of the
-- same user never wait for one another here.
create table public.app_changes (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  table_name text not null,
  -- Null when there are too many to read one by one.
  row_ids uuid[],
  page text default private.calling_page(),
  changed_at timestamptz not null default clock_timestamp()
);
create index on public.app_changes (user_id, changed_at);
select private.protect('public.app_changes');
grant select on public.app_changes to authenticated;
create policy "own rows" on public.app_changes for select to authenticated
  using (user_id = (select auth.uid()));
select private.publish_changes('public.app_changes');

-- The first argument is the owner of a changed row, the second its id, both as SQL.
create function private.note_changes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- An account that is being deleted takes its rows along, and nobody is left to be told.
  execute format(
    'insert into public.app_changes (user_id, table_name, row_ids)
     select owner, %L, case when count(id) between 1 and 100 then array_agg(id) end
     from (select %s as owner, %s as id from changed) change
     where exists (select from auth.users account where account.id = owner)
     group by owner',
    tg_table_name, tg_argv[0], tg_argv[1]);
  delete from public.app_changes where id in (
    select id from public.app_changes
    where user_id = (select auth.uid()) and changed_at < now() - interval '1 day'
    for update skip locked
  );
  return null;
end $$;

-- Lets the owner's other devices follow the changes of a table. `owner` is an expression over its columns.
create function private.tell_devices(target regclass, owner text default 'user_id') returns void
language plpgsql set search_path = '' as $$
declare
  id text := case when exists (
    select from pg_catalog.pg_attribute
    where attrelid = target and attname = 'id' and not attisdropped
  ) then 'id' else 'null::uuid' end;
  event text;
begin
  foreach event in array array['insert', 'update', 'delete'] loop
    execute format(
      'create trigger %I after %s on %s referencing %s table as changed
       for each statement execute function private.note_changes(%L, %L)',
      'tell_devices_of_' || event, event, target, case event when 'delete' then 'old' else 'new' end,
      owner, id);
  end loop;
end $$;

create or replace function private.protect_own_rows(target regclass) returns void
language plpgsql set search_path = '' as $$
begin
  perform private.protect(target);
  execute format('grant select, insert, update, delete on %s to authenticated', target);
  execute format(
    'create policy "own rows" on %s for all to authenticated
     using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()))', target);
  perform private.tell_devices(target);
end $$;

select private.tell_devices(format('%I.%I', schemaname, tablename)::regclass)
from pg_policies
where schemaname = 'public' and policyname in ('own rows', 'own row') and tablename <> 'app_changes';
select private.tell_devices('public.recipe_publication_likes');
select private.tell_devices('public.recipe_publications', 'author_id');
select private.tell_devices('public.app_collaboration_invites', 'receiver_id');
select private.tell_devices('public.academic_project_subtasks',
  '(select user_id from public.academic_projects where id = project_id)');
select private.tell_devices('public.academic_grade_items',
  '(select user_id from public.academic_grades where id = grade_id)');

-- For a page that was asleep or without a connection. Its own clock may be wrong, hence no time of day.
create function public.changes_elsewhere(p_seconds double precision) returns setof public.app_changes
language sql stable set search_path = '' as $$
  select * from public.app_changes
  where changed_at > now() - make_interval(secs => p_seconds)
    and page is distinct from private.calling_page()
$$;
revoke execute on function public.changes_elsewhere(double precision) from public;
grant execute on function public.changes_elsewhere(double precision) to authenticated;
