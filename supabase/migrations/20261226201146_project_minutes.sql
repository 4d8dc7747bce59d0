-- A focus period is a row with an id from the device, so that two devices' minutes add up and one that is
-- sent again counts once.
alter table public.dev_project_tasks add unique (id, user_id);

create table public.dev_project_minutes (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  task_id uuid not null,
  minutes integer not null check (minutes > 0),
  created_at timestamptz not null default now(),
  foreign key (task_id, user_id) references public.dev_project_tasks (id, user_id) on delete cascade
);
create index on public.dev_project_minutes (task_id);
create index on public.dev_project_minutes (user_id);
select private.protect_own_rows('public.dev_project_minutes');

create function private.count_project_minutes() returns trigger
language plpgsql set search_path = '' as $$
begin
  update public.dev_project_tasks set spent_minutes = coalesce(spent_minutes, 0) + new.minutes
  where id = new.task_id;
  return null;
end $$;
create trigger count_minutes after insert on public.dev_project_minutes
  for each row execute function private.count_project_minutes();
