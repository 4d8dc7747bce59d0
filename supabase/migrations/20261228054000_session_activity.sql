-- A session's last activity was the last renewal of its token, which for the first hour is the sign-in.
create function private.note_activity() returns void
language sql security definer set search_path = '' as $$
  update auth.sessions set updated_at = now()
  where id = (select auth.jwt() ->> 'session_id')::uuid
    and updated_at < now() - interval '2 minutes'
$$;
select private.protect_function('private.note_activity()');
revoke execute on function private.note_activity() from public;
grant execute on function private.note_activity() to authenticated;

-- Every page asks for these when it opens and whenever somebody comes back to it.
create or replace function public.changes_elsewhere(p_seconds double precision)
returns setof public.app_changes
language sql volatile set search_path = '' as $$
  select private.note_activity();
  select * from public.app_changes
  where changed_at > now() - make_interval(secs => p_seconds)
    and page is distinct from private.calling_page()
$$;

create or replace function public.list_my_sessions() returns table (
  id text, user_agent text, is_current boolean, created_at timestamptz, updated_at timestamptz,
  ip_address text, lat double precision, lng double precision, location_name text
)
language sql stable security definer set search_path = '' as $$
  select
    session.id::text,
    session.user_agent,
    present.is_current,
    session.created_at,
    case
      when present.is_current then now()
      else greatest(session.updated_at, session.refreshed_at at time zone 'utc')
    end as last_active,
    host(session.ip),
    null::double precision,
    null::double precision,
    null::text
  from auth.sessions session
  cross join lateral (
    select session.id::text is not distinct from (select auth.jwt() ->> 'session_id') as is_current
  ) present
  where session.user_id = (select auth.uid())
  order by last_active desc
$$;
select private.protect_function('public.list_my_sessions()');
