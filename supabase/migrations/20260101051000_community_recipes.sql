-- Recipes that users submit to everybody. A submission is a copy kept by the server: its texts,
-- counts and approval change only through the functions below.

create table public.recipe_publications (
  id uuid primary key default gen_random_uuid(),
  author_id uuid not null references auth.users on delete cascade,
  author_name text not null default '',
  title text not null,
  description text,
  category text not null default 'general',
  prep_time text,
  difficulty text default 'easy',
  servings numeric not null default 1,
  calories_kcal numeric,
  protein_g numeric,
  carbs_g numeric,
  notes text,
  video_url text,
  image_path text,
  status text not null default 'pending'
    check (status in ('pending', 'approved', 'rejected', 'removed')),
  likes_count integer not null default 0,
  saved_count integer not null default 0,
  reports_count integer not null default 0, -- the open ones
  rejection_reason text,
  admin_feedback text,
  created_at timestamptz not null default now(),
  -- Other users' clients fetch this path: it can name nothing but the publication's own photo.
  check (image_path ~ ('^' || author_id || '/' || id || '\.[a-z0-9]{1,5}$'))
);
create index on public.recipe_publications (status, likes_count, created_at);
create index on public.recipe_publications (author_id);

create table public.recipe_publication_ingredients (
  id uuid primary key default gen_random_uuid(),
  public_recipe_id uuid not null references public.recipe_publications on delete cascade,
  order_index integer not null,
  name text not null,
  amount text not null default '',
  unit text
);
create table public.recipe_publication_steps (
  id uuid primary key default gen_random_uuid(),
  public_recipe_id uuid not null references public.recipe_publications on delete cascade,
  step_number integer not null,
  instruction text not null
);
create table public.recipe_publication_tags (
  id uuid primary key default gen_random_uuid(),
  public_recipe_id uuid not null references public.recipe_publications on delete cascade,
  tag text not null
);
create index on public.recipe_publication_ingredients (public_recipe_id);
create index on public.recipe_publication_steps (public_recipe_id);
create index on public.recipe_publication_tags (public_recipe_id);

create table public.recipe_publication_likes (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  public_recipe_id uuid not null references public.recipe_publications on delete cascade,
  created_at timestamptz not null default now(),
  unique (user_id, public_recipe_id)
);
create index on public.recipe_publication_likes (public_recipe_id);

create table public.recipe_publication_reports (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  public_recipe_id uuid not null references public.recipe_publications on delete cascade,
  reason text not null check (reason in ('spam', 'inappropriate', 'copyright', 'other')),
  created_at timestamptz not null default now(),
  resolved_at timestamptz,
  unique (user_id, public_recipe_id)
);
create index on public.recipe_publication_reports (public_recipe_id);

select private.protect('public.recipe_publications');
select private.protect('public.recipe_publication_ingredients');
select private.protect('public.recipe_publication_steps');
select private.protect('public.recipe_publication_tags');
select private.protect('public.recipe_publication_likes');
select private.protect('public.recipe_publication_reports');

grant select, delete, update (status, image_path) on public.recipe_publications to authenticated;
create policy "approved, own or to be moderated" on public.recipe_publications
  for select to authenticated using (
    status = 'approved' or author_id = (select auth.uid())
    or (select private.has_role('admin', 'owner'))
  );
create policy "own, to retract or add the photo" on public.recipe_publications
  for update to authenticated
  using (author_id = (select auth.uid()) and status in ('pending', 'approved'))
  with check (author_id = (select auth.uid()) and status in ('pending', 'removed'));
create policy "own, when finished" on public.recipe_publications for delete to authenticated
  using (author_id = (select auth.uid()) and status in ('rejected', 'removed'));

-- A policy can't compare a row with its former self. Only authors' own updates come as this role.
create function private.refuse_back_to_pending() returns trigger
language plpgsql set search_path = '' as $$
begin
  raise exception 'A reviewed recipe can only be retracted' using errcode = 'insufficient_privilege';
end $$;
create trigger refuse_back_to_pending before update on public.recipe_publications for each row
  when (current_user = 'authenticated' and old.status <> 'pending' and new.status = 'pending')
  execute function private.refuse_back_to_pending();

