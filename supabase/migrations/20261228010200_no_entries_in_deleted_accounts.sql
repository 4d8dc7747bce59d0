-- A device that doesn't know yet that an account was deleted must not enter anything into it, where nobody
-- would see it. A deleted account counts as a missing one. A restore, which runs as the owner of the tables,
-- brings back the transactions of deleted accounts.
create function private.refuse_deleted_account() returns trigger
language plpgsql set search_path = '' as $$
declare
  is_open boolean;
begin
  -- The lock waits for a deletion that is under way.
  select is_active into is_open from public.finance_accounts where id = new.account_id for share;
  if not is_open then
    raise exception 'The account % is deleted', new.account_id using errcode = 'foreign_key_violation';
  end if;
  return null;
end $$;

-- Afterwards, so that a row that arrives a second time is refused as a duplicate.
create trigger refuse_deleted_account after insert or update of account_id
  on public.finance_transactions
  for each row when (current_user = 'authenticated') execute function private.refuse_deleted_account();
create trigger refuse_deleted_account after insert or update of account_id
  on public.finance_recurring_transactions
  for each row when (current_user = 'authenticated') execute function private.refuse_deleted_account();
