-- For whoever has lost the authenticator. Somebody else may know the password, which is enough without a
-- code: so it counts no more, and sessions that owe the code end. The mail for a forgotten password
-- leads to a new one.
create function private.remove_second_factor(address text) returns boolean
language plpgsql set search_path = '' as $$
declare
  account constant uuid := id from auth.users where lower(email) = lower(btrim(address));
begin
  delete from public.app_user_totp where user_id = account;
  if not found then
    return false;
  end if;
  update auth.users set updated_at = now(),
    encrypted_password = extensions.crypt(gen_random_uuid()::text, extensions.gen_salt('bf'))
  where id = account;
  delete from auth.sessions
  where user_id = account
    and id::text not in (select session_id from private.verified_sessions where user_id = account);
  return true;
end $$;
