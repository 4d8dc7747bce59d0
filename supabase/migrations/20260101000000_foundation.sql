-- What every module's tables are built with. The schema "private" is not served by the API.

create schema private;
grant usage on schema private to anon, authenticated, service_role;
-- Each function here that a policy calls is granted on its own. Not limited to the schema, because
-- PostgreSQL can't take back for one schema what it grants everywhere.
alter default privileges revoke execute on functions from public;

create function private.touch_updated_at() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  return new;
end $$;

-- Closes a table: row-level security on, no right for anybody until a policy and a grant give one.
-- Stamps updated_at on updates only, so that a row's first version is told from a changed one.
-- Suspended accounts are kept out whatever the other policies say, except from the tables without
-- which the application couldn't tell them so.
create function private.protect(target regclass, suspended_too boolean default false) returns void
language plpgsql set search_path = '' as $$
begin
  execute format('alter table %s enable row level security', target);
  execute format('revoke all on %s from anon, authenticated', target);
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

-- The usual table of one user's records: the owner, named by user_id, may do everything, others nothing.
create function private.protect_own_rows(target regclass) returns void
language plpgsql set search_path = '' as $$
begin
  perform private.protect(target);
  execute format('grant select, insert, update, delete on %s to authenticated', target);
  execute format(
    'create policy "own rows" on %s for all to authenticated
     using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()))', target);
end $$;

-- Sends a table's changes to those who may read the row.
create function private.publish_changes(variadic targets regclass[]) returns void
language plpgsql set search_path = '' as $$
declare
  target regclass;
begin
  foreach target in array targets loop
    execute format('alter publication supabase_realtime add table %s', target);
  end loop;
end $$;

-- Accounts and roles stand before everything else, because rights of other tables hang on them.
create table public.app_users (
  id uuid primary key references auth.users on delete cascade,
  email text,
  -- Others download names and picture addresses with every search, hence the limits.
  full_name text check (length(full_name) <= 200),
  username text check (username ~ '^[A-Za-z0-9_]{3,30}$'),
  username_last_changed_at timestamptz,
  avatar_url text check (length(avatar_url) <= 2000),
  is_suspended boolean not null default false,
  accepted_terms_version integer not null default 0,
  accepted_terms_at timestamptz,
  accepted_privacy_at timestamptz,
  created_at timestamptz not null default now()
);
create unique index app_users_username_key on public.app_users (lower(username));

create table public.app_roles (
  id uuid primary key default gen_random_uuid(),
  name text not null unique
);
insert into public.app_roles (name) values ('admin'), ('owner'), ('support'), ('beta_tester');

create table public.app_user_roles (
  user_id uuid not null references public.app_users on delete cascade,
  role_id uuid not null references public.app_roles on delete cascade,
  created_at timestamptz not null default now(),
  primary key (user_id, role_id)
);

-- Whether the caller's account exists and isn't suspended. A token outlives both for a while.
create function private.is_active() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.app_users where id = (select auth.uid()) and not is_suspended
  )
$$;

-- Whether the caller holds one of the roles. Definer's rights, because the policies of the role
-- tables themselves ask it.
create function private.has_role(variadic names text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    where held.user_id = (select auth.uid()) and role.name = any (names)
  ) and private.is_active()
$$;
create function private.is_staff() returns boolean
language sql stable set search_path = '' as $$
  select private.has_role('admin', 'owner', 'support')
$$;
grant execute on function private.is_active(), private.has_role(text[]), private.is_staff()
  to anon, authenticated, service_role;
