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

const AMOUNTS = ['balance', 'budget_limit', 'savings_goal'] as const;
type AmountField = (typeof AMOUNTS)[number];

/**
 * The fields of an account. Only what was typed is stored: the rest may have been changed elsewhere, and
 * after a change of currency the database has converted it.
 */
export function useAccountForm(account: FinanceAccount | undefined) {
  const [firstCurrency] = useState(() => account?.currency || mainCurrency());
  const [stored, setStored] = useState(account);
  const [draft, set] = useDraft<Partial<AccountForm>>({});
  /** The rate from the account's currency to the one that each amount was typed in. */
  const [typedAt, setTypedAt] = useDraft<Partial<Record<AmountField, number>>>({});
  const create = useCreateAccount();
  const update = useUpdateAccount();
  const convert = useConvertAccountCurrency();

  const oldCurrency = stored?.currency ?? '';
  const currency = draft.currency ?? firstCurrency;
  const isConverting = stored !== undefined && currency !== oldCurrency;
  const { rate, isEstimate } = useExchangeRate(isConverting ? oldCurrency : currency, currency);
  const typed = { ...draft };
  for (const field of AMOUNTS) {
    const [amount, rateThen] = [draft[field], typedAt[field]];
    if (amount && rate && rateThen) typed[field] = roundToCents((amount * rate) / rateThen);
  }
  const setAmount = (field: AmountField) => (amount: number | null) => {
    set({ [field]: amount });
    setTypedAt({ [field]: rate });
  };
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
      set(typed);
      setTypedAt({ balance: 1, budget_limit: 1, savings_goal: 1 });
    }
    const { currency: _converted, ...changes } = typed;
    if (Object.keys(changes).length > 0) {
      await update.mutateAsync({
        ...toColumns(changes),
        id: stored.id,
        seen: shown,
        entered_in: AMOUNTS.some((field) => field in changes) ? currency : undefined,
      });
    }
  };

  return {
    form,
    set,
    setAmount,
    save,
    conversion: isConverting ? { from: oldCurrency, to: currency, rate, isEstimate } : undefined,
    isComplete: form.name.trim() !== '' && (stored !== undefined || form.balance !== null),
  };
}

const mainCurrency = () =>
  usePreferencesStore.getState().preferences.finance_currency || DEFAULT_CURRENCY;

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
