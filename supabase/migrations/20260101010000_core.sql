-- Accounts, their names, roles and preferences.

create function private.add_account() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  given jsonb := coalesce(new.raw_user_meta_data, '{}');
  accepted boolean := coalesce(given ->> 'accepted_terms', '') = 'true';
begin
  if (select value = '"false"' from public.app_system_settings where key = 'registration_enabled') then
    raise exception 'Registration is closed.';
  end if;
  insert into public.app_users (
    id, email, full_name, username, avatar_url,
    accepted_terms_version, accepted_terms_at, accepted_privacy_at
  ) values (
    new.id,
    new.email,
    left(coalesce(given ->> 'name', given ->> 'full_name'), 200),
    substring(given ->> 'username' from '^[A-Za-z0-9_]{3,30}$'),
    substring(given ->> 'avatar_url' from '^.{1,2000}$'),
    case when accepted then private.legal_version() else 0 end,
    -- The server's clock: the metadata is whatever the caller sent.
    case when accepted then now() end,
    case when given ->> 'accepted_privacy' = 'true' then now() end
  );
  return new;
end $$;
-- Triggers run in the order of their names, and those of the modules need the account.
create trigger a_add_account after insert on auth.users
  for each row execute function private.add_account();

create function private.follow_email() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.app_users set email = new.email where id = new.id;
  return new;
end $$;
create trigger follow_email after update of email on auth.users
  for each row when (old.email is distinct from new.email)
  execute function private.follow_email();

-- Staff may act on ordinary accounts, but on an administrator's only administrators, and on an
-- owner's only owners.
create function private.may_manage(target uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when 'owner' = any (held.names) then private.has_role('owner')
    when 'admin' = any (held.names) then private.has_role('admin', 'owner')
    else private.is_staff()
  end
  from (
    select coalesce(array_agg(role.name), '{}') as names
    from public.app_user_roles link join public.app_roles role on role.id = link.role_id
    where link.user_id = target
  ) held
$$;

-- Column rights are the same for everybody signed in; this tells the owner of a row from staff.
create function private.guard_account() returns trigger
language plpgsql set search_path = '' as $$
declare
  is_own boolean := new.id = (select auth.uid());
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if new.is_suspended <> old.is_suspended and (is_own or not private.may_manage(new.id)) then
    raise exception 'Only staff may suspend an account.' using errcode = '42501';
  end if;
  if not is_own and to_jsonb(new) - '{full_name,is_suspended}'::text[]
    <> to_jsonb(old) - '{full_name,is_suspended}'::text[]
  then
    raise exception 'This belongs to the owner of the account.' using errcode = '42501';
  end if;
  return new;
end $$;
grant execute on function private.may_manage(uuid) to authenticated;
create trigger guard_account before update on public.app_users
  for each row execute function private.guard_account();

select private.protect('public.app_users', suspended_too => true);
grant select on public.app_users to authenticated;
grant update (
  full_name, username, username_last_changed_at, avatar_url, is_suspended,
  accepted_terms_version, accepted_terms_at, accepted_privacy_at
) on public.app_users to authenticated;
create policy "own account, staff all" on public.app_users for select to authenticated
  using (id = (select auth.uid()) or (select private.is_staff()));
create policy "change own account, staff all" on public.app_users for update to authenticated
  using ((id = (select auth.uid()) and (select private.is_active())) or (select private.is_staff()));

select private.publish_changes('public.app_users');

-- What users may know of each other. Runs with its owner's rights on purpose: the table's own
-- policies keep e-mail addresses and suspensions from other users.
create view public.app_user_cards with (security_barrier = true) as
  select id, full_name, username, avatar_url from public.app_users where (select private.is_active());
revoke all on public.app_user_cards from anon, authenticated;
grant select on public.app_user_cards to authenticated;

select private.protect('public.app_roles', suspended_too => true);
grant select on public.app_roles to authenticated;
create policy "read" on public.app_roles for select to authenticated using (true);

-- Administrators give and take every role but the owner's, which only owners may.
create function private.may_grant(role uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when exists (select from public.app_roles where id = role and name = 'owner')
    then private.has_role('owner')
    else private.has_role('admin', 'owner')
  end
$$;
grant execute on function private.may_grant(uuid) to authenticated;

create index on public.app_user_roles (role_id);
select private.protect('public.app_user_roles', suspended_too => true);
grant select, insert, delete on public.app_user_roles to authenticated;
create policy "own roles, staff all" on public.app_user_roles for select to authenticated
  using (user_id = (select auth.uid()) or (select private.is_staff()));
create policy "grant" on public.app_user_roles for insert to authenticated
  with check (private.may_grant(role_id));
create policy "withdraw" on public.app_user_roles for delete to authenticated
  using (private.may_grant(role_id));

create table public.app_user_preferences (
  id uuid not null default gen_random_uuid() unique,
  user_id uuid primary key references auth.users on delete cascade,
  preferences jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
-- Open to suspended accounts: a client that finds no preferences starts a new document, which would
-- replace the stored one as soon as the suspension ends.
select private.protect('public.app_user_preferences', suspended_too => true);
grant select, insert, update, delete on public.app_user_preferences to authenticated;
create policy "own rows" on public.app_user_preferences for all to authenticated
  using (user_id = (select auth.uid()));

create table public.app_user_fcm_tokens (
  user_id uuid not null references auth.users on delete cascade,
  token text not null,
  device_type text,
  last_updated timestamptz not null default now(),
  primary key (user_id, token)
);
select private.protect_own_rows('public.app_user_fcm_tokens');

-- How often somebody did something lately.
create table private.request_counts (
  subject text primary key,
  since timestamptz not null default now(),
  requests integer not null default 1
);
create index on private.request_counts (since);

-- Counts one more request. The caller must answer a refusal instead of raising an error, which
-- would undo the count.
create function private.is_within_limit(asked text, most integer, period interval) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  counted integer;
begin
  delete from private.request_counts where since < now() - interval '1 day';
  insert into private.request_counts as stored (subject) values (asked)
  on conflict (subject) do update set
    requests = case when stored.since < now() - period then 1 else stored.requests + 1 end,
    since = case when stored.since < now() - period then now() else stored.since end
  returning requests into counted;
  return counted <= most;
end $$;

-- The caller's network address as the nearest server saw it. Earlier entries of the forwarding
-- header are the caller's own words.
create function private.caller_address() returns text
language sql stable set search_path = '' as $$
  select coalesce(
    headers ->> 'cf-connecting-ip',
    headers ->> 'x-real-ip',
    substring(headers ->> 'x-forwarded-for' from '[^, ]+$'),
    ''
  )
  from (
    select nullif(current_setting('request.headers', true), '')::jsonb as headers
  ) request
$$;

create function public.get_email_by_username(p_username text) returns text
language plpgsql security definer set search_path = '' as $$
begin
  if not private.is_within_limit('username ' || private.caller_address(), 30, interval '1 minute') then
    return null;
  end if;
  return (select email from public.app_users where lower(username) = lower(p_username));
end $$;

create function public.check_username_availability(p_username text) returns boolean
language sql stable security definer set search_path = '' as $$
  select not exists (
    select from public.app_users
    where lower(username) = lower(p_username) and id is distinct from (select auth.uid())
  )
$$;

revoke execute on function
  public.get_email_by_username(text), public.check_username_availability(text)
from public;
grant execute on function
  public.get_email_by_username(text), public.check_username_availability(text)
to anon, authenticated;
