-- Replaces a subject's classes with those of its schedule, in one piece. Only for the version of the subject that they
-- were made from: gives false when another device has changed it since.
create function public.replace_class_sessions(
  p_subject_id uuid, p_sessions jsonb, p_version timestamptz default null
) returns boolean
language plpgsql set search_path = '' as $$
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
end $$;
revoke execute on function public.replace_class_sessions(uuid, jsonb, timestamptz) from public, anon;
grant execute on function public.replace_class_sessions(uuid, jsonb, timestamptz) to authenticated;
