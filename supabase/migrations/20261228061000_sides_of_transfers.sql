-- The two sides of a transfer stay together, whichever of them is changed or deleted: money that left one
-- account without reaching the other would be in no balance, or in two.

-- What a side came to when it followed the other one, before it was rounded. Without it, a transfer that was
-- corrected down to a few cents and up again would end with another rate.
alter table public.finance_transactions add column unrounded numeric;

create function private.forget_unrounded() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.unrounded := null;
  return new;
end $$;
create trigger forget_unrounded before update of amount on public.finance_transactions
  for each row when (pg_trigger_depth() = 0) execute function private.forget_unrounded();

-- With definer's rights, so that the side that follows isn't followed in its turn. The headers name the page that
-- writes, which passes over news of its own changes. Without them it is told of the other side as well: one of an
-- earlier release knows nothing of it.
create function private.change_other_side() returns trigger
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

create function private.delete_other_side() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
begin
  perform set_config('request.headers', '', true);
  delete from public.finance_transactions where transfer_id = old.transfer_id;
  perform set_config('request.headers', headers, true);
  return null;
end $$;

-- Only for what a user does to one side. A restored backup and a converted account have the right amounts
-- already, and a deleted account takes nothing out of others: these run as the owner of the tables.
create trigger change_other_side after update of amount, date, type, account_id on public.finance_transactions
  for each row when (
    current_user = 'authenticated' and new.transfer_id is not null
    and (new.amount, new.date, new.type, new.account_id) <> (old.amount, old.date, old.type, old.account_id)
  ) execute function private.change_other_side();
create trigger delete_other_side after delete on public.finance_transactions
  for each row when (current_user = 'authenticated' and old.transfer_id is not null)
  execute function private.delete_other_side();

-- As before, but with definer's rights.
create or replace function public.convert_account_currency(
  p_account_id uuid, p_new_currency text, p_rate numeric
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  old_currency text;
begin
  if p_rate is null or p_rate <= 0 or p_rate >= 'Infinity' then
    raise exception 'Invalid exchange rate' using errcode = 'invalid_parameter_value';
  end if;
  -- The lock makes a second tap wait here and then find the work done.
  select currency into old_currency from public.finance_accounts
  where id = p_account_id and user_id = (select auth.uid()) and private.is_active() for update;
  if not found then
    raise exception 'Account not found';
  end if;
  if old_currency = p_new_currency then
    return;
  end if;

  update public.finance_accounts set
    currency = p_new_currency,
    former_rates = private.rates_after(former_rates, old_currency, p_new_currency, p_rate),
    balance = private.convert_money(balance, p_rate),
    budget_limit = private.convert_money(budget_limit, p_rate),
    savings_goal = private.convert_money(savings_goal, p_rate)
  where id = p_account_id;
  update public.finance_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
  update public.finance_recurring_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
end $$;
select private.protect_function('public.convert_account_currency(uuid, text, numeric)');
