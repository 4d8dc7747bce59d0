-- Deletes an archived semester whose time is over. Its credits would leave the career's total with it, so what
-- was passed is added to the credits that were approved before. Returns whether the semester is gone.
create function public.delete_expired_semester(p_id uuid) returns boolean
language plpgsql set search_path = '' as $$
declare
  pass_mark numeric;
  passed bigint;
begin
  -- The lock makes a second device wait here and then find the work done.
  select 0.6 * private.grade_maximum(preferences ->> 'academic_grading_scale') into pass_mark
  from public.app_user_preferences where user_id = (select auth.uid()) for update;
  if not found then return false; end if;

  -- As the career's progress counts them (`passedCredits`): cuts without a grade count as 0, and the average is
  -- judged as it is shown, with one decimal.
  select coalesce(sum(coalesce(nullif(credits, 0), 3)), 0) into passed
  from public.academic_subjects subject
  where semester_id = p_id and user_id = (select auth.uid()) and pass_mark <= (
    select round(round(sum(coalesce(average, 0) * weight) / nullif(sum(weight), 0), 6), 1)
    from public.academic_grades where subject_id = subject.id
  );

  delete from public.academic_semesters
  where id = p_id and user_id = (select auth.uid()) and is_archived
    and greatest(updated_at, archived_at) < now() - interval '30 days';
  if found and passed > 0 then
    update public.app_user_preferences
    set preferences = preferences || jsonb_build_object(
      'academic_approved_credits',
      coalesce((preferences ->> 'academic_approved_credits')::numeric, 0) + passed)
    where user_id = (select auth.uid());
  end if;
  return not exists (
    select from public.academic_semesters where id = p_id and user_id = (select auth.uid()));
end $$;
grant execute on function public.delete_expired_semester to authenticated;
