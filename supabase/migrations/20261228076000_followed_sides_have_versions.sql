-- A side of a transfer that follows the other one gets a new version like every changed row. Without it, a device
-- that still shows the former amount or day would replace the new one, and nobody would be asked.
drop trigger touch_updated_at on public.finance_transactions;
create trigger touch_updated_at before update on public.finance_transactions
  for each row execute function private.touch_updated_at();
