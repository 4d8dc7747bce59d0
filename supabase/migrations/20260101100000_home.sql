-- The account as its owner manages it: picture, sessions, deletion.

-- Public, and on one machine served from the application's own address: only media types that
-- can't carry a script.
insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types)
values ('avatars', 'avatars', true, 2097152, array[
  'image/jpeg', 'image/png', 'image/webp', 'image/gif', 'image/avif', 'image/heic', 'image/heif'
]);

create policy "avatars: own folder" on storage.objects for all to authenticated
  using (bucket_id = 'avatars' and (storage.foldername(name))[1] = (select auth.uid())::text)
  with check (bucket_id = 'avatars' and (storage.foldername(name))[1] = (select auth.uid())::text);

-- In every bucket. Suspended accounts still read and remove their own files; a deleted one, whose
-- token outlives it for a while, must leave nothing behind.
create policy "files: only active accounts add" on storage.objects as restrictive
  for insert to authenticated with check ((select private.is_active()));
create policy "files: only active accounts replace" on storage.objects as restrictive
  for update to authenticated using ((select private.is_active()));

create function public.list_my_sessions() returns table (
  id text,
  user_agent text,
  is_current boolean,
  created_at timestamptz,
  updated_at timestamptz,
  ip_address text,
  lat double precision,
  lng double precision,
  location_name text
)
language sql stable security definer set search_path = '' as $$
  select
    session.id::text,
    session.user_agent,
    session.id::text is not distinct from (select auth.jwt() ->> 'session_id'),
    session.created_at,
    greatest(session.updated_at, session.refreshed_at at time zone 'utc') as last_active,
    host(session.ip),
    null::double precision,
    null::double precision,
    null::text
  from auth.sessions session
  where session.user_id = (select auth.uid())
  order by last_active desc
$$;

create function public.revoke_my_session(p_session_id uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.sessions where id = p_session_id and user_id = (select auth.uid());
  return found;
end $$;

create function public.revoke_other_sessions() returns integer
language plpgsql security definer set search_path = '' as $$
declare
  ended integer;
begin
  delete from auth.sessions
  where user_id = (select auth.uid()) and id::text <> (select auth.jwt() ->> 'session_id');
  get diagnostics ended = row_count;
  return ended;
end $$;

-- What the client has to remove before it deletes the account: files go through the storage
-- interface only, because deleting their catalogue rows would leave the contents behind.
create function public.list_my_files() returns table (bucket_id text, name text)
language sql stable security definer set search_path = '' as $$
  select file.bucket_id, file.name from storage.objects file
  where (storage.foldername(file.name))[1] = (select auth.uid())::text
  order by file.bucket_id, file.name
$$;

create function public.delete_my_account(p_user_id uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  if p_user_id is distinct from (select auth.uid()) then
    return false;
  end if;
  if exists (select from public.list_my_files()) then
    raise exception 'The account still has files.';
  end if;
  -- Every table of the user's hangs on this row.
  delete from auth.users where id = p_user_id;
  return found;
end $$;

revoke execute on function
  public.list_my_sessions(), public.revoke_my_session(uuid), public.revoke_other_sessions(),
  public.list_my_files(), public.delete_my_account(uuid)
from public, anon;
grant execute on function
  public.list_my_sessions(), public.revoke_my_session(uuid), public.revoke_other_sessions(),
  public.list_my_files(), public.delete_my_account(uuid)
to authenticated;
