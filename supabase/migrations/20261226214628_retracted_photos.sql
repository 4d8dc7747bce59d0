-- The photo of a retracted recipe stops being public with the retraction itself.
create function private.withdraw_retracted_photos() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.withdraw_photos(array[new.id]);
  return null;
end $$;
-- Only authors' own updates come as this role; a moderator's decision withdraws the photo itself.
create trigger withdraw_retracted_photos after update of status on public.recipe_publications
  for each row when (current_user = 'authenticated' and new.status = 'removed')
  execute function private.withdraw_retracted_photos();
select private.withdraw_photos(array(
  select id from public.recipe_publications where status = 'removed'
));
