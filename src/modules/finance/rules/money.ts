import { sanitizeNumber } from '@/core/security';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceTransaction } from '../data/transactions';

export type MoneyType = 'income' | 'expense';

/** Sums run in cents: sums of decimal fractions drift. */
export const toCents = (amount: number | null | undefined) => Math.round((amount || 0) * 100);

/** Rounds halves up, as in the database: -0.125 becomes -0.12. */
export const roundToCents = (amount: number) => Math.round(amount * 100) / 100;

/** What was typed or stored as an amount, without its sign; 0 when it can't be read. */
export const readAmount = (value: unknown) => roundToCents(Math.abs(sanitizeNumber(value)));

export interface Totals {
  incomes: number;
  expenses: number;
  /** What the account holds now. */
  balance: number;
}

/** Every account's totals over all its transactions, in one pass. */
export function accountTotals(
  accounts: readonly FinanceAccount[],
  transactions: readonly FinanceTransaction[],
): Map<string, Totals> {
  const cents = new Map(accounts.map(({ id }) => [id, { incomes: 0, expenses: 0 }]));
  for (const { account_id, type, amount } of transactions) {
    const sums = cents.get(account_id);
    if (sums) sums[type === 'income' ? 'incomes' : 'expenses'] += toCents(amount);
  }
  return new Map(
    accounts.map(({ id, balance }) => {
      const { incomes = 0, expenses = 0 } = cents.get(id) ?? {};
      return [
        id,
        {
          incomes: incomes / 100,
          expenses: expenses / 100,
          balance: (toCents(balance) + incomes - expenses) / 100,
        },
      ];
    }),
  );
}
