-- An account's currency can change while another device, or a queued write, still counts in the old one.

-- For each currency that the account was kept in, what one unit of it is worth in the present one.
alter table public.finance_accounts add column former_rates jsonb not null default '{}';

-- The currency that the form showed. Sent together with an amount, and only then.
alter table public.finance_accounts add column entered_in text;
alter table public.finance_transactions add column entered_in text;
alter table public.finance_recurring_transactions add column entered_in text;

create function private.rates_after(rates jsonb, old_currency text, new_currency text, rate numeric)
returns jsonb
language sql immutable set search_path = '' as $$
  select jsonb_object_agg(key, trim_scale(round(value::numeric * rate, 24)))
  from jsonb_each_text(rates || jsonb_build_object(old_currency, 1))
  where key <> new_currency
$$;

create function private.former_rate(account public.finance_accounts, currency text) returns numeric
language plpgsql immutable set search_path = '' as $$
begin
  if not account.former_rates ? currency then
    raise exception 'The account is not kept in %', currency using errcode = 'check_violation';
  end if;
  return account.former_rates ->> currency;
end $$;

grant execute on function
  private.rates_after(jsonb, text, text, numeric), private.former_rate(public.finance_accounts, text)
to authenticated, service_role;

create or replace function public.convert_account_currency(
  p_account_id uuid, p_new_currency text, p_rate numeric
) returns void
language plpgsql set search_path = '' as $$
declare
  old_currency text;
begin
  if p_rate is null or p_rate <= 0 or p_rate >= 'Infinity' then
    raise exception 'Invalid exchange rate' using errcode = 'invalid_parameter_value';
  end if;
  -- The lock makes a second tap wait here and then find the work done.
  select currency into old_currency from public.finance_accounts
  where id = p_account_id and user_id = (select auth.uid()) for update;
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

-- An amount that arrives late is converted as it would have been in time, and its note says so.
create function private.convert_late_amount() returns trigger
language plpgsql set search_path = '' as $$
declare
  account public.finance_accounts;
  entered constant text := trim_scale(new.amount) || ' ' || new.entered_in;
begin
  -- The lock waits for a conversion that is under way.
  select * into account from public.finance_accounts where id = new.account_id for share;
  if not found or account.currency = new.entered_in then
    return new;
  end if;
  new.amount := private.convert_money(new.amount, private.former_rate(account, new.entered_in));
  if tg_table_name = 'finance_transactions' then
    new.description := concat_ws(
      e'\n', new.description, format('%s → %s %s', entered, trim_scale(new.amount), account.currency));
  end if;
  return new;
end $$;
create trigger convert_late_amount before insert or update of entered_in
  on public.finance_transactions
  for each row when (new.entered_in is not null) execute function private.convert_late_amount();
create trigger convert_late_amount before insert or update of entered_in
  on public.finance_recurring_transactions
  for each row when (new.entered_in is not null) execute function private.convert_late_amount();

create function private.convert_late_limits() returns trigger
language plpgsql set search_path = '' as $$
declare
  rate constant numeric := private.former_rate(new, new.entered_in);
begin
  if new.balance <> old.balance then
    new.balance := private.convert_money(new.balance, rate);
  end if;
  if new.budget_limit <> old.budget_limit then
    new.budget_limit := private.convert_money(new.budget_limit, rate);
  end if;
  if new.savings_goal <> old.savings_goal then
    new.savings_goal := private.convert_money(new.savings_goal, rate);
  end if;
  return new;
end $$;
create trigger convert_late_limits before update of entered_in on public.finance_accounts
  for each row when (new.entered_in <> new.currency) execute function private.convert_late_limits();

-- A restore can change the currency without a conversion, and a backup holds no recurring payments.
-- They go back at the rate that they came by; without one they are switched off.
create function private.follow_restored_currency() returns trigger
language plpgsql set search_path = '' as $$
declare
  rate constant numeric := 1::numeric(30, 24) / nullif((old.former_rates ->> new.currency)::numeric, 0);
begin
  if rate is null then
    update public.finance_recurring_transactions set is_active = false where account_id = new.id;
    new.former_rates := '{}';
  else
    update public.finance_recurring_transactions set amount = private.convert_money(amount, rate)
    where account_id = new.id;
    new.former_rates := private.rates_after(old.former_rates, old.currency, new.currency, rate);
  end if;
  return new;
end $$;
create trigger follow_restored_currency before update of currency on public.finance_accounts
  for each row when (new.currency <> old.currency and new.former_rates = old.former_rates)
  execute function private.follow_restored_currency();
