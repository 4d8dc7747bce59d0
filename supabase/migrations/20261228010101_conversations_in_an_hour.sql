-- Closing each at once let a user open any number of them. The client recognises "3 chats abiertos".
create or replace function private.limit_open_chats() returns trigger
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
  elsif 10 <= (
    select count(*) from public.support_chats
    where user_id = new.user_id and created_at > now() - interval '1 hour'
  ) then
    raise exception 'Too many conversations, try again later.';
  end if;
  return new;
end $$;
