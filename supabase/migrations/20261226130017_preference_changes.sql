-- Devices send what they changed in the preference document, so that one can't undo another's choices.
-- It travels in a column, because the offline queue keeps writes to tables and no calls of functions.

-- Always null when read. Written: [{"path": ["calendar", "view"], "value": "week"}, ...].
alter table public.app_user_preferences add column changes jsonb;

-- Unlike jsonb_set it makes the objects on the way. No value removes the key.
create function private.put_json(document jsonb, path text[], value jsonb) returns jsonb
language plpgsql immutable set search_path = '' as $$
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
end $$;
grant execute on function private.put_json(jsonb, text[], jsonb) to authenticated, service_role;

create function private.merge_preference_changes() returns trigger
language plpgsql set search_path = '' as $$
declare
  change jsonb;
begin
  for change in select jsonb_array_elements(new.changes) loop
    new.preferences := private.put_json(
      new.preferences, array(select jsonb_array_elements_text(change -> 'path')), change -> 'value');
  end loop;
  new.changes := null;
  return new;
end $$;
create trigger merge_changes before insert or update on public.app_user_preferences
  for each row when (new.changes is not null) execute function private.merge_preference_changes();
