/*
 * Turns a transaction into what the screens display: a kind, an icon, a title, a group and a
 * signed amount. It is a plain function, so the caller passes in the translator and language along
 * with the category and currency it has looked up.
 */
import { formatCurrency } from '@/core/formats';
import type { Language, Translate } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { categoryIcon } from '../rules/categories';

interface Context {
  category: FinanceCategory | undefined;
  currency: string | undefined;
  language: Language;
  t: Translate;
}

/** The texts and icon of a transaction, shared by its row and its details. */
export function describeTransaction(
  transaction: FinanceTransaction,
  { category, currency, language, t }: Context,
) {
  const { type, title, amount, transfer_id } = transaction;
  // In a transfer the type still gives the direction: with type income and the title "Bank", the
  // title ends in "← Bank" and the amount starts with "+".
  const isIncome = type === 'income';
  const transfer = t('finance.transfer');
  return {
    kind: transfer_id ? 'transfer' : isIncome ? 'income' : 'expense',
    icon: transfer_id ? 'swap_horiz' : categoryIcon({ icon: category?.icon ?? null, type }),
    title: transfer_id ? `${transfer} ${isIncome ? '←' : '→'} ${title}` : title,
    /** Undefined without a category. */
    group: transfer_id ? transfer : category && translateCategoryName(category.name, language),
    amount: `${isIncome ? '+' : '-'}${formatCurrency(amount, currency, language)}`,
  } as const;
}
