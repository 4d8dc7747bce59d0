-- One-time codes from an authenticator application (RFC 6238: SHA-1, 30 seconds, 6 digits).

create table public.app_user_totp (
  user_id uuid primary key references auth.users on delete cascade,
  secret bytea not null,
  -- Of the last accepted code: none is taken twice.
  last_step bigint not null,
  failures integer not null default 0,
  locked_until timestamptz,
  created_at timestamptz not null default now()
);
select private.protect('public.app_user_totp', suspended_too => true);
-- A session that was opened with the password alone must not read the secret.
grant select (user_id) on public.app_user_totp to authenticated;
create policy "own row" on public.app_user_totp for select to authenticated
  using (user_id = (select auth.uid()));

create table private.verified_sessions (
  session_id text primary key,
  user_id uuid not null references auth.users on delete cascade
);
create index on private.verified_sessions (user_id);

create table private.trusted_devices (
  token_hash bytea primary key,
  user_id uuid not null references auth.users on delete cascade,
  device_name text,
  expires_at timestamptz not null
);
create index on private.trusted_devices (user_id);

create function private.decode_base32(encoded text) returns bytea
language plpgsql immutable set search_path = '' as $$
declare
  digit text;
  bits text := '';
  decoded bytea := '';
begin
  foreach digit in array regexp_split_to_array(regexp_replace(upper(encoded), '[^A-Z2-7]', '', 'g'), '')
  loop
    bits := bits || (strpos('ABCDEFGHIJKLMNOPQRSTUVWXYZ234567', digit) - 1)::bit(5)::text;
  end loop;
  for start in 0 .. length(bits) / 8 - 1 loop
    decoded := decoded || decode(lpad(to_hex(substr(bits, start * 8 + 1, 8)::bit(8)::integer), 2, '0'), 'hex');
  end loop;
  return decoded;
end $$;

create function private.totp_code(secret bytea, step bigint) returns text
language plpgsql immutable set search_path = '' as $$
declare
  digest bytea := extensions.hmac(int8send(step), secret, 'sha1');
  start integer := get_byte(digest, 19) & 15;
  number integer :=
    ((get_byte(digest, start) & 127) << 24) | (get_byte(digest, start + 1) << 16)
    | (get_byte(digest, start + 2) << 8) | get_byte(digest, start + 3);
begin
  return lpad((number % 1000000)::text, 6, '0');
end $$;

-- The time step whose code this is, one step either side of the present one; null for a wrong code.
create function private.find_totp_step(secret bytea, code text) returns bigint
language sql stable set search_path = '' as $$
  select step
  from (select floor(extract(epoch from now()) / 30)::bigint as present) clock,
    generate_series(present - 1, present + 1) as step
  where private.totp_code(secret, step) = regexp_replace(code, '\s', '', 'g')
  order by step limit 1
$$;

create function private.mark_session_verified() returns void
language sql security definer set search_path = '' as $$
  delete from private.verified_sessions mark
  where user_id = (select auth.uid())
    and not exists (select from auth.sessions where id::text = mark.session_id);
  insert into private.verified_sessions (session_id, user_id)
  select auth.jwt() ->> 'session_id', auth.uid() where auth.jwt() ->> 'session_id' is not null
  on conflict do nothing
$$;

-- Counts failures, so its callers must not raise an error after a wrong code: that would undo the
-- count, and with it the lock.
create function private.try_totp_code(code text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 5;
  factor public.app_user_totp;
  step bigint;
begin
  select * into factor from public.app_user_totp where user_id = (select auth.uid()) for update;
  if not found then
    return jsonb_build_object('valid', false, 'locked', false, 'remaining', 0);
  elsif factor.locked_until > now() then
    return jsonb_build_object('valid', false, 'locked', true, 'remaining', 0);
  end if;

  step := private.find_totp_step(factor.secret, code);
  if step > factor.last_step then
    update public.app_user_totp set last_step = step, failures = 0, locked_until = null
    where user_id = factor.user_id;
    return jsonb_build_object('valid', true, 'locked', false, 'remaining', most);
  end if;

  factor.failures := factor.failures + 1;
  update public.app_user_totp set
    failures = factor.failures % most,
    locked_until = case when factor.failures = most then now() + interval '15 minutes' end
  where user_id = factor.user_id;
  return jsonb_build_object(
    'valid', false, 'locked', factor.failures = most, 'remaining', most - factor.failures
  );
end $$;

create function public.verify_totp_challenge(p_user_id uuid, p_code text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  answer jsonb;
begin
  if p_user_id is distinct from (select auth.uid()) then
    raise exception 'This belongs to another account.' using errcode = '42501';
  end if;
  answer := private.try_totp_code(p_code);
  if (answer ->> 'valid')::boolean then
    perform private.mark_session_verified();
  end if;
  return answer;
end $$;

create function public.totp_session_verified() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from private.verified_sessions
    where session_id = (select auth.jwt() ->> 'session_id') and user_id = (select auth.uid())
  )
$$;

create function public.trust_device(p_device_name text default null, p_expires_days integer default 30)
returns text
language plpgsql security definer set search_path = '' as $$
declare
  token text := encode(extensions.gen_random_bytes(32), 'hex');
begin
  if not public.totp_session_verified() then
    raise exception 'Enter a code first.' using errcode = '42501';
  end if;
  delete from private.trusted_devices where expires_at < now();
  insert into private.trusted_devices (token_hash, user_id, device_name, expires_at)
  values (
    extensions.digest(token, 'sha256'),
    (select auth.uid()),
    left(p_device_name, 100),
    now() + least(greatest(coalesce(p_expires_days, 30), 1), 90) * interval '1 day'
  );
  return token;
end $$;

create function public.is_device_trusted(p_token text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from private.trusted_devices
    where token_hash = extensions.digest(p_token, 'sha256')
      and user_id = (select auth.uid()) and expires_at > now()
  )
$$;

create function public.revoke_all_trusted_devices() returns void
language sql security definer set search_path = '' as $$
  delete from private.trusted_devices where user_id = (select auth.uid())
$$;

create function public.enable_totp(p_secret text, p_code text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  key bytea := private.decode_base32(p_secret);
  step bigint := private.find_totp_step(key, p_code);
begin
  if length(key) is distinct from 20 or step is null then
    raise exception 'The code does not belong to this secret.' using errcode = '22023';
  end if;
  -- A factor that is on already makes this fail: its key is the user's id.
  insert into public.app_user_totp (user_id, secret, last_step)
  values ((select auth.uid()), key, step);
  perform private.mark_session_verified();
end $$;

create function public.disable_totp(p_code text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  answer jsonb := private.try_totp_code(p_code);
begin
  if not (answer ->> 'valid')::boolean then
    -- Refuses without an exception, which would undo the count of failures.
    perform set_config('response.status', '400', true);
    return answer || '{"message": "The code is wrong."}';
  end if;
  delete from public.app_user_totp where user_id = (select auth.uid());
  delete from private.verified_sessions where user_id = (select auth.uid());
  delete from private.trusted_devices where user_id = (select auth.uid());
  return null;
end $$;

revoke execute on function
  public.verify_totp_challenge(uuid, text), public.totp_session_verified(),
  public.trust_device(text, integer), public.is_device_trusted(text),
  public.revoke_all_trusted_devices(), public.enable_totp(text, text), public.disable_totp(text)
from public, anon;
grant execute on function
  public.verify_totp_challenge(uuid, text), public.totp_session_verified(),
  public.trust_device(text, integer), public.is_device_trusted(text),
  public.revoke_all_trusted_devices(), public.enable_totp(text, text), public.disable_totp(text)
to authenticated;
