-- An edit replaces a recipe's lists. As a delete and an insert of the client, a page that is closed
-- between the two leaves the recipe empty. `p_lists` has the new rows under their table's name; a
-- list that it doesn't name stays.
create function public.replace_recipe_lists(p_recipe_id uuid, p_lists jsonb) returns void
language plpgsql set search_path = '' as $$
begin
  -- Two edits at once take turns, or both would insert.
  perform from public.recipes where id = p_recipe_id for no key update;
  if not found then
    raise exception 'Recipe not found' using errcode = 'invalid_parameter_value';
  end if;

  delete from public.recipe_ingredients
  where recipe_id = p_recipe_id and p_lists ? 'recipe_ingredients';
  insert into public.recipe_ingredients (recipe_id, position, name, amount)
  select p_recipe_id, position, name, amount
  from jsonb_populate_recordset(null::public.recipe_ingredients, p_lists -> 'recipe_ingredients');

  delete from public.recipe_steps where recipe_id = p_recipe_id and p_lists ? 'recipe_steps';
  insert into public.recipe_steps (recipe_id, position, text)
  select p_recipe_id, position, text
  from jsonb_populate_recordset(null::public.recipe_steps, p_lists -> 'recipe_steps');

  delete from public.recipe_tags where recipe_id = p_recipe_id and p_lists ? 'recipe_tags';
  insert into public.recipe_tags (recipe_id, tag)
  select p_recipe_id, tag
  from jsonb_populate_recordset(null::public.recipe_tags, p_lists -> 'recipe_tags');
end $$;
revoke execute on function public.replace_recipe_lists(uuid, jsonb) from public, anon;
grant execute on function public.replace_recipe_lists(uuid, jsonb) to authenticated;
