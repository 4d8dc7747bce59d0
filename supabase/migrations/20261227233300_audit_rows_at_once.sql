-- Pages write one row at a time here, and don't wait for it. A request of thousands held the database
-- for seconds, because each row beyond the limit was looked at before it was left out: now the first
-- of them ends the request. What functions record must not undo the work that it tells of.
create or replace function private.limit_audit_logs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if private.is_staff() or private.is_within_limit(
    'audit ' || coalesce((select auth.uid())::text, private.caller_address()), 30, interval '1 minute'
  ) then
    return new;
  end if;
  if new.action = 'download_click' then
    raise exception 'Too many entries.' using errcode = '54000';
  end if;
  return null;
end $$;
