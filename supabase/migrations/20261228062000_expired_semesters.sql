-- What was passed in an archived semester is added to the credits that were approved before, whoever deletes it once
-- its time is over. Earlier releases of the application do that without calling `delete_expired_semester`.
create function private.keep_passed_credits() returns trigger
language plpgsql set search_path = '' as $$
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
end $$;

create trigger keep_passed_credits before delete on public.academic_semesters for each row
when (old.is_archived and greatest(old.updated_at, old.archived_at) < now() - interval '30 days')
execute function private.keep_passed_credits();

-- Deletes an archived semester whose time is over, by the clock of the database. Returns whether it is gone.
create function public.delete_expired_semester(p_id uuid) returns boolean
language sql set search_path = '' as $$
  delete from public.academic_semesters
  where id = p_id and user_id = (select auth.uid()) and is_archived
    and greatest(updated_at, archived_at) < now() - interval '30 days';
  select not exists (
    select from public.academic_semesters where id = p_id and user_id = (select auth.uid()));
$$;
grant execute on function public.delete_expired_semester to authenticated;
