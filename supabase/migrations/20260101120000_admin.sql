-- What the staff console writes beyond the tables of the other modules.

create table public.app_changelogs (
  id uuid primary key default gen_random_uuid(),
  version text not null,
  created_at timestamptz not null default now()
);
create table public.app_changelog_translations (
  changelog_id uuid not null references public.app_changelogs on delete cascade,
  language text not null check (language in ('es', 'en')),
  content text not null,
  primary key (changelog_id, language)
);
select private.protect('public.app_changelogs'), private.protect('public.app_changelog_translations');
grant select, insert, update, delete on public.app_changelogs, public.app_changelog_translations
  to authenticated;
create policy "read" on public.app_changelogs for select to authenticated using (true);
create policy "publish" on public.app_changelogs for all to authenticated
  using ((select private.has_role('admin', 'owner')));
create policy "read" on public.app_changelog_translations for select to authenticated using (true);
create policy "publish" on public.app_changelog_translations for all to authenticated
  using ((select private.has_role('admin', 'owner')));

create table public.app_legal_documents (
  id uuid primary key default gen_random_uuid(),
  type text not null check (type in ('terms', 'privacy', 'cookies')),
  content text not null,
  version integer not null,
  is_active boolean not null default true,
  created_by uuid default auth.uid() references public.app_users on delete set null,
  created_at timestamptz not null default now()
);
create index on public.app_legal_documents (version desc, created_at desc);
create index on public.app_legal_documents (created_by);
select private.protect('public.app_legal_documents');
grant select on public.app_legal_documents to authenticated;
create policy "read" on public.app_legal_documents for select to authenticated
  using ((select private.has_role('admin', 'owner')));

-- Takes the whole setting as its JSON text, with the version after the present one. Refuses when
-- somebody else has published meanwhile: equal numbers would ask nobody to accept the later texts.
create function public.publish_legal_documents(p_value text) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  documents jsonb := p_value::jsonb;
  next_version integer := (documents ->> 'version')::integer;
begin
  if not private.has_role('admin', 'owner') then
    raise exception 'Only administrators publish these.' using errcode = '42501';
  end if;
  lock table public.app_legal_documents in share row exclusive mode;
  if next_version is distinct from private.legal_version() + 1 then
    raise exception 'Version % is not the next one.', next_version using errcode = '23505';
  end if;
  insert into public.app_system_settings (key, value) values ('legal_docs', to_jsonb(p_value))
  on conflict (key) do update set value = excluded.value;
  update public.app_legal_documents set is_active = false where is_active;
  insert into public.app_legal_documents (type, content, version)
  select
    type,
    json_build_object('es', documents -> (type || '_es'), 'en', documents -> (type || '_en'))::text,
    next_version
  from unnest('{terms,privacy,cookies}'::text[]) as type;
  return next_version;
end $$;

create function public.admin_is_email_confirmed(target_user_id uuid) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  if not private.is_staff() then
    raise exception 'Only staff may ask this.' using errcode = '42501';
  end if;
  return exists (
    select from auth.users where id = target_user_id and email_confirmed_at is not null
  );
end $$;

create function public.admin_update_user_email(target_user_id uuid, new_email text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  address text := lower(btrim(new_email));
begin
  if not private.may_manage(target_user_id) then
    raise exception 'This account is out of your reach.' using errcode = '42501';
  elsif address is null or address !~ '^[^@\s]+@[^@\s]+$' then
    raise exception 'This is no e-mail address.' using errcode = '22023';
  elsif exists (select from auth.users where lower(email) = address and id <> target_user_id) then
    raise exception 'The address belongs to another account.' using errcode = '23505';
  end if;
  update auth.users set email = address, updated_at = now() where id = target_user_id;
  if not found then
    raise exception 'There is no such account.' using errcode = 'P0002';
  end if;
  update auth.identities
  set identity_data = identity_data || jsonb_build_object('email', address), updated_at = now()
  where user_id = target_user_id and provider = 'email';
end $$;

-- A function instead of a policy: with a right to read these tables an owner would find everybody's
-- records in the own organiser.
create function public.count_service_rows() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  if not private.has_role('owner') then
    raise exception 'Only owners may count these.' using errcode = '42501';
  end if;
  return jsonb_build_object(
    'finance_transactions', (select count(*) from public.finance_transactions),
    'academic_class_sessions', (select count(*) from public.academic_class_sessions),
    'dev_projects', (select count(*) from public.dev_projects),
    'dev_project_tasks', (select count(*) from public.dev_project_tasks),
    'recipes', (select count(*) from public.recipes),
    'fitness_weekly_routines', (select count(*) from public.fitness_weekly_routines),
    'selfcare_habit_logs', (select count(*) from public.selfcare_habit_logs),
    'selfcare_meals', (select count(*) from public.selfcare_meals)
  );
end $$;

create function private.check_new_admin_pin(pin text) returns void
language plpgsql stable set search_path = '' as $$
begin
  if not private.is_staff() then
    raise exception 'Only staff have a PIN.' using errcode = '42501';
  elsif pin is null or pin !~ '^[0-9]{6}$' then
    raise exception 'A PIN has six digits.' using errcode = '22023';
  end if;
end $$;

create function public.has_admin_pin() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from private.pins where user_id = (select auth.uid()))
$$;

-- Fails when there is one already.
create function public.set_admin_pin(p_pin text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.check_new_admin_pin(p_pin);
  insert into private.pins (user_id, hash) values ((select auth.uid()), private.hash_pin(p_pin));
end $$;

create function public.verify_admin_pin(p_pin text) returns jsonb
language sql security definer set search_path = '' as $$
  select private.try_pin((select auth.uid()), p_pin)
$$;

create function public.change_admin_pin(p_old_pin text, p_new_pin text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  answer jsonb;
begin
  perform private.check_new_admin_pin(p_new_pin);
  answer := private.try_pin((select auth.uid()), p_old_pin);
  if (answer ->> 'valid')::boolean then
    update private.pins set hash = private.hash_pin(p_new_pin) where user_id = (select auth.uid());
  end if;
  return answer;
end $$;

-- For the mail to the staff member's own address; null when the last one is too recent.
create function public.renew_admin_pin(p_user_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
declare
  pin text := private.random_pin('0123456789');
begin
  if not private.is_within_limit('admin pin ' || p_user_id, 1, interval '5 minutes') then
    return null;
  end if;
  insert into private.pins (user_id, hash) values (p_user_id, private.hash_pin(pin))
  on conflict (user_id) do update set hash = excluded.hash, failures = 0, locked_until = null;
  return pin;
end $$;

revoke execute on function
  public.publish_legal_documents(text), public.admin_is_email_confirmed(uuid),
  public.admin_update_user_email(uuid, text), public.count_service_rows(), public.has_admin_pin(),
  public.set_admin_pin(text), public.verify_admin_pin(text), public.change_admin_pin(text, text),
  public.renew_admin_pin(uuid)
from public, anon, authenticated;
grant execute on function
  public.publish_legal_documents(text), public.admin_is_email_confirmed(uuid),
  public.admin_update_user_email(uuid, text), public.count_service_rows(), public.has_admin_pin(),
  public.set_admin_pin(text), public.verify_admin_pin(text), public.change_admin_pin(text, text)
to authenticated;
grant execute on function public.renew_admin_pin(uuid) to service_role;
