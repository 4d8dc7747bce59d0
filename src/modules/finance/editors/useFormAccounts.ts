import { useState } from 'react';
import type { FinanceAccount } from '../data/accounts';

/**
 * The accounts to choose from while a form is open. Each keeps its place and the currency in which the
 * form first showed it, whatever another device changes meanwhile; accounts added since come last.
 */
export function useFormAccounts(accounts: FinanceAccount[]) {
  const [shown, setShown] = useState(accounts);
  const added = accounts.filter(({ id }) => !shown.some((account) => account.id === id));
  if (added.length === 0) return shown;
  const all = [...shown, ...added];
  setShown(all);
  return all;
}

interface StoredAmount {
  account_id: string;
  account?: { currency: string } | null;
}

/** The currency of the form's amount: for an edited row, the one that its amount was read in. */
export const currencyOf = (
  accountId: string | undefined,
  accounts: FinanceAccount[],
  edited: StoredAmount | undefined,
) =>
  (
    (accountId === edited?.account_id && edited?.account) ||
    accounts.find(({ id }) => id === accountId)
  )?.currency;
