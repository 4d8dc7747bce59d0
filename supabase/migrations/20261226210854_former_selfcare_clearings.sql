-- Nobody noted the histories that were cleared until now, so every device drops its copies once and
-- reads again what there still is.
insert into public.selfcare_clearings (user_id) select id from auth.users
on conflict (user_id) do nothing;
