-- A deleted account comes back in the currency that its transactions were backed up in.
create or replace function public.restore_finance_backup(p_accounts jsonb, p_transactions jsonb) returns jsonb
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

  -- A file holds active accounts only, but also the transactions of deleted ones. These tell what is
  -- known of their account; in older files that doesn't include the currency.
  insert into public.finance_accounts (id, user_id, name, color, currency, is_active)
  select
    named.id, owner, coalesce(account ->> 'name', 'Cuenta eliminada'), account ->> 'color',
    upper(coalesce(account ->> 'currency', present.currency, 'USD')), false
  from (
    select distinct on (id)
      private.restored_account_id(owner, (item ->> 'account_id')::uuid) as id,
      item -> 'account' as account
    from jsonb_array_elements(p_transactions) item
    where (item ->> 'account_id')::uuid not in (
      select (listed ->> 'id')::uuid from jsonb_array_elements(p_accounts) listed
    )
    order by id, item -> 'account' ->> 'currency' nulls last
  ) named
  left join public.finance_accounts present on present.id = named.id and present.user_id = owner
  on conflict (id, user_id) do update set is_active = false, currency = excluded.currency;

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
select private.protect_function('public.restore_finance_backup(jsonb, jsonb)');
