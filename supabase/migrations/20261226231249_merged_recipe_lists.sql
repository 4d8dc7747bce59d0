-- An edited list comes with the list that its user saw ("before" in "new_lists"): what other devices
-- have added, changed or removed since stays as they left it, unless the user has changed the same line.

-- A line goes by its name or text; one that is there twice, also by its turn. The order is the user's if they
-- have moved lines, else that of the other devices. Two lines of one name that both have added stay both.
create function private.merge_recipe_list(stored jsonb, before jsonb, value jsonb) returns jsonb
language sql immutable set search_path = '' as $$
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
$$;
grant execute on function private.merge_recipe_list(jsonb, jsonb, jsonb) to authenticated, service_role;

create or replace function private.replace_recipe_lists() returns trigger
language plpgsql set search_path = '' as $$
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
end $$;
