-- The recipe book and the weekly meal plan.

create table public.recipes (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  title text not null,
  description text,
  category text not null default 'general',
  prep_time text,
  difficulty text default 'easy',
  servings numeric not null default 1, -- imported recipes may serve two and a half
  calories_kcal numeric,
  protein_g numeric,
  carbs_g numeric,
  notes text,
  video_url text,
  image_path text,
  is_favorite boolean not null default false,
  -- The community recipe this one was copied from. No foreign key: a copy outlives its original.
  source_public_id uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
create index on public.recipes (user_id, created_at);
create index on public.recipes (source_public_id);
select private.protect_own_rows('public.recipes');

create table public.recipe_ingredients (
  id uuid primary key default gen_random_uuid(),
  recipe_id uuid not null references public.recipes on delete cascade,
  position integer not null default 0,
  name text not null,
  amount text not null default '',
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
create table public.recipe_steps (
  id uuid primary key default gen_random_uuid(),
  recipe_id uuid not null references public.recipes on delete cascade,
  position integer not null default 0,
  text text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
create table public.recipe_tags (
  id uuid primary key default gen_random_uuid(),
  recipe_id uuid not null references public.recipes on delete cascade,
  tag text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz
);
create index on public.recipe_ingredients (recipe_id);
create index on public.recipe_steps (recipe_id);
create index on public.recipe_tags (recipe_id);

select private.protect('public.recipe_ingredients');
select private.protect('public.recipe_steps');
select private.protect('public.recipe_tags');
grant select, insert, update, delete
  on public.recipe_ingredients, public.recipe_steps, public.recipe_tags to authenticated;
-- Without a check of its own, the same condition judges written rows.
create policy "of own recipes" on public.recipe_ingredients for all to authenticated
  using (exists (select from public.recipes where id = recipe_id and user_id = (select auth.uid())));
create policy "of own recipes" on public.recipe_steps for all to authenticated
  using (exists (select from public.recipes where id = recipe_id and user_id = (select auth.uid())));
create policy "of own recipes" on public.recipe_tags for all to authenticated
  using (exists (select from public.recipes where id = recipe_id and user_id = (select auth.uid())));

create table public.recipe_meal_plans (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  week_start date not null,
  day_of_week smallint not null check (day_of_week between 0 and 6), -- 0 is Monday
  meal_type text not null check (meal_type in ('breakfast', 'lunch', 'dinner', 'snack')),
  recipe_id uuid,
  is_completed boolean not null default false,
  completed_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz,
  unique (user_id, week_start, day_of_week, meal_type)
);
create index on public.recipe_meal_plans (recipe_id);
select private.protect_own_rows('public.recipe_meal_plans');

-- Lets "recipe:recipes(*)" be selected with a slot. In place of a foreign key, so that a slot
-- survives its recipe and is whole again when the deletion is undone.
create function public.recipes(slot public.recipe_meal_plans) returns setof public.recipes rows 1
language sql stable set search_path = '' as $$
  select * from public.recipes where id = slot.recipe_id
$$;
revoke execute on function public.recipes(public.recipe_meal_plans) from public, anon;
grant execute on function public.recipes(public.recipe_meal_plans) to authenticated;

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values (
  'recipe-images', 'recipe-images', false, 10 * 1024 * 1024,
  array['image/jpeg', 'image/png', 'image/webp', 'image/heic']
);
create policy "recipe-images: see own" on storage.objects for select to authenticated using (
  bucket_id = 'recipe-images' and (storage.foldername(name))[1] = (select auth.uid())::text
);
create policy "recipe-images: add own" on storage.objects for insert to authenticated with check (
  bucket_id = 'recipe-images' and (storage.foldername(name))[1] = (select auth.uid())::text
);
create policy "recipe-images: remove own" on storage.objects for delete to authenticated using (
  bucket_id = 'recipe-images' and (storage.foldername(name))[1] = (select auth.uid())::text
);
