-- Wrong codes lock the network that they come from, whatever session they are sent in: counted for the
-- account alone, anybody with the password could keep its owner out.
create or replace function private.try_totp_code(code text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 5;
  address constant text := private.caller_address();
  tries constant text := concat_ws(' ', 'totp', auth.uid(), case
    -- A household can have hundreds of /64 networks, and tries in each of them would soon find a code.
    when address like '%/64' then network(set_masklen(address::inet, 48))::text
    else address end);
  factor public.app_user_totp;
  step bigint;
  failures integer;
begin
  select * into factor from public.app_user_totp where user_id = (select auth.uid()) for update;
  if not found then
    return jsonb_build_object('valid', false, 'locked', false, 'remaining', 0);
  elsif not private.is_within_limit(tries, most, interval '15 minutes') then
    return jsonb_build_object('valid', false, 'locked', true, 'remaining', 0);
  end if;

  step := private.find_totp_step(factor.secret, code);
  if step > factor.last_step then
    update public.app_user_totp set last_step = step where user_id = factor.user_id;
    delete from private.request_counts where subject = tries;
    return jsonb_build_object('valid', true, 'locked', false, 'remaining', most);
  end if;

  select requests into failures from private.request_counts where subject = tries;
  return jsonb_build_object(
    'valid', false, 'locked', failures = most, 'remaining', most - failures
  );
end $$;

alter table public.app_user_totp drop column failures, drop column locked_until;
