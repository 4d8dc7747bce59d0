import { useState } from 'react';
import { savePreferences, usePreferencesStore } from '@/core/preferences';
import type { FinanceAccount } from '../data/accounts';

/** The account whose figures are shown: the one chosen here, else the last one chosen, else the newest. */
export function useActiveAccount(accounts: FinanceAccount[]) {
  const last = usePreferencesStore(({ preferences }) => preferences.finance_last_account_id);
  const isLastKnown = usePreferencesStore(({ confirmed }) => confirmed);
  const [chosen, setChosen] = useState<string>();
  const [shown, setShown] = useState<string>();
  const listed = (wanted: unknown) => accounts.find(({ id }) => id === wanted);
  // A new account is chosen before it is listed: until then the one on screen stays.
  const account = listed(chosen) ?? listed(shown) ?? listed(last) ?? accounts[0];
  // An account added by another device doesn't take the place of the one on screen; the last choice,
  // which may be read after the accounts, does.
  if (isLastKnown && account && account.id !== shown) setShown(account.id);

  const choose = (id: string) => {
    setChosen(id);
    void savePreferences({ finance_last_account_id: id });
  };
  return { account, choose };
}
