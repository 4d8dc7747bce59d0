import type { DayKey } from '@/core/dates';
import { finderOf } from '@/core/formats';
import type { FinanceTransaction } from '../data/transactions';

interface TransactionFilter {
  accountId: string | undefined;
  /** `all`, `incomes`, `expenses` or a category's id. */
  kind: string;
  /** A whole day (`2026-01-31`) or a whole month (`2026-01`). */
  period?: DayKey | undefined;
  search?: string;
}

export function filterTransactions(
  transactions: readonly FinanceTransaction[],
  { accountId, kind, period = '', search = '' }: TransactionFilter,
): FinanceTransaction[] {
  const isFound = finderOf(search.trim());
  const isOfKind = ({ type, category_id }: FinanceTransaction) =>
    kind === 'all' ||
    (kind === 'incomes' && type === 'income') ||
    (kind === 'expenses' && type === 'expense') ||
    category_id === kind;
  return transactions.filter(
    (row) =>
      row.account_id === accountId &&
      isOfKind(row) &&
      row.date.startsWith(period) &&
      isFound(row.title, row.description),
  );
}

/** The categories that one account's transactions have, for the chips above its list. */
export function categoriesInUse<Category extends { id: string }>(
  categories: readonly Category[],
  transactions: readonly FinanceTransaction[],
  accountId: string | undefined,
): Category[] {
  const used = new Set(
    transactions.filter((row) => row.account_id === accountId).map((row) => row.category_id),
  );
  return categories.filter(({ id }) => used.has(id));
}

/** Sorts as the database does; returns the same array when it is sorted already. */
export function newestFirst(transactions: FinanceTransaction[]): FinanceTransaction[] {
  const isInOrder = transactions.every((row, index) => {
    const before = transactions[index - 1];
    return !before || compare(before, row) <= 0;
  });
  return isInOrder ? transactions : [...transactions].sort(compare);
}

function compare(one: FinanceTransaction, other: FinanceTransaction): number {
  if (one.date !== other.date) return one.date > other.date ? -1 : 1;
  if (one.created_at === other.created_at) return 0;
  return one.created_at > other.created_at ? -1 : 1;
}
