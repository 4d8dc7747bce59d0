-- Mood, sleep, water, meals, habits and journal of each day, and the settings of the cycle.
-- Moods are not checked: older clients may have stored others.

create table public.selfcare_daily_entries (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  mood text,
  sleep_hours numeric,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, date)
);
select private.protect_own_rows('public.selfcare_daily_entries');

create table public.selfcare_water_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  glasses integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, date)
);
select private.protect_own_rows('public.selfcare_water_logs');

create table public.selfcare_meals (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  type text not null,
  content text not null,
  meal_date date not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
create index on public.selfcare_meals (user_id, meal_date);
select private.protect_own_rows('public.selfcare_meals');

create table public.selfcare_habits (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  title text not null,
  category text not null default 'general',
  icon text default 'favorite',
  frequency text default 'daily',
  is_archived boolean not null default false,
  position integer not null default 0,
  created_at timestamptz not null default now(),
  unique (id, user_id)
);
create index on public.selfcare_habits (user_id);
select private.protect_own_rows('public.selfcare_habits');

create table public.selfcare_habit_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  habit_id uuid not null,
  date date not null,
  completed boolean not null default false,
  created_at timestamptz not null default now(),
  unique (habit_id, date),
  -- With the owner: a stranger's row would occupy the day and block the owner's tick.
  foreign key (habit_id, user_id) references public.selfcare_habits (id, user_id) on delete cascade
);
create index on public.selfcare_habit_logs (user_id, date);
select private.protect_own_rows('public.selfcare_habit_logs');

create table public.selfcare_journal_entries (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  mood text,
  energy_level smallint check (energy_level between 1 and 5),
  gratitude_text text,
  reflection_text text,
  tags text[] not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, date)
);
select private.protect_own_rows('public.selfcare_journal_entries');

-- The lengths have no default: without them the client knows that the cycle was never set up.
create table public.app_menstrual_settings (
  user_id uuid primary key references auth.users on delete cascade,
  is_enabled boolean not null default false,
  avg_cycle_length integer,
  avg_period_length integer,
  last_period_date date,
  regularity text check (regularity in ('regular', 'irregular')),
  updated_at timestamptz
);
select private.protect_own_rows('public.app_menstrual_settings');
