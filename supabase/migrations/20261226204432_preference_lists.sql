-- A changed list comes with the list that its user saw ("before"): what other devices have added or
-- removed since stays as they left it.

create function private.merge_list(stored jsonb, before jsonb, value jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select coalesce(jsonb_agg(item order by is_theirs, place), '[]')
  from (
    select item, place, false as is_theirs from jsonb_array_elements(value) with ordinality as own (item, place)
    where item in (select jsonb_array_elements(stored))
      or item not in (select jsonb_array_elements(before))
    union all
    select item, place, true from jsonb_array_elements(stored) with ordinality as theirs (item, place)
    where item not in (select jsonb_array_elements(before) union select jsonb_array_elements(value))
  ) items
$$;
grant execute on function private.merge_list(jsonb, jsonb, jsonb) to authenticated, service_role;

create or replace function private.merge_preference_changes() returns trigger
language plpgsql set search_path = '' as $$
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
end $$;
