-- People type a video's link without "https://", and the recipe's own page opens it like that. The
-- review refused it as forbidden content.

create function private.web_address(typed text) returns text
language sql immutable set search_path = '' as $$
  select case when btrim(typed) ~* '^([\w-]+\.)+[a-z]{2,}/\S*$' then 'https://' else '' end || btrim(typed)
$$;

create or replace function private.has_blocked_content(recipe public.recipes) returns boolean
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
    or btrim(recipe.video_url) <> ''
      and private.web_address(recipe.video_url) !~* '^https?://\S+$'
    -- Everybody's list of recipes comes as a whole.
    or (select sum(length(text)) from written) > 50000
    or exists (
      select from written, private.blocked_words where written.text ~* ('\m' || word || '\M')
    )
$$;

create function private.complete_video_link() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.video_url := private.web_address(new.video_url);
  return new;
end $$;
create trigger complete_video_link before insert on public.recipe_publications
  for each row execute function private.complete_video_link();
