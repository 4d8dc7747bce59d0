import type { DayKey } from '@/core/dates';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { toCents } from './money';

export interface MonthFigures {
  incomes: number;
  expenses: number;
  savings: number;
  /** Shares of income plus expenses; 50 each when both are zero. */
  incomePercent: number;
  expensePercent: number;
  /** The account's monthly limit; 0 for none. */
  budget: number;
  /** The percentage of the limit spent, at most 100; without a limit, `expensePercent`. */
  budgetPercent: number;
  /** The stored name of the category that cost most, transfers included. */
  highestCategory: string | null;
  highestPercent: number;
  /** Expenses by category without transfers, largest first. */
  breakdown: { name: string; amount: number }[];
}

interface MonthOptions {
  account: FinanceAccount | undefined;
  categories: readonly FinanceCategory[];
  today: DayKey;
  /** A category's display name, or the label for none. */
  nameOf: (category: FinanceCategory | undefined) => string;
}

/** One account's figures for the month of `today`. */
export function monthFigures(
  transactions: readonly FinanceTransaction[],
  { account, categories, today, nameOf }: MonthOptions,
): MonthFigures {
  const month = today.slice(0, 7);
  const byId = new Map(categories.map((category) => [category.id, category]));
  let incomes = 0;
  let expenses = 0;
  const stored = new Map<string, number>();
  const shown = new Map<string, number>();
  for (const row of transactions) {
    if (row.account_id !== account?.id || !row.date.startsWith(month)) continue;
    const cents = toCents(row.amount);
    if (row.type === 'income') {
      incomes += cents;
      continue;
    }
    expenses += cents;
    const category = byId.get(row.category_id ?? '');
    add(stored, category?.name ?? 'Otros Gastos', cents);
    if (!row.transfer_id) add(shown, nameOf(category), cents);
  }

  const [highest] = largestFirst(stored);
  const total = incomes + expenses;
  const expensePercent = total ? (expenses * 100) / total : 50;
  const budget = account?.budget_limit || 0;
  return {
    incomes: incomes / 100,
    expenses: expenses / 100,
    savings: (incomes - expenses) / 100,
    incomePercent: 100 - expensePercent,
    expensePercent,
    budget,
    budgetPercent: budget > 0 ? Math.min(100, expenses / budget) : expensePercent,
    highestCategory: highest?.[0] ?? null,
    highestPercent: highest ? Math.round((highest[1] * 100) / (expenses || 1)) : 0,
    breakdown: largestFirst(shown).map(([name, cents]) => ({ name, amount: cents / 100 })),
  };
}

const add = (sums: Map<string, number>, name: string, cents: number) =>
  sums.set(name, (sums.get(name) ?? 0) + cents);

/** Equal sums stay in the order of their first appearance. */
const largestFirst = (sums: Map<string, number>) =>
  [...sums].sort((one, other) => other[1] - one[1]);
