-- Between two currencies the amounts of a transfer say what has left one account and what has arrived in the
-- other, fees and rate included: a correction of one says nothing about the other.

drop trigger forget_unrounded on public.finance_transactions;
drop function private.forget_unrounded();
alter table public.finance_transactions drop column unrounded;

-- With definer's rights, so that the side that follows isn't followed in its turn. The headers name the page that
-- writes, which passes over news of its own changes. Without them it is told of the other side as well: one of an
-- earlier release knows nothing of it.
create or replace function private.change_other_side() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  headers text := coalesce(current_setting('request.headers', true), '');
  other public.finance_transactions;
begin
  select * into other from public.finance_transactions
  where transfer_id = new.transfer_id and id <> new.id;
  if not found then
    return null;
  end if;
  if new.type <> old.type then
    other.type := case new.type when 'income' then 'expense' else 'income' end;
  end if;
  if old.date = other.date then
    other.date := new.date;
  end if;
  if old.amount = other.amount and (
    select count(distinct currency) = 1 from public.finance_accounts
    where id in (old.account_id, new.account_id, other.account_id)
  ) then
    other.amount := new.amount;
  end if;
  perform set_config('request.headers', '', true);
  update public.finance_transactions
  set amount = other.amount, date = other.date, type = other.type
  where id = other.id and (amount, date, type) <> (other.amount, other.date, other.type);
  perform set_config('request.headers', headers, true);
  return null;
end $$;
