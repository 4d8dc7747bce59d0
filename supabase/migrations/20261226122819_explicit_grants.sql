-- New hosted projects grant nothing by default, older ones and older data folders everything.
-- From here on all behave alike: a role has what a migration gives it.
alter default privileges in schema public revoke all on tables from anon, authenticated, service_role;
alter default privileges in schema public revoke all on sequences from anon, authenticated, service_role;
alter default privileges in schema public revoke all on functions from anon, authenticated, service_role;

grant select, insert, update, delete on all tables in schema public to service_role;
grant execute on all functions in schema public to service_role;

-- As before, and opens the table to the server's own role.
create or replace function private.protect(target regclass, suspended_too boolean default false)
returns void language plpgsql set search_path = '' as $$
begin
  execute format('alter table %s enable row level security', target);
  execute format('revoke all on %s from anon, authenticated', target);
  execute format('grant select, insert, update, delete on %s to service_role', target);
  if not suspended_too then
    execute format(
      'create policy "not suspended" on %s as restrictive for all to authenticated
       using ((select private.is_active()))', target);
  end if;
  if exists (
    select from pg_catalog.pg_attribute
    where attrelid = target and attname = 'updated_at' and not attisdropped
  ) then
    execute format(
      'create trigger touch_updated_at before update on %s
       for each row execute function private.touch_updated_at()', target);
  end if;
end $$;
