-- Accounts, transactions, transfers, categories, recurring payments and receipts.
--
-- Foreign keys between these tables hold the owner too: no row can hang on another user's account.
-- Category ids have no foreign key. The editor's built-in categories are no rows, and a payment
-- whose category was deleted must still be recorded.
-- created_at takes the clock's time, because rows of one transaction are sorted by it.

create table public.finance_accounts (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  name text not null,
  type text not null default 'wallet',
  currency text not null default 'USD' check (currency ~ '^[A-Z]{3}$'),
  -- The opening balance; the present one is this plus the account's transactions.
  balance numeric(18, 2) not null default 0 check (balance <> 'NaN'),
  color text default 'bg-primary text-on-primary',
  budget_limit numeric(18, 2) not null default 0 check (budget_limit <> 'NaN'),
  strict_limit boolean not null default false,
  savings_goal numeric(18, 2) not null default 0 check (savings_goal <> 'NaN'),
  savings_goal_name text,
  is_archived boolean not null default false,
  -- False for a deleted account: old transactions still show its name and colour.
  is_active boolean not null default true,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  unique (id, user_id)
);
create index on public.finance_accounts (user_id, created_at);

create table public.finance_transfers (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  from_account_id uuid not null,
  to_account_id uuid not null,
  amount numeric(18, 2) not null check (amount >= 0 and amount <> 'NaN'),
  date date not null,
  note text,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  unique (id, user_id),
  foreign key (from_account_id, user_id)
    references public.finance_accounts (id, user_id) on delete cascade,
  foreign key (to_account_id, user_id)
    references public.finance_accounts (id, user_id) on delete cascade
);
create index on public.finance_transfers (user_id);
create index on public.finance_transfers (from_account_id);
create index on public.finance_transfers (to_account_id);

create table public.finance_transactions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  account_id uuid not null,
  category_id uuid,
  -- Zero is possible: a small amount converted into a strong currency.
  amount numeric(18, 2) not null check (amount >= 0 and amount <> 'NaN'),
  type text not null check (type in ('income', 'expense')),
  title text not null,
  description text,
  date date not null,
  transfer_id uuid,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  unique (id, user_id),
  foreign key (account_id, user_id)
    references public.finance_accounts (id, user_id) on delete cascade,
  foreign key (transfer_id, user_id)
    references public.finance_transfers (id, user_id) on delete set null (transfer_id)
);
create index on public.finance_transactions (user_id, date, created_at);
create index on public.finance_transactions (account_id);
create index on public.finance_transactions (transfer_id);

create table public.finance_categories (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  name text not null,
  type text not null default 'expense' check (type in ('income', 'expense')),
  icon text default 'category',
  color text default '#3B82F6',
  is_default boolean not null default false,
  created_at timestamptz not null default clock_timestamp()
);
create index on public.finance_categories (user_id);
create unique index finance_categories_default_key
  on public.finance_categories (user_id, name, type) where is_default;

create table public.finance_recurring_transactions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  account_id uuid not null,
  category_id uuid,
  title text not null,
  description text,
  amount numeric(18, 2) not null check (amount >= 0 and amount <> 'NaN'),
  type text not null check (type in ('income', 'expense')),
  frequency text not null check (frequency in ('daily', 'weekly', 'monthly', 'yearly')),
  interval_count integer not null default 1,
  start_date date not null,
  end_date date,
  next_run_date date not null,
  next_execution_date date,
  is_active boolean not null default true,
  -- Days before the payment; -1 for no reminder, null for the user's general setting.
  reminder_days integer,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  foreign key (account_id, user_id)
    references public.finance_accounts (id, user_id) on delete cascade
);
create index on public.finance_recurring_transactions (user_id, next_run_date);
create index on public.finance_recurring_transactions (account_id);

create table public.finance_receipts (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  transaction_id uuid not null,
  storage_path text not null,
  file_name text not null,
  mime_type text,
  size_bytes bigint,
  created_at timestamptz not null default clock_timestamp(),
  updated_at timestamptz,
  foreign key (transaction_id, user_id)
    references public.finance_transactions (id, user_id) on delete cascade
);
create index on public.finance_receipts (user_id);
create index on public.finance_receipts (transaction_id);

select private.protect_own_rows('public.finance_accounts');
select private.protect_own_rows('public.finance_transfers');
select private.protect_own_rows('public.finance_transactions');
select private.protect_own_rows('public.finance_categories');
select private.protect_own_rows('public.finance_recurring_transactions');
select private.protect_own_rows('public.finance_receipts');

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values (
  'finance-receipts', 'finance-receipts', false, 20 * 1024 * 1024,
  array['image/*', 'application/pdf', 'application/octet-stream']
);
create policy "finance-receipts: see own" on storage.objects for select to authenticated using (
  bucket_id = 'finance-receipts' and (storage.foldername(name))[1] = (select auth.uid())::text
);
create policy "finance-receipts: add own" on storage.objects for insert to authenticated with check (
  bucket_id = 'finance-receipts' and (storage.foldername(name))[1] = (select auth.uid())::text
);
create policy "finance-receipts: remove own" on storage.objects for delete to authenticated using (
  bucket_id = 'finance-receipts' and (storage.foldername(name))[1] = (select auth.uid())::text
);