-- Who sees the publication sees its parts: the inner select obeys the policy above.
grant select on public.recipe_publication_ingredients, public.recipe_publication_steps,
  public.recipe_publication_tags to authenticated;
create policy "as the publication" on public.recipe_publication_ingredients
  for select to authenticated
  using (exists (select from public.recipe_publications p where p.id = public_recipe_id));
create policy "as the publication" on public.recipe_publication_steps
  for select to authenticated
  using (exists (select from public.recipe_publications p where p.id = public_recipe_id));
create policy "as the publication" on public.recipe_publication_tags
  for select to authenticated
  using (exists (select from public.recipe_publications p where p.id = public_recipe_id));

grant select, insert, delete on public.recipe_publication_likes to authenticated;
create policy "see own" on public.recipe_publication_likes for select to authenticated
  using (user_id = (select auth.uid()));
create policy "like an approved recipe" on public.recipe_publication_likes
  for insert to authenticated with check (
    user_id = (select auth.uid()) and exists (
      select from public.recipe_publications p where p.id = public_recipe_id and status = 'approved'
    )
  );
create policy "take back own" on public.recipe_publication_likes for delete to authenticated
  using (user_id = (select auth.uid()));

grant select, insert (id, user_id, public_recipe_id, reason, created_at)
  on public.recipe_publication_reports to authenticated;
create policy "see own" on public.recipe_publication_reports for select to authenticated
  using (user_id = (select auth.uid()));
create policy "report an approved recipe" on public.recipe_publication_reports
  for insert to authenticated with check (
    user_id = (select auth.uid()) and exists (
      select from public.recipe_publications p where p.id = public_recipe_id and status = 'approved'
    )
  );

-- Counts anew instead of adding one: duplicated copies and undone deletions would add up. The
-- argument names the column that holds the publication's id.
create function private.recount_publication() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  publication uuid := coalesce(to_jsonb(new), to_jsonb(old)) ->> tg_argv[0];
begin
  -- Locked before counting, so that of two simultaneous likes the second sees the first. A full
  -- lock would wait for the other like's foreign key, and that one for this.
  perform from public.recipe_publications where id = publication for no key update;
  if found then
    update public.recipe_publications set
      likes_count = (
        select count(*) from public.recipe_publication_likes where public_recipe_id = publication
      ),
      saved_count = (
        select count(distinct user_id) from public.recipes where source_public_id = publication
      ),
      reports_count = (
        select count(*) from public.recipe_publication_reports
        where public_recipe_id = publication and resolved_at is null
      )
    where id = publication;
  end if;
  return null;
end $$;
create trigger recount_publication after insert or delete on public.recipe_publication_likes
  for each row execute function private.recount_publication('public_recipe_id');
create trigger recount_publication after insert or update or delete
  on public.recipe_publication_reports
  for each row execute function private.recount_publication('public_recipe_id');
create trigger recount_publication after insert or delete on public.recipes
  for each row execute function private.recount_publication('source_public_id');

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values (
  'public-recipe-images', 'public-recipe-images', true, 10 * 1024 * 1024,
  array['image/jpeg', 'image/png', 'image/webp', 'image/heic']
);
-- Only while the recipe waits for its review: an approved photo can't be swapped.
create function private.is_photo_of_pending_recipe(path text) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.recipe_publications
    where author_id = (select auth.uid()) and status = 'pending'
      and path ~ ('^' || author_id || '/' || id || '\.[a-z0-9]{1,5}$')
  )
$$;
grant execute on function private.is_photo_of_pending_recipe(text) to authenticated;
create policy "public-recipe-images: see own" on storage.objects for select to authenticated
  using (
    bucket_id = 'public-recipe-images' and (storage.foldername(name))[1] = (select auth.uid())::text
  );
create policy "public-recipe-images: add" on storage.objects for insert to authenticated
  with check (bucket_id = 'public-recipe-images' and private.is_photo_of_pending_recipe(name));
create policy "public-recipe-images: replace" on storage.objects for update to authenticated
  using (bucket_id = 'public-recipe-images' and private.is_photo_of_pending_recipe(name));
create policy "public-recipe-images: remove own" on storage.objects for delete to authenticated
  using (
    bucket_id = 'public-recipe-images' and (storage.foldername(name))[1] = (select auth.uid())::text
  );
