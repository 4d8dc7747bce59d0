-- A token alone opens nothing: its session must still exist and, where the account has a second
-- factor, have passed it.

-- 'ended', 'unverified' or 'open'.
create function private.session_standing() returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  claims constant jsonb := auth.jwt();
  caller constant uuid := claims ->> 'sub';
  present constant uuid := claims ->> 'session_id';
begin
  return coalesce((
    select case
      when not exists (select from public.app_user_totp where user_id = caller)
        or exists (select from private.verified_sessions where session_id = present::text)
      then 'open' else 'unverified' end
    from auth.sessions where id = present and user_id = caller
  ), 'ended');
end $$;

-- True, or an error that the API answers with 401. A policy that only hid rows would look like an
-- empty list to the client's cache, and like a refusal to its queue of writes.
-- Visitors and the service have no session: grants decide for them.
create function private.need_session(before_code boolean default false) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  standing text;
begin
  if auth.jwt() ->> 'role' is distinct from 'authenticated' then
    return true;
  end if;
  standing := private.session_standing();
  if standing = 'ended' then
    raise exception 'The session has ended.' using errcode = 'PT401', hint = 'session_ended';
  elsif standing = 'unverified' and not before_code then
    raise exception 'Enter a code first.' using errcode = 'PT401', hint = 'code_required';
  end if;
  return true;
end $$;
grant execute on function private.need_session(boolean) to anon, authenticated, service_role;

-- The first half of the policy guards the rows, but runs only once there is one. The second never
-- runs, except that the planner estimates it: so the answer doesn't tell whether a row would have
-- matched.
create function private.add_session_policy(target regclass, before_code boolean default false)
returns void
language plpgsql set search_path = '' as $$
begin
  execute format(
    'create policy "signed in" on %1$s as restrictive for all to authenticated
     using ((select private.need_session(%2$L)) or (tableoid = 0) = private.need_session(%2$L))',
    target, before_code);
end $$;

create function private.need_session_to_write() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform private.need_session();
  return null;
end $$;

-- What the gates read stays readable before the code is entered; writing always needs it. The
-- trigger speaks before any policy could refuse the write for a reason that sounds final.
create function private.bind_to_session(target regclass, read_before_code boolean default false)
returns void
language plpgsql set search_path = '' as $$
begin
  perform private.add_session_policy(target, read_before_code);
  execute format(
    'create trigger need_session before insert or update or delete on %s for each statement
     when (current_user = ''authenticated'') execute function private.need_session_to_write()', target);
end $$;

-- Closes a table: row-level security on, no right for anybody until a policy and a grant give one,
-- and none for a session that has ended or still owes its code.
-- Stamps updated_at on updates only, so that a row's first version is told from a changed one.
-- Suspended accounts are kept out whatever the other policies say, except from the tables without
-- which the application couldn't tell them so.
create or replace function private.protect(target regclass, suspended_too boolean default false)
returns void
language plpgsql set search_path = '' as $$
begin
  execute format('alter table %s enable row level security', target);
  execute format('revoke all on %s from anon, authenticated', target);
  execute format('grant select, insert, update, delete on %s to service_role', target);
  perform private.bind_to_session(target);
  if not suspended_too then
    execute format(
      'create policy "not suspended" on %s as restrictive for all to authenticated
       using ((select private.is_active()))', target);
  end if;
  if exists (
    select from pg_catalog.pg_attribute
    where attrelid = target and attname = 'updated_at' and not attisdropped
  ) then
    execute format(
      'create trigger touch_updated_at before update on %s
       for each row execute function private.touch_updated_at()', target);
  end if;
end $$;

-- A function with definer's rights passes every policy. This puts the session's test in front of its
-- body; call it again whenever the function is replaced.
create function private.protect_function(target regprocedure, before_code boolean default false)
returns void
language plpgsql set search_path = '' as $$
declare
  body text;
  guarded text;
begin
  select prosrc, format(
    case lanname
      when 'sql' then e'\nselect private.need_session(%L);%s\n'
      when 'plpgsql' then e'\nbegin perform private.need_session(%L);%s;\nend '
    end, before_code, rtrim(prosrc, e'; \n'))
  into body, guarded
  from pg_catalog.pg_proc join pg_catalog.pg_language spoken on spoken.oid = prolang
  where pg_proc.oid = target;
  execute replace(pg_catalog.pg_get_functiondef(target), body, guarded);
end $$;

-- Staff are ordinary users until they have entered their code.
create or replace function private.has_role(variadic names text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    where held.user_id = (select auth.uid()) and role.name = any (names)
  ) and private.is_active() and private.session_standing() = 'open'
$$;

-- A trusted device stands for the code.
create or replace function public.is_device_trusted(p_token text) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform from private.trusted_devices
  where token_hash = extensions.digest(p_token, 'sha256')
    and user_id = (select auth.uid()) and expires_at > now();
  if not found then
    return false;
  end if;
  perform private.mark_session_verified();
  return true;
end $$;

-- For a saved session that is taken up again: it owes its code anew.
create function public.lock_my_session() returns void
language sql security definer set search_path = '' as $$
  delete from private.verified_sessions
  where session_id = (select auth.jwt() ->> 'session_id') and user_id = (select auth.uid())
$$;
revoke execute on function public.lock_my_session() from public, anon;
grant execute on function public.lock_my_session() to authenticated;

-- Who invited the caller, and the staff who answered. The gates read the table of accounts before
-- the code, when a policy of it that looked into these tables itself would be refused.
create function private.acquaintances() returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  if private.session_standing() = 'open' and private.is_active() then
    return query
      select sender_id from public.app_collaboration_invites
      where receiver_id = (select auth.uid()) and status = 'pending'
      union
      select line.sender_id from public.support_messages line
      join public.support_chats chat on chat.id = line.chat_id
      where chat.user_id = (select auth.uid());
  end if;
end $$;
grant execute on function private.acquaintances() to authenticated;
drop policy "who invited me" on public.app_users;
drop policy "staff who answered me" on public.app_users;
create policy "who invited or answered me" on public.app_users for select to authenticated
  using (id in (select private.acquaintances()));

create or replace view public.app_user_cards with (security_barrier = true) as
  select id, full_name, username, avatar_url from public.app_users
  where (select private.need_session() and private.is_active());

select private.bind_to_session(oid, read_before_code => relname in (
  'app_users', 'app_roles', 'app_user_roles', 'app_user_totp',
  'app_system_settings', 'app_modules', 'app_announcements'
))
from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r';

-- One table holds the files of all buckets, those of later ones too.
select private.add_session_policy('storage.objects');

-- What visitors may call needs no session.
select private.protect_function(oid, before_code => proname in (
  'verify_totp_challenge', 'totp_session_verified', 'is_device_trusted', 'lock_my_session',
  'get_my_access'
))
from pg_proc
where pronamespace = 'public'::regnamespace and prosecdef
  and has_function_privilege('authenticated', oid, 'execute')
  and not has_function_privilege('anon', oid, 'execute');
