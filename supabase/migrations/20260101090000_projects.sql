-- The projects workspace.

create table public.dev_projects (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  title text not null,
  description text,
  status text default 'Active',
  category text default 'dev',
  tags text[] default '{}',
  theme text default 'light',
  priority text default 'not_urgent_important',
  due_date date,
  target_milestone text,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (id, user_id)
);
create index on public.dev_projects (user_id, created_at);
select private.protect_own_rows('public.dev_projects');

create table public.dev_project_tasks (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  project_id uuid not null,
  title text,
  text text,
  completed boolean not null default false,
  stage text,
  priority text,
  estimated_minutes integer default 25,
  spent_minutes integer default 0,
  due_date date,
  position integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  -- With the owner, so that nobody adds tasks to somebody else's project.
  foreign key (project_id, user_id) references public.dev_projects (id, user_id) on delete cascade
);
create index on public.dev_project_tasks (user_id);
create index on public.dev_project_tasks (project_id, position);
select private.protect_own_rows('public.dev_project_tasks');
