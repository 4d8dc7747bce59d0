-- Studies: semesters, their subjects, and what belongs to a subject.
--
-- Links between rows carry the owner along: foreign keys look past row-level security, so a key on
-- the id alone would let a user hang rows onto somebody else's.

-- Rows written by one insert keep their order when sorted by this; the clock alone repeats itself
-- where it counts in milliseconds.
create function private.next_instant() returns timestamptz
language plpgsql volatile set search_path = '' as $$
declare
  last_instant text := nullif(current_setting('corvelle.last_instant', true), '');
  instant timestamptz :=
    greatest(clock_timestamp(), last_instant::timestamptz + interval '1 microsecond');
begin
  perform set_config('corvelle.last_instant', instant::text, true);
  return instant;
end $$;
grant execute on function private.next_instant() to authenticated, service_role;

create table public.academic_semesters (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  name text not null,
  start_date date,
  end_date date,
  progress integer default 0,
  total_weeks integer default 16,
  current_week integer default 1,
  gpa numeric default 0,
  color text,
  is_archived boolean not null default false,
  archived_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (id, user_id)
);
create index on public.academic_semesters (user_id, created_at);
select private.protect_own_rows('public.academic_semesters');
-- Archived semesters are purged 30 days after their last change; one restored from an old backup
-- would be purged at once if it kept the time it brings along.
create trigger touch_updated_at_on_insert before insert on public.academic_semesters
  for each row execute function private.touch_updated_at();

create table public.academic_subjects (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  semester_id uuid,
  name text not null,
  code text,
  credits integer default 3,
  color text,
  professor_name text,
  professor_email text,
  professor text,
  schedule jsonb default '[]',
  notification_minutes integer,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (id, user_id),
  foreign key (semester_id, user_id) references public.academic_semesters (id, user_id)
    on delete cascade
);
create index on public.academic_subjects (user_id);
create index on public.academic_subjects (semester_id);
select private.protect_own_rows('public.academic_subjects');

create table public.academic_class_sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  subject_id uuid not null,
  -- Text, because reminders are told apart by a hash of its exact spelling.
  start_time text not null,
  end_time text,
  day_of_week smallint,
  classroom text,
  location text,
  notification_minutes integer,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  foreign key (subject_id, user_id) references public.academic_subjects (id, user_id)
    on delete cascade
);
create index on public.academic_class_sessions (user_id);
create index on public.academic_class_sessions (subject_id);
select private.protect_own_rows('public.academic_class_sessions');

create table public.academic_projects (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  subject_id uuid,
  title text not null,
  type text not null default 'project',
  due_date date,
  due_time time,
  end_time time,
  color text,
  members text,
  details text,
  notification_minutes integer,
  progress integer default 0,
  status text default 'pending',
  is_completed boolean default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (id, user_id),
  foreign key (subject_id, user_id) references public.academic_subjects (id, user_id)
    on delete cascade
);
create index on public.academic_projects (user_id, due_date);
create index on public.academic_projects (subject_id);
select private.protect_own_rows('public.academic_projects');

create table public.academic_project_subtasks (
  id uuid primary key default gen_random_uuid(),
  project_id uuid not null references public.academic_projects on delete cascade,
  title text not null,
  is_completed boolean not null default false,
  created_at timestamptz not null default private.next_instant()
);
create index on public.academic_project_subtasks (project_id);
select private.protect('public.academic_project_subtasks');
grant select, insert, update, delete on public.academic_project_subtasks to authenticated;
create policy "own projects" on public.academic_project_subtasks for all to authenticated
  using (exists (
    select from public.academic_projects project
    where project.id = project_id and project.user_id = (select auth.uid())
  ));

create table public.academic_grades (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  subject_id uuid,
  title text,
  weight numeric,
  average numeric,
  color text,
  trend text,
  created_at timestamptz not null default private.next_instant(),
  updated_at timestamptz,
  foreign key (subject_id, user_id) references public.academic_subjects (id, user_id)
    on delete cascade
);
create index on public.academic_grades (user_id, created_at);
create index on public.academic_grades (subject_id);
select private.protect_own_rows('public.academic_grades');

create table public.academic_grade_items (
  id uuid primary key default gen_random_uuid(),
  grade_id uuid not null references public.academic_grades on delete cascade,
  name text,
  weight numeric,
  score numeric,
  created_at timestamptz not null default private.next_instant()
);
create index on public.academic_grade_items (grade_id);
select private.protect('public.academic_grade_items');
grant select, insert, update, delete on public.academic_grade_items to authenticated;
create policy "own grades" on public.academic_grade_items for all to authenticated
  using (exists (
    select from public.academic_grades grade
    where grade.id = grade_id and grade.user_id = (select auth.uid())
  ));

create table public.academic_resources (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  subject_id uuid,
  project_id uuid,
  title text not null,
  type text not null,
  -- The address of a link, else the path of a file in the bucket.
  url text,
  size bigint,
  category text,
  notes text,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  foreign key (subject_id, user_id) references public.academic_subjects (id, user_id)
    on delete cascade,
  -- The file stays in its subject's folder when the project goes.
  foreign key (project_id, user_id) references public.academic_projects (id, user_id)
    on delete set null (project_id)
);
create index on public.academic_resources (user_id, created_at);
create index on public.academic_resources (subject_id);
create index on public.academic_resources (project_id);
select private.protect_own_rows('public.academic_resources');

select private.publish_changes(
  'public.academic_semesters',
  'public.academic_subjects',
  'public.academic_projects',
  'public.academic_grades',
  'public.academic_resources'
);

insert into storage.buckets (id, name, public, file_size_limit)
values ('academic_resources', 'academic_resources', false, 10485760);

create policy "academic resources: read own folder" on storage.objects for select to authenticated
  using (bucket_id = 'academic_resources'
    and (storage.foldername(name))[1] = (select auth.uid())::text);
create policy "academic resources: add to own folder" on storage.objects for insert to authenticated
  with check (bucket_id = 'academic_resources'
    and (storage.foldername(name))[1] = (select auth.uid())::text);
create policy "academic resources: remove from own folder" on storage.objects for delete to authenticated
  using (bucket_id = 'academic_resources'
    and (storage.foldername(name))[1] = (select auth.uid())::text);
