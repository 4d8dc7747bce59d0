-- A cut that nobody has graded has no grade; a 0 is a grade that somebody typed. A subject's first cuts
-- were created together, at 0.
update public.academic_grades cut set average = null
where average = 0
  and exists (
    select from public.academic_grades other
    where other.subject_id = cut.subject_id and other.id <> cut.id
      and abs(extract(epoch from other.created_at - cut.created_at)) < 0.1
  )
  and not exists (select from public.academic_grade_items where grade_id = cut.id);

-- No grade stays none on every scale.
create or replace function private.convert_grade(grade numeric, old_max numeric, new_max numeric)
returns numeric language sql immutable strict set search_path = '' as $$
  select least(new_max, greatest(0, round(grade * new_max / old_max, 1)))
$$;

create function private.grade_maximum(scale text) returns numeric
language sql immutable set search_path = '' as $$
  select coalesce(('{"0.0 - 5.0": 5, "0.0 - 10.0": 10, "0 - 100": 100}'::jsonb ->> scale)::numeric, 5)
$$;
grant execute on function private.grade_maximum(text) to authenticated;

-- The scale on which the grade was typed. It may arrive after the user's grades were converted, and is
-- converted then. Always null once stored.
alter table public.academic_grades add column entered_scale text;
alter table public.academic_grade_items add column entered_scale text;

create function private.convert_late_grade() returns trigger
language plpgsql set search_path = '' as $$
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
end $$;
create trigger convert_late_grade before insert or update of entered_scale on public.academic_grades
  for each row when (new.entered_scale is not null) execute function private.convert_late_grade();
create trigger convert_late_grade before insert or update of entered_scale on public.academic_grade_items
  for each row when (new.entered_scale is not null) execute function private.convert_late_grade();
