-- A day's workouts are compared in one pass, so that a long list keeps nobody waiting, and take at most
-- a megabyte: some five thousand sets.

create or replace function private.keep_other_workouts() returns trigger
language plpgsql set search_path = '' as $$
declare
  others jsonb;
begin
  select jsonb_agg(log order by place) into others
  from jsonb_array_elements(
    case jsonb_typeof(old.workout_logs) when 'array' then old.workout_logs else '[]' end
  ) with ordinality as stored (log, place)
  where not exists (
    select from (
      select unnest(new.replaces)
      union all
      -- The same workout, sent twice.
      select sent ->> 'completedAt' from jsonb_array_elements(
        case jsonb_typeof(new.workout_logs) when 'array' then new.workout_logs else '[]' end
      ) sent
    ) as replaced (workout)
    where workout = log ->> 'completedAt'
  );
  if others || new.workout_logs is not null then
    new.workout_logs := others || new.workout_logs;
    new.progress := greatest(old.progress, new.progress);
  end if;
  new.replaces := null;
  return new;
end $$;

create function private.limit_workout_logs() returns trigger
language plpgsql set search_path = '' as $$
begin
  -- A longer day that is stored already can still be marked.
  if tg_op = 'INSERT' or new.workout_logs is distinct from old.workout_logs then
    raise exception 'The workouts of a day take more than a megabyte' using errcode = 'check_violation';
  end if;
  return new;
end $$;

-- Its name puts it after keep_other_workouts, which adds what is stored.
create trigger limit_workout_logs before insert or update of workout_logs
  on public.fitness_day_statuses
  for each row when (pg_column_size(new.workout_logs) > 1000000)
  execute function private.limit_workout_logs();
