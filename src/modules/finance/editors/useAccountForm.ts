import { useState } from 'react';
import { usePreferencesStore } from '@/core/preferences';
import { useDraft } from '@/ui/useDraft';
import {
  type AccountDraft,
  type FinanceAccount,
  useConvertAccountCurrency,
  useCreateAccount,
  useUpdateAccount,
} from '../data/accounts';
import { useExchangeRate } from '../data/currencies';
import { DEFAULT_CURRENCY } from '../data/preferences';
import { roundToCents } from '../rules/money';

interface AccountForm {
  name: string;
  currency: string;
  color: string;
  balance: number | null;
  budget_limit: number | null;
  strict_limit: boolean;
  savings_goal: number | null;
  savings_goal_name: string;
}

/**
 * The fields of an account. Only what was typed is stored: the rest may have been changed elsewhere, and
 * after a change of currency the database has converted it.
 */
export function useAccountForm(account: FinanceAccount | undefined) {
  const mainCurrency = usePreferencesStore(({ preferences }) => preferences.finance_currency);
  const [stored, setStored] = useState(account);
  const [typed, set] = useDraft<Partial<AccountForm>>({});
  const create = useCreateAccount();
  const update = useUpdateAccount();
  const convert = useConvertAccountCurrency();

  const oldCurrency = stored?.currency ?? '';
  const currency = typed.currency ?? (oldCurrency || mainCurrency || DEFAULT_CURRENCY);
  const isConverting = stored !== undefined && currency !== oldCurrency;
  const rate = useExchangeRate(isConverting ? oldCurrency : currency, currency);
  const shown = stored && inCurrency(stored, currency, rate ?? 1);
  const form: AccountForm = { ...toForm(shown, currency), ...typed };

  const save = async () => {
    if (!stored) {
      await create.mutateAsync(toColumns(form));
      return;
    }
    if (isConverting && rate) {
      await convert.mutateAsync({
        accountId: stored.id,
        oldCurrency,
        newCurrency: currency,
        rate,
      });
      // Should the rest fail now, the next try starts from here.
      setStored(shown);
    }
    const { currency: _converted, ...changes } = typed;
    if (Object.keys(changes).length > 0) {
      await update.mutateAsync({ id: stored.id, seenAt: stored.updated_at, ...toColumns(changes) });
    }
  };

  return {
    form,
    set,
    save,
    conversion: isConverting ? { from: oldCurrency, to: currency, rate } : undefined,
    isComplete: form.name.trim() !== '' && (stored !== undefined || form.balance !== null),
  };
}

function inCurrency(account: FinanceAccount, currency: string, rate: number): FinanceAccount {
  const convert = (amount: number) => roundToCents(amount * rate);
  return {
    ...account,
    currency,
    balance: convert(account.balance),
    budget_limit: convert(account.budget_limit),
    savings_goal: convert(account.savings_goal),
  };
}

const toForm = (account: FinanceAccount | undefined, currency: string): AccountForm => ({
  name: account?.name ?? '',
  currency,
  color: account?.color ?? 'default',
  balance: account?.balance ?? null,
  budget_limit: account?.budget_limit || null,
  strict_limit: account?.strict_limit ?? false,
  savings_goal: account?.savings_goal || null,
  savings_goal_name: account?.savings_goal_name ?? '',
});

/** An emptied amount is 0. */
const toColumns = (fields: Partial<AccountForm>) =>
  Object.fromEntries(
    Object.entries(fields).map(([field, value]) => [field, value ?? 0]),
  ) as AccountDraft;
