-- The editor's built-in categories, which are no rows, have other ids than before. Backups, queued
-- writes and pages that are still open bring the former ones.

create function private.present_category(id uuid) returns uuid
language sql immutable set search_path = '' as $$
  select case id
    when '6b7f44cd-e649-4a39-ae02-51015ab3894e' then 'f15fa498-337a-4768-a456-1531de9e25f8'::uuid
    when '7da0abe6-89e6-4c80-aa97-e0202f1814c2' then 'e9a0cf52-759b-41c9-a97d-6af5ff08b30d'::uuid
    when 'cbfe82fe-4ebe-4daa-a8f3-cca42ad85bc0' then 'a3912c10-e22e-46e1-98ca-8004a5d168c3'::uuid
    when '62f41776-ad8d-4852-88a9-186582fb9b91' then '66fd1fbc-f30e-4511-a56b-768f69b4d0ce'::uuid
    when '3bc878ca-7465-447d-917a-0267e8752280' then 'a0e47a27-b018-4e1b-9953-69dc86b5a2ea'::uuid
    when 'b2380c3f-2c18-4624-ac63-cf848072a562' then '3afe4680-3307-49ba-8fcd-264175adb8a9'::uuid
    when '3533d2b6-04fc-4b74-91a8-d16418226ad8' then '90ea75ee-b78d-4f87-8f44-951564e79ca2'::uuid
    when '89748b2d-fe54-420f-b1e9-b61f096fc60f' then '39e6856d-f2df-4009-85fb-b56d931258a2'::uuid
    when '00427a90-fd48-4a27-9d48-8f54b550b966' then '4ac89833-9f4d-4776-881d-e37a8b27ffa1'::uuid
    else id
  end
$$;
grant execute on function private.present_category(uuid) to authenticated, service_role;

create function private.replace_former_category() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.category_id := private.present_category(new.category_id);
  return new;
end $$;
create trigger replace_former_category before insert or update of category_id
  on public.finance_transactions
  for each row when (new.category_id is not null) execute function private.replace_former_category();
create trigger replace_former_category before insert or update of category_id
  on public.finance_recurring_transactions
  for each row when (new.category_id is not null) execute function private.replace_former_category();

update public.finance_transactions set category_id = private.present_category(category_id)
where category_id <> private.present_category(category_id);
update public.finance_recurring_transactions set category_id = private.present_category(category_id)
where category_id <> private.present_category(category_id);
