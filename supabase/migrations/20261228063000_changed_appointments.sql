-- An appointment of a series that is changed alone becomes an entry of its own, which says in whose place it
-- stands: {"series": its id, "day": "2026-03-12"}. The database takes that day out of the series in the same
-- statement, so neither half can be stored alone.
alter table public.calendar_events add column instead_of jsonb;

create function private.leave_series() returns trigger
language plpgsql set search_path = '' as $$
declare
  day constant text := new.instead_of ->> 'day';
begin
  update public.calendar_events
  set recurrence_exceptions = array_append(recurrence_exceptions, day)
  where id = (new.instead_of ->> 'series')::uuid and id <> new.id and user_id = new.user_id
    and not day = any (coalesce(recurrence_exceptions, '{}'));
  new.instead_of := null;
  return new;
end $$;

create trigger leave_series before insert or update on public.calendar_events
for each row when (new.instead_of is not null) execute function private.leave_series();
