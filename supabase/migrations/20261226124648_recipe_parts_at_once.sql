-- The same rule, with the caller's recipes looked up once for a statement. Asked for each row, a
-- plan from when the table was small went through all of them for every imported ingredient.
alter policy "of own recipes" on public.recipe_ingredients
  using (recipe_id in (select id from public.recipes where user_id = (select auth.uid())));
alter policy "of own recipes" on public.recipe_steps
  using (recipe_id in (select id from public.recipes where user_id = (select auth.uid())));
alter policy "of own recipes" on public.recipe_tags
  using (recipe_id in (select id from public.recipes where user_id = (select auth.uid())));
