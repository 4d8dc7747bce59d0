-- The client names new conversations and lines, so that one sent again after a lost answer is
-- recognised instead of stored twice.

grant insert (id) on public.support_chats, public.support_messages to authenticated;

drop function public.create_guest_ticket(text, text, text, text, text, text, text);
create function public.create_guest_ticket(
  p_subject text,
  p_category text,
  p_contact_email text,
  p_contact_name text,
  p_description text,
  p_guest_pin text,
  p_language text default 'es',
  p_ticket_id uuid default gen_random_uuid()
) returns uuid
language plpgsql security definer set search_path = '' as $$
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
  if exists (select from public.support_chats where id = p_ticket_id) then
    -- Null for a wrong PIN: an error would undo the count of failures.
    return (
      select p_ticket_id from private.open_guest_ticket(p_ticket_id::text, p_guest_pin)
      where refusal is null
    );
  end if;
  if not private.is_within_limit('ticket ' || private.caller_address(), 20, interval '1 hour') then
    raise exception 'Too many tickets, try again later.';
  end if;
  insert into public.support_chats (
    id, subject, type, category, contact_email, contact_name, description, language
  ) values (
    p_ticket_id,
    btrim(p_subject),
    'ticket',
    case when p_category in ('Bug', 'Facturacion', 'Sugerencia') then p_category else 'General' end,
    btrim(p_contact_email),
    btrim(p_contact_name),
    btrim(p_description),
    case when p_language = 'en' then 'en' else 'es' end
  );
  insert into private.pins (chat_id, hash) values (p_ticket_id, private.hash_pin(p_guest_pin));
  return p_ticket_id;
end $$;

drop function public.send_guest_message(text, text, text);
create function public.send_guest_message(
  p_ticket_id text, p_pin text, p_message text, p_message_id uuid default gen_random_uuid()
) returns jsonb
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
  select * into line from public.support_messages where id = p_message_id and chat_id = ticket.id;
  if found then
    return jsonb_build_object('ok', true, 'message', to_jsonb(line));
  end if;
  if ticket.status <> 'open' or ticket.claimed_by is null
    or private.is_sendable(p_message) is not true
  then
    return '{"ok": false}';
  end if;
  insert into public.support_messages (id, chat_id, message)
  values (p_message_id, ticket.id, btrim(p_message))
  returning * into line;
  return jsonb_build_object('ok', true, 'message', to_jsonb(line));
end $$;

revoke execute on function
  public.create_guest_ticket(text, text, text, text, text, text, text, uuid),
  public.send_guest_message(text, text, text, uuid)
from public;
grant execute on function
  public.create_guest_ticket(text, text, text, text, text, text, text, uuid),
  public.send_guest_message(text, text, text, uuid)
to anon, authenticated;
