-- Two devices may each finish a workout on the same day. A later one replaces only the sets that its
-- user was told about; all others stay beside its own.

-- Written with workout_logs: the completedAt of the workouts that they replace. Means nothing when read.
alter table public.fitness_day_statuses add column replaces text[];

create function private.keep_other_workouts() returns trigger
language plpgsql set search_path = '' as $$
declare
  others jsonb;
begin
  select jsonb_agg(log order by place) into others
  from jsonb_array_elements(
    case jsonb_typeof(old.workout_logs) when 'array' then old.workout_logs else '[]' end
  ) with ordinality as stored (log, place)
  where coalesce(log ->> 'completedAt' <> all (new.replaces), true)
    -- The same workout, sent twice.
    and not new.workout_logs @> jsonb_build_array(
      jsonb_build_object('completedAt', log -> 'completedAt')
    );
  if others is not null then
    new.workout_logs := others || new.workout_logs;
    new.progress := greatest(old.progress, new.progress);
  end if;
  new.replaces := null;
  return new;
end $$;

create trigger keep_other_workouts before update on public.fitness_day_statuses
  for each row when (
    new.workout_logs is distinct from old.workout_logs or new.replaces is not null
  )
  execute function private.keep_other_workouts();
