-- With the address of the ticket, because the one that was asked for may be another mailbox: lower()
-- also turns letters such as İ into plain ones. Under "C" it changes nothing but A to Z.
drop function public.draw_guest_pins(text);
create function public.draw_guest_pins(p_contact_email text)
returns table (
  ticket_id uuid, subject text, contact_email text, contact_name text, language text, pin text
)
language plpgsql security definer set search_path = '' as $$
declare
  asked text := lower(btrim(p_contact_email) collate "C");
begin
  if private.is_within_limit('guest pins ' || asked, 1, interval '10 minutes') then
    return query
    select chat.id, chat.subject, chat.contact_email, chat.contact_name, chat.language,
      private.random_pin('0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ')
    from public.support_chats chat
    where chat.user_id is null and lower(chat.contact_email collate "C") = asked
    order by chat.created_at desc;
  end if;
end $$;
revoke execute on function public.draw_guest_pins(text) from public, anon, authenticated;
grant execute on function public.draw_guest_pins(text) to service_role;
