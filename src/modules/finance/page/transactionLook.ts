/*
 * Derives the displayed kind, icon, title, group and signed amount from a transaction and what the
 * caller knows about it. A `transfer_id` outranks the type for kind, icon and group, while the
 * type still decides the arrow and the sign.
 */
import { formatCurrency } from '@/core/formats';
import type { Language, Translate } from '@/core/texts';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { categoryIcon, translateCategoryName } from '../rules/categoryLook';

interface Surroundings {
  category: FinanceCategory | undefined;
  currency: string | undefined;
  language: Language;
  t: Translate;
}

/** How a transaction is written, in the list as in its details. */
export function transactionLook(
  transaction: FinanceTransaction,
  { category, currency, language, t }: Surroundings,
) {
  const { type, title, amount, transfer_id } = transaction;
  // Any type other than income counts as an expense: it gets "-" before the amount and, in a
  // transfer, "→" before the title. The amount itself is expected without a sign.
  const isIncome = type === 'income';
  const transfer = t('finance.transfer');
  return {
    kind: transfer_id ? 'transfer' : isIncome ? 'income' : 'expense',
    icon: transfer_id ? 'swap_horiz' : categoryIcon({ icon: category?.icon ?? null, type }),
    title: transfer_id ? `${transfer} ${isIncome ? '←' : '→'} ${title}` : title,
    /** Nothing for one without a category. */
    group: transfer_id ? transfer : category && translateCategoryName(category.name, language),
    amount: `${isIncome ? '+' : '-'}${formatCurrency(amount, currency, language)}`,
  } as const;
}
