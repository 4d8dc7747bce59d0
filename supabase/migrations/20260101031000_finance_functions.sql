-- The client translates these names, so they are stored in one language.
create function private.add_default_categories(owner uuid) returns void
language sql set search_path = '' as $$
  insert into public.finance_categories (user_id, name, type, icon, is_default)
  select owner, name, type, icon, true
  from (values
    ('Comida', 'expense', 'restaurant'),
    ('Transporte', 'expense', 'directions_car'),
    ('Compras', 'expense', 'shopping_bag'),
    ('Entretenimiento', 'expense', 'movie'),
    ('Salud', 'expense', 'favorite'),
    ('Vivienda', 'expense', 'home'),
    ('Educación', 'expense', 'school'),
    ('Suscripciones', 'expense', 'notifications_active'),
    ('Otros Gastos', 'expense', 'category'),
    ('Salario', 'income', 'payments'),
    ('Freelance', 'income', 'work'),
    ('Inversiones', 'income', 'trending_up'),
    ('Regalos', 'income', 'redeem'),
    ('Otros Ingresos', 'income', 'paid')
  ) as defaults (name, type, icon)
  on conflict (user_id, name, type) where is_default do nothing
$$;

create function private.welcome_with_categories() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.add_default_categories(new.id);
  return null;
end $$;
create trigger welcome_with_categories after insert on auth.users
  for each row execute function private.welcome_with_categories();

