update public.app_modules set is_active = true where id = 'academic';

-- To one decimal, halves upwards, and within the new scale.
create function private.convert_grade(grade numeric, old_max numeric, new_max numeric)
returns numeric language sql immutable set search_path = '' as $$
  select least(new_max, greatest(0, round(coalesce(grade, 0) * new_max / old_max, 1)))
$$;
grant execute on function private.convert_grade(numeric, numeric, numeric) to authenticated;

-- Grades are stored on the user's scale, so they and the scale change together or not at all.
create function public.convert_academic_grades(p_from text, p_to text) returns void
language plpgsql set search_path = '' as $$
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
end $$;
revoke execute on function public.convert_academic_grades(text, text) from public, anon;
grant execute on function public.convert_academic_grades(text, text) to authenticated;
