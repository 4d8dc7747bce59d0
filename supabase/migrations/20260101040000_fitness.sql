-- Training days, daily targets and the weekly routine.

create table public.fitness_day_statuses (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  status text not null check (status in ('done', 'completed', 'in_progress', 'pending')),
  -- 1 is the whole day; the dashboard's checklist can go beyond it.
  progress numeric(6, 2) not null default 0,
  -- One entry a set: {exerciseId?, name, setIndex, weight, reps, completedAt}.
  workout_logs jsonb,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  unique (user_id, date)
);
select private.protect_own_rows('public.fitness_day_statuses');

create table public.fitness_targets (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  title text not null,
  subtitle text,
  position integer not null default 0,
  completed boolean default false,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz
);
create index on public.fitness_targets (user_id, position);
select private.protect_own_rows('public.fitness_targets');

-- The week is written as a whole by the service behind /routines/me; clients read it here.
create table public.fitness_weekly_routines (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  day_of_week smallint not null check (day_of_week between 0 and 6), -- 0 is Sunday
  is_rest boolean not null default false,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  unique (user_id, day_of_week)
);
select private.protect('public.fitness_weekly_routines');
grant select on public.fitness_weekly_routines to authenticated;
create policy "own rows" on public.fitness_weekly_routines for select to authenticated
  using (user_id = (select auth.uid()));

create table public.fitness_routine_exercises (
  id uuid primary key default gen_random_uuid(),
  routine_id uuid not null references public.fitness_weekly_routines on delete cascade,
  position integer not null,
  exercise_id text, -- of the exercise catalogue, or made by the client for a typed one
  name text not null,
  sets integer not null default 3,
  reps integer not null default 10,
  rest_seconds integer not null default 60,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz
);
create index on public.fitness_routine_exercises (routine_id, position);
select private.protect('public.fitness_routine_exercises');
grant select on public.fitness_routine_exercises to authenticated;
create policy "of own routines" on public.fitness_routine_exercises for select to authenticated
  using (exists (
    select from public.fitness_weekly_routines
    where id = routine_id and user_id = (select auth.uid())
  ));

-- The training days as search and the full backup read them: one row a day, named by its exercises.
create view public.fitness_routines with (security_invoker = true) as
select
  routine.id, routine.user_id, routine.day_of_week,
  string_agg(exercise.name, ', ' order by exercise.position) as name,
  jsonb_agg(
    jsonb_build_object(
      'exercise_id', exercise.exercise_id, 'name', exercise.name, 'sets', exercise.sets,
      'reps', exercise.reps, 'rest_seconds', exercise.rest_seconds
    ) order by exercise.position
  ) as exercises
from public.fitness_weekly_routines routine
join public.fitness_routine_exercises exercise on exercise.routine_id = routine.id
where not routine.is_rest
group by routine.id;
revoke all on public.fitness_routines from anon, authenticated;
grant select on public.fitness_routines to authenticated;

-- Part of the full backup.
create table public.fitness_weight_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  weight_kg numeric(6, 2) not null,
  created_at timestamptz not null default clock_timestamp()
);
create index on public.fitness_weight_logs (user_id, date);
select private.protect_own_rows('public.fitness_weight_logs');
