import { allRows, must, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { drainQueue } from '@/core/offline/drainQueue';

/** `balance` is what the account was opened with: `accountTotals` gives the present one. */
export type FinanceAccount = Row<'finance_accounts'>;

export type AccountDraft = Partial<
  Omit<FinanceAccount, 'id' | 'user_id' | 'created_at' | 'updated_at'>
>;

/** Without a connection nobody fills a new row up, so it is sent whole. */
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

const onlyActive = (accounts: FinanceAccount[]) => accounts.filter(({ is_active }) => is_active);

/** Newest first. */
export const useFinanceAccounts = () =>
  useUserQuery(
    ['finance_accounts'],
    (userId) =>
      allRows(
        db
          .from('finance_accounts')
          .select('*')
          .eq('user_id', userId)
          .eq('is_active', true)
          .order('created_at', { ascending: false }),
      ),
    { select: onlyActive },
  );

export const useCreateAccount = () =>
  useUserMutation(
    (userId, account: AccountDraft) =>
      must(
        db
          .from('finance_accounts')
          .insert({ ...newAccount, ...trimmed(account), user_id: userId })
          .select()
          .single(),
      ),
    { refreshes: ['finance_accounts'] },
  );

export const useUpdateAccount = () =>
  useUserMutation(
    (userId, { id, ...changes }: AccountDraft & { id: string }) =>
      must(
        db
          .from('finance_accounts')
          .update(trimmed(changes))
          .eq('id', id)
          .eq('user_id', userId)
          .select()
          .single(),
      ),
    { refreshes: ['finance_accounts'] },
  );

/** The account leaves every list; its transactions stay stored and keep its name. */
export const useDeleteAccount = () =>
  useUserMutation(
    (userId, id: string) =>
      must(
        db.from('finance_accounts').update({ is_active: false }).eq('id', id).eq('user_id', userId),
      ),
    { refreshes: ['finance_accounts'] },
  );

const CONVERTED = ['finance_accounts', 'finance_transactions', 'finance_recurring_transactions'];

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
      await drainQueue();
      const { currency } = await must(
        db
          .from('finance_accounts')
          .select('currency')
          .eq('id', accountId)
          .eq('user_id', userId)
          .single(),
      );
      // Another device may have converted it since this one read it: then the rate is of another pair.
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
