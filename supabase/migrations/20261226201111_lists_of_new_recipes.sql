-- A new recipe brings its lists in the same write, as an edit does. As inserts of their own, a page
-- that is closed between the requests leaves a bare title.

-- Emptied after the insert, because the lists need the stored recipe.
alter table public.recipes drop constraint recipes_new_lists_check;

create function private.add_recipe_lists() returns trigger
language plpgsql set search_path = '' as $$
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
end $$;
create trigger add_lists after insert on public.recipes referencing new table as added
  for each statement execute function private.add_recipe_lists();

-- The emptying stamps the row. The answer to the insert must have the same version, or the user's next
-- edit would look like a conflict.
create trigger touch_updated_at_on_insert before insert on public.recipes
  for each row when (new.new_lists is not null) execute function private.touch_updated_at();
