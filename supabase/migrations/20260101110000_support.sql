-- Conversations with the staff: live chats and tickets of accounts, tickets of visitors.

create table public.support_chats (
  id uuid primary key default gen_random_uuid(),
  -- Null for a visitor's ticket.
  user_id uuid references public.app_users on delete cascade,
  subject text not null,
  status text not null default 'open' check (status in ('open', 'closed')),
  type text check (type in ('chat', 'ticket', '')),
  category text,
  description text,
  contact_name text,
  contact_email text,
  language text default 'es',
  claimed_by uuid references public.app_users on delete set null,
  rating smallint check (rating between 1 and 5),
  rating_feedback text,
  unread_user_count integer not null default 0,
  unread_admin_count integer not null default 0,
  last_message_preview text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index on public.support_chats (user_id, updated_at desc);
create index on public.support_chats (updated_at desc);
create index on public.support_chats (claimed_by);
create index on public.support_chats (lower(contact_email));
select private.protect('public.support_chats');
-- Only activity moves a conversation: setting a counter back would reorder the lists and put off
-- the automatic close.
drop trigger touch_updated_at on public.support_chats;

grant select on public.support_chats to authenticated;
grant insert (
  user_id, subject, status, type, category, description, contact_name, contact_email, language
) on public.support_chats to authenticated;
grant update (
  status, claimed_by, rating, rating_feedback, unread_user_count, unread_admin_count, updated_at
) on public.support_chats to authenticated;
create policy "holder and staff read" on public.support_chats for select to authenticated
  using (user_id = (select auth.uid()) or (select private.is_staff()));
create policy "open own" on public.support_chats for insert to authenticated
  with check (user_id = (select auth.uid()) and status = 'open');
create policy "holder and staff change" on public.support_chats for update to authenticated
  using (user_id = (select auth.uid()) or (select private.is_staff()));

create function private.guard_chat() returns trigger
language plpgsql set search_path = '' as $$
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if new.updated_at <> old.updated_at then
    new.updated_at := now(); -- Devices send clocks of their own.
  end if;
  if old.status = 'closed' and new.status <> 'closed' then
    raise exception 'A closed conversation stays closed.' using errcode = '42501';
  end if;
  if new.claimed_by is distinct from old.claimed_by and (
    old.claimed_by is not null or new.claimed_by <> (select auth.uid()) or not private.is_staff()
  ) then
    raise exception 'Somebody else has this conversation.' using errcode = '42501';
  end if;
  if not private.is_staff() and (
    new.unread_admin_count <> old.unread_admin_count
    or new.unread_user_count not in (0, old.unread_user_count)
  ) then
    raise exception 'This belongs to the staff.' using errcode = '42501';
  end if;
  if new.user_id is distinct from (select auth.uid())
    and (new.rating, new.rating_feedback) is distinct from (old.rating, old.rating_feedback)
  then
    raise exception 'Only the holder rates a conversation.' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger guard_chat before update on public.support_chats
  for each row execute function private.guard_chat();

-- The client recognises "3 chats abiertos" in the message.
create function private.limit_open_chats() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  holder text := coalesce(new.user_id::text, lower(new.contact_email));
begin
  -- Two at the same moment would not see each other.
  perform pg_advisory_xact_lock(hashtextextended(holder, 0));
  if 3 <= (
    select count(*) from public.support_chats
    where status = 'open'
      and (type is not distinct from 'ticket') = (new.type is not distinct from 'ticket')
      and (user_id = new.user_id
        or new.user_id is null and user_id is null and lower(contact_email) = holder)
  ) then
    raise exception 'Solo puedes tener 3 chats abiertos a la vez.';
  end if;
  return new;
end $$;
create trigger limit_open_chats before insert on public.support_chats
  for each row execute function private.limit_open_chats();

create table public.support_messages (
  id uuid primary key default gen_random_uuid(),
  chat_id uuid not null references public.support_chats on delete cascade,
  -- Null for a visitor's line, and when the author's account is gone.
  sender_id uuid references public.app_users on delete set null,
  -- Tells the lines of former staff from those of visitors.
  is_staff boolean not null default false,
  message text not null,
  created_at timestamptz not null default clock_timestamp()
);
create index on public.support_messages (chat_id, created_at);
create index on public.support_messages (sender_id);
select private.protect('public.support_messages');
grant select, insert (chat_id, sender_id, message) on public.support_messages to authenticated;
create policy "holder and staff read" on public.support_messages for select to authenticated
  using ((select private.is_staff()) or exists (
    select from public.support_chats chat
    where chat.id = chat_id and chat.user_id = (select auth.uid())
  ));

-- Notices of the staff begin with a prefix that nobody else may write.
create function private.is_sendable(line text) returns boolean
language sql immutable set search_path = '' as $$
  select length(btrim(line, E' \t\r\n')) between 1 and 1500
    and not starts_with(btrim(line, E' \t\r\n'), 'SYSTEM_MSG::')
$$;
grant execute on function private.is_sendable(text) to authenticated;

create policy "holder and staff write" on public.support_messages for insert to authenticated
  with check (sender_id = (select auth.uid()) and (
    (select private.is_staff()) or private.is_sendable(message) and exists (
      select from public.support_chats chat
      where chat.id = chat_id and chat.user_id = (select auth.uid()) and chat.status = 'open'
        and (chat.type is distinct from 'ticket' or chat.claimed_by is not null)
    )
  ));

-- The client recognises "rápido" in the message.
create function private.limit_message_rate() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.is_staff := new.sender_id is not null and new.sender_id is distinct from
    (select user_id from public.support_chats where id = new.chat_id);
  if not new.is_staff and not private.is_staff() and 5 <= (
    select count(*) from public.support_messages
    where chat_id = new.chat_id and not is_staff
      and created_at > clock_timestamp() - interval '10 seconds'
  ) then
    raise exception 'Estás escribiendo demasiado rápido.';
  end if;
  return new;
end $$;
create trigger limit_message_rate before insert on public.support_messages
  for each row execute function private.limit_message_rate();

create function private.count_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.support_chats set
    last_message_preview = new.message,
    unread_user_count = unread_user_count + new.is_staff::integer,
    unread_admin_count = unread_admin_count + (not new.is_staff)::integer,
    -- Whoever has an account says so itself after each line.
    updated_at = case when new.sender_id is null then now() else updated_at end
  where id = new.chat_id;
  return null;
end $$;
create trigger count_message after insert on public.support_messages
  for each row execute function private.count_message();

create policy "staff who answered me" on public.app_users for select to authenticated
  using (exists (
    select from public.support_messages line
    join public.support_chats chat on chat.id = line.chat_id
    where line.sender_id = app_users.id and chat.user_id = (select auth.uid())
  ));

select private.publish_changes('public.support_chats', 'public.support_messages');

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
