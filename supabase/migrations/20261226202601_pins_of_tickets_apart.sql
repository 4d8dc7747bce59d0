-- A ticket can carry the id of an account, since visitors' devices name their tickets. So each PIN is
-- looked for under what it belongs to, never under either.

drop function private.try_pin(uuid, text);

-- Takes the id of a ticket or that of an account; the other is null.
-- Counts failures, so its callers must answer a refusal instead of raising an error, which would
-- undo the count.
create function private.try_pin(ticket uuid, account uuid, pin text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 5;
  stored private.pins;
begin
  select * into stored from private.pins where chat_id = ticket or user_id = account for update;
  if not found then
    return '{"found": false, "valid": false, "locked": false, "remaining": 0}';
  elsif stored.locked_until > now() then
    return '{"found": true, "valid": false, "locked": true, "remaining": 0}';
  end if;

  if stored.hash = extensions.crypt(coalesce(pin, ''), stored.hash) then
    update private.pins set failures = 0, locked_until = null
    where (chat_id = ticket or user_id = account) and (failures > 0 or locked_until is not null);
    return jsonb_build_object('found', true, 'valid', true, 'locked', false, 'remaining', most);
  end if;

  stored.failures := stored.failures + 1;
  update private.pins set
    failures = stored.failures % most,
    locked_until = case when stored.failures = most then now() + interval '15 minutes' end
  where chat_id = ticket or user_id = account;
  return jsonb_build_object(
    'found', true, 'valid', false,
    'locked', stored.failures = most, 'remaining', most - stored.failures
  );
end $$;

-- The ticket for the right PIN, else the refusal to answer with.
create or replace function private.open_guest_ticket(
  asked_id text, pin text, out ticket public.support_chats, out refusal jsonb
)
language plpgsql security definer set search_path = '' as $$
declare
  answer jsonb;
begin
  refusal := '{"ok": false}';
  if btrim(asked_id) !~* '^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$' then
    return;
  end if;
  select * into ticket from public.support_chats
  where id = btrim(asked_id)::uuid and user_id is null;
  if not found then
    return;
  end if;
  answer := private.try_pin(ticket.id, null, pin);
  if (answer ->> 'valid')::boolean then
    refusal := null;
  elsif (answer ->> 'locked')::boolean then
    refusal := jsonb_build_object('ok', false, 'locked', true, 'error', case ticket.language
      when 'en' then 'Too many failed attempts. Try again in 15 minutes.'
      else 'Demasiados intentos fallidos. Intenta de nuevo en 15 minutos.'
    end);
  end if;
end $$;

create or replace function public.verify_admin_pin(p_pin text) returns jsonb
language sql security definer set search_path = '' as $$
  select private.try_pin(null, (select auth.uid()), p_pin)
$$;

create or replace function public.change_admin_pin(p_old_pin text, p_new_pin text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  answer jsonb;
begin
  perform private.check_new_admin_pin(p_new_pin);
  answer := private.try_pin(null, (select auth.uid()), p_old_pin);
  if (answer ->> 'valid')::boolean then
    update private.pins set hash = private.hash_pin(p_new_pin) where user_id = (select auth.uid());
  end if;
  return answer;
end $$;

select private.protect_function('public.verify_admin_pin(text)'),
  private.protect_function('public.change_admin_pin(text, text)');
