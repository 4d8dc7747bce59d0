-- A user's first calendar has the user's own id, so that two devices can't make two of them. Nobody else
-- may take that id.
create function private.keep_id_of_first_calendar() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from auth.users where id = new.id) then
    raise exception 'This id is kept for another user.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger keep_id_of_first before insert or update of id on public.calendars
  for each row when (new.id <> new.user_id) execute function private.keep_id_of_first_calendar();
