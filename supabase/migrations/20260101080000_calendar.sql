-- Calendars with their events and daily marks, and the daily cycle log.

create table public.calendars (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  name text not null,
  color text,
  type text not null default 'event',
  is_default boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (id, user_id)
);
create index on public.calendars (user_id, created_at);
select private.protect_own_rows('public.calendars');

-- The keys to a calendar carry the owner along, so that nobody writes into somebody else's.
create table public.calendar_events (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  calendar_id uuid not null,
  title text not null,
  description text,
  location text,
  timezone text,
  color text,
  icon text,
  date date,
  start_time timestamptz,
  end_time timestamptz,
  is_all_day boolean not null default false,
  is_recurring boolean not null default false,
  recurrence_frequency text,
  recurrence_until date,
  -- Days, as the client compares them: YYYY-MM-DD.
  recurrence_exceptions text[] default '{}',
  notification_minutes integer,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  foreign key (calendar_id, user_id) references public.calendars (id, user_id) on delete cascade
);
create index on public.calendar_events (user_id);
create index on public.calendar_events (calendar_id);
select private.protect_own_rows('public.calendar_events');

create table public.calendar_tracking_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  calendar_id uuid not null,
  date date not null,
  value smallint,
  notes text default '',
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, calendar_id, date),
  foreign key (calendar_id, user_id) references public.calendars (id, user_id) on delete cascade
);
create index on public.calendar_tracking_logs (calendar_id);
select private.protect_own_rows('public.calendar_tracking_logs');

-- A day has one mark, and the last one counts: a device that was offline can't know of an earlier
-- one, and its mark must not be refused when it arrives.
create function private.replace_tracking_log() returns trigger
language plpgsql set search_path = '' as $$
begin
  delete from public.calendar_tracking_logs
  where user_id = new.user_id and calendar_id = new.calendar_id and date = new.date
    and id <> new.id;
  return new;
end $$;
create trigger replace_tracking_log
  before insert or update of user_id, calendar_id, date on public.calendar_tracking_logs
  for each row execute function private.replace_tracking_log();

create table public.app_menstrual_logs (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  date date not null,
  flow_level text,
  mood text,
  energy_level smallint,
  symptoms text[] default '{}',
  notes text,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, date)
);
select private.protect_own_rows('public.app_menstrual_logs');
