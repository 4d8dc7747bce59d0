-- Written by `npm run db:types` from the migrations, to be read: it is never applied.
--
-- Row-level security is on for every table. Unless a table says "without", it also has the policies
-- "not suspended" and "signed in" and the trigger need_session, which keep out suspended accounts,
-- ended sessions and those that owe their second factor. Each update stamps a column updated_at.
-- service_role may do everything in "public". Only functions reach the tables of "private".

create table academic_class_sessions (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  subject_id uuid not null,
  start_time text not null,
  end_time text,
  day_of_week smallint,
  classroom text,
  location text,
  notification_minutes integer,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (subject_id, user_id) references academic_subjects(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (subject_id)
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table academic_grade_items (
  id uuid not null default gen_random_uuid(),
  grade_id uuid not null,
  name text,
  weight numeric,
  score numeric,
  created_at timestamp with time zone not null default private.next_instant(),
  entered_scale text,
  primary key (id),
  foreign key (grade_id) references academic_grades(id) on delete cascade
);
-- index (grade_id)
-- trigger convert_late_grade before insert or update of entered_scale for each row when (new.entered_scale is not null) execute function private.convert_late_grade()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('(select user_id from public.academic_grades where id = grade_id)', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('(select user_id from public.academic_grades where id = grade_id)', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('(select user_id from public.academic_grades where id = grade_id)', 'id')
-- policy "own grades" for all to authenticated using ((exists ( select from academic_grades grade where ((grade.id = academic_grade_items.grade_id) and (grade.user_id = auth.uid())))))
-- granted: delete, insert, select, update to authenticated

create table academic_grades (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  subject_id uuid,
  title text,
  weight numeric,
  average numeric,
  color text,
  trend text,
  created_at timestamp with time zone not null default private.next_instant(),
  updated_at timestamp with time zone,
  entered_scale text,
  primary key (id),
  foreign key (subject_id, user_id) references academic_subjects(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (subject_id)
-- index (user_id, created_at)
-- trigger convert_late_grade before insert or update of entered_scale for each row when (new.entered_scale is not null) execute function private.convert_late_grade()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table academic_project_subtasks (
  id uuid not null default gen_random_uuid(),
  project_id uuid not null,
  title text not null,
  is_completed boolean not null default false,
  created_at timestamp with time zone not null default private.next_instant(),
  primary key (id),
  foreign key (project_id) references academic_projects(id) on delete cascade
);
-- index (project_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('(select user_id from public.academic_projects where id = project_id)', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('(select user_id from public.academic_projects where id = project_id)', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('(select user_id from public.academic_projects where id = project_id)', 'id')
-- policy "own projects" for all to authenticated using ((exists ( select from academic_projects project where ((project.id = academic_project_subtasks.project_id) and (project.user_id = auth.uid())))))
-- granted: delete, insert, select, update to authenticated

create table academic_projects (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  subject_id uuid,
  title text not null,
  type text not null default 'project'::text,
  due_date date,
  due_time time without time zone,
  end_time time without time zone,
  color text,
  members text,
  details text,
  notification_minutes integer,
  progress integer default 0,
  status text default 'pending'::text,
  is_completed boolean default false,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (subject_id, user_id) references academic_subjects(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (subject_id)
-- index (user_id, due_date)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table academic_resources (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  subject_id uuid,
  project_id uuid,
  title text not null,
  type text not null,
  url text,
  size bigint,
  category text,
  notes text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (project_id, user_id) references academic_projects(id, user_id) on delete set null (project_id),
  foreign key (subject_id, user_id) references academic_subjects(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (project_id)
-- index (subject_id)
-- index (user_id, created_at)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table academic_semesters (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  name text not null,
  start_date date,
  end_date date,
  progress integer default 0,
  total_weeks integer default 16,
  current_week integer default 1,
  gpa numeric default 0,
  color text,
  is_archived boolean not null default false,
  archived_at timestamp with time zone,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  primary key (id),
  unique (id, user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, created_at)
-- trigger keep_passed_credits before delete for each row when (old.is_archived and greatest(old.updated_at, old.archived_at) < (now() - '30 days'::interval)) execute function private.keep_passed_credits()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table academic_subjects (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  semester_id uuid,
  name text not null,
  code text,
  credits integer default 3,
  color text,
  professor_name text,
  professor_email text,
  professor text,
  schedule jsonb default '[]'::jsonb,
  notification_minutes integer,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (semester_id, user_id) references academic_semesters(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (semester_id)
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table app_announcements (
  id uuid not null default gen_random_uuid(),
  title text not null,
  message text not null,
  translations jsonb,
  type text not null default 'info'::text,
  display_type text not null default 'banner'::text,
  is_active boolean not null default true,
  starts_at timestamp with time zone,
  ends_at timestamp with time zone,
  last_sent_at timestamp with time zone,
  target_url text,
  target_button_text text,
  link text,
  created_by uuid default auth.uid(),
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (created_by) references app_users(id) on delete set null
);
-- index (created_at desc)
-- index (created_by)
-- policy "add" for insert to authenticated with check (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "change" for update to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "read" for select to anon, authenticated using (true)
-- policy "remove" for delete to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- without policy "not suspended"
-- granted: select to anon; delete, insert, select, update to authenticated
-- sends live changes

create table app_audit_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid default auth.uid(),
  action text not null,
  target_id text,
  details jsonb,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (user_id) references app_users(id) on delete set null
);
-- index (action)
-- index (created_at desc)
-- index (target_id)
-- index (user_id)
-- trigger limit_audit_logs before insert for each row execute function private.limit_audit_logs()
-- policy "count downloads" for insert to anon, authenticated with check (((action = 'download_click'::text) and ((user_id is null) or (user_id = auth.uid())) and ((details ->> 'platform'::text) = any (array['android'::text, 'windows'::text, 'mac'::text, 'linux'::text])) and ((details - '{platform,timestamp}'::text[]) = '{}'::jsonb) and (length((details)::text) < 200)))
-- policy "read" for select to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- without policy "not suspended"
-- granted: insert (action), insert (details), insert (user_id) to anon; insert (action), insert (details), insert (user_id), select to authenticated

create table app_changelog_translations (
  changelog_id uuid not null,
  language text not null,
  content text not null,
  primary key (changelog_id, language),
  foreign key (changelog_id) references app_changelogs(id) on delete cascade,
  check (language = any (array['es'::text, 'en'::text]))
);
-- policy "publish" for all to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "read" for select to authenticated using (true)
-- granted: delete, insert, select, update to authenticated

create table app_changelogs (
  id uuid not null default gen_random_uuid(),
  version text not null,
  created_at timestamp with time zone not null default now(),
  primary key (id)
);
-- policy "publish" for all to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "read" for select to authenticated using (true)
-- granted: delete, insert, select, update to authenticated

create table app_changes (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  table_name text not null,
  row_ids uuid[],
  page text default private.calling_page(),
  changed_at timestamp with time zone not null default clock_timestamp(),
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, changed_at)
-- policy "own rows" for select to authenticated using ((user_id = auth.uid()))
-- granted: select to authenticated
-- sends live changes

create table app_collaboration_invites (
  id uuid not null default gen_random_uuid(),
  sender_id uuid not null,
  receiver_id uuid not null,
  type text not null,
  target_id uuid not null,
  title text not null,
  status text not null default 'pending'::text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (receiver_id) references app_users(id) on delete cascade,
  foreign key (sender_id) references app_users(id) on delete cascade,
  check (sender_id <> receiver_id),
  check (status = any (array['pending'::text, 'accepted'::text, 'rejected'::text])),
  check (length(title) <= 1000),
  check (length(type) <= 100)
);
-- index (receiver_id, created_at desc)
-- index (sender_id, created_at)
-- unique index (sender_id, receiver_id, target_id, type) where (status = 'pending'::text)
-- trigger limit_invitations before insert for each row execute function private.limit_invitations()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('receiver_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('receiver_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('receiver_id', 'id')
-- policy "invite to own projects" for insert to authenticated with check (((sender_id = auth.uid()) and (status = 'pending'::text) and ((type <> 'academic_project'::text) or (exists ( select from academic_projects project where ((project.id = app_collaboration_invites.target_id) and (project.user_id = auth.uid())))))))
-- policy "receiver answers once" for update to authenticated using (((receiver_id = auth.uid()) and (status = 'pending'::text))) with check (((receiver_id = auth.uid()) and (status <> 'pending'::text)))
-- policy "sender and receiver" for select to authenticated using (((auth.uid() = sender_id) or (auth.uid() = receiver_id)))
-- granted: insert (receiver_id), insert (sender_id), insert (status), insert (target_id), insert (title), insert (type), select, update (status), update (updated_at) to authenticated

create table app_legal_documents (
  id uuid not null default gen_random_uuid(),
  type text not null,
  content text not null,
  version integer not null,
  is_active boolean not null default true,
  created_by uuid default auth.uid(),
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (created_by) references app_users(id) on delete set null,
  check (type = any (array['terms'::text, 'privacy'::text, 'cookies'::text]))
);
-- index (created_by)
-- index (version desc, created_at desc)
-- policy "read" for select to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- granted: select to authenticated

create table app_menstrual_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  flow_level text,
  mood text,
  energy_level smallint,
  symptoms text[] default '{}'::text[],
  notes text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (user_id, date),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table app_menstrual_settings (
  user_id uuid not null,
  is_enabled boolean not null default false,
  avg_cycle_length integer,
  avg_period_length integer,
  last_period_date date,
  regularity text,
  updated_at timestamp with time zone,
  primary key (user_id),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (regularity = any (array['regular'::text, 'irregular'::text]))
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table app_modules (
  id text not null,
  name text not null,
  is_active boolean not null default true,
  primary key (id)
);
-- policy "read" for select to anon, authenticated using (true)
-- policy "switch" for update to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- without policy "not suspended"
-- granted: select to anon; select, update (is_active) to authenticated
-- sends live changes

create table app_project_members (
  project_id uuid not null,
  user_id uuid not null,
  role text not null default 'member'::text,
  created_at timestamp with time zone not null default now(),
  primary key (project_id, user_id),
  foreign key (project_id) references academic_projects(id) on delete cascade,
  foreign key (user_id) references app_users(id) on delete cascade,
  check (role = 'member'::text)
);
-- index (user_id)
-- trigger skip_existing_member before insert for each row execute function private.skip_existing_member()
-- policy "join when invited" for insert to authenticated with check (((user_id = auth.uid()) and (exists ( select from app_collaboration_invites invite where ((invite.receiver_id = auth.uid()) and (invite.type = 'academic_project'::text) and (invite.target_id = app_project_members.project_id) and (invite.status <> 'rejected'::text))))))
-- policy "member and owner" for select to authenticated using (((user_id = auth.uid()) or (exists ( select from academic_projects project where ((project.id = app_project_members.project_id) and (project.user_id = auth.uid()))))))
-- granted: insert, select to authenticated

create table app_roles (
  id uuid not null default gen_random_uuid(),
  name text not null,
  primary key (id),
  unique (name)
);
-- policy "read" for select to authenticated using (true)
-- without policy "not suspended"
-- granted: select to authenticated

create table app_system_settings (
  key text not null,
  value jsonb,
  updated_at timestamp with time zone not null default now(),
  primary key (key)
);
-- policy "add" for insert to authenticated with check (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "change" for update to authenticated using (private.has_role(variadic array['admin'::text, 'owner'::text]))
-- policy "read" for select to anon, authenticated using (true)
-- without policy "not suspended"
-- granted: select to anon; insert, select, update to authenticated
-- sends live changes

create view app_user_cards as
 SELECT id,
    full_name,
    username,
    avatar_url
   FROM app_users
  WHERE ( SELECT private.need_session() AND private.is_active());
-- granted: select to authenticated

create table app_user_fcm_tokens (
  user_id uuid not null,
  token text not null,
  device_type text,
  last_updated timestamp with time zone not null default now(),
  primary key (user_id, token),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (length(token) <= 2000)
);
-- trigger drop_old_tokens after insert for each statement execute function private.drop_old_tokens()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table app_user_preferences (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  preferences jsonb not null default '{}'::jsonb,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  changes jsonb,
  primary key (user_id),
  unique (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger merge_changes before insert or update for each row when (new.changes is not null) execute function private.merge_preference_changes()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid()))
-- without policy "not suspended"
-- granted: delete, insert, select, update to authenticated

create table app_user_roles (
  user_id uuid not null,
  role_id uuid not null,
  created_at timestamp with time zone not null default now(),
  primary key (user_id, role_id),
  foreign key (role_id) references app_roles(id) on delete cascade,
  foreign key (user_id) references app_users(id) on delete cascade
);
-- index (role_id)
-- trigger record_role_change after insert or delete for each row execute function private.record_role_change()
-- policy "grant" for insert to authenticated with check ((private.may_grant(role_id) and private.may_manage(user_id)))
-- policy "own roles, staff all" for select to authenticated using (((user_id = auth.uid()) or private.is_staff()))
-- policy "withdraw" for delete to authenticated using ((private.may_grant(role_id) and private.may_manage(user_id)))
-- without policy "not suspended"
-- granted: delete, insert, select to authenticated

create table app_user_totp (
  user_id uuid not null,
  secret bytea not null,
  last_step bigint not null,
  created_at timestamp with time zone not null default now(),
  primary key (user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'null::uuid')
-- policy "own row" for select to authenticated using ((user_id = auth.uid()))
-- without policy "not suspended"
-- granted: select (user_id) to authenticated

create table app_users (
  id uuid not null,
  email text,
  full_name text,
  username text,
  username_last_changed_at timestamp with time zone,
  avatar_url text,
  is_suspended boolean not null default false,
  accepted_terms_version integer not null default 0,
  accepted_terms_at timestamp with time zone,
  accepted_privacy_at timestamp with time zone,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (id) references auth.users(id) on delete cascade,
  check (length(avatar_url) <= 2000),
  check (length(full_name) <= 200),
  check (username ~ '^[A-Za-z0-9_]{3,30}$'::text)
);
-- unique index (lower(username))
-- trigger forget_in_audit_logs before delete for each row execute function private.forget_in_audit_logs()
-- trigger guard_account before update for each row execute function private.guard_account()
-- trigger record_reactivation after update of is_suspended for each row when (new.id <> auth.uid() and old.is_suspended and not new.is_suspended) execute function private.record_staff_change('reactivate_user')
-- trigger record_staff_save after update of full_name for each row when (new.id <> auth.uid()) execute function private.record_staff_change('update_user_info')
-- trigger record_suspension after update of is_suspended for each row when (new.id <> auth.uid() and new.is_suspended and not old.is_suspended) execute function private.record_staff_change('suspend_user')
-- policy "change own account, staff all" for update to authenticated using ((((id = auth.uid()) and private.is_active()) or private.is_staff()))
-- policy "only accounts within reach" as restrictive for update to authenticated using (true) with check (((id = auth.uid()) or private.may_manage(id)))
-- policy "own account, staff all" for select to authenticated using (((id = auth.uid()) or private.is_staff()))
-- policy "who invited me" for select to authenticated using ((id in private.acquaintances()))
-- without policy "not suspended"
-- granted: select, update (accepted_privacy_at), update (accepted_terms_at), update (accepted_terms_version), update (avatar_url), update (full_name), update (is_suspended), update (username), update (username_last_changed_at) to authenticated
-- sends live changes

create table calendar_events (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  calendar_id uuid not null,
  title text not null,
  description text,
  location text,
  timezone text,
  color text,
  icon text,
  date date,
  start_time timestamp with time zone,
  end_time timestamp with time zone,
  is_all_day boolean not null default false,
  is_recurring boolean not null default false,
  recurrence_frequency text,
  recurrence_until date,
  recurrence_exceptions text[] default '{}'::text[],
  notification_minutes integer,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  instead_of jsonb,
  primary key (id),
  foreign key (calendar_id, user_id) references calendars(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (calendar_id)
-- index (user_id)
-- trigger leave_series before insert or update for each row when (new.instead_of is not null) execute function private.leave_series()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table calendar_tracking_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  calendar_id uuid not null,
  date date not null,
  value smallint,
  notes text default ''::text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (user_id, calendar_id, date),
  foreign key (calendar_id, user_id) references calendars(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (calendar_id)
-- trigger replace_tracking_log before insert or update of user_id, calendar_id, date for each row execute function private.replace_tracking_log()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table calendars (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  name text not null,
  color text,
  type text not null default 'event'::text,
  is_default boolean not null default false,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, created_at)
-- trigger keep_id_of_first before insert or update of id for each row when (new.id <> new.user_id) execute function private.keep_id_of_first_calendar()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table dev_project_bin (
  id uuid not null,
  user_id uuid not null,
  project jsonb not null,
  tasks jsonb not null,
  deleted_at timestamp with time zone not null default now(),
  primary key (user_id, id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table dev_project_minutes (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  task_id uuid not null,
  minutes integer not null,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (task_id, user_id) references dev_project_tasks(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (minutes > 0)
);
-- index (task_id)
-- index (user_id)
-- trigger count_minutes after insert for each row execute function private.count_project_minutes()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table dev_project_tasks (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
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
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (project_id, user_id) references dev_projects(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (project_id, "position")
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table dev_projects (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  title text not null,
  description text,
  status text default 'Active'::text,
  category text default 'dev'::text,
  tags text[] default '{}'::text[],
  theme text default 'light'::text,
  priority text default 'not_urgent_important'::text,
  due_date date,
  target_milestone text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, created_at)
-- trigger keep_deleted before delete for each row when (pg_trigger_depth() = 0) execute function private.keep_deleted_project()
-- trigger restore_deleted before insert for each row execute function private.restore_deleted_project()
-- trigger restore_tasks after insert for each row execute function private.restore_deleted_tasks()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_accounts (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  name text not null,
  type text not null default 'wallet'::text,
  currency text not null default 'USD'::text,
  balance numeric(18,2) not null default 0,
  color text default 'bg-primary text-on-primary'::text,
  budget_limit numeric(18,2) not null default 0,
  strict_limit boolean not null default false,
  savings_goal numeric(18,2) not null default 0,
  savings_goal_name text,
  is_archived boolean not null default false,
  is_active boolean not null default true,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  former_rates jsonb not null default '{}'::jsonb,
  entered_in text,
  primary key (id),
  unique (id, user_id),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (balance <> 'NaN'::numeric),
  check (budget_limit <> 'NaN'::numeric),
  check (currency ~ '^[A-Z]{3}$'::text),
  check (savings_goal <> 'NaN'::numeric)
);
-- index (user_id, created_at)
-- trigger convert_late_limits before update of entered_in for each row when (new.entered_in <> new.currency) execute function private.convert_late_limits()
-- trigger follow_restored_currency before update of currency for each row when (new.currency <> old.currency and new.former_rates = old.former_rates) execute function private.follow_restored_currency()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_categories (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  name text not null,
  type text not null default 'expense'::text,
  icon text default 'category'::text,
  color text default '#3B82F6'::text,
  is_default boolean not null default false,
  created_at timestamp with time zone not null default clock_timestamp(),
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (type = any (array['income'::text, 'expense'::text]))
);
-- unique index (user_id, name, type) where is_default
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_receipts (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  transaction_id uuid not null,
  storage_path text not null,
  file_name text not null,
  mime_type text,
  size_bytes bigint,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (transaction_id, user_id) references finance_transactions(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (transaction_id)
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_recurring_transactions (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  account_id uuid not null,
  category_id uuid,
  title text not null,
  description text,
  amount numeric(18,2) not null,
  type text not null,
  frequency text not null,
  interval_count integer not null default 1,
  start_date date not null,
  end_date date,
  next_run_date date not null,
  next_execution_date date,
  is_active boolean not null default true,
  reminder_days integer,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  entered_in text,
  primary key (id),
  foreign key (account_id, user_id) references finance_accounts(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (amount >= 0::numeric and amount <> 'NaN'::numeric),
  check (frequency = any (array['daily'::text, 'weekly'::text, 'monthly'::text, 'yearly'::text])),
  check (type = any (array['income'::text, 'expense'::text]))
);
-- index (account_id)
-- index (user_id, next_run_date)
-- trigger convert_late_amount before insert or update of entered_in for each row when (new.entered_in is not null) execute function private.convert_late_amount()
-- trigger refuse_deleted_account after insert or update of account_id for each row when (CURRENT_USER = 'authenticated'::name) execute function private.refuse_deleted_account()
-- trigger replace_former_category before insert or update of category_id for each row when (new.category_id is not null) execute function private.replace_former_category()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_transactions (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  account_id uuid not null,
  category_id uuid,
  amount numeric(18,2) not null,
  type text not null,
  title text not null,
  description text,
  date date not null,
  transfer_id uuid,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  entered_in text,
  primary key (id),
  unique (id, user_id),
  foreign key (account_id, user_id) references finance_accounts(id, user_id) on delete cascade,
  foreign key (transfer_id, user_id) references finance_transfers(id, user_id) on delete set null (transfer_id),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (amount >= 0::numeric and amount <> 'NaN'::numeric),
  check (type = any (array['income'::text, 'expense'::text]))
);
-- index (account_id)
-- index (transfer_id)
-- index (user_id, date, created_at)
-- trigger change_other_side after update of amount, date, type, account_id for each row when (CURRENT_USER = 'authenticated'::name and new.transfer_id is not null and (new.amount <> old.amount or new.date <> old.date or new.type <> old.type or new.account_id <> old.account_id)) execute function private.change_other_side()
-- trigger convert_late_amount before insert or update of entered_in for each row when (new.entered_in is not null) execute function private.convert_late_amount()
-- trigger delete_other_side after delete for each row when (CURRENT_USER = 'authenticated'::name and old.transfer_id is not null) execute function private.delete_other_side()
-- trigger refuse_deleted_account after insert or update of account_id for each row when (CURRENT_USER = 'authenticated'::name) execute function private.refuse_deleted_account()
-- trigger replace_former_category before insert or update of category_id for each row when (new.category_id is not null) execute function private.replace_former_category()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table finance_transfers (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  from_account_id uuid not null,
  to_account_id uuid not null,
  amount numeric(18,2) not null,
  date date not null,
  note text,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (id, user_id),
  foreign key (from_account_id, user_id) references finance_accounts(id, user_id) on delete cascade,
  foreign key (to_account_id, user_id) references finance_accounts(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (amount >= 0::numeric and amount <> 'NaN'::numeric)
);
-- index (from_account_id)
-- index (to_account_id)
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table fitness_day_statuses (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  status text not null,
  progress numeric(6,2) not null default 0,
  workout_logs jsonb,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  by_checklist boolean not null default false,
  replaces text[],
  primary key (id),
  unique (user_id, date),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (status = any (array['done'::text, 'completed'::text, 'in_progress'::text, 'pending'::text]))
);
-- trigger keep_finished_workout before update for each row when ((old.status = any (array['done'::text, 'completed'::text])) and not old.by_checklist and (new.by_checklist or (new.status <> all (array['done'::text, 'completed'::text])))) execute function private.keep_finished_workout()
-- trigger keep_other_workouts before update for each row when (new.workout_logs is distinct from old.workout_logs or new.replaces is not null) execute function private.keep_other_workouts()
-- trigger limit_workout_logs before insert or update of workout_logs for each row when (pg_column_size(new.workout_logs) > 1000000) execute function private.limit_workout_logs()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table fitness_routine_exercises (
  id uuid not null default gen_random_uuid(),
  routine_id uuid not null,
  position integer not null,
  exercise_id text,
  name text not null,
  sets integer not null default 3,
  reps integer not null default 10,
  rest_seconds integer not null default 60,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  entry_id text,
  primary key (id),
  unique (routine_id, "position"),
  foreign key (routine_id) references fitness_weekly_routines(id) on delete cascade
);
-- policy "of own routines" for select to authenticated using ((exists ( select from fitness_weekly_routines where ((fitness_weekly_routines.id = fitness_routine_exercises.routine_id) and (fitness_weekly_routines.user_id = auth.uid())))))
-- granted: select to authenticated

create view fitness_routines as
 SELECT routine.id,
    routine.user_id,
    routine.day_of_week,
    string_agg(exercise.name, ', '::text ORDER BY exercise."position") AS name,
    jsonb_agg(jsonb_build_object('exercise_id', exercise.exercise_id, 'name', exercise.name, 'sets', exercise.sets, 'reps', exercise.reps, 'rest_seconds', exercise.rest_seconds) ORDER BY exercise."position") AS exercises
   FROM fitness_weekly_routines routine
     JOIN fitness_routine_exercises exercise ON exercise.routine_id = routine.id
  WHERE NOT routine.is_rest
  GROUP BY routine.id;
-- granted: select to authenticated

create table fitness_targets (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  title text not null,
  subtitle text,
  position integer not null default 0,
  completed boolean default false,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, "position")
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table fitness_weekly_routines (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  day_of_week smallint not null,
  is_rest boolean not null default false,
  created_at timestamp with time zone not null default clock_timestamp(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (user_id, day_of_week),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (day_of_week >= 0 and day_of_week <= 6)
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for select to authenticated using ((user_id = auth.uid()))
-- granted: select to authenticated

create table fitness_weight_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  weight_kg numeric(6,2) not null,
  created_at timestamp with time zone not null default clock_timestamp(),
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, date)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table recipe_ingredients (
  id uuid not null default gen_random_uuid(),
  recipe_id uuid not null,
  position integer not null default 0,
  name text not null,
  amount text not null default ''::text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (recipe_id) references recipes(id) on delete cascade
);
-- index (recipe_id)
-- policy "of own recipes" for all to authenticated using ((recipe_id in ( select recipes.id from recipes where (recipes.user_id = auth.uid()))))
-- granted: delete, insert, select, update to authenticated

create table recipe_meal_plans (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  week_start date not null,
  day_of_week smallint not null,
  meal_type text not null,
  recipe_id uuid,
  is_completed boolean not null default false,
  completed_at timestamp with time zone,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (user_id, week_start, day_of_week, meal_type),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (day_of_week >= 0 and day_of_week <= 6),
  check (meal_type = any (array['breakfast'::text, 'lunch'::text, 'dinner'::text, 'snack'::text]))
);
-- index (recipe_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table recipe_publication_ingredients (
  id uuid not null default gen_random_uuid(),
  public_recipe_id uuid not null,
  order_index integer not null,
  name text not null,
  amount text not null default ''::text,
  unit text,
  primary key (id),
  foreign key (public_recipe_id) references recipe_publications(id) on delete cascade
);
-- index (public_recipe_id)
-- policy "as the publication" for select to authenticated using ((exists ( select from recipe_publications p where (p.id = recipe_publication_ingredients.public_recipe_id))))
-- granted: select to authenticated

create table recipe_publication_likes (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  public_recipe_id uuid not null,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  unique (user_id, public_recipe_id),
  foreign key (public_recipe_id) references recipe_publications(id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (public_recipe_id)
-- trigger recount_publication after insert or delete for each row execute function private.recount_publication('public_recipe_id')
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "like an approved recipe" for insert to authenticated with check (((user_id = auth.uid()) and (exists ( select from recipe_publications p where ((p.id = recipe_publication_likes.public_recipe_id) and (p.status = 'approved'::text))))))
-- policy "see own" for select to authenticated using ((user_id = auth.uid()))
-- policy "take back own" for delete to authenticated using ((user_id = auth.uid()))
-- granted: delete, insert, select to authenticated

create table recipe_publication_notes (
  id uuid not null,
  notes text,
  rejection_reason text,
  admin_feedback text,
  primary key (id),
  foreign key (id) references recipe_publications(id) on delete cascade
);
-- policy "author and moderators" for select to authenticated using ((private.has_role(variadic array['admin'::text, 'owner'::text]) or (exists ( select from recipe_publications publication where ((publication.id = recipe_publication_notes.id) and (publication.author_id = auth.uid()))))))
-- granted: select to authenticated

create table recipe_publication_reports (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  public_recipe_id uuid not null,
  reason text not null,
  created_at timestamp with time zone not null default now(),
  resolved_at timestamp with time zone,
  primary key (id),
  unique (user_id, public_recipe_id),
  foreign key (public_recipe_id) references recipe_publications(id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (reason = any (array['spam'::text, 'inappropriate'::text, 'copyright'::text, 'other'::text]))
);
-- index (public_recipe_id)
-- trigger recount_publication after insert or delete or update for each row execute function private.recount_publication('public_recipe_id')
-- policy "report an approved recipe" for insert to authenticated with check (((user_id = auth.uid()) and (exists ( select from recipe_publications p where ((p.id = recipe_publication_reports.public_recipe_id) and (p.status = 'approved'::text))))))
-- policy "see own" for select to authenticated using ((user_id = auth.uid()))
-- granted: insert (created_at), insert (id), insert (public_recipe_id), insert (reason), insert (user_id), select to authenticated

create table recipe_publication_steps (
  id uuid not null default gen_random_uuid(),
  public_recipe_id uuid not null,
  step_number integer not null,
  instruction text not null,
  primary key (id),
  foreign key (public_recipe_id) references recipe_publications(id) on delete cascade
);
-- index (public_recipe_id)
-- policy "as the publication" for select to authenticated using ((exists ( select from recipe_publications p where (p.id = recipe_publication_steps.public_recipe_id))))
-- granted: select to authenticated

create table recipe_publication_tags (
  id uuid not null default gen_random_uuid(),
  public_recipe_id uuid not null,
  tag text not null,
  primary key (id),
  foreign key (public_recipe_id) references recipe_publications(id) on delete cascade
);
-- index (public_recipe_id)
-- policy "as the publication" for select to authenticated using ((exists ( select from recipe_publications p where (p.id = recipe_publication_tags.public_recipe_id))))
-- granted: select to authenticated

create table recipe_publications (
  id uuid not null default gen_random_uuid(),
  author_id uuid not null,
  author_name text not null default ''::text,
  title text not null,
  description text,
  category text not null default 'general'::text,
  prep_time text,
  difficulty text default 'easy'::text,
  servings numeric not null default 1,
  calories_kcal numeric,
  protein_g numeric,
  carbs_g numeric,
  video_url text,
  image_path text,
  status text not null default 'pending'::text,
  likes_count integer not null default 0,
  saved_count integer not null default 0,
  reports_count integer not null default 0,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (author_id) references auth.users(id) on delete cascade,
  check (image_path ~ (((('^'::text || author_id) || '/'::text) || id) || '\.[a-z0-9]{1,5}$'::text)),
  check (status = any (array['pending'::text, 'approved'::text, 'rejected'::text, 'removed'::text]))
);
-- index (author_id)
-- index (status, likes_count, created_at)
-- trigger complete_video_link before insert for each row execute function private.complete_video_link()
-- trigger refuse_back_to_pending before update for each row when (CURRENT_USER = 'authenticated'::name and old.status <> 'pending'::text and new.status = 'pending'::text) execute function private.refuse_back_to_pending()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('author_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('author_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('author_id', 'id')
-- trigger withdraw_retracted_photos after update of status for each row when (CURRENT_USER = 'authenticated'::name and new.status = 'removed'::text) execute function private.withdraw_retracted_photos()
-- policy "approved, own or to be moderated" for select to authenticated using (((status = 'approved'::text) or (author_id = auth.uid()) or private.has_role(variadic array['admin'::text, 'owner'::text])))
-- policy "own, to retract or add the photo" for update to authenticated using (((author_id = auth.uid()) and (status = any (array['pending'::text, 'approved'::text])))) with check (((author_id = auth.uid()) and (status = any (array['pending'::text, 'removed'::text]))))
-- policy "own, when finished" for delete to authenticated using (((author_id = auth.uid()) and (status = any (array['rejected'::text, 'removed'::text]))))
-- granted: delete, select, update (image_path), update (status) to authenticated

create table recipe_steps (
  id uuid not null default gen_random_uuid(),
  recipe_id uuid not null,
  position integer not null default 0,
  text text not null,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (recipe_id) references recipes(id) on delete cascade
);
-- index (recipe_id)
-- policy "of own recipes" for all to authenticated using ((recipe_id in ( select recipes.id from recipes where (recipes.user_id = auth.uid()))))
-- granted: delete, insert, select, update to authenticated

create table recipe_tags (
  id uuid not null default gen_random_uuid(),
  recipe_id uuid not null,
  tag text not null,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (recipe_id) references recipes(id) on delete cascade
);
-- index (recipe_id)
-- policy "of own recipes" for all to authenticated using ((recipe_id in ( select recipes.id from recipes where (recipes.user_id = auth.uid()))))
-- granted: delete, insert, select, update to authenticated

create table recipes (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  title text not null,
  description text,
  category text not null default 'general'::text,
  prep_time text,
  difficulty text default 'easy'::text,
  servings numeric not null default 1,
  calories_kcal numeric,
  protein_g numeric,
  carbs_g numeric,
  notes text,
  video_url text,
  image_path text,
  is_favorite boolean not null default false,
  source_public_id uuid,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  new_lists jsonb,
  lists_version uuid,
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (source_public_id)
-- index (user_id, created_at)
-- trigger add_lists after insert referencing new table as added for each statement execute function private.add_recipe_lists()
-- trigger recount_publication after insert or delete for each row execute function private.recount_publication('source_public_id')
-- trigger replace_lists before update for each row when (new.new_lists is not null) execute function private.replace_recipe_lists()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_clearings (
  user_id uuid not null,
  id uuid not null default gen_random_uuid(),
  primary key (user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated
-- sends live changes

create table selfcare_daily_entries (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  mood text,
  sleep_hours numeric,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  step_ids uuid[] not null default '{}'::uuid[],
  primary key (id),
  unique (user_id, date),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_habit_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  habit_id uuid not null,
  date date not null,
  completed boolean not null default false,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  unique (habit_id, date),
  foreign key (habit_id, user_id) references selfcare_habits(id, user_id) on delete cascade,
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, date)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_habits (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  title text not null,
  category text not null default 'general'::text,
  icon text default 'favorite'::text,
  frequency text default 'daily'::text,
  is_archived boolean not null default false,
  position integer not null default 0,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  unique (id, user_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_journal_entries (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  mood text,
  energy_level smallint,
  gratitude_text text,
  reflection_text text,
  tags text[] not null default '{}'::text[],
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  unique (user_id, date),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (energy_level >= 1 and energy_level <= 5)
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_meals (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  type text not null,
  content text not null,
  meal_date date not null,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id, meal_date)
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_steps (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  counter text not null,
  amount smallint not null,
  created_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (user_id) references auth.users(id) on delete cascade,
  check (counter = any (array['water'::text, 'sleep'::text]))
);
-- index (user_id)
-- trigger count_step after insert for each row execute function private.count_selfcare_step()
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table selfcare_water_logs (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  date date not null,
  glasses integer not null default 0,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone,
  step_ids uuid[] not null default '{}'::uuid[],
  primary key (id),
  unique (user_id, date),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- trigger tell_devices_of_delete after delete referencing old table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_insert after insert referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- trigger tell_devices_of_update after update referencing new table as changed for each statement execute function private.note_changes('user_id', 'id')
-- policy "own rows" for all to authenticated using ((user_id = auth.uid())) with check ((user_id = auth.uid()))
-- granted: delete, insert, select, update to authenticated

create table support_chats (
  id uuid not null default gen_random_uuid(),
  user_id uuid,
  subject text not null,
  status text not null default 'open'::text,
  type text,
  category text,
  description text,
  contact_name text,
  contact_email text,
  language text default 'es'::text,
  claimed_by uuid,
  rating smallint,
  rating_feedback text,
  unread_user_count integer not null default 0,
  unread_admin_count integer not null default 0,
  last_message_preview text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  primary key (id),
  foreign key (claimed_by) references app_users(id) on delete set null,
  foreign key (user_id) references app_users(id) on delete cascade,
  check (length(subject) <= 300 and length(description) <= 10000 and length(rating_feedback) <= 5000 and length(contact_name) <= 300 and length(contact_email) <= 300 and length(category) <= 100 and length(language) <= 10),
  check (rating >= 1 and rating <= 5),
  check (status = any (array['open'::text, 'closed'::text])),
  check (type = any (array['chat'::text, 'ticket'::text, ''::text]))
);
-- index (claimed_by)
-- index (lower(contact_email))
-- index (updated_at desc)
-- index (user_id, updated_at desc)
-- trigger guard_chat before update for each row execute function private.guard_chat()
-- trigger limit_open_chats before insert for each row execute function private.limit_open_chats()
-- policy "holder and staff change" for update to authenticated using (((user_id = auth.uid()) or private.is_staff()))
-- policy "holder and staff read" for select to authenticated using (((user_id = auth.uid()) or private.is_staff()))
-- policy "open own" for insert to authenticated with check (((user_id = auth.uid()) and (status = 'open'::text)))
-- granted: insert (category), insert (contact_email), insert (contact_name), insert (description), insert (id), insert (language), insert (status), insert (subject), insert (type), insert (user_id), select, update (claimed_by), update (rating), update (rating_feedback), update (status), update (unread_admin_count), update (unread_user_count), update (updated_at) to authenticated
-- sends live changes

create table support_messages (
  id uuid not null default gen_random_uuid(),
  chat_id uuid not null,
  sender_id uuid,
  is_staff boolean not null default false,
  message text not null,
  created_at timestamp with time zone not null default clock_timestamp(),
  primary key (id),
  foreign key (chat_id) references support_chats(id) on delete cascade,
  foreign key (sender_id) references app_users(id) on delete set null
);
-- index (chat_id, created_at)
-- index (sender_id)
-- trigger count_message after insert for each row execute function private.count_message()
-- trigger limit_message_rate before insert for each row execute function private.limit_message_rate()
-- policy "holder and staff read" for select to authenticated using ((private.is_staff() or (exists ( select from support_chats chat where ((chat.id = support_messages.chat_id) and (chat.user_id = auth.uid()))))))
-- policy "holder and staff write" for insert to authenticated with check (((sender_id = auth.uid()) and (private.is_staff() or (private.is_sendable(message) and (exists ( select from support_chats chat where ((chat.id = support_messages.chat_id) and (chat.user_id = auth.uid()) and (chat.status = 'open'::text) and ((chat.type is distinct from 'ticket'::text) or (chat.claimed_by is not null)))))))))
-- granted: insert (chat_id), insert (id), insert (message), insert (sender_id), select to authenticated
-- sends live changes

create table private.blocked_words (
  word text not null,
  primary key (word)
);

create table private.pins (
  chat_id uuid,
  user_id uuid,
  hash text not null,
  failures integer not null default 0,
  locked_until timestamp with time zone,
  unique (chat_id),
  unique (user_id),
  foreign key (chat_id) references support_chats(id) on delete cascade,
  foreign key (user_id) references app_users(id) on delete cascade,
  check (num_nonnulls(chat_id, user_id) = 1)
);

create table private.publication_log (
  author_id uuid not null,
  published_at timestamp with time zone not null default now(),
  foreign key (author_id) references auth.users(id) on delete cascade
);
-- index (author_id, published_at)

create table private.request_counts (
  subject text not null,
  since timestamp with time zone not null default now(),
  requests integer not null default 1,
  primary key (subject)
);
-- index (since)

create table private.trusted_devices (
  token_hash bytea not null,
  user_id uuid not null,
  device_name text,
  expires_at timestamp with time zone not null,
  primary key (token_hash),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id)

create table private.verified_sessions (
  session_id text not null,
  user_id uuid not null,
  primary key (session_id),
  foreign key (user_id) references auth.users(id) on delete cascade
);
-- index (user_id)

-- auth.users is the platform's, with these rules of ours:
-- trigger a_add_account after insert for each row execute function private.add_account()
-- trigger end_mailed_links after update of email, encrypted_password for each row when (old.email is distinct from new.email or new.encrypted_password is not null and old.encrypted_password is distinct from new.encrypted_password) execute function private.end_mailed_links()
-- trigger follow_email after update of email for each row when (old.email is distinct from new.email) execute function private.follow_email()
-- trigger welcome_with_categories after insert for each row execute function private.welcome_with_categories()

-- storage.objects is the platform's, with these rules of ours:
-- policy "academic resources: add to own folder" for insert to authenticated with check (((bucket_id = 'academic_resources'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "academic resources: read own folder" for select to authenticated using (((bucket_id = 'academic_resources'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "academic resources: remove from own folder" for delete to authenticated using (((bucket_id = 'academic_resources'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "avatars: own folder" for all to authenticated using (((bucket_id = 'avatars'::text) and ((storage.foldername(name))[1] = (auth.uid())::text))) with check (((bucket_id = 'avatars'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "files: only active accounts add" as restrictive for insert to authenticated with check (private.is_active())
-- policy "files: only active accounts replace" as restrictive for update to authenticated using (private.is_active())
-- policy "finance-receipts: add own" for insert to authenticated with check (((bucket_id = 'finance-receipts'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "finance-receipts: remove own" for delete to authenticated using (((bucket_id = 'finance-receipts'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "finance-receipts: see own" for select to authenticated using (((bucket_id = 'finance-receipts'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "public-recipe-images: add" for insert to authenticated with check (((bucket_id = 'public-recipe-images'::text) and private.is_photo_of_pending_recipe(name)))
-- policy "public-recipe-images: remove own" for delete to authenticated using (((bucket_id = 'public-recipe-images'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "public-recipe-images: replace" for update to authenticated using (((bucket_id = 'public-recipe-images'::text) and private.is_photo_of_pending_recipe(name)))
-- policy "public-recipe-images: see own" for select to authenticated using (((bucket_id = 'public-recipe-images'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "recipe-images: add own" for insert to authenticated with check (((bucket_id = 'recipe-images'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "recipe-images: remove own" for delete to authenticated using (((bucket_id = 'recipe-images'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "recipe-images: see own" for select to authenticated using (((bucket_id = 'recipe-images'::text) and ((storage.foldername(name))[1] = (auth.uid())::text)))
-- policy "signed in" as restrictive for all to authenticated using ((private.need_session(false) or ((tableoid = (0)::oid) = private.need_session(false))))

CREATE OR REPLACE FUNCTION public.admin_is_email_confirmed(target_user_id uuid)
 RETURNS boolean
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
begin
  if not private.is_staff() then
    raise exception 'Only staff may ask this.' using errcode = '42501';
  end if;
  return exists (
    select from auth.users where id = target_user_id and email_confirmed_at is not null
  );
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.admin_update_user_email(target_user_id uuid, new_email text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  address text := lower(btrim(new_email));
  former text;
begin
  if exists (
    select from public.app_user_roles held join public.app_roles role on role.id = held.role_id
    where held.user_id = target_user_id and role.name in ('owner', 'admin', 'support')
  ) then
    raise exception 'Staff change their own address in their profile.' using errcode = '42501';
  elsif not private.may_manage(target_user_id) then
    raise exception 'This account is out of your reach.' using errcode = '42501';
  elsif address is null or address !~ '^[^@\s]+@[^@\s]+$' then
    raise exception 'This is no e-mail address.' using errcode = '22023';
  elsif exists (select from auth.users where lower(email) = address and id <> target_user_id) then
    raise exception 'The address belongs to another account.' using errcode = '23505';
  end if;
  select email into former from auth.users where id = target_user_id for update;
  if not found then
    raise exception 'There is no such account.' using errcode = 'P0002';
  end if;
  update auth.users set email = address, updated_at = now() where id = target_user_id;
  update auth.identities
  set identity_data = identity_data || jsonb_build_object('email', address), updated_at = now()
  where user_id = target_user_id and provider = 'email';
  -- Whoever had confirmed the former address may be a stranger.
  delete from auth.sessions where user_id = target_user_id;
  -- The actor's address too: the row loses its user when that account is deleted.
  insert into public.app_audit_logs (user_id, action, target_id, details)
  select id, 'update_user_email', target_user_id::text,
    jsonb_build_object('old_email', former, 'new_email', address, 'changed_by', email)
  from public.app_users where id = (select auth.uid());
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.change_admin_pin(p_old_pin text, p_new_pin text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  answer jsonb;
begin
  perform private.check_new_admin_pin(p_new_pin);
  answer := private.try_pin(null, (select auth.uid()), p_old_pin);
  if (answer ->> 'valid')::boolean then
    update private.pins set hash = private.hash_pin(p_new_pin) where user_id = (select auth.uid());
  end if;
  return answer;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.changes_elsewhere(p_seconds double precision)
 RETURNS SETOF app_changes
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select private.note_activity();
  select * from public.app_changes
  where changed_at > now() - make_interval(secs => p_seconds)
    and page is distinct from private.calling_page()
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.check_username_availability(p_username text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select not exists (
    select from public.app_users
    where lower(username) = lower(p_username) and id is distinct from (select auth.uid())
  )
$function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION public.clear_selfcare_history()
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  delete from public.selfcare_steps where user_id = auth.uid();
  delete from public.selfcare_daily_entries where user_id = auth.uid();
  delete from public.selfcare_water_logs where user_id = auth.uid();
  delete from public.selfcare_meals where user_id = auth.uid();
  delete from public.selfcare_journal_entries where user_id = auth.uid();
  delete from public.selfcare_habit_logs where user_id = auth.uid();
  insert into public.selfcare_clearings (user_id) values (auth.uid())
  on conflict (user_id) do update set id = excluded.id;
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.convert_academic_grades(p_from text, p_to text)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  maxima constant jsonb := '{"0.0 - 5.0": 5, "0.0 - 10.0": 10, "0 - 100": 100}';
  old_max numeric := coalesce((maxima ->> p_from)::numeric, 5);
  new_max numeric := (maxima ->> p_to)::numeric;
  stored text;
begin
  if new_max is null then
    raise exception 'Unknown grading scale' using errcode = 'invalid_parameter_value';
  end if;
  -- The lock makes a second request wait here and then find the work done.
  select coalesce(nullif(preferences ->> 'academic_grading_scale', ''), '0.0 - 5.0') into stored
  from public.app_user_preferences where user_id = (select auth.uid()) for update;
  if stored = p_to then return; end if;
  if stored is null or stored is distinct from p_from then
    raise exception 'The grading scale has changed' using errcode = 'invalid_parameter_value';
  end if;

  update public.academic_grades set average = private.convert_grade(average, old_max, new_max)
  where user_id = (select auth.uid());
  update public.academic_grade_items set score = private.convert_grade(score, old_max, new_max)
  where score is not null
    and grade_id in (select id from public.academic_grades where user_id = (select auth.uid()));
  update public.app_user_preferences
  set preferences = preferences || jsonb_build_object('academic_grading_scale', p_to)
  where user_id = (select auth.uid());
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.convert_account_currency(p_account_id uuid, p_new_currency text, p_rate numeric)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  old_currency text;
begin
  if p_rate is null or p_rate <= 0 or p_rate >= 'Infinity' then
    raise exception 'Invalid exchange rate' using errcode = 'invalid_parameter_value';
  end if;
  -- The lock makes a second tap wait here and then find the work done.
  select currency into old_currency from public.finance_accounts
  where id = p_account_id and user_id = (select auth.uid()) and private.is_active() for update;
  if not found then
    raise exception 'Account not found';
  end if;
  if old_currency = p_new_currency then
    return;
  end if;

  update public.finance_accounts set
    currency = p_new_currency,
    former_rates = private.rates_after(former_rates, old_currency, p_new_currency, p_rate),
    balance = private.convert_money(balance, p_rate),
    budget_limit = private.convert_money(budget_limit, p_rate),
    savings_goal = private.convert_money(savings_goal, p_rate)
  where id = p_account_id;
  update public.finance_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
  update public.finance_recurring_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.count_migrations()
 RETURNS integer
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if to_regclass('supabase_migrations.schema_migrations') is null then
    return 0;
  end if;
  return (select count(*) from supabase_migrations.schema_migrations);
end $function$;

CREATE OR REPLACE FUNCTION public.count_service_rows()
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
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
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.create_guest_ticket(p_subject text, p_category text, p_contact_email text, p_contact_name text, p_description text, p_guest_pin text, p_language text DEFAULT 'es'::text, p_ticket_id uuid DEFAULT gen_random_uuid())
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if p_guest_pin !~ '^[0-9A-Z]{6}$'
    or btrim(p_contact_email) !~ '^[^@\s]+@[^@\s]+$' or length(p_contact_email) > 254
    or length(btrim(p_subject)) not between 1 and 100
    or length(btrim(p_contact_name)) not between 1 and 200
    or length(btrim(p_description)) not between 1 and 10000
    or num_nulls(p_guest_pin, p_contact_email, p_subject, p_contact_name, p_description) > 0
  then
    raise exception 'The ticket is incomplete.' using errcode = '22023';
  end if;
  if exists (select from public.support_chats where id = p_ticket_id) then
    -- Null for a wrong PIN: an error would undo the count of failures.
    return (
      select p_ticket_id from private.open_guest_ticket(p_ticket_id::text, p_guest_pin)
      where refusal is null
    );
  end if;
  if not private.is_within_limit('ticket ' || private.caller_address(), 20, interval '1 hour') then
    raise exception 'Too many tickets, try again later.';
  end if;
  insert into public.support_chats (
    id, subject, type, category, contact_email, contact_name, description, language
  ) values (
    p_ticket_id,
    btrim(p_subject),
    'ticket',
    case when p_category in ('Bug', 'Facturacion', 'Sugerencia') then p_category else 'General' end,
    btrim(p_contact_email),
    btrim(p_contact_name),
    btrim(p_description),
    case when p_language = 'en' then 'en' else 'es' end
  );
  insert into private.pins (chat_id, hash) values (p_ticket_id, private.hash_pin(p_guest_pin));
  return p_ticket_id;
end $function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION public.delete_expired_semester(p_id uuid)
 RETURNS boolean
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  delete from public.academic_semesters
  where id = p_id and user_id = (select auth.uid()) and is_archived
    and greatest(updated_at, archived_at) < now() - interval '30 days';
  select not exists (
    select from public.academic_semesters where id = p_id and user_id = (select auth.uid()));
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.delete_my_account(p_user_id uuid)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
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
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.disable_totp(p_code text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  answer jsonb := private.try_totp_code(p_code);
begin
  if not (answer ->> 'valid')::boolean then
    -- Refuses without an exception, which would undo the count of failures.
    perform set_config('response.status', '400', true);
    return answer || '{"message": "The code is wrong."}';
  end if;
  delete from public.app_user_totp where user_id = (select auth.uid());
  delete from private.verified_sessions where user_id = (select auth.uid());
  delete from private.trusted_devices where user_id = (select auth.uid());
  return null;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.draw_admin_pin(p_user_id uuid)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    join public.app_users account on account.id = held.user_id
    where account.id = p_user_id and not account.is_suspended
      and role.name in ('admin', 'owner', 'support')
  ) then
    raise exception 'Only staff have a PIN.' using errcode = '42501';
  end if;
  if not private.is_within_limit('admin pin ' || p_user_id, 1, interval '5 minutes') then
    return null;
  end if;
  return private.random_pin('0123456789');
end $function$;

CREATE OR REPLACE FUNCTION public.draw_guest_pins(p_contact_email text)
 RETURNS TABLE(ticket_id uuid, subject text, contact_email text, contact_name text, language text, pin text)
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  asked text := lower(btrim(p_contact_email) collate "C");
begin
  if private.is_within_limit('guest pins ' || asked, 1, interval '10 minutes') then
    return query
    select chat.id, chat.subject, chat.contact_email, chat.contact_name, chat.language,
      private.random_pin('0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ')
    from public.support_chats chat
    where chat.user_id is null and lower(chat.contact_email collate "C") = asked
    order by chat.created_at desc;
  end if;
end $function$;

CREATE OR REPLACE FUNCTION public.enable_totp(p_secret text, p_code text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  me constant uuid := auth.uid();
  -- 32 letters and what they may be grouped with. Decoding goes through the whole text for each.
  key bytea := case when length(p_secret) < 100 then private.decode_base32(p_secret) end;
  step bigint := private.find_totp_step(key, p_code);
begin
  if not private.has_signed_in_lately() then
    raise exception 'Sign in with your password again: the last time was over ten minutes ago.'
      using errcode = '28000';
  elsif length(key) is distinct from 20 or step is null then
    raise exception 'The code does not belong to this secret.' using errcode = '22023';
  end if;
  -- A factor that is on already makes this fail: its key is the user's id.
  insert into public.app_user_totp (user_id, secret, last_step) values (me, key, step);
  -- What passed a former factor, which may have been somebody else's, doesn't pass this one.
  delete from private.verified_sessions where user_id = me;
  delete from private.trusted_devices where user_id = me;
  perform private.mark_session_verified();
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.ensure_default_categories(p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
begin
  if p_user_id is distinct from (select auth.uid()) or not private.is_active() then
    raise exception 'Only your own categories' using errcode = 'insufficient_privilege';
  end if;
  perform private.add_default_categories(p_user_id);
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.get_email_by_username(p_username text)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not private.is_within_limit('username ' || private.caller_address(), 30, interval '1 minute') then
    return null;
  end if;
  return (select email from public.app_users where lower(username) = lower(p_username));
end $function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION public.get_guest_ticket_data(p_ticket_id text, p_pin text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  opened record;
  ticket public.support_chats;
begin
  select * into opened from private.open_guest_ticket(p_ticket_id, p_pin);
  if opened.refusal is not null then
    return opened.refusal;
  end if;
  ticket := opened.ticket;
  return jsonb_build_object(
    'ok', true,
    'ticket', jsonb_build_object(
      'id', ticket.id, 'subject', ticket.subject, 'status', ticket.status,
      'category', ticket.category, 'description', ticket.description, 'claimed_by', ticket.claimed_by
    ),
    'messages', coalesce((
      select jsonb_agg(jsonb_build_object(
        'id', line.id,
        -- A line without a sender reads as the visitor's own.
        'sender_id', case when line.is_staff then coalesce(line.sender_id, line.id) end,
        'message', line.message,
        'created_at', line.created_at
      ) order by line.created_at)
      from public.support_messages line where line.chat_id = ticket.id
    ), '[]')
  );
end $function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION public.get_my_access()
 RETURNS text
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('t');
begin
  if exists (select from public.app_user_totp where user_id = (select auth.uid()))
    and not public.totp_session_verified()
  then
    return 'unverified';
  end if;
  return case
    when not private.is_active() then 'suspended'
    when private.has_role('admin', 'owner') then 'admin'
    when private.is_staff() then 'staff'
    else 'user'
  end;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.has_admin_pin()
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
  select exists (select from private.pins where user_id = (select auth.uid()))
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.is_device_trusted(p_token text)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('t');
begin
  perform from private.trusted_devices
  where token_hash = extensions.digest(p_token, 'sha256')
    and user_id = (select auth.uid()) and expires_at > now();
  if not found then
    return false;
  end if;
  perform private.mark_session_verified();
  return true;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.list_my_files()
 RETURNS TABLE(bucket_id text, name text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
  select file.bucket_id, file.name from storage.objects file
  where (storage.foldername(file.name))[1] = (select auth.uid())::text
  order by file.bucket_id, file.name
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.list_my_sessions()
 RETURNS TABLE(id text, user_agent text, is_current boolean, created_at timestamp with time zone, updated_at timestamp with time zone, ip_address text, lat double precision, lng double precision, location_name text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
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
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.lock_my_session()
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('t');
  delete from private.verified_sessions
  where session_id = (select auth.jwt() ->> 'session_id') and user_id = (select auth.uid())
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.log_audit_action(p_action text, p_target_id text DEFAULT NULL::text, p_details jsonb DEFAULT NULL::jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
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
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.moderate_public_recipe(p_public_id uuid, p_action text, p_feedback text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  feedback constant text := nullif(btrim(p_feedback), '');
  outcome constant text := case p_action
    when 'approve' then 'approved' when 'reject' then 'rejected' when 'remove' then 'removed' end;
begin
  if not private.has_role('admin', 'owner') then
    return jsonb_build_object('ok', false, 'code', 'forbidden');
  end if;
  if outcome is null then
    return jsonb_build_object('ok', false, 'code', 'invalid_action');
  end if;
  -- What its author has retracted meanwhile can't be put back.
  update public.recipe_publications set status = outcome
  where id = p_public_id and status in ('pending', 'approved');
  if not found then
    return jsonb_build_object('ok', false, 'code', 'not_found');
  end if;
  update public.recipe_publication_notes set
    admin_feedback = feedback,
    rejection_reason = case p_action
      when 'reject' then feedback when 'remove' then rejection_reason end
  where id = p_public_id;
  if outcome <> 'approved' then
    perform private.withdraw_photos(array[p_public_id]);
  else
    update public.recipe_publication_reports set resolved_at = now()
    where public_recipe_id = p_public_id and resolved_at is null;
  end if;
  return jsonb_build_object('ok', true);
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.publish_legal_documents(p_value text)
 RETURNS integer
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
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
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.publish_recipe(p_recipe_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  author constant uuid := (select auth.uid());
  recipe public.recipes;
  publication uuid;
begin
  if not private.is_active() then
    return jsonb_build_object('ok', false, 'code', 'forbidden');
  end if;
  -- One at a time for each author, or two simultaneous calls would pass the same limits.
  perform pg_advisory_xact_lock(hashtextextended('publish_recipe:' || author, 0));

  select * into recipe from public.recipes where id = p_recipe_id and user_id = author;
  if not found then
    return jsonb_build_object('ok', false, 'code', 'not_found');
  end if;
  if private.has_blocked_content(recipe) then
    return jsonb_build_object('ok', false, 'code', 'invalid_content');
  end if;
  if exists (
    select from public.recipe_publications
    where author_id = author and status in ('pending', 'approved')
      and lower(btrim(title)) = lower(btrim(recipe.title))
  ) then
    return jsonb_build_object('ok', false, 'code', 'duplicate');
  end if;
  if 5 <= (
    select count(*) from private.publication_log
    where author_id = author and published_at >= date_trunc('day', now(), 'UTC')
  ) then
    return jsonb_build_object('ok', false, 'code', 'daily_limit');
  end if;

  insert into public.recipe_publications (
    author_id, author_name, title, description, category, prep_time, difficulty, servings,
    calories_kcal, protein_g, carbs_g, video_url
  ) values (
    author,
    coalesce((
      select coalesce(nullif(btrim(full_name), ''), username) from public.app_users where id = author
    ), ''),
    btrim(recipe.title), recipe.description, recipe.category, recipe.prep_time, recipe.difficulty,
    recipe.servings, recipe.calories_kcal, recipe.protein_g, recipe.carbs_g,
    nullif(btrim(recipe.video_url), '')
  ) returning id into publication;
  insert into public.recipe_publication_notes (id, notes)
  values (publication, recipe.notes);
  insert into public.recipe_publication_ingredients (public_recipe_id, order_index, name, amount)
  select publication, position, name, amount from public.recipe_ingredients
  where recipe_id = recipe.id;
  insert into public.recipe_publication_steps (public_recipe_id, step_number, instruction)
  select publication, position, text from public.recipe_steps where recipe_id = recipe.id;
  insert into public.recipe_publication_tags (public_recipe_id, tag)
  select publication, tag from public.recipe_tags where recipe_id = recipe.id;
  insert into private.publication_log (author_id) values (author);
  return jsonb_build_object('ok', true, 'id', publication);
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.recipes(slot recipe_meal_plans)
 RETURNS SETOF recipes
 LANGUAGE sql
 STABLE ROWS 1
 SET search_path TO ''
AS $function$
  select * from public.recipes where id = slot.recipe_id
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.replace_class_sessions(p_subject_id uuid, p_sessions jsonb, p_version timestamp with time zone DEFAULT NULL::timestamp with time zone)
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform from public.academic_subjects
  where id = p_subject_id and user_id = (select auth.uid())
    and updated_at is not distinct from p_version
  for update;
  if not found then return false; end if;

  delete from public.academic_class_sessions
  where subject_id = p_subject_id and user_id = (select auth.uid());
  insert into public.academic_class_sessions (
    user_id, subject_id, start_time, classroom, location, notification_minutes
  )
  select (select auth.uid()), p_subject_id, start_time, classroom, location, notification_minutes
  from jsonb_to_recordset(p_sessions) as given (
    start_time text, classroom text, location text, notification_minutes integer
  );
  return true;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.replace_weekly_routine(p_days jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  me uuid := (select auth.uid());
  day record;
  routine uuid;
begin
  if not private.is_active() then
    raise exception 'This account can''t save a routine.' using errcode = '42501';
  elsif p_days is null or jsonb_array_length(p_days) not between 1 and 7 then
    raise exception 'A week has one to seven days.' using errcode = '22023';
  end if;
  -- Two devices that save at once must not leave half of each week.
  perform pg_advisory_xact_lock(hashtextextended('weekly routine ' || me, 0));

  delete from public.fitness_weekly_routines stored
  where user_id = me and not p_days @> jsonb_build_array(
    jsonb_build_object('day_of_week', stored.day_of_week)
  );
  for day in
    select * from jsonb_to_recordset(p_days) as (day_of_week smallint, is_rest boolean, exercises jsonb)
  loop
    if jsonb_array_length(day.exercises) > 200 then
      raise exception 'A day holds 200 exercises at most.' using errcode = '22023';
    end if;
    insert into public.fitness_weekly_routines (user_id, day_of_week, is_rest)
    values (me, day.day_of_week, day.is_rest)
    on conflict (user_id, day_of_week) do update set is_rest = excluded.is_rest
    returning id into routine;

    delete from public.fitness_routine_exercises
    where routine_id = routine and name is distinct from day.exercises -> position ->> 'name';
    insert into public.fitness_routine_exercises (
      routine_id, position, entry_id, exercise_id, name, sets, reps, rest_seconds
    )
    select
      routine, place - 1, entry ->> 'entry_id', entry ->> 'exercise_id', entry ->> 'name',
      (entry ->> 'sets')::integer, (entry ->> 'reps')::integer, (entry ->> 'rest_seconds')::integer
    from jsonb_array_elements(day.exercises) with ordinality as given (entry, place)
    on conflict (routine_id, position) do update set
      entry_id = excluded.entry_id, exercise_id = excluded.exercise_id,
      sets = excluded.sets, reps = excluded.reps, rest_seconds = excluded.rest_seconds;
  end loop;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.reset_finance_data()
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  delete from public.finance_accounts where user_id = (select auth.uid());
  delete from public.finance_categories where user_id = (select auth.uid()) and not is_default;
  update public.app_user_preferences
  set preferences = jsonb_set(preferences, '{finance_custom_categories}', '[]')
  where user_id = (select auth.uid()) and preferences ? 'finance_custom_categories';
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.restore_finance_backup(p_accounts jsonb, p_transactions jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  owner constant uuid := (select auth.uid());
begin
  if not private.is_active() then
    raise exception 'not-authenticated' using errcode = 'insufficient_privilege';
  end if;
  -- A missing list must not pass for an empty one, and words such as "today" are dates to the database.
  if p_accounts is null or p_transactions is null or exists (
    select from jsonb_array_elements(p_transactions) item
    where item ->> 'date' !~ '^\d{4}-\d\d-\d\d$'
  ) then
    raise exception 'invalid-format';
  end if;

  -- A file holds active accounts only, but also the transactions of deleted ones. These tell what is
  -- known of their account; in older files that doesn't include the currency.
  insert into public.finance_accounts (id, user_id, name, color, currency, is_active)
  select
    named.id, owner, coalesce(account ->> 'name', 'Cuenta eliminada'), account ->> 'color',
    upper(coalesce(account ->> 'currency', present.currency, 'USD')), false
  from (
    select distinct on (id)
      private.restored_account_id(owner, (item ->> 'account_id')::uuid) as id,
      item -> 'account' as account
    from jsonb_array_elements(p_transactions) item
    where (item ->> 'account_id')::uuid not in (
      select (listed ->> 'id')::uuid from jsonb_array_elements(p_accounts) listed
    )
    order by id, item -> 'account' ->> 'currency' nulls last
  ) named
  left join public.finance_accounts present on present.id = named.id and present.user_id = owner
  on conflict (id, user_id) do update set is_active = false, currency = excluded.currency;

  insert into public.finance_accounts (
    id, user_id, name, type, currency, balance, color, budget_limit, strict_limit,
    savings_goal, savings_goal_name, is_archived, is_active, created_at
  )
  select
    private.restored_account_id(owner, (item ->> 'id')::uuid), owner, item ->> 'name',
    coalesce(item ->> 'type', 'wallet'), upper(coalesce(item ->> 'currency', 'USD')),
    coalesce(nullif(item ->> 'balance', '')::numeric, 0), item ->> 'color',
    coalesce(nullif(item ->> 'budget_limit', '')::numeric, 0),
    coalesce(nullif(item ->> 'strict_limit', '')::boolean, false),
    coalesce(nullif(item ->> 'savings_goal', '')::numeric, 0), item ->> 'savings_goal_name',
    coalesce((item ->> 'is_archived')::boolean, false), item -> 'is_active' is distinct from 'false',
    coalesce((item ->> 'created_at')::timestamptz, clock_timestamp())
  from jsonb_array_elements(p_accounts) item
  on conflict (id, user_id) do update set
    name = excluded.name, type = excluded.type, currency = excluded.currency,
    balance = excluded.balance, color = excluded.color, budget_limit = excluded.budget_limit,
    strict_limit = excluded.strict_limit, savings_goal = excluded.savings_goal,
    savings_goal_name = excluded.savings_goal_name, is_archived = excluded.is_archived,
    is_active = excluded.is_active, created_at = excluded.created_at;

  delete from public.finance_transactions where user_id = owner and id not in (
    select private.restored_transaction_id(owner, (item ->> 'id')::uuid)
    from jsonb_array_elements(p_transactions) item
  );
  insert into public.finance_transactions (
    id, user_id, account_id, category_id, amount, type, title, description, date,
    transfer_id, created_at
  )
  select
    private.restored_transaction_id(owner, (item ->> 'id')::uuid), owner,
    private.restored_account_id(owner, (item ->> 'account_id')::uuid),
    nullif(item ->> 'category_id', '')::uuid, (item ->> 'amount')::numeric, item ->> 'type',
    item ->> 'title', nullif(item ->> 'description', ''), (item ->> 'date')::date,
    -- Transfers are not in the file: a leg keeps its transfer only where that still stands.
    (select id from public.finance_transfers
     where id = (item ->> 'transfer_id')::uuid and user_id = owner),
    coalesce((item ->> 'created_at')::timestamptz, clock_timestamp())
  from jsonb_array_elements(p_transactions) item
  on conflict (id, user_id) do update set
    account_id = excluded.account_id, category_id = excluded.category_id,
    amount = excluded.amount, type = excluded.type, title = excluded.title,
    description = excluded.description, date = excluded.date,
    transfer_id = excluded.transfer_id, created_at = excluded.created_at;

  delete from public.finance_accounts account where user_id = owner and id not in (
    select private.restored_account_id(owner, (item ->> 'id')::uuid)
    from jsonb_array_elements(p_accounts) item
  ) and not exists (
    select from public.finance_transactions where account_id = account.id
  );
  return jsonb_build_object(
    'accounts', jsonb_array_length(p_accounts),
    'transactions', jsonb_array_length(p_transactions)
  );
exception
  -- The columns' own types and checks judge the file; whatever was written up to there is undone.
  when data_exception or check_violation or not_null_violation or cardinality_violation then
    raise exception 'invalid-format';
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.revoke_all_trusted_devices()
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
  delete from private.trusted_devices where user_id = (select auth.uid())
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.revoke_my_session(p_session_id uuid)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
begin
  delete from auth.sessions where id = p_session_id and user_id = (select auth.uid());
  return found;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.revoke_other_sessions()
 RETURNS integer
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  ended integer;
begin
  delete from auth.sessions
  where user_id = (select auth.uid()) and id::text <> (select auth.jwt() ->> 'session_id');
  get diagnostics ended = row_count;
  return ended;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.send_guest_message(p_ticket_id text, p_pin text, p_message text, p_message_id uuid DEFAULT gen_random_uuid())
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  opened record;
  ticket public.support_chats;
  line public.support_messages;
begin
  select * into opened from private.open_guest_ticket(p_ticket_id, p_pin);
  if opened.refusal is not null then
    return opened.refusal;
  end if;
  ticket := opened.ticket;
  select * into line from public.support_messages where id = p_message_id and chat_id = ticket.id;
  if found then
    return jsonb_build_object('ok', true, 'message', to_jsonb(line));
  end if;
  if ticket.status <> 'open' or ticket.claimed_by is null
    or private.is_sendable(p_message) is not true
  then
    return '{"ok": false}';
  end if;
  insert into public.support_messages (id, chat_id, message)
  values (p_message_id, ticket.id, btrim(p_message))
  returning * into line;
  return jsonb_build_object('ok', true, 'message', to_jsonb(line));
end $function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION public.set_admin_pin(p_pin text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
begin
  perform private.check_new_admin_pin(p_pin);
  insert into private.pins (user_id, hash) values ((select auth.uid()), private.hash_pin(p_pin));
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.store_admin_pin(p_user_id uuid, p_pin text)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  insert into private.pins (user_id, hash) values (p_user_id, private.hash_pin(p_pin))
  on conflict (user_id) do update set hash = excluded.hash, failures = 0, locked_until = null
$function$;

CREATE OR REPLACE FUNCTION public.store_guest_pin(p_ticket_id uuid, p_pin text)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update private.pins set hash = private.hash_pin(p_pin), failures = 0, locked_until = null
  where chat_id = p_ticket_id
$function$;

CREATE OR REPLACE FUNCTION public.totp_session_verified()
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('t');
  select exists (
    select from private.verified_sessions
    where session_id = (select auth.jwt() ->> 'session_id') and user_id = (select auth.uid())
  )
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.trust_device(p_device_name text DEFAULT NULL::text, p_expires_days integer DEFAULT 30)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('f');
declare
  token text := encode(extensions.gen_random_bytes(32), 'hex');
begin
  if not public.totp_session_verified() then
    raise exception 'Enter a code first.' using errcode = '42501';
  end if;
  delete from private.trusted_devices where expires_at < now();
  insert into private.trusted_devices (token_hash, user_id, device_name, expires_at)
  values (
    extensions.digest(token, 'sha256'),
    (select auth.uid()),
    left(p_device_name, 100),
    now() + least(greatest(coalesce(p_expires_days, 30), 1), 90) * interval '1 day'
  );
  return token;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.verify_admin_pin(p_pin text)
 RETURNS jsonb
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
  select private.try_pin(null, (select auth.uid()), p_pin)
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION public.verify_totp_challenge(p_user_id uuid, p_code text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin perform private.need_session('t');
declare
  answer jsonb;
begin
  if p_user_id is distinct from (select auth.uid()) then
    raise exception 'This belongs to another account.' using errcode = '42501';
  end if;
  answer := private.try_totp_code(p_code);
  if (answer ->> 'valid')::boolean then
    perform private.mark_session_verified();
  end if;
  return answer;
end;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.acquaintances()
 RETURNS SETOF uuid
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if private.session_standing() = 'open' and private.is_active() then
    return query
      select sender_id from public.app_collaboration_invites
      where receiver_id = (select auth.uid()) and status = 'pending';
  end if;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.add_account()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  given jsonb := coalesce(new.raw_user_meta_data, '{}');
  accepted boolean := coalesce(given ->> 'accepted_terms', '') = 'true';
begin
  if (select value = '"false"' from public.app_system_settings where key = 'registration_enabled') then
    raise exception 'Registration is closed.';
  end if;
  insert into public.app_users (
    id, email, full_name, username, avatar_url,
    accepted_terms_version, accepted_terms_at, accepted_privacy_at
  ) values (
    new.id,
    new.email,
    left(coalesce(given ->> 'name', given ->> 'full_name'), 200),
    substring(given ->> 'username' from '^[A-Za-z0-9_]{3,30}$'),
    substring(given ->> 'avatar_url' from '^.{1,2000}$'),
    case when accepted then private.legal_version() else 0 end,
    -- The server's clock: the metadata is whatever the caller sent.
    case when accepted then now() end,
    case when given ->> 'accepted_privacy' = 'true' then now() end
  );
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.add_default_categories(owner uuid)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  insert into public.finance_categories (user_id, name, type, icon, is_default)
  select owner, name, type, icon, true
  from (values
    ('Comida', 'expense', 'restaurant'),
    ('Transporte', 'expense', 'directions_car'),
    ('Compras', 'expense', 'shopping_bag'),
    ('Entretenimiento', 'expense', 'movie'),
    ('Salud', 'expense', 'favorite'),
    ('Vivienda', 'expense', 'home'),
    ('Educación', 'expense', 'school'),
    ('Suscripciones', 'expense', 'notifications_active'),
    ('Otros Gastos', 'expense', 'category'),
    ('Salario', 'income', 'payments'),
    ('Freelance', 'income', 'work'),
    ('Inversiones', 'income', 'trending_up'),
    ('Regalos', 'income', 'redeem'),
    ('Otros Ingresos', 'income', 'paid')
  ) as defaults (name, type, icon)
  on conflict (user_id, name, type) where is_default do nothing
$function$;

CREATE OR REPLACE FUNCTION private.add_recipe_lists()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  insert into public.recipe_ingredients (recipe_id, position, name, amount)
  select recipe.id, list.position, list.name, list.amount
  from added recipe, jsonb_populate_recordset(
    null::public.recipe_ingredients, recipe.new_lists -> 'recipe_ingredients') list;

  insert into public.recipe_steps (recipe_id, position, text)
  select recipe.id, list.position, list.text
  from added recipe, jsonb_populate_recordset(
    null::public.recipe_steps, recipe.new_lists -> 'recipe_steps') list;

  insert into public.recipe_tags (recipe_id, tag)
  select recipe.id, list.tag
  from added recipe, jsonb_populate_recordset(
    null::public.recipe_tags, recipe.new_lists -> 'recipe_tags') list;

  update public.recipes set new_lists = null
  where id in (select id from added where new_lists is not null);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.add_session_policy(target regclass, before_code boolean DEFAULT false)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  execute format(
    'create policy "signed in" on %1$s as restrictive for all to authenticated
     using ((select private.need_session(%2$L)) or (tableoid = 0) = private.need_session(%2$L))',
    target, before_code);
end $function$;

CREATE OR REPLACE FUNCTION private.bind_to_session(target regclass, read_before_code boolean DEFAULT false)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform private.add_session_policy(target, read_before_code);
  execute format(
    'create trigger need_session before insert or update or delete on %s for each statement
     when (current_user = ''authenticated'') execute function private.need_session_to_write()', target);
end $function$;

CREATE OR REPLACE FUNCTION private.caller_address()
 RETURNS text
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select case
    -- An IPv4 address may be written as ::ffff:192.0.2.1.
    when address like '%:%' and address not like '%.%'
    then network(set_masklen(address::inet, 64))::text
    else address end
  from (
    select coalesce(
      headers ->> 'cf-connecting-ip',
      headers ->> 'x-real-ip',
      substring(headers ->> 'x-forwarded-for' from '[^, ]+$'),
      ''
    ) as address
    from (
      select nullif(current_setting('request.headers', true), '')::jsonb as headers
    ) request
  ) caller
$function$;

CREATE OR REPLACE FUNCTION private.calling_page()
 RETURNS text
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select nullif(current_setting('request.headers', true), '')::jsonb ->> 'x-client-info'
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.change_other_side()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
  other public.finance_transactions;
begin
  select * into other from public.finance_transactions
  where transfer_id = new.transfer_id and id <> new.id;
  if not found then
    return null;
  end if;
  if new.type <> old.type then
    other.type := case new.type when 'income' then 'expense' else 'income' end;
  end if;
  if old.date = other.date then
    other.date := new.date;
  end if;
  if old.amount = other.amount and (
    select count(distinct currency) = 1 from public.finance_accounts
    where id in (old.account_id, new.account_id, other.account_id)
  ) then
    other.amount := new.amount;
  end if;
  perform set_config('request.headers', '', true);
  update public.finance_transactions
  set amount = other.amount, date = other.date, type = other.type
  where id = other.id and (amount, date, type) <> (other.amount, other.date, other.type);
  perform set_config('request.headers', headers, true);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.check_new_admin_pin(pin text)
 RETURNS void
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  if not private.is_staff() then
    raise exception 'Only staff have a PIN.' using errcode = '42501';
  elsif pin is null or pin !~ '^[0-9]{6}$' then
    raise exception 'A PIN has six digits.' using errcode = '22023';
  end if;
end $function$;

CREATE OR REPLACE FUNCTION private.complete_video_link()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.video_url := private.web_address(new.video_url);
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.convert_grade(grade numeric, old_max numeric, new_max numeric)
 RETURNS numeric
 LANGUAGE sql
 IMMUTABLE STRICT
 SET search_path TO ''
AS $function$
  select least(new_max, greatest(0, round(grade * new_max / old_max, 1)))
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.convert_late_amount()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  account public.finance_accounts;
  entered constant text := trim_scale(new.amount) || ' ' || new.entered_in;
begin
  -- The lock waits for a conversion that is under way.
  select * into account from public.finance_accounts where id = new.account_id for share;
  if not found or account.currency = new.entered_in then
    return new;
  end if;
  new.amount := private.convert_money(new.amount, private.former_rate(account, new.entered_in));
  if tg_table_name = 'finance_transactions' then
    new.description := concat_ws(
      e'\n', new.description, format('%s → %s %s', entered, trim_scale(new.amount), account.currency));
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.convert_late_grade()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  old_max constant numeric := private.grade_maximum(new.entered_scale);
  new_max numeric;
begin
  new.entered_scale := null;
  if tg_op = 'INSERT' then
    -- A conversion that is under way wouldn't see the new row.
    perform from public.app_user_preferences where user_id = (select auth.uid()) for share;
  end if;
  select private.grade_maximum(preferences ->> 'academic_grading_scale') into new_max
  from public.app_user_preferences where user_id = (select auth.uid());
  if new_max <> old_max then
    if tg_table_name = 'academic_grades' then
      new.average := private.convert_grade(new.average, old_max, new_max);
    else
      new.score := private.convert_grade(new.score, old_max, new_max);
    end if;
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.convert_late_limits()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  rate constant numeric := private.former_rate(new, new.entered_in);
begin
  if new.balance <> old.balance then
    new.balance := private.convert_money(new.balance, rate);
  end if;
  if new.budget_limit <> old.budget_limit then
    new.budget_limit := private.convert_money(new.budget_limit, rate);
  end if;
  if new.savings_goal <> old.savings_goal then
    new.savings_goal := private.convert_money(new.savings_goal, rate);
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.convert_money(amount numeric, rate numeric)
 RETURNS numeric
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select floor(amount * rate * 100 + 0.5) / 100
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.count_message()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.support_chats set
    last_message_preview = new.message,
    unread_user_count = unread_user_count + new.is_staff::integer,
    unread_admin_count = unread_admin_count + (not new.is_staff)::integer,
    -- Whoever has an account says so itself after each line.
    updated_at = case when new.sender_id is null then now() else updated_at end
  where id = new.chat_id;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.count_project_minutes()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  update public.dev_project_tasks set spent_minutes = coalesce(spent_minutes, 0) + new.minutes
  where id = new.task_id;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.count_selfcare_step()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if new.counter = 'water' then
    insert into public.selfcare_water_logs as log (user_id, date, glasses, step_ids)
    values (new.user_id, new.date, greatest(new.amount, 0), array[new.id])
    on conflict (user_id, date) do update
      set glasses = greatest(log.glasses + new.amount, 0), step_ids = log.step_ids || new.id;
  else
    insert into public.selfcare_daily_entries as entry (user_id, date, sleep_hours, step_ids)
    values (new.user_id, new.date, greatest(new.amount, 0), array[new.id])
    on conflict (user_id, date) do update
      set sleep_hours = greatest(coalesce(entry.sleep_hours, 0) + new.amount, 0),
        step_ids = entry.step_ids || new.id;
  end if;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.decode_base32(encoded text)
 RETURNS bytea
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
declare
  digit text;
  bits text := '';
  decoded bytea := '';
begin
  foreach digit in array regexp_split_to_array(regexp_replace(upper(encoded), '[^A-Z2-7]', '', 'g'), '')
  loop
    bits := bits || (strpos('ABCDEFGHIJKLMNOPQRSTUVWXYZ234567', digit) - 1)::bit(5)::text;
  end loop;
  for start in 0 .. length(bits) / 8 - 1 loop
    decoded := decoded || decode(lpad(to_hex(substr(bits, start * 8 + 1, 8)::bit(8)::integer), 2, '0'), 'hex');
  end loop;
  return decoded;
end $function$;

CREATE OR REPLACE FUNCTION private.delete_other_side()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
begin
  perform set_config('request.headers', '', true);
  delete from public.finance_transactions where transfer_id = old.transfer_id;
  perform set_config('request.headers', headers, true);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.drop_old_tokens()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  delete from public.app_user_fcm_tokens where (user_id, token) in (
    select user_id, token from (
      select user_id, token,
        row_number() over (partition by user_id order by last_updated desc) as place
      from public.app_user_fcm_tokens
    ) ranked where place > 20
  );
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.end_mailed_links()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from auth.one_time_tokens where user_id = new.id;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.find_totp_step(secret bytea, code text)
 RETURNS bigint
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select step
  from (select floor(extract(epoch from now()) / 30)::bigint as present) clock,
    generate_series(present - 1, present + 1) as step
  where length(code) < 50 and private.totp_code(secret, step) = regexp_replace(code, '\s', '', 'g')
  order by step limit 1
$function$;

CREATE OR REPLACE FUNCTION private.follow_email()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.app_users set email = new.email where id = new.id;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.follow_restored_currency()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  rate constant numeric := 1::numeric(30, 24) / nullif((old.former_rates ->> new.currency)::numeric, 0);
begin
  if rate is null then
    update public.finance_recurring_transactions set is_active = false where account_id = new.id;
    new.former_rates := '{}';
  else
    update public.finance_recurring_transactions set amount = private.convert_money(amount, rate)
    where account_id = new.id;
    new.former_rates := private.rates_after(old.former_rates, old.currency, new.currency, rate);
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.forget_in_audit_logs()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.app_audit_logs
  set target_id = null, details = private.without_addresses(details, 'old_email', 'new_email')
  where target_id = old.id::text;
  update public.app_audit_logs
  set details = private.without_addresses(details, 'changed_by')
  where user_id = old.id;
  return old;
end $function$;

CREATE OR REPLACE FUNCTION private.former_rate(account finance_accounts, currency text)
 RETURNS numeric
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
begin
  if not account.former_rates ? currency then
    raise exception 'The account is not kept in %', currency using errcode = 'check_violation';
  end if;
  return account.former_rates ->> currency;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.grade_maximum(scale text)
 RETURNS numeric
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select coalesce(('{"0.0 - 5.0": 5, "0.0 - 10.0": 10, "0 - 100": 100}'::jsonb ->> scale)::numeric, 5)
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.guard_account()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  is_own boolean := new.id = (select auth.uid());
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if new.is_suspended <> old.is_suspended and (is_own or not private.may_manage(new.id)) then
    raise exception 'Only staff may suspend an account.' using errcode = '42501';
  end if;
  if not is_own and to_jsonb(new) - '{full_name,is_suspended}'::text[]
    <> to_jsonb(old) - '{full_name,is_suspended}'::text[]
  then
    raise exception 'This belongs to the owner of the account.' using errcode = '42501';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.guard_chat()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if current_user <> 'authenticated' then
    return new;
  end if;
  if new.updated_at <> old.updated_at then
    new.updated_at := now(); -- Devices send clocks of their own.
  end if;
  if old.status = 'closed' and new.status <> 'closed' then
    raise exception 'A closed conversation stays closed.' using errcode = '42501';
  end if;
  if new.claimed_by is distinct from old.claimed_by and (
    old.claimed_by is not null or new.claimed_by <> (select auth.uid()) or not private.is_staff()
  ) then
    raise exception 'Somebody else has this conversation.' using errcode = '42501';
  end if;
  if not private.is_staff() and (
    new.unread_admin_count <> old.unread_admin_count
    or new.unread_user_count not in (0, old.unread_user_count)
  ) then
    raise exception 'This belongs to the staff.' using errcode = '42501';
  end if;
  if new.user_id is distinct from (select auth.uid())
    and (new.rating, new.rating_feedback) is distinct from (old.rating, old.rating_feedback)
  then
    raise exception 'Only the holder rates a conversation.' using errcode = '42501';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.has_blocked_content(recipe recipes)
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  with written (text) as (
    select unnest(array[
      recipe.title, recipe.description, recipe.category, recipe.prep_time, recipe.difficulty,
      recipe.notes, recipe.video_url
    ]) union all
    select name || ' ' || amount from public.recipe_ingredients where recipe_id = recipe.id union all
    select text from public.recipe_steps where recipe_id = recipe.id union all
    select tag from public.recipe_tags where recipe_id = recipe.id
  )
  select btrim(recipe.title) = ''
    or btrim(recipe.video_url) <> ''
      and private.web_address(recipe.video_url) !~* '^https?://\S+$'
    -- Everybody's list of recipes comes as a whole.
    or (select sum(length(text)) from written) > 50000
    or exists (
      select from written, private.blocked_words where written.text ~* ('\m' || word || '\M')
    )
$function$;

CREATE OR REPLACE FUNCTION private.has_role(VARIADIC names text[])
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.app_user_roles held
    join public.app_roles role on role.id = held.role_id
    where held.user_id = (select auth.uid()) and role.name = any (names)
  ) and private.is_active() and private.session_standing() = 'open'
$function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION private.has_signed_in_lately()
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select exists (
    select from jsonb_array_elements(auth.jwt() -> 'amr') as entry
    where entry ->> 'method' in (
        'password', 'otp', 'magiclink', 'recovery', 'invite', 'email/signup', 'email_change'
      )
      and to_timestamp((entry ->> 'timestamp')::bigint) > now() - interval '10 minutes'
  )
$function$;

CREATE OR REPLACE FUNCTION private.hash_pin(pin text)
 RETURNS text
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select extensions.crypt(pin, extensions.gen_salt('bf', 8))
$function$;

CREATE OR REPLACE FUNCTION private.household_of(address text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case
    when address like '%:%' and address not like '%.%'
    then network(set_masklen(address::inet, 48))::text
    else address end
$function$;

CREATE OR REPLACE FUNCTION private.is_active()
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.app_users where id = (select auth.uid()) and not is_suspended
  )
$function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION private.is_photo_of_pending_recipe(path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select exists (
    select from public.recipe_publications
    where author_id = (select auth.uid()) and status = 'pending'
      and path ~ ('^' || author_id || '/' || id || '\.[a-z0-9]{1,5}$')
  )
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.is_sendable(line text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select length(line) <= 1500 and btrim(line, E' \t\r\n') <> ''
    and not starts_with(btrim(line, E' \t\r\n'), 'SYSTEM_MSG::')
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.is_staff()
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select private.has_role('admin', 'owner', 'support')
$function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION private.is_within_limit(asked text, most integer, period interval)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  counted integer;
begin
  if exists (
    select from private.request_counts
    where subject = asked and requests > most and since >= now() - least(period, interval '1 day')
  ) then
    return false;
  end if;
  delete from private.request_counts where since < now() - interval '1 day';
  insert into private.request_counts as stored (subject) values (asked)
  on conflict (subject) do update set
    requests = case when stored.since < now() - period then 1 else stored.requests + 1 end,
    since = case when stored.since < now() - period then now() else stored.since end
  returning requests into counted;
  return counted <= most;
end $function$;

CREATE OR REPLACE FUNCTION private.keep_deleted_project()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  -- The device empties the bin once the undo is over, unless its page was closed before.
  delete from public.dev_project_bin
  where user_id = old.user_id and (id = old.id or deleted_at < now() - interval '30 days');
  insert into public.dev_project_bin (id, user_id, project, tasks)
  select old.id, old.user_id, to_jsonb(old), coalesce(jsonb_agg(to_jsonb(task)), '[]')
  from public.dev_project_tasks task where task.project_id = old.id;
  return old;
end $function$;

CREATE OR REPLACE FUNCTION private.keep_finished_workout()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.status := old.status;
  new.progress := old.progress;
  new.by_checklist := false;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.keep_id_of_first_calendar()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if exists (select from auth.users where id = new.id) then
    raise exception 'This id is kept for another user.' using errcode = '42501';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.keep_other_workouts()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  others jsonb;
begin
  select jsonb_agg(log order by place) into others
  from jsonb_array_elements(
    case jsonb_typeof(old.workout_logs) when 'array' then old.workout_logs else '[]' end
  ) with ordinality as stored (log, place)
  where not exists (
    select from (
      select unnest(new.replaces)
      union all
      -- The same workout, sent twice.
      select sent ->> 'completedAt' from jsonb_array_elements(
        case jsonb_typeof(new.workout_logs) when 'array' then new.workout_logs else '[]' end
      ) sent
    ) as replaced (workout)
    where workout = log ->> 'completedAt'
  );
  if others || new.workout_logs is not null then
    new.workout_logs := others || new.workout_logs;
    new.progress := greatest(old.progress, new.progress);
  end if;
  new.replaces := null;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.keep_passed_credits()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  pass_mark numeric;
  passed bigint;
begin
  -- Locked, so that the grades aren't converted meanwhile.
  select 0.6 * private.grade_maximum(preferences ->> 'academic_grading_scale') into pass_mark
  from public.app_user_preferences where user_id = old.user_id for update;

  -- As the career's progress counts them (`passedCredits`): cuts without a grade count as 0, cuts count the same if
  -- none has a percentage, and the average is judged as it is shown, with one decimal.
  select sum(coalesce(nullif(credits, 0), 3)) into passed
  from public.academic_subjects subject
  where semester_id = old.id and pass_mark <= (
    select round(round(coalesce(
      sum(coalesce(average, 0) * weight) / nullif(sum(weight), 0), avg(coalesce(average, 0))), 6), 1)
    from public.academic_grades where subject_id = subject.id
  );

  if passed > 0 then
    update public.app_user_preferences
    set preferences = preferences || jsonb_build_object(
      'academic_approved_credits',
      coalesce((preferences ->> 'academic_approved_credits')::numeric, 0) + passed)
    where user_id = old.user_id;
  end if;
  return old;
end $function$;

CREATE OR REPLACE FUNCTION private.leave_series()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  day constant text := new.instead_of ->> 'day';
begin
  update public.calendar_events
  set recurrence_exceptions = array_append(recurrence_exceptions, day)
  where id = (new.instead_of ->> 'series')::uuid and id <> new.id and user_id = new.user_id
    and not day = any (coalesce(recurrence_exceptions, '{}'));
  new.instead_of := null;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.legal_version()
 RETURNS integer
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(
    nullif(
      nullif(substring(private.read_setting('legal_docs') ->> 'version' from '^\d{1,9}'), '')::integer,
      0
    ),
    (
      select max(version) from public.app_legal_documents
      where jsonb_typeof(private.read_setting('legal_docs')) is distinct from 'object'
        and exists (
          select from public.app_system_settings where key = 'legal_docs' and value <> 'null'
        )
    ),
    1
  )
$function$;

CREATE OR REPLACE FUNCTION private.limit_audit_logs()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if private.is_staff() or private.is_within_limit(
    'audit ' || coalesce((select auth.uid())::text, private.caller_address()), 30, interval '1 minute'
  ) then
    return new;
  end if;
  if new.action = 'download_click' then
    raise exception 'Too many entries.' using errcode = '54000';
  end if;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.limit_invitations()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if 30 <= (
    select count(*) from public.app_collaboration_invites
    where sender_id = new.sender_id and created_at > now() - interval '1 hour'
  ) then
    raise exception 'Too many invitations, try again later.';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.limit_message_rate()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  new.is_staff := new.sender_id is not null and new.sender_id is distinct from
    (select user_id from public.support_chats where id = new.chat_id);
  if not new.is_staff and not private.is_staff() and 5 <= (
    select count(*) from public.support_messages
    where chat_id = new.chat_id and not is_staff
      and created_at > clock_timestamp() - interval '10 seconds'
  ) then
    raise exception 'Estás escribiendo demasiado rápido.';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.limit_open_chats()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  holder text := coalesce(new.user_id::text, lower(new.contact_email));
begin
  -- Two at the same moment would not see each other.
  perform pg_advisory_xact_lock(hashtextextended(holder, 0));
  if 3 <= (
    select count(*) from public.support_chats
    where status = 'open'
      and (type is not distinct from 'ticket') = (new.type is not distinct from 'ticket')
      and (user_id = new.user_id
        or new.user_id is null and user_id is null and lower(contact_email) = holder)
  ) then
    raise exception 'Solo puedes tener 3 chats abiertos a la vez.';
  elsif 10 <= (
    select count(*) from public.support_chats
    where user_id = new.user_id and created_at > now() - interval '1 hour'
  ) then
    raise exception 'Too many conversations, try again later.';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.limit_workout_logs()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  -- A longer day that is stored already can still be marked.
  if tg_op = 'INSERT' or new.workout_logs is distinct from old.workout_logs then
    raise exception 'The workouts of a day take more than a megabyte' using errcode = 'check_violation';
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.mark_session_verified()
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  delete from private.verified_sessions mark
  where user_id = (select auth.uid())
    and not exists (select from auth.sessions where id::text = mark.session_id);
  insert into private.verified_sessions (session_id, user_id)
  select auth.jwt() ->> 'session_id', auth.uid() where auth.jwt() ->> 'session_id' is not null
  on conflict do nothing
$function$;

CREATE OR REPLACE FUNCTION private.may_grant(role uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when exists (select from public.app_roles where id = role and name = 'owner')
    then private.has_role('owner')
    else private.has_role('admin', 'owner')
  end
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.may_manage(target uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when 'owner' = any (held.names) then private.has_role('owner')
    when 'admin' = any (held.names) then private.has_role('admin', 'owner')
    else private.is_staff()
  end
  from (
    select coalesce(array_agg(role.name), '{}') as names
    from public.app_user_roles link join public.app_roles role on role.id = link.role_id
    where link.user_id = target
  ) held
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.merge_list(stored jsonb, before jsonb, value jsonb)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(item order by is_theirs, place), '[]')
  from (
    select item, place, false as is_theirs from jsonb_array_elements(value) with ordinality as own (item, place)
    where item in (select jsonb_array_elements(stored))
      or item not in (select jsonb_array_elements(before))
    union all
    select item, place, true from jsonb_array_elements(stored) with ordinality as theirs (item, place)
    where item not in (select jsonb_array_elements(before) union select jsonb_array_elements(value))
  ) items
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.merge_preference_changes()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  change jsonb;
  path text[];
  value jsonb;
begin
  for change in select jsonb_array_elements(new.changes) loop
    path := array(select jsonb_array_elements_text(change -> 'path'));
    value := change -> 'value';
    if jsonb_typeof(change -> 'before') = 'array' and jsonb_typeof(value) = 'array'
      and jsonb_typeof(new.preferences #> path) = 'array' then
      value := private.merge_list(new.preferences #> path, change -> 'before', value);
    end if;
    new.preferences := private.put_json(new.preferences, path, value);
  end loop;
  new.changes := null;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.merge_recipe_list(stored jsonb, before jsonb, value jsonb)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  with entries as (
    select source, name, place, item - 'position' as item,
      row_number() over (partition by source, name order by place) as turn
    from (values ('stored', stored), ('before', before), ('own', value)) lists (source, list),
      jsonb_array_elements(list) with ordinality as entry (item, place),
      coalesce(item ->> 'name', item ->> 'text', item ->> 'tag') as name
  ), lines as (
    select
      (array_agg(item) filter (where source = 'stored'))[1] as theirs,
      (array_agg(item) filter (where source = 'before'))[1] as seen,
      (array_agg(item) filter (where source = 'own'))[1] as own,
      min(place) filter (where source = 'stored') as their_place,
      min(place) filter (where source = 'before') as seen_place,
      min(place) filter (where source = 'own') as own_place
    from entries group by name, turn
  ), versions as (
    select seen, theirs, own, their_place, seen_place, own_place from lines
    where seen is not null or theirs is null or own is null or theirs = own
    union all
    select null, theirs, null, their_place, null, null from lines where seen is null and theirs <> own
    union all
    select null, null, own, null, null, own_place from lines where seen is null and theirs <> own
  ), moves as (
    select coalesce(bool_or(one.own_place > other.own_place), false) as are_own,
      coalesce(bool_or(one.their_place > other.their_place), false) as are_theirs
    from lines one join lines other on one.seen_place < other.seen_place
  ), places as (
    select versions.*,
      case when are_own then own_place when are_theirs then their_place else seen_place end as place
    from versions, moves
  ), anchors as (
    select *, case when own_place is null
      then max(place) over (order by their_place) else max(place) over (order by own_place)
    end as place_before
    from places
  ), merged as (
    select case when own is not distinct from seen then theirs else own end as item,
      -- A line without a place in that order stays behind the one that it followed.
      row_number() over (
        order by coalesce(place, place_before, 0), place is null, own_place is not null, own_place, their_place
      ) as place
    from anchors
  )
  select coalesce(jsonb_agg(item || jsonb_build_object('position', place - 1) order by place), '[]')
  from merged where item is not null
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.need_session(before_code boolean DEFAULT false)
 RETURNS boolean
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  standing text;
begin
  if auth.jwt() ->> 'role' is distinct from 'authenticated' then
    return true;
  end if;
  standing := private.session_standing();
  if standing = 'ended' then
    raise exception 'The session has ended.' using errcode = 'PT401', hint = 'session_ended';
  elsif standing = 'unverified' and not before_code then
    raise exception 'Enter a code first.' using errcode = 'PT401', hint = 'code_required';
  end if;
  return true;
end $function$;
-- granted: execute to anon; execute to authenticated

CREATE OR REPLACE FUNCTION private.need_session_to_write()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform private.need_session();
  if not private.is_active() and exists (
    select from pg_catalog.pg_policy where polrelid = tg_relid and polname = 'not suspended'
  ) then
    raise exception 'The account is suspended.' using errcode = 'PT401', hint = 'account_suspended';
  end if;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.next_instant()
 RETURNS timestamp with time zone
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  last_instant text := nullif(current_setting('corvelle.last_instant', true), '');
  instant timestamptz :=
    greatest(clock_timestamp(), last_instant::timestamptz + interval '1 microsecond');
begin
  perform set_config('corvelle.last_instant', instant::text, true);
  return instant;
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.note_activity()
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
select private.need_session('f');
  update auth.sessions set updated_at = now()
  where id = (select auth.jwt() ->> 'session_id')::uuid
    and updated_at < now() - interval '2 minutes'
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.note_changes()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  noted integer;
begin
  -- An account that is being deleted takes its rows along, and nobody is left to be told.
  execute format(
    'insert into public.app_changes (user_id, table_name, row_ids)
     select owner, %L, case when count(id) between 1 and 100 then array_agg(id) end
     from (select %s as owner, %s as id from changed) change
     where exists (select from auth.users account where account.id = owner)
     group by owner',
    tg_table_name, tg_argv[0], tg_argv[1]);
  -- Many statements of other triggers change nothing.
  get diagnostics noted = row_count;
  if noted = 0 then
    return null;
  end if;
  -- As an array, because a subquery may be carried out several times, with other rows each time.
  delete from public.app_changes where id = any (array(
    select id from public.app_changes
    where user_id = (select auth.uid()) and changed_at < now() - interval '1 day'
    limit 1000
    for update skip locked
  ));
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.open_guest_ticket(asked_id text, pin text, OUT ticket support_chats, OUT refusal jsonb)
 RETURNS record
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  answer jsonb;
begin
  refusal := '{"ok": false}';
  if btrim(asked_id) !~* '^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$' then
    return;
  end if;
  select * into ticket from public.support_chats
  where id = btrim(asked_id)::uuid and user_id is null;
  if not found then
    return;
  end if;
  answer := private.try_pin(ticket.id, null, pin);
  if (answer ->> 'valid')::boolean then
    refusal := null;
  elsif (answer ->> 'locked')::boolean then
    refusal := jsonb_build_object('ok', false, 'locked', true, 'error', case ticket.language
      when 'en' then 'Too many failed attempts. Try again in 15 minutes.'
      else 'Demasiados intentos fallidos. Intenta de nuevo en 15 minutos.'
    end);
  end if;
end $function$;

CREATE OR REPLACE FUNCTION private.present_category(id uuid)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case id
    when '6b7f44cd-e649-4a39-ae02-51015ab3894e' then 'f15fa498-337a-4768-a456-1531de9e25f8'::uuid
    when '7da0abe6-89e6-4c80-aa97-e0202f1814c2' then 'e9a0cf52-759b-41c9-a97d-6af5ff08b30d'::uuid
    when 'cbfe82fe-4ebe-4daa-a8f3-cca42ad85bc0' then 'a3912c10-e22e-46e1-98ca-8004a5d168c3'::uuid
    when '62f41776-ad8d-4852-88a9-186582fb9b91' then '66fd1fbc-f30e-4511-a56b-768f69b4d0ce'::uuid
    when '3bc878ca-7465-447d-917a-0267e8752280' then 'a0e47a27-b018-4e1b-9953-69dc86b5a2ea'::uuid
    when 'b2380c3f-2c18-4624-ac63-cf848072a562' then '3afe4680-3307-49ba-8fcd-264175adb8a9'::uuid
    when '3533d2b6-04fc-4b74-91a8-d16418226ad8' then '90ea75ee-b78d-4f87-8f44-951564e79ca2'::uuid
    when '89748b2d-fe54-420f-b1e9-b61f096fc60f' then '39e6856d-f2df-4009-85fb-b56d931258a2'::uuid
    when '00427a90-fd48-4a27-9d48-8f54b550b966' then '4ac89833-9f4d-4776-881d-e37a8b27ffa1'::uuid
    else id
  end
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.protect(target regclass, suspended_too boolean DEFAULT false)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  execute format('alter table %s enable row level security', target);
  execute format('revoke all on %s from anon, authenticated', target);
  execute format('grant select, insert, update, delete on %s to service_role', target);
  perform private.bind_to_session(target);
  if not suspended_too then
    execute format(
      'create policy "not suspended" on %s as restrictive for all to authenticated
       using ((select private.is_active()))', target);
  end if;
  if exists (
    select from pg_catalog.pg_attribute
    where attrelid = target and attname = 'updated_at' and not attisdropped
  ) then
    execute format(
      'create trigger touch_updated_at before update on %s
       for each row execute function private.touch_updated_at()', target);
  end if;
end $function$;

CREATE OR REPLACE FUNCTION private.protect_function(target regprocedure, before_code boolean DEFAULT false)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  body text;
  guarded text;
begin
  select prosrc, format(
    case lanname
      when 'sql' then e'\nselect private.need_session(%L);%s\n'
      when 'plpgsql' then e'\nbegin perform private.need_session(%L);%s;\nend '
    end, before_code, rtrim(prosrc, e'; \n'))
  into body, guarded
  from pg_catalog.pg_proc join pg_catalog.pg_language spoken on spoken.oid = prolang
  where pg_proc.oid = target;
  execute replace(pg_catalog.pg_get_functiondef(target), body, guarded);
end $function$;

CREATE OR REPLACE FUNCTION private.protect_own_rows(target regclass)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform private.protect(target);
  execute format('grant select, insert, update, delete on %s to authenticated', target);
  execute format(
    'create policy "own rows" on %s for all to authenticated
     using (user_id = (select auth.uid())) with check (user_id = (select auth.uid()))', target);
  perform private.tell_devices(target);
end $function$;

CREATE OR REPLACE FUNCTION private.publish_changes(VARIADIC targets regclass[])
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  target regclass;
begin
  foreach target in array targets loop
    execute format('alter publication supabase_realtime add table %s', target);
  end loop;
end $function$;

CREATE OR REPLACE FUNCTION private.put_json(document jsonb, path text[], value jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
begin
  if jsonb_typeof(document) is distinct from 'object' then
    document := '{}';
  end if;
  if cardinality(path) > 1 then
    value := private.put_json(document -> path[1], path[2:], value);
  end if;
  if value is null then
    return document - path[1];
  end if;
  return document || jsonb_build_object(path[1], value);
end $function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.random_pin(alphabet text)
 RETURNS text
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  size integer := length(alphabet);
  draw integer;
  pin text := '';
begin
  while length(pin) < 6 loop
    draw := get_byte(extensions.gen_random_bytes(1), 0);
    -- The bytes left over would favour the first characters.
    if draw < 256 - 256 % size then
      pin := pin || substr(alphabet, draw % size + 1, 1);
    end if;
  end loop;
  return pin;
end $function$;

CREATE OR REPLACE FUNCTION private.rates_after(rates jsonb, old_currency text, new_currency text, rate numeric)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select jsonb_object_agg(key, trim_scale(round(value::numeric * rate, 24)))
  from jsonb_each_text(rates || jsonb_build_object(old_currency, 1))
  where key <> new_currency
$function$;
-- granted: execute to authenticated

CREATE OR REPLACE FUNCTION private.read_setting(setting text)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  stored jsonb := (select value from public.app_system_settings where key = setting);
begin
  return case when jsonb_typeof(stored) = 'string' then (stored #>> '{}')::jsonb else stored end;
exception when invalid_text_representation then
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.record_role_change()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  link record := case tg_op when 'INSERT' then new else old end;
begin
  -- The roles of a deleted account go with it.
  insert into public.app_audit_logs (user_id, action, target_id, details)
  select
    (select auth.uid()),
    case tg_op when 'INSERT' then 'add_user_role' else 'delete_user_role' end,
    account.id::text,
    jsonb_build_object('role', role.name)
  from public.app_users account, public.app_roles role
  where account.id = link.user_id and role.id = link.role_id and (select auth.uid()) is not null;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.record_staff_change()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.app_audit_logs (user_id, action, target_id)
  values ((select auth.uid()), tg_argv[0], new.id::text);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.recount_publication()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  publication uuid := coalesce(to_jsonb(new), to_jsonb(old)) ->> tg_argv[0];
begin
  -- Locked before counting, so that of two simultaneous likes the second sees the first. A full
  -- lock would wait for the other like's foreign key, and that one for this.
  perform from public.recipe_publications where id = publication for no key update;
  if found then
    update public.recipe_publications set
      likes_count = (
        select count(*) from public.recipe_publication_likes where public_recipe_id = publication
      ),
      saved_count = (
        select count(distinct user_id) from public.recipes where source_public_id = publication
      ),
      reports_count = (
        select count(*) from public.recipe_publication_reports
        where public_recipe_id = publication and resolved_at is null
      )
    where id = publication;
  end if;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.refuse_back_to_pending()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  raise exception 'A reviewed recipe can only be retracted' using errcode = 'insufficient_privilege';
end $function$;

CREATE OR REPLACE FUNCTION private.refuse_deleted_account()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  is_open boolean;
begin
  -- The lock waits for a deletion that is under way.
  select is_active into is_open from public.finance_accounts where id = new.account_id for share;
  if not is_open then
    raise exception 'The account % is deleted', new.account_id using errcode = 'foreign_key_violation';
  end if;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.remove_second_factor(address text)
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  account constant uuid := id from auth.users where lower(email) = lower(btrim(address));
begin
  delete from public.app_user_totp where user_id = account;
  if not found then
    return false;
  end if;
  update auth.users set updated_at = now(),
    encrypted_password = extensions.crypt(gen_random_uuid()::text, extensions.gen_salt('bf'))
  where id = account;
  delete from auth.sessions
  where user_id = account
    and id::text not in (select session_id from private.verified_sessions where user_id = account);
  return true;
end $function$;

CREATE OR REPLACE FUNCTION private.replace_former_category()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.category_id := private.present_category(new.category_id);
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.replace_recipe_lists()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  lists jsonb := new.new_lists - 'before';
  before constant jsonb := new.new_lists -> 'before';
  stored jsonb;
begin
  if before is not null then
    stored := jsonb_build_object(
      'recipe_ingredients', (
        select coalesce(jsonb_agg(jsonb_build_object('name', name, 'amount', amount) order by position), '[]')
        from public.recipe_ingredients where recipe_id = old.id),
      'recipe_steps', (
        select coalesce(jsonb_agg(jsonb_build_object('text', text) order by position), '[]')
        from public.recipe_steps where recipe_id = old.id),
      'recipe_tags', (
        select coalesce(jsonb_agg(jsonb_build_object('tag', tag)), '[]')
        from public.recipe_tags where recipe_id = old.id));
    select jsonb_object_agg(key, private.merge_recipe_list(stored -> key, before -> key, value)) into lists
    from jsonb_each(lists);
  end if;

  delete from public.recipe_ingredients where recipe_id = old.id and lists ? 'recipe_ingredients';
  insert into public.recipe_ingredients (recipe_id, position, name, amount)
  select old.id, position, name, amount
  from jsonb_populate_recordset(null::public.recipe_ingredients, lists -> 'recipe_ingredients');

  delete from public.recipe_steps where recipe_id = old.id and lists ? 'recipe_steps';
  insert into public.recipe_steps (recipe_id, position, text)
  select old.id, position, text
  from jsonb_populate_recordset(null::public.recipe_steps, lists -> 'recipe_steps');

  delete from public.recipe_tags where recipe_id = old.id and lists ? 'recipe_tags';
  insert into public.recipe_tags (recipe_id, tag)
  select old.id, tag from jsonb_populate_recordset(null::public.recipe_tags, lists -> 'recipe_tags');

  new.new_lists := null;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.replace_tracking_log()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  delete from public.calendar_tracking_logs
  where user_id = new.user_id and calendar_id = new.calendar_id and date = new.date
    and id <> new.id;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.restore_deleted_project()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  kept jsonb;
begin
  select project into kept from public.dev_project_bin where id = new.id and user_id = new.user_id;
  if found then
    return jsonb_populate_record(new, kept);
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.restore_deleted_tasks()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  with kept as (
    delete from public.dev_project_bin where id = new.id and user_id = new.user_id returning tasks
  )
  insert into public.dev_project_tasks
  select task.* from kept, jsonb_populate_recordset(null::public.dev_project_tasks, tasks) task;
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.restored_account_id(owner uuid, wanted uuid)
 RETURNS uuid
 LANGUAGE sql
 STABLE
 SET search_path TO ''
 SET enable_seqscan TO 'off'
AS $function$
  select case when exists (
    select from public.finance_accounts where id = wanted and user_id <> owner
  ) then md5(owner::text || wanted::text)::uuid else wanted end
$function$;

CREATE OR REPLACE FUNCTION private.restored_transaction_id(owner uuid, wanted uuid)
 RETURNS uuid
 LANGUAGE sql
 STABLE
 SET search_path TO ''
 SET enable_seqscan TO 'off'
AS $function$
  select case when exists (
    select from public.finance_transactions where id = wanted and user_id <> owner
  ) then md5(owner::text || wanted::text)::uuid else wanted end
$function$;

CREATE OR REPLACE FUNCTION private.session_standing()
 RETURNS text
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  claims constant jsonb := auth.jwt();
  caller constant uuid := claims ->> 'sub';
  present constant uuid := claims ->> 'session_id';
begin
  return coalesce((
    select case
      when not exists (select from public.app_user_totp where user_id = caller)
        or exists (select from private.verified_sessions where session_id = present::text)
      then 'open' else 'unverified' end
    from auth.sessions where id = present and user_id = caller
  ), 'ended');
end $function$;

CREATE OR REPLACE FUNCTION private.skip_existing_member()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if exists (
    select from public.app_project_members
    where project_id = new.project_id and user_id = new.user_id and user_id = (select auth.uid())
  ) then
    return null;
  end if;
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.tell_devices(target regclass, owner text DEFAULT 'user_id'::text)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  id text := case when exists (
    select from pg_catalog.pg_attribute
    where attrelid = target and attname = 'id' and not attisdropped
  ) then 'id' else 'null::uuid' end;
  event text;
begin
  foreach event in array array['insert', 'update', 'delete'] loop
    execute format(
      'create trigger %I after %s on %s referencing %s table as changed
       for each statement execute function private.note_changes(%L, %L)',
      'tell_devices_of_' || event, event, target, case event when 'delete' then 'old' else 'new' end,
      owner, id);
  end loop;
end $function$;

CREATE OR REPLACE FUNCTION private.totp_code(secret bytea, step bigint)
 RETURNS text
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
declare
  digest bytea := extensions.hmac(int8send(step), secret, 'sha1');
  start integer := get_byte(digest, 19) & 15;
  number integer :=
    ((get_byte(digest, start) & 127) << 24) | (get_byte(digest, start + 1) << 16)
    | (get_byte(digest, start + 2) << 8) | get_byte(digest, start + 3);
begin
  return lpad((number % 1000000)::text, 6, '0');
end $function$;

CREATE OR REPLACE FUNCTION private.touch_updated_at()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.updated_at := now();
  return new;
end $function$;

CREATE OR REPLACE FUNCTION private.try_pin(ticket uuid, account uuid, pin text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  most constant integer := 5;
  stored private.pins;
begin
  select * into stored from private.pins where chat_id = ticket or user_id = account for update;
  if not found then
    return '{"found": false, "valid": false, "locked": false, "remaining": 0}';
  elsif stored.locked_until > now() then
    return '{"found": true, "valid": false, "locked": true, "remaining": 0}';
  end if;

  if stored.hash = extensions.crypt(coalesce(pin, ''), stored.hash) then
    update private.pins set failures = 0, locked_until = null
    where (chat_id = ticket or user_id = account) and (failures > 0 or locked_until is not null);
    return jsonb_build_object('found', true, 'valid', true, 'locked', false, 'remaining', most);
  end if;

  stored.failures := stored.failures + 1;
  update private.pins set
    failures = stored.failures % most,
    locked_until = case when stored.failures = most then now() + interval '15 minutes' end
  where chat_id = ticket or user_id = account;
  return jsonb_build_object(
    'found', true, 'valid', false,
    'locked', stored.failures = most, 'remaining', most - stored.failures
  );
end $function$;

CREATE OR REPLACE FUNCTION private.try_totp_code(code text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  most constant integer := 5;
  most_elsewhere constant integer := 100;
  household constant text := private.household_of(private.caller_address());
  tries constant text := concat_ws(' ', 'totp', auth.uid(), household);
  tries_elsewhere text;
  factor public.app_user_totp;
  step bigint;
  remaining integer;
begin
  -- The lock lets codes that are sent at once be counted one after the other.
  select * into factor from public.app_user_totp where user_id = (select auth.uid()) for update;
  if not found then
    return jsonb_build_object('valid', false, 'locked', false, 'remaining', 0);
  elsif not exists (
    select from auth.sessions session
    join private.verified_sessions verified on verified.session_id = session.id::text
    where session.user_id = factor.user_id
      and coalesce(private.household_of(host(session.ip)), '') = household
  ) then
    -- A new factor begins with a new count.
    tries_elsewhere :=
      concat_ws(' ', 'totp elsewhere', factor.user_id, extract(epoch from factor.created_at));
  end if;

  if not private.is_within_limit(tries, most, interval '15 minutes')
    or tries_elsewhere is not null
      and not private.is_within_limit(tries_elsewhere, most_elsewhere, interval '1 day')
  then
    return jsonb_build_object('valid', false, 'locked', true, 'remaining', 0);
  end if;

  step := private.find_totp_step(factor.secret, code);
  if step > factor.last_step then
    update public.app_user_totp set last_step = step where user_id = factor.user_id;
    delete from private.request_counts where subject = tries;
    return jsonb_build_object('valid', true, 'locked', false, 'remaining', most);
  end if;

  select min(case subject when tries then most else most_elsewhere end - requests) into remaining
  from private.request_counts where subject in (tries, tries_elsewhere);
  return jsonb_build_object('valid', false, 'locked', remaining = 0, 'remaining', remaining);
end $function$;

CREATE OR REPLACE FUNCTION private.web_address(typed text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case when btrim(typed) ~* '^([\w-]+\.)+[a-z]{2,}/\S*$' then 'https://' else '' end || btrim(typed)
$function$;

CREATE OR REPLACE FUNCTION private.welcome_with_categories()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform private.add_default_categories(new.id);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.withdraw_photos(publications uuid[])
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- A hosted project refuses to delete these rows without it.
  perform set_config('storage.allow_delete_query', 'true', true);
  delete from storage.objects file using public.recipe_publications publication
  where publication.id = any (publications) and file.bucket_id = 'public-recipe-images'
    and starts_with(file.name, concat(author_id, '/', publication.id, '.'));
  update public.recipe_publications set image_path = null where id = any (publications);
end $function$;

CREATE OR REPLACE FUNCTION private.withdraw_retracted_photos()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform private.withdraw_photos(array[new.id]);
  return null;
end $function$;

CREATE OR REPLACE FUNCTION private.without_addresses(details jsonb, VARIADIC keys text[])
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case jsonb_typeof(details) when 'object' then details - keys else details end
$function$;
