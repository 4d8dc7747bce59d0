-- The counters are added up here: a device that wrote its own total would undo the taps of another.

create function public.add_water_glasses(p_date date, p_glasses integer) returns integer
language sql set search_path = '' as $$
  insert into public.selfcare_water_logs as log (user_id, date, glasses)
  values (auth.uid(), p_date, greatest(p_glasses, 0))
  on conflict (user_id, date) do update set glasses = greatest(log.glasses + p_glasses, 0)
  returning glasses
$$;

create function public.add_sleep_hours(p_date date, p_hours numeric) returns numeric
language sql set search_path = '' as $$
  insert into public.selfcare_daily_entries as entry (user_id, date, sleep_hours)
  values (auth.uid(), p_date, greatest(p_hours, 0))
  on conflict (user_id, date) do update
    set sleep_hours = greatest(coalesce(entry.sleep_hours, 0) + p_hours, 0)
  returning sleep_hours
$$;

-- The habits themselves and the cycle stay.
create function public.clear_selfcare_history() returns void
language sql set search_path = '' as $$
  delete from public.selfcare_daily_entries where user_id = auth.uid();
  delete from public.selfcare_water_logs where user_id = auth.uid();
  delete from public.selfcare_meals where user_id = auth.uid();
  delete from public.selfcare_journal_entries where user_id = auth.uid();
  delete from public.selfcare_habit_logs where user_id = auth.uid();
$$;

grant execute on function
  public.add_water_glasses(date, integer),
  public.add_sleep_hours(date, numeric),
  public.clear_selfcare_history()
to authenticated;

update public.app_modules set is_active = true where id = 'selfcare';
