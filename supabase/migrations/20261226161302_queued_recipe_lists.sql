-- A recipe's new lists travel in a column, because the offline queue keeps writes to tables and no
-- calls of functions. Queued as a delete and an insert, a refused insert left the list empty.

drop function public.replace_recipe_lists(uuid, jsonb);

-- Always null when read. Written: the new rows under their table's name; a list that isn't named stays.
alter table public.recipes add column new_lists jsonb check (new_lists is null);

create function private.replace_recipe_lists() returns trigger
language plpgsql set search_path = '' as $$
declare
  lists constant jsonb := new.new_lists;
begin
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
create trigger replace_lists before update on public.recipes
  for each row when (new.new_lists is not null) execute function private.replace_recipe_lists();
