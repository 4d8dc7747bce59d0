-- A workout can be finished without logged sets, so the row says who wrote it. The checklist may
-- take back its own "done", never a workout's.
alter table public.fitness_day_statuses add column by_checklist boolean not null default false;

create or replace function private.keep_finished_workout() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.status := old.status;
  new.progress := old.progress;
  new.by_checklist := false;
  return new;
end $$;

create or replace trigger keep_finished_workout before update on public.fitness_day_statuses
  for each row when (
    old.status in ('done', 'completed') and not old.by_checklist
    and (new.by_checklist or new.status not in ('done', 'completed'))
  )
  execute function private.keep_finished_workout();
