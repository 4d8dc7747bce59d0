-- Whoever had the old password or address may have asked for a link that signs in.
create function private.end_mailed_links() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.one_time_tokens where user_id = new.id;
  return new;
end $$;
create trigger end_mailed_links after update of email, encrypted_password on auth.users
  for each row when (
    old.email is distinct from new.email
    or old.encrypted_password is distinct from new.encrypted_password
  )
  execute function private.end_mailed_links();

-- Whoever sets an account's address can recover the account, so the record isn't left to the client.
create or replace function public.admin_update_user_email(target_user_id uuid, new_email text)
returns void
language plpgsql security definer set search_path = '' as $$
declare
  address text := lower(btrim(new_email));
  former text;
begin
  if not private.may_manage(target_user_id) then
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
  -- The actor's address too: the row loses its user when that account is deleted.
  insert into public.app_audit_logs (user_id, action, target_id, details)
  select id, 'update_user_email', target_user_id::text,
    jsonb_build_object('old_email', former, 'new_email', address, 'changed_by', email)
  from public.app_users where id = (select auth.uid());
end $$;
select private.protect_function('public.admin_update_user_email(uuid, text)');

-- An account's name and roles are as far out of reach as its address.
create policy "only accounts within reach" on public.app_users as restrictive
  for update to authenticated using (true)
  with check (id = (select auth.uid()) or private.may_manage(id));
alter policy "grant" on public.app_user_roles
  with check (private.may_grant(role_id) and private.may_manage(user_id));
alter policy "withdraw" on public.app_user_roles
  using (private.may_grant(role_id) and private.may_manage(user_id));
