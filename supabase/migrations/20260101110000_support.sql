-- Conversations with the staff: live chats and tickets.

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
  updated_at timestamptz not null default now(),
  -- The staff's desk reads all conversations as a whole.
  check (
    length(subject) <= 300 and length(description) <= 10000 and length(rating_feedback) <= 5000
    and length(contact_name) <= 300 and length(contact_email) <= 300
    and length(category) <= 100 and length(language) <= 10
  )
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
  using (id in (
    select line.sender_id from public.support_messages line
    join public.support_chats chat on chat.id = line.chat_id
    where chat.user_id = (select auth.uid())
  ));

select private.publish_changes('public.support_chats', 'public.support_messages');
