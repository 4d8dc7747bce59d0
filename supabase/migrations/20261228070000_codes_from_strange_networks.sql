-- A household can have hundreds of /64 networks, and tries in each of them would soon find a code.
create function private.household_of(address text) returns text
language sql immutable set search_path = '' as $$
  select case
    when address like '%:%' and address not like '%.%'
    then network(set_masklen(address::inet, 48))::text
    else address end
$$;

-- Whoever changes networks gets five codes in each. So the account has a limit of its own, but not where
-- one of its sessions is verified: there its owner gets in while somebody else is guessing.
create or replace function private.try_totp_code(code text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 5;
  most_elsewhere constant integer := 100;
  household constant text := private.household_of(private.caller_address());
  tries constant text := concat_ws(' ', 'totp', auth.uid(), household);
  tries_elsewhere text;
  factor public.app_user_totp;
  step bigint;
  remaining integer;
begin
  -- The lock lets codes that are sent at once be counted one after the other.
  select * into factor from public.app_user_totp where user_id = (select auth.uid()) for update;
  if not found then
    return jsonb_build_object('valid', false, 'locked', false, 'remaining', 0);
  elsif not exists (
    select from auth.sessions session
    join private.verified_sessions verified on verified.session_id = session.id::text
    where session.user_id = factor.user_id
      and coalesce(private.household_of(host(session.ip)), '') = household
  ) then
    -- A new factor begins with a new count.
    tries_elsewhere :=
      concat_ws(' ', 'totp elsewhere', factor.user_id, extract(epoch from factor.created_at));
  end if;

  if not private.is_within_limit(tries, most, interval '15 minutes')
    or tries_elsewhere is not null
      and not private.is_within_limit(tries_elsewhere, most_elsewhere, interval '1 day')
  then
    return jsonb_build_object('valid', false, 'locked', true, 'remaining', 0);
  end if;

  step := private.find_totp_step(factor.secret, code);
  if step > factor.last_step then
    update public.app_user_totp set last_step = step where user_id = factor.user_id;
    delete from private.request_counts where subject = tries;
    return jsonb_build_object('valid', true, 'locked', false, 'remaining', most);
  end if;

  select min(case subject when tries then most else most_elsewhere end - requests) into remaining
  from private.request_counts where subject in (tries, tries_elsewhere);
  return jsonb_build_object('valid', false, 'locked', remaining = 0, 'remaining', remaining);
end $$;
