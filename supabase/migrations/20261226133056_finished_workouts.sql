-- The dashboard's checklist writes a day's status without its logs, perhaps from a device that has
-- not heard of the workout yet. A day that was finished with logged sets stays finished.
create function private.keep_finished_workout() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.status := old.status;
  new.progress := old.progress;
  return new;
end $$;

create trigger keep_finished_workout before update on public.fitness_day_statuses
  for each row when (
    old.status in ('done', 'completed')
    and new.status not in ('done', 'completed')
    and old.workout_logs @> '[{}]'
    and new.workout_logs = old.workout_logs
  )
  execute function private.keep_finished_workout();
