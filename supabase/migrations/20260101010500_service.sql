-- What the service tells everybody, and what it notes of their actions.

-- Read by visitors too, so no secret may stand here.
create table public.app_system_settings (
  key text primary key,
  value jsonb,
  updated_at timestamptz not null default now()
);
select private.protect('public.app_system_settings', suspended_too => true);
grant select on public.app_system_settings to anon, authenticated;
grant insert, update on public.app_system_settings to authenticated;
create policy "read" on public.app_system_settings for select to anon, authenticated using (true);
create policy "add" on public.app_system_settings for insert to authenticated
  with check ((select private.has_role('admin', 'owner')));
create policy "change" on public.app_system_settings for update to authenticated
  using ((select private.has_role('admin', 'owner')));

-- A setting may be stored as a JSON value or as the text of one; an unreadable one counts as absent.
create function private.read_setting(setting text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  stored jsonb := (select value from public.app_system_settings where key = setting);
begin
  return case when jsonb_typeof(stored) = 'string' then (stored #>> '{}')::jsonb else stored end;
exception when invalid_text_representation then
  return null;
end $$;

create function private.legal_version() returns integer
language sql stable set search_path = '' as $$
  select coalesce(
    nullif(substring(private.read_setting('legal_docs') ->> 'version' from '^\d{1,9}'), '')::integer,
    1
  )
$$;

create table public.app_modules (
  id text primary key,
  name text not null,
  is_active boolean not null default true
);
-- Each is switched on when its pages are there.
insert into public.app_modules (id, name, is_active) values
  ('finance', 'Finanzas', false),
  ('projects', 'Proyectos', false),
  ('calendar', 'Calendario', false),
  ('fitness', 'Fitness', false),
  ('recipes', 'Recetas', false),
  ('academic', 'Académico', false),
  ('selfcare', 'Cuidado Personal', false);
select private.protect('public.app_modules', suspended_too => true);
grant select on public.app_modules to anon, authenticated;
grant update (is_active) on public.app_modules to authenticated;
create policy "read" on public.app_modules for select to anon, authenticated using (true);
create policy "switch" on public.app_modules for update to authenticated
  using ((select private.has_role('admin', 'owner')));

create table public.app_announcements (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  message text not null,
  translations jsonb,
  type text not null default 'info',
  display_type text not null default 'banner',
  is_active boolean not null default true,
  starts_at timestamptz,
  ends_at timestamptz,
  last_sent_at timestamptz,
  target_url text,
  target_button_text text,
  link text,
  created_by uuid default auth.uid() references public.app_users on delete set null,
  created_at timestamptz not null default now()
);
create index on public.app_announcements (created_at desc);
create index on public.app_announcements (created_by);
select private.protect('public.app_announcements', suspended_too => true);
grant select on public.app_announcements to anon, authenticated;
grant insert, update, delete on public.app_announcements to authenticated;
-- Inactive ones too: change feeds follow this policy, and a banner leaves the screen only when its
-- reader hears of the change.
create policy "read" on public.app_announcements for select to anon, authenticated using (true);
create policy "add" on public.app_announcements for insert to authenticated
  with check ((select private.has_role('admin', 'owner')));
create policy "change" on public.app_announcements for update to authenticated
  using ((select private.has_role('admin', 'owner')));
create policy "remove" on public.app_announcements for delete to authenticated
  using ((select private.has_role('admin', 'owner')));

select private.publish_changes(
  'public.app_system_settings', 'public.app_modules', 'public.app_announcements'
);

create table public.app_audit_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid default auth.uid() references public.app_users on delete set null,
  action text not null,
  target_id text,
  details jsonb,
  created_at timestamptz not null default now()
);
create index on public.app_audit_logs (created_at desc);
create index on public.app_audit_logs (action);
create index on public.app_audit_logs (user_id);
select private.protect('public.app_audit_logs', suspended_too => true);
grant select on public.app_audit_logs to authenticated;
grant insert (action, details, user_id) on public.app_audit_logs to anon, authenticated;
create policy "read" on public.app_audit_logs for select to authenticated
  using ((select private.has_role('admin', 'owner')));
create policy "count downloads" on public.app_audit_logs for insert to anon, authenticated
  with check (
    action = 'download_click'
    and (user_id is null or user_id = (select auth.uid()))
    and details ->> 'platform' in ('android', 'windows', 'mac', 'linux')
    and details - '{platform,timestamp}'::text[] = '{}'
    and length(details::text) < 200
  );

-- Everybody may write here, so that nobody must be able to fill it: what goes beyond the limit is
-- left out without an error, which would undo the count.
create function private.limit_audit_logs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if private.is_staff() or private.is_within_limit(
    'audit ' || coalesce((select auth.uid())::text, private.caller_address()), 30, interval '1 minute'
  ) then
    return new;
  end if;
  return null;
end $$;
create trigger limit_audit_logs before insert on public.app_audit_logs
  for each row execute function private.limit_audit_logs();

create function public.log_audit_action(
  p_action text, p_target_id text default null, p_details jsonb default null
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not private.is_staff() and (
    p_action is null
    or p_action not in (
      'user_login', 'user_login_2fa', 'password_reset_completed', 'avatar_updated',
      'user_profile_updated'
    )
    or length(p_target_id) > 100
    or length(p_details::text) > 1000
  ) then
    raise exception 'Only staff may record this.' using errcode = '42501';
  end if;
  insert into public.app_audit_logs (user_id, action, target_id, details)
  values ((select auth.uid()), p_action, p_target_id, p_details);
end $$;

revoke execute on function public.log_audit_action(text, text, jsonb) from public, anon;
grant execute on function public.log_audit_action(text, text, jsonb) to authenticated;
