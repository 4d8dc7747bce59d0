-- A tap on the water or sleep counter is a row with an id from the device, so that it can be queued
-- and sent again without counting twice.
create table public.selfcare_steps (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  counter text not null check (counter in ('water', 'sleep')),
  amount smallint not null,
  created_at timestamptz not null default now()
);
create index on public.selfcare_steps (user_id);
select private.protect_own_rows('public.selfcare_steps');

-- A total names the steps that it holds, so that a device knows which of its queued ones to add.
alter table public.selfcare_water_logs add column step_ids uuid[] not null default '{}';
alter table public.selfcare_daily_entries add column step_ids uuid[] not null default '{}';

create function private.count_selfcare_step() returns trigger
language plpgsql set search_path = '' as $$
begin
  if new.counter = 'water' then
    insert into public.selfcare_water_logs as log (user_id, date, glasses, step_ids)
    values (new.user_id, new.date, greatest(new.amount, 0), array[new.id])
    on conflict (user_id, date) do update
      set glasses = greatest(log.glasses + new.amount, 0), step_ids = log.step_ids || new.id;
  else
    insert into public.selfcare_daily_entries as entry (user_id, date, sleep_hours, step_ids)
    values (new.user_id, new.date, greatest(new.amount, 0), array[new.id])
    on conflict (user_id, date) do update
      set sleep_hours = greatest(coalesce(entry.sleep_hours, 0) + new.amount, 0),
        step_ids = entry.step_ids || new.id;
  end if;
  return null;
end $$;

create trigger count_step after insert on public.selfcare_steps
  for each row execute function private.count_selfcare_step();

drop function public.add_water_glasses, public.add_sleep_hours;

create or replace function public.clear_selfcare_history() returns void
language sql set search_path = '' as $$
  delete from public.selfcare_steps where user_id = auth.uid();
  delete from public.selfcare_daily_entries where user_id = auth.uid();
  delete from public.selfcare_water_logs where user_id = auth.uid();
  delete from public.selfcare_meals where user_id = auth.uid();
  delete from public.selfcare_journal_entries where user_id = auth.uid();
  delete from public.selfcare_habit_logs where user_id = auth.uid();
$$;
