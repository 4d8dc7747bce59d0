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
import type { FinanceTransaction } from '../data/transactions';
import { accountTotals, roundToCents } from '../rules/money';

interface AccountForm {
  name: string;
  currency: string;
  color: string;
  /** What the account holds now. */
  balance: number | null;
  budget_limit: number | null;
  strict_limit: boolean;
  savings_goal: number | null;
  savings_goal_name: string;
}

const AMOUNTS = ['balance', 'budget_limit', 'savings_goal'] as const;
type AmountField = (typeof AMOUNTS)[number];

/** An account with its transactions. */
interface Stored {
  account: FinanceAccount;
  transactions: FinanceTransaction[];
}

/**
 * The fields of an account. Only what was typed is stored: the rest may have been changed elsewhere, and
 * after a change of currency the database has converted it.
 */
export function useAccountForm(
  account: FinanceAccount | undefined,
  transactions: FinanceTransaction[],
) {
  const [firstCurrency] = useState(() => account?.currency || mainCurrency());
  const listed = transactions.filter(({ account_id }) => account_id === account?.id);
  const [opened, setOpened] = useState<Stored | undefined>(
    account && { account, transactions: listed },
  );
  const stored = opened && { ...opened, transactions: inSameCurrency(opened, listed) };
  const [draft, set] = useDraft<Partial<AccountForm>>({});
  /** The rate from the account's currency to the one that each amount was typed in. */
  const [typedAt, setTypedAt] = useDraft<Partial<Record<AmountField, number>>>({});
  const create = useCreateAccount();
  const update = useUpdateAccount();
  const convert = useConvertAccountCurrency();

  const oldCurrency = stored?.account.currency ?? '';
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
  const shown = stored && isConverting ? inCurrency(stored, currency, rate ?? 1) : stored;
  const form: AccountForm = { ...toForm(shown, currency), ...typed };

  const save = async (onCreated: (id: string) => void) => {
    if (!stored || !shown) {
      const { id } = await create.mutateAsync(toColumns(form));
      onCreated(id);
      return;
    }
    if (isConverting && rate) {
      await convert.mutateAsync({
        accountId: stored.account.id,
        oldCurrency,
        newCurrency: currency,
        rate,
      });
      // Should the rest fail now, the next try starts from here.
      setOpened(shown);
      set(typed);
      setTypedAt({ balance: 1, budget_limit: 1, savings_goal: 1 });
    }
    const { currency: _converted, ...changes } = typed;
    if (changes.balance !== undefined) {
      // The column has what the account was opened with.
      const difference = (changes.balance ?? 0) - balanceOf(shown);
      changes.balance = roundToCents(shown.account.balance + difference);
    }
    if (Object.keys(changes).length > 0) {
      await update.mutateAsync({
        ...toColumns(changes),
        id: stored.account.id,
        seen: shown.account,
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
    isComplete: form.name.trim() !== '',
  };
}

const mainCurrency = () =>
  usePreferencesStore.getState().preferences.finance_currency || DEFAULT_CURRENCY;

const balanceOf = ({ account, transactions }: Stored) =>
  accountTotals([account], transactions).get(account.id)?.balance ?? account.balance;

/**
 * The transactions as the page lists them now, so that a typed balance is reached whatever other devices have
 * recorded since the form opened. If another device has converted them to another currency, the form keeps
 * the transactions that it has.
 */
const inSameCurrency = ({ account, transactions }: Stored, listed: FinanceTransaction[]) =>
  listed.every((row) => !row.account || row.account.currency === account.currency)
    ? listed
    : transactions;

/** Rounds each amount by itself, as the database does. */
function inCurrency({ account, transactions }: Stored, currency: string, rate: number): Stored {
  const convert = (amount: number) => roundToCents(amount * rate);
  return {
    account: {
      ...account,
      currency,
      balance: convert(account.balance),
      budget_limit: convert(account.budget_limit),
      savings_goal: convert(account.savings_goal),
    },
    transactions: transactions.map((row) => ({ ...row, amount: convert(row.amount) })),
  };
}

function toForm(stored: Stored | undefined, currency: string): AccountForm {
  const account = stored?.account;
  return {
    name: account?.name ?? '',
    currency,
    color: account?.color ?? 'default',
    balance: stored ? balanceOf(stored) : null,
    budget_limit: account?.budget_limit || null,
    strict_limit: account?.strict_limit ?? false,
    savings_goal: account?.savings_goal || null,
    savings_goal_name: account?.savings_goal_name ?? '',
  };
}

/** An emptied amount is 0. */
const toColumns = (fields: Partial<AccountForm>) =>
  Object.fromEntries(
    Object.entries(fields).map(([field, value]) => [field, value ?? 0]),
  ) as AccountDraft;
