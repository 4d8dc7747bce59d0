-- A suspended account's writes found no row, or were refused for good, so its devices threw their queued changes
-- away. Now they wait, as those of a session that owes its code.
create or replace function private.need_session_to_write() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform private.need_session();
  if not private.is_active() and exists (
    select from pg_catalog.pg_policy where polrelid = tg_relid and polname = 'not suspended'
  ) then
    raise exception 'The account is suspended.' using errcode = 'PT401', hint = 'account_suspended';
  end if;
  return null;
end $$;
