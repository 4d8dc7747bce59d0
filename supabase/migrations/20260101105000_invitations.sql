-- Invitations to work on something together, and the members that come of them.

create table public.app_collaboration_invites (
  id uuid primary key default gen_random_uuid(),
  sender_id uuid not null references public.app_users on delete cascade,
  receiver_id uuid not null references public.app_users on delete cascade,
  type text not null,
  target_id uuid not null,
  title text not null check (length(title) <= 1000),
  status text not null default 'pending' check (status in ('pending', 'accepted', 'rejected')),
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  check (sender_id <> receiver_id)
);
create unique index on public.app_collaboration_invites (sender_id, receiver_id, target_id, type)
  where status = 'pending';
create index on public.app_collaboration_invites (receiver_id, created_at desc);
create index on public.app_collaboration_invites (sender_id, created_at);
select private.protect('public.app_collaboration_invites');
grant select, insert (sender_id, receiver_id, type, target_id, title, status),
  update (status, updated_at) on public.app_collaboration_invites to authenticated;

create function private.limit_invitations() returns trigger
language plpgsql set search_path = '' as $$
begin
  if 30 <= (
    select count(*) from public.app_collaboration_invites
    where sender_id = new.sender_id and created_at > now() - interval '1 hour'
  ) then
    raise exception 'Too many invitations, try again later.';
  end if;
  return new;
end $$;
create trigger limit_invitations before insert on public.app_collaboration_invites
  for each row execute function private.limit_invitations();

create policy "sender and receiver" on public.app_collaboration_invites for select to authenticated
  using ((select auth.uid()) in (sender_id, receiver_id));
create policy "invite to own projects" on public.app_collaboration_invites for insert to authenticated
  with check (
    sender_id = (select auth.uid())
    and status = 'pending'
    and (type <> 'academic_project' or exists (
      select from public.academic_projects project
      where project.id = target_id and project.user_id = (select auth.uid())
    ))
  );
create policy "receiver answers once" on public.app_collaboration_invites for update to authenticated
  using (receiver_id = (select auth.uid()) and status = 'pending')
  with check (receiver_id = (select auth.uid()) and status <> 'pending');

create policy "who invited me" on public.app_users for select to authenticated
  using (id in (
    select sender_id from public.app_collaboration_invites
    where receiver_id = (select auth.uid()) and status = 'pending'
  ));

create table public.app_project_members (
  project_id uuid not null references public.academic_projects on delete cascade,
  user_id uuid not null references public.app_users on delete cascade,
  role text not null default 'member' check (role = 'member'),
  created_at timestamptz not null default now(),
  primary key (project_id, user_id)
);
create index on public.app_project_members (user_id);
select private.protect('public.app_project_members');
grant select, insert on public.app_project_members to authenticated;
create policy "member and owner" on public.app_project_members for select to authenticated
  using (user_id = (select auth.uid()) or exists (
    select from public.academic_projects project
    where project.id = project_id and project.user_id = (select auth.uid())
  ));
create policy "join when invited" on public.app_project_members for insert to authenticated
  with check (user_id = (select auth.uid()) and exists (
    select from public.app_collaboration_invites invite
    where invite.receiver_id = (select auth.uid())
      and invite.type = 'academic_project'
      and invite.target_id = project_id
      and invite.status <> 'rejected'
  ));

-- Joining again, after a second invitation, is no error.
create function private.skip_existing_member() returns trigger
language plpgsql set search_path = '' as $$
begin
  if exists (
    select from public.app_project_members
    where project_id = new.project_id and user_id = new.user_id and user_id = (select auth.uid())
  ) then
    return null;
  end if;
  return new;
end $$;
create trigger skip_existing_member before insert on public.app_project_members
  for each row execute function private.skip_existing_member();
