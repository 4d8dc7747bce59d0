-- The page that changes or deletes one side of a transfer is told of the other side as of another device's change: a page
-- passes over what it has written itself, and one of an earlier release knows nothing of the other side. The headers name
-- the page.
create or replace function private.change_other_side() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
  other public.finance_transactions;
  old_currency text;
  new_currency text;
  other_currency text;
begin
  select * into other from public.finance_transactions
  where transfer_id = new.transfer_id and id <> new.id;
  if not found then
    return null;
  end if;
  select currency into old_currency from public.finance_accounts where id = old.account_id;
  select currency into new_currency from public.finance_accounts where id = new.account_id;
  select currency into other_currency from public.finance_accounts where id = other.account_id;

  if new.date <> old.date then
    other.date := new.date;
  end if;
  if new.type <> old.type then
    other.type := case new.type when 'income' then 'expense' else 'income' end;
  end if;
  if new_currency = other_currency then
    if new.amount <> old.amount or new.account_id <> old.account_id then
      other.amount := new.amount;
      other.unrounded := null;
    end if;
  elsif new.amount <> old.amount and old.amount > 0 and new_currency = old_currency then
    other.unrounded :=
      coalesce(other.unrounded, other.amount) * new.amount / coalesce(old.unrounded, old.amount);
    -- The inner rounding removes what the division has left at the last places.
    other.amount := greatest(round(round(other.unrounded, 10), 2), 0.01);
  end if;
  perform set_config('request.headers', '', true);
  update public.finance_transactions
  set amount = other.amount, unrounded = other.unrounded, date = other.date, type = other.type
  where id = other.id;
  perform set_config('request.headers', headers, true);
  return null;
end $$;

create or replace function private.delete_other_side() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
begin
  perform set_config('request.headers', '', true);
  delete from public.finance_transactions where transfer_id = old.transfer_id;
  perform set_config('request.headers', headers, true);
  return null;
end $$;
