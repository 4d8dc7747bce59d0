-- What the product's REST API asks of the database.

-- How far the caller gets: unverified (the second factor is still to be entered), suspended, user,
-- staff or admin.
create function public.get_my_access() returns text
language plpgsql stable security definer set search_path = '' as $$
begin
  if exists (select from public.app_user_totp where user_id = (select auth.uid()))
    and not public.totp_session_verified()
  then
    return 'unverified';
  end if;
  return case
    when not private.is_active() then 'suspended'
    when private.has_role('admin', 'owner') then 'admin'
    when private.is_staff() then 'staff'
    else 'user'
  end;
end $$;

-- The id that the client gave the entry: a day may hold the same exercise twice.
alter table public.fitness_routine_exercises
  add column entry_id text,
  add unique (routine_id, position);
drop index public.fitness_routine_exercises_routine_id_position_idx;

-- Takes [{day_of_week, is_rest, exercises: [{entry_id, exercise_id, name, sets, reps,
-- rest_seconds}]}]. Days, and exercises that stay in their place, keep their ids.
create function public.replace_weekly_routine(p_days jsonb) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := (select auth.uid());
  day record;
  routine uuid;
begin
  if not private.is_active() then
    raise exception 'This account can''t save a routine.' using errcode = '42501';
  elsif p_days is null or jsonb_array_length(p_days) not between 1 and 7 then
    raise exception 'A week has one to seven days.' using errcode = '22023';
  end if;
  -- Two devices that save at once must not leave half of each week.
  perform pg_advisory_xact_lock(hashtextextended('weekly routine ' || me, 0));

  delete from public.fitness_weekly_routines stored
  where user_id = me and not p_days @> jsonb_build_array(
    jsonb_build_object('day_of_week', stored.day_of_week)
  );
  for day in
    select * from jsonb_to_recordset(p_days) as (day_of_week smallint, is_rest boolean, exercises jsonb)
  loop
    if jsonb_array_length(day.exercises) > 200 then
      raise exception 'A day holds 200 exercises at most.' using errcode = '22023';
    end if;
    insert into public.fitness_weekly_routines (user_id, day_of_week, is_rest)
    values (me, day.day_of_week, day.is_rest)
    on conflict (user_id, day_of_week) do update set is_rest = excluded.is_rest
    returning id into routine;

    delete from public.fitness_routine_exercises
    where routine_id = routine and name is distinct from day.exercises -> position ->> 'name';
    insert into public.fitness_routine_exercises (
      routine_id, position, entry_id, exercise_id, name, sets, reps, rest_seconds
    )
    select
      routine, place - 1, entry ->> 'entry_id', entry ->> 'exercise_id', entry ->> 'name',
      (entry ->> 'sets')::integer, (entry ->> 'reps')::integer, (entry ->> 'rest_seconds')::integer
    from jsonb_array_elements(day.exercises) with ordinality as given (entry, place)
    on conflict (routine_id, position) do update set
      entry_id = excluded.entry_id, exercise_id = excluded.exercise_id,
      sets = excluded.sets, reps = excluded.reps, rest_seconds = excluded.rest_seconds;
  end loop;
end $$;

-- For the mail to the staff member's own address; null when the last one is too recent.
create or replace function public.renew_admin_pin(p_user_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
declare
  pin text := private.random_pin('0123456789');
begin
  if not exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    join public.app_users account on account.id = held.user_id
    where account.id = p_user_id and not account.is_suspended
      and role.name in ('admin', 'owner', 'support')
  ) then
    raise exception 'Only staff have a PIN.' using errcode = '42501';
  end if;
  if not private.is_within_limit('admin pin ' || p_user_id, 1, interval '5 minutes') then
    return null;
  end if;
  insert into private.pins (user_id, hash) values (p_user_id, private.hash_pin(pin))
  on conflict (user_id) do update set hash = excluded.hash, failures = 0, locked_until = null;
  return pin;
end $$;

-- Zero where the files were applied by hand, which leaves no record.
create function public.count_migrations() returns integer
language plpgsql stable security definer set search_path = '' as $$
begin
  if to_regclass('supabase_migrations.schema_migrations') is null then
    return 0;
  end if;
  return (select count(*) from supabase_migrations.schema_migrations);
end $$;

revoke execute on function
  public.get_my_access(), public.replace_weekly_routine(jsonb), public.count_migrations()
from public, anon, authenticated;
grant execute on function public.get_my_access(), public.replace_weekly_routine(jsonb)
  to authenticated;
grant execute on function public.count_migrations() to service_role;
grant select, delete on public.app_user_fcm_tokens to service_role;
