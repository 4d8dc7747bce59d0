-- Tells a user's other devices that the history was cleared, also those that were offline meanwhile,
-- so that they drop their copies. The id is another one after each time.
create table public.selfcare_clearings (
  user_id uuid primary key references auth.users on delete cascade,
  id uuid not null default gen_random_uuid()
);
select private.protect_own_rows('public.selfcare_clearings');
select private.publish_changes('public.selfcare_clearings');

create or replace function public.clear_selfcare_history() returns void
language sql set search_path = '' as $$
  delete from public.selfcare_steps where user_id = auth.uid();
  delete from public.selfcare_daily_entries where user_id = auth.uid();
  delete from public.selfcare_water_logs where user_id = auth.uid();
  delete from public.selfcare_meals where user_id = auth.uid();
  delete from public.selfcare_journal_entries where user_id = auth.uid();
  delete from public.selfcare_habit_logs where user_id = auth.uid();
  insert into public.selfcare_clearings (user_id) values (auth.uid())
  on conflict (user_id) do update set id = excluded.id;
$$;
