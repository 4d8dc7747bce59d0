-- An address that staff correct ends the account's sessions.
create or replace function public.admin_update_user_email(target_user_id uuid, new_email text)
returns void
language plpgsql security definer set search_path = '' as $$
declare
  address text := lower(btrim(new_email));
  former text;
begin
  if exists (
    select from public.app_user_roles held join public.app_roles role on role.id = held.role_id
    where held.user_id = target_user_id and role.name in ('owner', 'admin', 'support')
  ) then
    raise exception 'Staff change their own address in their profile.' using errcode = '42501';
  elsif not private.may_manage(target_user_id) then
    raise exception 'This account is out of your reach.' using errcode = '42501';
  elsif address is null or address !~ '^[^@\s]+@[^@\s]+$' then
    raise exception 'This is no e-mail address.' using errcode = '22023';
  elsif exists (select from auth.users where lower(email) = address and id <> target_user_id) then
    raise exception 'The address belongs to another account.' using errcode = '23505';
  end if;
  select email into former from auth.users where id = target_user_id for update;
  if not found then
    raise exception 'There is no such account.' using errcode = 'P0002';
  end if;
  update auth.users set email = address, updated_at = now() where id = target_user_id;
  update auth.identities
  set identity_data = identity_data || jsonb_build_object('email', address), updated_at = now()
  where user_id = target_user_id and provider = 'email';
  -- Whoever had confirmed the former address may be a stranger.
  delete from auth.sessions where user_id = target_user_id;
  -- The actor's address too: the row loses its user when that account is deleted.
  insert into public.app_audit_logs (user_id, action, target_id, details)
  select id, 'update_user_email', target_user_id::text,
    jsonb_build_object('old_email', former, 'new_email', address, 'changed_by', email)
  from public.app_users where id = (select auth.uid());
end $$;
select private.protect_function('public.admin_update_user_email(uuid, text)');
