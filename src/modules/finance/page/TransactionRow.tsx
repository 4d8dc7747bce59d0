/*
 * Renders one transaction of the list as a button that hands the transaction back when pressed.
 * `describeTransaction` supplies the texts, icon and kind, and the kind picks the colour of the
 * tile. The button fills the height its parent gives it, which `ROW_HEIGHT` states for the list.
 * Narrow rows adapt through container queries: the chevron goes by the width of the whole row,
 * while the stacking of title and amount goes by the text column.
 */
import { memo } from 'react';
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { describeTransaction } from './describeTransaction';
import { FittedAmount } from './FittedAmount';

/** In rem: the list is virtualised, so all rows must have the same height. */
export const ROW_HEIGHT = 4.5;

/**
 * Keyed by the kind from `describeTransaction`. Only the tile follows the kind; the amount is
 * coloured by the transaction's type, so an incoming transfer has a warning tile and a green
 * amount.
 */
const TILE = {
  transfer: 'bg-warning/15 text-warning',
  income: 'bg-success/15 text-success',
  expense: 'bg-primary/15 text-primary',
};

interface TransactionRowProps {
  transaction: FinanceTransaction;
  category: FinanceCategory | undefined;
  currency: string | undefined;
  /**
   * Receives the transaction, so one function can serve all rows. A new closure for each row would
   * undo the memo.
   */
  onSelect: (transaction: FinanceTransaction) => void;
}

/**
 * `memo` compares props by identity, so a parent must pass the same transaction, category and
 * callback objects for a row to be skipped.
 */
export const TransactionRow = memo(function TransactionRow({
  transaction,
  category,
  currency,
  onSelect,
}: TransactionRowProps) {
  const { t, language } = useTranslation();
  const display = describeTransaction(transaction, { category, currency, language, t });
  return (
    <button
      type="button"
      onClick={() => onSelect(transaction)}
      className="@container flex size-full items-center gap-3 rounded-2xl px-2 text-left transition-colors hover:bg-surface-container"
    >
      <IconTile icon={display.icon} color={TILE[display.kind]} />
      <span className="@container min-w-0 flex-1">
        <span className="flex items-baseline gap-x-3 @max-[13rem]:flex-col">
          <span className="max-w-full flex-1 truncate font-medium">{display.title}</span>
          <span
            className={`shrink-0 text-sm font-semibold tabular-nums sm:text-base ${transaction.type === 'income' ? 'text-success' : 'text-error'}`}
          >
            <FittedAmount>{display.amount}</FittedAmount>
          </span>
        </span>
        <span className="mt-0.5 flex items-center gap-2 text-xs text-on-surface-variant">
          {display.group && (
            <span className="truncate rounded-full bg-surface-container-high px-2 py-0.5">
              {display.group}
            </span>
          )}
          <span className="shrink-0">{formatDisplayDate(transaction.date, language)}</span>
        </span>
      </span>
      <Icon
        name="chevron_right"
        size={20}
        className="-mx-1 @max-[14rem]:hidden text-on-surface-variant"
      />
    </button>
  );
});
