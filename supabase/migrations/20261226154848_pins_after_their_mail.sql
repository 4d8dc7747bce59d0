-- A recovered PIN replaces the old one only once its mail has left: the API draws it, mails it and
-- then stores it. Before, a mail that was refused left its owner with a PIN that nobody knew.

drop function public.renew_admin_pin(uuid), public.renew_guest_pins(text);

-- For the mail to the staff member's own address; null when the last one is too recent.
create function public.draw_admin_pin(p_user_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    join public.app_users account on account.id = held.user_id
    where account.id = p_user_id and not account.is_suspended
      and role.name in ('admin', 'owner', 'support')
  ) then
    raise exception 'Only staff have a PIN.' using errcode = '42501';
  end if;
  if not private.is_within_limit('admin pin ' || p_user_id, 1, interval '5 minutes') then
    return null;
  end if;
  return private.random_pin('0123456789');
end $$;

create function public.store_admin_pin(p_user_id uuid, p_pin text) returns void
language sql security definer set search_path = '' as $$
  insert into private.pins (user_id, hash) values (p_user_id, private.hash_pin(p_pin))
  on conflict (user_id) do update set hash = excluded.hash, failures = 0, locked_until = null
$$;

-- One for each ticket of this address, newest first; none when the last ones are too recent.
create function public.draw_guest_pins(p_contact_email text)
returns table (ticket_id uuid, subject text, contact_name text, language text, pin text)
language plpgsql security definer set search_path = '' as $$
begin
  if private.is_within_limit(
    'guest pins ' || lower(btrim(p_contact_email)), 1, interval '10 minutes'
  ) then
    return query
    select chat.id, chat.subject, chat.contact_name, chat.language,
      private.random_pin('0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ')
    from public.support_chats chat
    where chat.user_id is null and lower(chat.contact_email) = lower(btrim(p_contact_email))
    order by chat.created_at desc;
  end if;
end $$;

create function public.store_guest_pin(p_ticket_id uuid, p_pin text) returns void
language sql security definer set search_path = '' as $$
  update private.pins set hash = private.hash_pin(p_pin), failures = 0, locked_until = null
  where chat_id = p_ticket_id
$$;

revoke execute on function
  public.draw_admin_pin(uuid), public.store_admin_pin(uuid, text),
  public.draw_guest_pins(text), public.store_guest_pin(uuid, text)
from public, anon, authenticated;
grant execute on function
  public.draw_admin_pin(uuid), public.store_admin_pin(uuid, text),
  public.draw_guest_pins(text), public.store_guest_pin(uuid, text)
to service_role;
