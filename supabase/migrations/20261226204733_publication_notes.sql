-- Everybody reads an approved recipe as a whole row, so what only its author and the moderators may
-- read stands in a table of its own.
create table public.recipe_publication_notes (
  id uuid primary key references public.recipe_publications on delete cascade,
  notes text,
  rejection_reason text,
  admin_feedback text
);
insert into public.recipe_publication_notes
select id, notes, rejection_reason, admin_feedback from public.recipe_publications;
alter table public.recipe_publications
  drop column notes, drop column rejection_reason, drop column admin_feedback;

select private.protect('public.recipe_publication_notes');
grant select on public.recipe_publication_notes to authenticated;
create policy "author and moderators" on public.recipe_publication_notes
  for select to authenticated using (
    (select private.has_role('admin', 'owner')) or exists (
      select from public.recipe_publications publication
      where publication.id = recipe_publication_notes.id and author_id = (select auth.uid())
    )
  );

-- Whoever knows the address of a photo in a public bucket sees it for as long as the file has a row.
-- A client would remove the content too, but the review must not depend on one.
create function private.withdraw_photos(publications uuid[]) returns void
language plpgsql security definer set search_path = '' as $$
begin
  -- A hosted project refuses to delete these rows without it.
  perform set_config('storage.allow_delete_query', 'true', true);
  delete from storage.objects file using public.recipe_publications publication
  where publication.id = any (publications) and file.bucket_id = 'public-recipe-images'
    and starts_with(file.name, concat(author_id, '/', publication.id, '.'));
  update public.recipe_publications set image_path = null where id = any (publications);
end $$;
select private.withdraw_photos(array(
  select id from public.recipe_publications where status in ('rejected', 'removed')
));

create or replace function public.publish_recipe(p_recipe_id uuid) returns jsonb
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
    calories_kcal, protein_g, carbs_g, video_url
  ) values (
    author,
    coalesce((
      select coalesce(nullif(btrim(full_name), ''), username) from public.app_users where id = author
    ), ''),
    btrim(recipe.title), recipe.description, recipe.category, recipe.prep_time, recipe.difficulty,
    recipe.servings, recipe.calories_kcal, recipe.protein_g, recipe.carbs_g,
    nullif(btrim(recipe.video_url), '')
  ) returning id into publication;
  insert into public.recipe_publication_notes (id, notes)
  values (publication, recipe.notes);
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
select private.protect_function('public.publish_recipe(uuid)');

create or replace function public.moderate_public_recipe(p_public_id uuid, p_action text, p_feedback text)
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
  update public.recipe_publications set status = outcome
  where id = p_public_id and status in ('pending', 'approved');
  if not found then
    return jsonb_build_object('ok', false, 'code', 'not_found');
  end if;
  update public.recipe_publication_notes set
    admin_feedback = feedback,
    rejection_reason = case p_action
      when 'reject' then feedback when 'remove' then rejection_reason end
  where id = p_public_id;
  if outcome <> 'approved' then
    perform private.withdraw_photos(array[p_public_id]);
  else
    update public.recipe_publication_reports set resolved_at = now()
    where public_recipe_id = p_public_id and resolved_at is null;
  end if;
  return jsonb_build_object('ok', true);
end $$;
select private.protect_function('public.moderate_public_recipe(uuid, text, text)');
