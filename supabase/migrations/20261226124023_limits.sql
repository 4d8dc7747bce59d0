-- As before, but a count that is beyond its limit is left alone: each new version of the row made
-- the next one slower, so that one insert of many audit rows held the database for seconds.
create or replace function private.is_within_limit(asked text, most integer, period interval)
returns boolean language plpgsql security definer set search_path = '' as $$
declare
  counted integer;
begin
  if exists (
    select from private.request_counts
    where subject = asked and requests > most and since >= now() - least(period, interval '1 day')
  ) then
    return false;
  end if;
  delete from private.request_counts where since < now() - interval '1 day';
  insert into private.request_counts as stored (subject) values (asked)
  on conflict (subject) do update set
    requests = case when stored.since < now() - period then 1 else stored.requests + 1 end,
    since = case when stored.since < now() - period then now() else stored.since end
  returning requests into counted;
  return counted <= most;
end $$;

-- Blanks count for the length too, since they are stored.
create or replace function private.is_sendable(line text) returns boolean
language sql immutable set search_path = '' as $$
  select length(line) <= 1500 and btrim(line, E' \t\r\n') <> ''
    and not starts_with(btrim(line, E' \t\r\n'), 'SYSTEM_MSG::')
$$;

-- A restore calls these for every row. Their plans are kept, and one made while the table was small
-- reads the whole table each time, however large the restore has made it since.
alter function private.restored_account_id(uuid, uuid) set enable_seqscan = off;
alter function private.restored_transaction_id(uuid, uuid) set enable_seqscan = off;
