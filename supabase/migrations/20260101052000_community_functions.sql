-- Submitting a recipe to the community, and its review.

-- Kept apart from the publications, which their authors can delete.
create table private.publication_log (
  author_id uuid not null references auth.users on delete cascade,
  published_at timestamptz not null default now()
);
create index on private.publication_log (author_id, published_at);

-- Only the plainest insults and advertising: a person reads every recipe before it shows.
create table private.blocked_words (word text primary key);
insert into private.blocked_words (word) values
  ('puta'), ('puto'), ('hijueputa'), ('mierda'), ('pendejo'), ('pendeja'), ('gilipollas'),
  ('malparido'), ('malparida'), ('fuck'), ('fucking'), ('shit'), ('bitch'), ('nigger'),
  ('porn'), ('porno'), ('viagra');

create function private.has_blocked_content(recipe public.recipes) returns boolean
language sql stable set search_path = '' as $$
  with written (text) as (
    select unnest(array[
      recipe.title, recipe.description, recipe.category, recipe.prep_time, recipe.difficulty,
      recipe.notes, recipe.video_url
    ]) union all
    select name || ' ' || amount from public.recipe_ingredients where recipe_id = recipe.id union all
    select text from public.recipe_steps where recipe_id = recipe.id union all
    select tag from public.recipe_tags where recipe_id = recipe.id
  )
  select btrim(recipe.title) = ''
    or btrim(recipe.video_url) <> '' and recipe.video_url !~* '^\s*https?://\S+\s*$'
    -- Everybody's list of recipes comes as a whole.
    or (select sum(length(text)) from written) > 50000
    or exists (
      select from written, private.blocked_words where written.text ~* ('\m' || word || '\M')
    )
$$;

-- Puts a copy of one of the caller's recipes up for review. A refusal is an ordinary answer.
create function public.publish_recipe(p_recipe_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  author constant uuid := (select auth.uid());
  recipe public.recipes;
  publication uuid;
begin
  if not private.is_active() then
    return jsonb_build_object('ok', false, 'code', 'forbidden');
  end if;
  -- One at a time for each author, or two simultaneous calls would pass the same limits.
  perform pg_advisory_xact_lock(hashtextextended('publish_recipe:' || author, 0));

  select * into recipe from public.recipes where id = p_recipe_id and user_id = author;
  if not found then
    return jsonb_build_object('ok', false, 'code', 'not_found');
  end if;
  if private.has_blocked_content(recipe) then
    return jsonb_build_object('ok', false, 'code', 'invalid_content');
  end if;
  if exists (
    select from public.recipe_publications
    where author_id = author and status in ('pending', 'approved')
      and lower(btrim(title)) = lower(btrim(recipe.title))
  ) then
    return jsonb_build_object('ok', false, 'code', 'duplicate');
  end if;
  if 5 <= (
    select count(*) from private.publication_log
    where author_id = author and published_at >= date_trunc('day', now(), 'UTC')
  ) then
    return jsonb_build_object('ok', false, 'code', 'daily_limit');
  end if;

  insert into public.recipe_publications (
    author_id, author_name, title, description, category, prep_time, difficulty, servings,
    calories_kcal, protein_g, carbs_g, notes, video_url
  ) values (
    author,
    coalesce((
      select coalesce(nullif(btrim(full_name), ''), username) from public.app_users where id = author
    ), ''),
    btrim(recipe.title), recipe.description, recipe.category, recipe.prep_time, recipe.difficulty,
    recipe.servings, recipe.calories_kcal, recipe.protein_g, recipe.carbs_g, recipe.notes,
    nullif(btrim(recipe.video_url), '')
  ) returning id into publication;
  insert into public.recipe_publication_ingredients (public_recipe_id, order_index, name, amount)
  select publication, position, name, amount from public.recipe_ingredients
  where recipe_id = recipe.id;
  insert into public.recipe_publication_steps (public_recipe_id, step_number, instruction)
  select publication, position, text from public.recipe_steps where recipe_id = recipe.id;
  insert into public.recipe_publication_tags (public_recipe_id, tag)
  select publication, tag from public.recipe_tags where recipe_id = recipe.id;
  insert into private.publication_log (author_id) values (author);
  return jsonb_build_object('ok', true, 'id', publication);
end $$;

create function public.moderate_public_recipe(p_public_id uuid, p_action text, p_feedback text)
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  feedback constant text := nullif(btrim(p_feedback), '');
  outcome constant text := case p_action
    when 'approve' then 'approved' when 'reject' then 'rejected' when 'remove' then 'removed' end;
begin
  if not private.has_role('admin', 'owner') then
    return jsonb_build_object('ok', false, 'code', 'forbidden');
  end if;
  if outcome is null then
    return jsonb_build_object('ok', false, 'code', 'invalid_action');
  end if;
  -- What its author has retracted meanwhile can't be put back.
  update public.recipe_publications set
    status = outcome,
    admin_feedback = feedback,
    rejection_reason = case p_action
      when 'reject' then feedback when 'remove' then rejection_reason end
  where id = p_public_id and status in ('pending', 'approved');
  if not found then
    return jsonb_build_object('ok', false, 'code', 'not_found');
  end if;
  if outcome = 'approved' then
    update public.recipe_publication_reports set resolved_at = now()
    where public_recipe_id = p_public_id and resolved_at is null;
  end if;
  return jsonb_build_object('ok', true);
end $$;

revoke execute on function
  public.publish_recipe(uuid), public.moderate_public_recipe(uuid, text, text) from public, anon;
grant execute on function
  public.publish_recipe(uuid), public.moderate_public_recipe(uuid, text, text) to authenticated;
