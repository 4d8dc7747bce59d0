-- A minute at an unlocked device must not be enough to shut the account's owner out with a second
-- factor of one's own.

-- Whether the caller has given the password, or followed a mailed link, within ten minutes. A
-- refreshed token keeps these times.
create function private.has_signed_in_lately() returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from jsonb_array_elements(auth.jwt() -> 'amr') as entry
    where entry ->> 'method' in (
        'password', 'otp', 'magiclink', 'recovery', 'invite', 'email/signup', 'email_change'
      )
      and to_timestamp((entry ->> 'timestamp')::bigint) > now() - interval '10 minutes'
  )
$$;

create or replace function public.enable_totp(p_secret text, p_code text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me constant uuid := auth.uid();
  -- 32 letters and what they may be grouped with. Decoding goes through the whole text for each.
  key bytea := case when length(p_secret) < 100 then private.decode_base32(p_secret) end;
  step bigint := private.find_totp_step(key, p_code);
begin
  if not private.has_signed_in_lately() then
    raise exception 'Sign in with your password again: the last time was over ten minutes ago.'
      using errcode = '28000';
  elsif length(key) is distinct from 20 or step is null then
    raise exception 'The code does not belong to this secret.' using errcode = '22023';
  end if;
  -- A factor that is on already makes this fail: its key is the user's id.
  insert into public.app_user_totp (user_id, secret, last_step) values (me, key, step);
  -- What passed a former factor, which may have been somebody else's, doesn't pass this one.
  delete from private.verified_sessions where user_id = me;
  delete from private.trusted_devices where user_id = me;
  perform private.mark_session_verified();
end $$;
select private.protect_function('public.enable_totp(text, text)');
