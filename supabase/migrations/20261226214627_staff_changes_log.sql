-- Whoever suspends, reactivates or renames another's account is recorded with that very change, as
-- for roles: a second request from the console may be lost.
create function private.record_staff_change() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.app_audit_logs (user_id, action, target_id)
  values ((select auth.uid()), tg_argv[0], new.id::text);
  return null;
end $$;
create trigger record_suspension after update of is_suspended on public.app_users
  for each row when (new.id <> auth.uid() and new.is_suspended and not old.is_suspended)
  execute function private.record_staff_change('suspend_user');
create trigger record_reactivation after update of is_suspended on public.app_users
  for each row when (new.id <> auth.uid() and old.is_suspended and not new.is_suspended)
  execute function private.record_staff_change('reactivate_user');
-- An unchanged name counts as well: the console stores it at the end of every save.
create trigger record_staff_save after update of full_name on public.app_users
  for each row when (new.id <> auth.uid())
  execute function private.record_staff_change('update_user_info');
