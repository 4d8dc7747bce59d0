-- A deleted project waits here with its tasks, as the database had them, until it can't be undone any more.
create table public.dev_project_bin (
  id uuid not null,
  user_id uuid not null references auth.users on delete cascade,
  project jsonb not null,
  tasks jsonb not null,
  deleted_at timestamptz not null default now(),
  -- With the owner, so that nobody can occupy the place of somebody else's project.
  primary key (user_id, id)
);
select private.protect_own_rows('public.dev_project_bin');

create function private.keep_deleted_project() returns trigger
language plpgsql set search_path = '' as $$
begin
  -- The device empties the bin once the undo is over, unless its page was closed before.
  delete from public.dev_project_bin
  where user_id = old.user_id and (id = old.id or deleted_at < now() - interval '30 days');
  insert into public.dev_project_bin (id, user_id, project, tasks)
  select old.id, old.user_id, to_jsonb(old), coalesce(jsonb_agg(to_jsonb(task)), '[]')
  from public.dev_project_tasks task where task.project_id = old.id;
  return old;
end $$;
-- Not when the project goes with its owner's account.
create trigger keep_deleted before delete on public.dev_projects
  for each row when (pg_trigger_depth() = 0) execute function private.keep_deleted_project();

-- Whoever inserts a deleted project again undoes the deletion: the row sent may be older than the one kept.
create function private.restore_deleted_project() returns trigger
language plpgsql set search_path = '' as $$
declare
  kept jsonb;
begin
  select project into kept from public.dev_project_bin where id = new.id and user_id = new.user_id;
  if found then
    return jsonb_populate_record(new, kept);
  end if;
  return new;
end $$;
create trigger restore_deleted before insert on public.dev_projects
  for each row execute function private.restore_deleted_project();

create function private.restore_deleted_tasks() returns trigger
language plpgsql set search_path = '' as $$
begin
  with kept as (
    delete from public.dev_project_bin where id = new.id and user_id = new.user_id returning tasks
  )
  insert into public.dev_project_tasks
  select task.* from kept, jsonb_populate_recordset(null::public.dev_project_tasks, tasks) task;
  return null;
end $$;
create trigger restore_tasks after insert on public.dev_projects
  for each row execute function private.restore_deleted_tasks();
