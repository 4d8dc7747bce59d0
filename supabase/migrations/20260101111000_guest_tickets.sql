-- Tickets of visitors, who open them with a PIN instead of an account.

-- PINs of visitors' tickets and of the staff; six characters, so guessing must end soon.
create table private.pins (
  chat_id uuid unique references public.support_chats on delete cascade,
  user_id uuid unique references public.app_users on delete cascade,
  hash text not null,
  failures integer not null default 0,
  locked_until timestamptz,
  check (num_nonnulls(chat_id, user_id) = 1)
);

create function private.hash_pin(pin text) returns text
language sql volatile set search_path = '' as $$
  select extensions.crypt(pin, extensions.gen_salt('bf', 8))
$$;

create function private.random_pin(alphabet text) returns text
language plpgsql volatile set search_path = '' as $$
declare
  size integer := length(alphabet);
  draw integer;
  pin text := '';
begin
  while length(pin) < 6 loop
    draw := get_byte(extensions.gen_random_bytes(1), 0);
    -- The bytes left over would favour the first characters.
    if draw < 256 - 256 % size then
      pin := pin || substr(alphabet, draw % size + 1, 1);
    end if;
  end loop;
  return pin;
end $$;

-- Counts failures, so its callers must answer a refusal instead of raising an error, which would
-- undo the count.
create function private.try_pin(holder uuid, pin text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 5;
  stored private.pins;
begin
  select * into stored from private.pins where chat_id = holder or user_id = holder for update;
  if not found then
    return '{"found": false, "valid": false, "locked": false, "remaining": 0}';
  elsif stored.locked_until > now() then
    return '{"found": true, "valid": false, "locked": true, "remaining": 0}';
  end if;

  if stored.hash = extensions.crypt(coalesce(pin, ''), stored.hash) then
    update private.pins set failures = 0, locked_until = null
    where (chat_id = holder or user_id = holder) and (failures > 0 or locked_until is not null);
    return jsonb_build_object('found', true, 'valid', true, 'locked', false, 'remaining', most);
  end if;

  stored.failures := stored.failures + 1;
  update private.pins set
    failures = stored.failures % most,
    locked_until = case when stored.failures = most then now() + interval '15 minutes' end
  where chat_id = holder or user_id = holder;
  return jsonb_build_object(
    'found', true, 'valid', false,
    'locked', stored.failures = most, 'remaining', most - stored.failures
  );
end $$;

create function public.create_guest_ticket(
  p_subject text,
  p_category text,
  p_contact_email text,
  p_contact_name text,
  p_description text,
  p_guest_pin text,
  p_language text default 'es'
) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  ticket uuid;
begin
  if p_guest_pin !~ '^[0-9A-Z]{6}$'
    or btrim(p_contact_email) !~ '^[^@\s]+@[^@\s]+$' or length(p_contact_email) > 254
    or length(btrim(p_subject)) not between 1 and 100
    or length(btrim(p_contact_name)) not between 1 and 200
    or length(btrim(p_description)) not between 1 and 10000
    or num_nulls(p_guest_pin, p_contact_email, p_subject, p_contact_name, p_description) > 0
  then
    raise exception 'The ticket is incomplete.' using errcode = '22023';
  end if;
  if not private.is_within_limit('ticket ' || private.caller_address(), 20, interval '1 hour') then
    raise exception 'Too many tickets, try again later.';
  end if;
  insert into public.support_chats (
    subject, type, category, contact_email, contact_name, description, language
  ) values (
    btrim(p_subject),
    'ticket',
    case when p_category in ('Bug', 'Facturacion', 'Sugerencia') then p_category else 'General' end,
    btrim(p_contact_email),
    btrim(p_contact_name),
    btrim(p_description),
    case when p_language = 'en' then 'en' else 'es' end
  ) returning id into ticket;
  insert into private.pins (chat_id, hash) values (ticket, private.hash_pin(p_guest_pin));
  return ticket;
end $$;

-- The ticket for the right PIN, else the refusal to answer with.
create function private.open_guest_ticket(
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
  answer := private.try_pin(ticket.id, pin);
  if (answer ->> 'valid')::boolean then
    refusal := null;
  elsif (answer ->> 'locked')::boolean then
    refusal := jsonb_build_object('ok', false, 'locked', true, 'error', case ticket.language
      when 'en' then 'Too many failed attempts. Try again in 15 minutes.'
      else 'Demasiados intentos fallidos. Intenta de nuevo en 15 minutos.'
    end);
  end if;
end $$;

create function public.get_guest_ticket_data(p_ticket_id text, p_pin text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  opened record;
  ticket public.support_chats;
begin
  select * into opened from private.open_guest_ticket(p_ticket_id, p_pin);
  if opened.refusal is not null then
    return opened.refusal;
  end if;
  ticket := opened.ticket;
  return jsonb_build_object(
    'ok', true,
    'ticket', jsonb_build_object(
      'id', ticket.id, 'subject', ticket.subject, 'status', ticket.status,
      'category', ticket.category, 'description', ticket.description, 'claimed_by', ticket.claimed_by
    ),
    'messages', coalesce((
      select jsonb_agg(jsonb_build_object(
        'id', line.id,
        -- A line without a sender reads as the visitor's own.
        'sender_id', case when line.is_staff then coalesce(line.sender_id, line.id) end,
        'message', line.message,
        'created_at', line.created_at
      ) order by line.created_at)
      from public.support_messages line where line.chat_id = ticket.id
    ), '[]')
  );
end $$;

create function public.send_guest_message(p_ticket_id text, p_pin text, p_message text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  opened record;
  ticket public.support_chats;
  line public.support_messages;
begin
  select * into opened from private.open_guest_ticket(p_ticket_id, p_pin);
  if opened.refusal is not null then
    return opened.refusal;
  end if;
  ticket := opened.ticket;
  if ticket.status <> 'open' or ticket.claimed_by is null
    or private.is_sendable(p_message) is not true
  then
    return '{"ok": false}';
  end if;
  insert into public.support_messages (chat_id, message) values (ticket.id, btrim(p_message))
  returning * into line;
  return jsonb_build_object('ok', true, 'message', to_jsonb(line));
end $$;

-- For the mail to the address itself, once in ten minutes: new PINs lock out whoever has the old.
create function public.renew_guest_pins(p_contact_email text)
returns table (ticket_id uuid, subject text, contact_name text, language text, pin text)
language plpgsql security definer set search_path = '' as $$
#variable_conflict use_column
begin
  if not private.is_within_limit(
    'guest pins ' || lower(btrim(p_contact_email)), 1, interval '10 minutes'
  ) then
    return;
  end if;
  for ticket_id, subject, contact_name, language in
    select chat.id, chat.subject, chat.contact_name, chat.language
    from public.support_chats chat
    where chat.user_id is null and lower(chat.contact_email) = lower(btrim(p_contact_email))
    order by chat.created_at desc
  loop
    pin := private.random_pin('0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ');
    update private.pins set hash = private.hash_pin(pin), failures = 0, locked_until = null
    where chat_id = ticket_id;
    return next;
  end loop;
end $$;

revoke execute on function
  public.create_guest_ticket(text, text, text, text, text, text, text),
  public.get_guest_ticket_data(text, text),
  public.send_guest_message(text, text, text),
  public.renew_guest_pins(text)
from public, anon, authenticated;
grant execute on function
  public.create_guest_ticket(text, text, text, text, text, text, text),
  public.get_guest_ticket_data(text, text),
  public.send_guest_message(text, text, text)
to anon, authenticated;
grant execute on function public.renew_guest_pins(text) to service_role;
