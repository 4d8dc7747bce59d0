import { defineQuery, must, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowVersion } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import { CONVERTED, watchAmounts } from './lateAmounts';

/** `balance` is what the account was opened with: `accountTotals` gives the present one. */
export type FinanceAccount = Row<'finance_accounts'>;

export type AccountDraft = Partial<
  Omit<FinanceAccount, 'id' | 'user_id' | 'former_rates' | 'created_at' | 'updated_at'>
>;

/** Every column is sent, because a queued row is shown before the database can fill in defaults. */
const newAccount = {
  name: 'Mi Billetera',
  type: 'wallet',
  currency: 'USD',
  balance: 0,
  color: 'bg-primary text-on-primary',
  budget_limit: 0,
  strict_limit: false,
  savings_goal: 0,
  savings_goal_name: null,
  is_archived: false,
  is_active: true,
} satisfies AccountDraft;

export const accountRows = ownRows('finance_accounts');

const accountsQuery = defineQuery('finance_accounts', (userId) =>
  accountRows.list(userId, (query) =>
    query.eq('is_active', true).order('created_at', { ascending: false }),
  ),
);

const onlyActive = (accounts: FinanceAccount[]) => accounts.filter(({ is_active }) => is_active);

/** Newest first. */
export const useFinanceAccounts = () => useUserQuery(accountsQuery(), { select: onlyActive });

export const useCreateAccount = () =>
  useUserMutation(
    (userId, account: AccountDraft) =>
      accountRows.insert(userId, { ...newAccount, ...trimmed(account) }),
    { refreshes: ['finance_accounts'] },
  );

export const useUpdateAccount = () =>
  useUserMutation(
    async (userId, edit: AccountDraft & RowVersion) => {
      const saved = await accountRows.update(userId, trimmed(edit));
      watchAmounts(userId, [edit]);
      return saved;
    },
    { refreshes: ['finance_accounts'] },
  );

/** A soft delete: the account's transactions stay and keep its name. */
export const useDeleteAccount = () =>
  useUserMutation((userId, id: string) => accountRows.update(userId, { id, is_active: false }), {
    refreshes: ['finance_accounts'],
  });

interface Conversion {
  accountId: string;
  oldCurrency: string;
  newCurrency: string;
  /** Units of the new currency for one of the old. */
  rate: number;
}

/** Converts the balance, the limits and every transaction and rule of an account, or nothing. */
export const useConvertAccountCurrency = () =>
  useUserMutation(
    async (userId, { accountId, oldCurrency, newCurrency, rate }: Conversion) => {
      await drainQueue('finance_');
      const { currency } = await must(
        accountRows.select(userId, 'currency').eq('id', accountId).single(),
      );
      // If another device has converted the account meanwhile, the rate is for the wrong pair.
      if (currency !== oldCurrency && currency !== newCurrency) {
        refresh(CONVERTED);
        throw new Error('The account is kept in another currency by now');
      }
      await must(
        db.rpc('convert_account_currency', {
          p_account_id: accountId,
          p_new_currency: newCurrency,
          p_rate: rate,
        }),
      );
    },
    { refreshes: CONVERTED },
  );

function trimmed<Draft extends AccountDraft>(draft: Draft): Draft {
  const texts: AccountDraft = {};
  if ('name' in draft) texts.name = draft.name?.trim() || newAccount.name;
  if ('savings_goal_name' in draft) {
    texts.savings_goal_name = draft.savings_goal_name?.trim() || null;
  }
  return { ...draft, ...texts };
}