create function public.ensure_default_categories(p_user_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if p_user_id is distinct from (select auth.uid()) or not private.is_active() then
    raise exception 'Only your own categories' using errcode = 'insufficient_privilege';
  end if;
  perform private.add_default_categories(p_user_id);
end $$;

-- Transactions, transfers, recurring payments and receipts go with their accounts.
-- The preference document keeps a copy of the custom categories, which the next read of the
-- category list would write back.
create function public.reset_finance_data() returns void
language sql set search_path = '' as $$
  delete from public.finance_accounts where user_id = (select auth.uid());
  delete from public.finance_categories where user_id = (select auth.uid()) and not is_default;
  update public.app_user_preferences
  set preferences = jsonb_set(preferences, '{finance_custom_categories}', '[]')
  where user_id = (select auth.uid()) and preferences ? 'finance_custom_categories';
$$;

-- Turns an account and everything measured in its currency into another currency, or nothing at all.
-- Cents round halves upwards, as the client does: -0.125 becomes -0.12.
create function private.convert_money(amount numeric, rate numeric) returns numeric
language sql immutable set search_path = '' as $$
  select floor(amount * rate * 100 + 0.5) / 100
$$;
grant execute on function private.convert_money(numeric, numeric) to authenticated;

create function public.convert_account_currency(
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
    balance = private.convert_money(balance, p_rate),
    budget_limit = private.convert_money(budget_limit, p_rate),
    savings_goal = private.convert_money(savings_goal, p_rate)
  where id = p_account_id;
  update public.finance_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
  update public.finance_recurring_transactions set amount = private.convert_money(amount, p_rate)
  where account_id = p_account_id;
end $$;

-- The id under which a backed-up row is restored. One that belongs to another user gives way to an
-- id made from both, so that restoring the same file again meets the same rows.
create function private.restored_account_id(owner uuid, wanted uuid) returns uuid
language sql stable set search_path = '' as $$
  select case when exists (
    select from public.finance_accounts where id = wanted and user_id <> owner
  ) then md5(owner::text || wanted::text)::uuid else wanted end
$$;
create function private.restored_transaction_id(owner uuid, wanted uuid) returns uuid
language sql stable set search_path = '' as $$
  select case when exists (
    select from public.finance_transactions where id = wanted and user_id <> owner
  ) then md5(owner::text || wanted::text)::uuid else wanted end
$$;

-- Makes the caller's accounts and transactions those of a backup file, or changes nothing.
-- Surviving rows are overwritten in place, so their receipts and recurring payments stay. Definer's
-- rights only to tell which ids other users hold; every statement names the owner.
-- A conflict is looked for on id and owner together: a row of another user is an error, never a target.
create function public.restore_finance_backup(p_accounts jsonb, p_transactions jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  owner constant uuid := (select auth.uid());
begin
  if not private.is_active() then
    raise exception 'not-authenticated' using errcode = 'insufficient_privilege';
  end if;
  -- A missing list must not pass for an empty one, and words such as "today" are dates to the database.
  if p_accounts is null or p_transactions is null or exists (
    select from jsonb_array_elements(p_transactions) item
    where item ->> 'date' !~ '^\d{4}-\d\d-\d\d$'
  ) then
    raise exception 'invalid-format';
  end if;

  -- A file holds active accounts only, but also the transactions of deleted ones. So every account
  -- named by a transaction first stands as a deleted one, until the file's own accounts replace it.
  insert into public.finance_accounts (id, user_id, name, color, is_active)
  select distinct on (id)
    private.restored_account_id(owner, (item ->> 'account_id')::uuid) as id, owner,
    coalesce(item -> 'account' ->> 'name', 'Cuenta eliminada'), item -> 'account' ->> 'color', false
  from jsonb_array_elements(p_transactions) item
  on conflict (id, user_id) do update set is_active = false;

  insert into public.finance_accounts (
    id, user_id, name, type, currency, balance, color, budget_limit, strict_limit,
    savings_goal, savings_goal_name, is_archived, is_active, created_at
  )
  select
    private.restored_account_id(owner, (item ->> 'id')::uuid), owner, item ->> 'name',
    coalesce(item ->> 'type', 'wallet'), upper(coalesce(item ->> 'currency', 'USD')),
    coalesce(nullif(item ->> 'balance', '')::numeric, 0), item ->> 'color',
    coalesce(nullif(item ->> 'budget_limit', '')::numeric, 0),
    coalesce(nullif(item ->> 'strict_limit', '')::boolean, false),
    coalesce(nullif(item ->> 'savings_goal', '')::numeric, 0), item ->> 'savings_goal_name',
    coalesce((item ->> 'is_archived')::boolean, false), item -> 'is_active' is distinct from 'false',
    coalesce((item ->> 'created_at')::timestamptz, clock_timestamp())
  from jsonb_array_elements(p_accounts) item
  on conflict (id, user_id) do update set
    name = excluded.name, type = excluded.type, currency = excluded.currency,
    balance = excluded.balance, color = excluded.color, budget_limit = excluded.budget_limit,
    strict_limit = excluded.strict_limit, savings_goal = excluded.savings_goal,
    savings_goal_name = excluded.savings_goal_name, is_archived = excluded.is_archived,
    is_active = excluded.is_active, created_at = excluded.created_at;

  delete from public.finance_transactions where user_id = owner and id not in (
    select private.restored_transaction_id(owner, (item ->> 'id')::uuid)
    from jsonb_array_elements(p_transactions) item
  );
  insert into public.finance_transactions (
    id, user_id, account_id, category_id, amount, type, title, description, date,
    transfer_id, created_at
  )
  select
    private.restored_transaction_id(owner, (item ->> 'id')::uuid), owner,
    private.restored_account_id(owner, (item ->> 'account_id')::uuid),
    nullif(item ->> 'category_id', '')::uuid, (item ->> 'amount')::numeric, item ->> 'type',
    item ->> 'title', nullif(item ->> 'description', ''), (item ->> 'date')::date,
    -- Transfers are not in the file: a leg keeps its transfer only where that still stands.
    (select id from public.finance_transfers
     where id = (item ->> 'transfer_id')::uuid and user_id = owner),
    coalesce((item ->> 'created_at')::timestamptz, clock_timestamp())
  from jsonb_array_elements(p_transactions) item
  on conflict (id, user_id) do update set
    account_id = excluded.account_id, category_id = excluded.category_id,
    amount = excluded.amount, type = excluded.type, title = excluded.title,
    description = excluded.description, date = excluded.date,
    transfer_id = excluded.transfer_id, created_at = excluded.created_at;

  delete from public.finance_accounts account where user_id = owner and id not in (
    select private.restored_account_id(owner, (item ->> 'id')::uuid)
    from jsonb_array_elements(p_accounts) item
  ) and not exists (
    select from public.finance_transactions where account_id = account.id
  );
  return jsonb_build_object(
    'accounts', jsonb_array_length(p_accounts),
    'transactions', jsonb_array_length(p_transactions)
  );
exception
  -- The columns' own types and checks judge the file; whatever was written up to there is undone.
  when data_exception or check_violation or not_null_violation or cardinality_violation then
    raise exception 'invalid-format';
end $$;

-- Hosted projects let visitors call new functions.
revoke execute on function
  public.ensure_default_categories(uuid), public.reset_finance_data(),
  public.convert_account_currency(uuid, text, numeric), public.restore_finance_backup(jsonb, jsonb)
from public, anon;
grant execute on function
  public.ensure_default_categories(uuid), public.reset_finance_data(),
  public.convert_account_currency(uuid, text, numeric), public.restore_finance_backup(jsonb, jsonb)
to authenticated;
