-- A save in the console takes several steps, and one after this may fail: whoever gives or takes a
-- role is recorded with that very change.
create function private.record_role_change() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  link record := case tg_op when 'INSERT' then new else old end;
begin
  -- The roles of a deleted account go with it.
  insert into public.app_audit_logs (user_id, action, target_id, details)
  select
    (select auth.uid()),
    case tg_op when 'INSERT' then 'add_user_role' else 'delete_user_role' end,
    account.id::text,
    jsonb_build_object('role', role.name)
  from public.app_users account, public.app_roles role
  where account.id = link.user_id and role.id = link.role_id and (select auth.uid()) is not null;
  return null;
end $$;
create trigger record_role_change after insert or delete on public.app_user_roles
  for each row execute function private.record_role_change();

-- What the log keeps of a deleted account must not lead to it: neither its id nor its addresses.
create function private.without_addresses(details jsonb, variadic keys text[]) returns jsonb
language sql immutable set search_path = '' as $$
  select case jsonb_typeof(details) when 'object' then details - keys else details end
$$;

create index on public.app_audit_logs (target_id);

create function private.forget_in_audit_logs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.app_audit_logs
  set target_id = null, details = private.without_addresses(details, 'old_email', 'new_email')
  where target_id = old.id::text;
  update public.app_audit_logs
  set details = private.without_addresses(details, 'changed_by')
  where user_id = old.id;
  return old;
end $$;
create trigger forget_in_audit_logs before delete on public.app_users
  for each row execute function private.forget_in_audit_logs();

update public.app_audit_logs log
set target_id = null, details = private.without_addresses(details, 'old_email', 'new_email')
where action in (
    'update_user_email', 'update_user_info', 'suspend_user', 'reactivate_user', 'reset_password_requested'
  )
  and not exists (select from public.app_users where id::text = log.target_id);
update public.app_audit_logs
set details = private.without_addresses(details, 'changed_by')
where action = 'update_user_email' and user_id is null;
