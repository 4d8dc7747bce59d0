/*
 * Shows one transaction in a sheet, with its amount, type, account, category, date, note and
 * receipts. The account and category are first looked up in the lists passed in, then
 * `describeTransaction` turns them into texts, an icon and a kind, and the kind picks the colours
 * and the label. Editing, deleting and closing are left to the callbacks. The receipts are fetched
 * by `ReceiptList` from the transaction's id alone.
 */
import type { ReactNode } from 'react';
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { ReceiptList } from '../receipts/ReceiptList';
import { describeTransaction } from './describeTransaction';
import { FittedAmount } from './FittedAmount';

/**
 * Indexed by the `kind` from `describeTransaction`, so a new kind needs an entry here and in
 * `KIND`. The large amount uses the same classes but overrides the background, keeping just the
 * text colour.
 */
const COLOR = {
  transfer: 'bg-warning/15 text-warning',
  income: 'bg-success/15 text-success',
  expense: 'bg-error/15 text-error',
};

/**
 * Text keys, not texts: they are translated when rendered. A transfer is labelled as such
 * whichever way the money went, since its kind hides the income or expense type.
 */
const KIND = {
  transfer: 'finance.transfer',
  income: 'transactionModal.income',
  expense: 'transactionModal.expense',
} as const;

interface TransactionDetailsProps {
  transaction: FinanceTransaction;
  accounts: FinanceAccount[];
  categories: FinanceCategory[];
  /** The active account's; a fallback for a transaction whose own account is gone. */
  currency: string | undefined;
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
}

export function TransactionDetails({
  transaction,
  accounts,
  categories,
  currency: pageCurrency,
  onEdit,
  onDelete,
  onClose,
}: TransactionDetailsProps) {
  const { t, language } = useTranslation();
  // The listed account comes first; the one carried by the transaction itself serves when the list
  // no longer has it. With neither, the account line is left out.
  const listed = accounts.find(({ id }) => id === transaction.account_id);
  const account = listed ?? transaction.account;
  // Must be settled before `describeTransaction` formats the amount. With the account gone and a
  // page currency of EUR the amount is written in EUR; USD is used only when neither gives a
  // currency.
  const currency = account?.currency ?? pageCurrency ?? 'USD';
  // Undefined both for a transaction without a category and for one whose category is not in the
  // list. The icon then falls back to the default for its type.
  const category = categories.find(({ id }) => id === transaction.category_id);
  const display = describeTransaction(transaction, { category, currency, language, t });
  // Fills the category line, and the heading too when the title is empty. A transfer needs
  // neither: its title holds at least the arrow, and its category line is not rendered.
  const group = display.group ?? t('finance.other');

  return (
    <Sheet
      title={t('transactionDetails.title')}
      onClose={onClose}
      actions={
        <>
          <HeaderActionButton icon="edit" label={t('transactionDetails.edit')} onPress={onEdit} />
          <HeaderActionButton
            icon="delete"
            label={t('transactionDetails.delete')}
            onPress={onDelete}
            className="text-error hover:bg-error/10"
          />
        </>
      }
    >
      <div className="flex flex-col items-center gap-2 py-2 text-center">
        <span
          className={`flex size-16 items-center justify-center rounded-2xl ${COLOR[display.kind]}`}
        >
          <Icon name={display.icon} size={32} />
        </span>
        <p className="max-w-full font-medium">{display.title || group}</p>
        <p
          className={`bg-transparent! @container w-full text-center text-3xl font-bold tabular-nums ${COLOR[display.kind]}`}
        >
          <FittedAmount>{display.amount}</FittedAmount>
        </p>
      </div>
      <dl className="divide-y divide-outline-variant/60 rounded-2xl bg-surface-container px-4">
        <Line name={t('transactionDetails.type')}>
          <span className={`rounded-full px-3 py-1 text-sm ${COLOR[display.kind]}`}>
            {t(KIND[display.kind])}
          </span>
        </Line>
        {account && (
          <Line name={t('finance.account')} icon="account_balance_wallet">
            {account.name} ({currency})
          </Line>
        )}
        {display.kind !== 'transfer' && (
          <Line name={t('transactionModal.category')} icon={display.icon}>
            {group}
          </Line>
        )}
        <Line name={t('transactionDetails.date')}>
          {formatDisplayDate(transaction.date, language)}
        </Line>
      </dl>
      <section>
        <h3 className="mb-1.5 text-sm font-medium text-on-surface-variant">
          {t('transactionDetails.note')}
        </h3>
        <p
          className={`rounded-2xl bg-surface-container p-4 whitespace-pre-line ${transaction.description ? '' : 'text-on-surface-variant'}`}
        >
          {transaction.description || t('transactionDetails.noNote')}
        </p>
      </section>
      <ReceiptList transactionId={transaction.id} />
    </Sheet>
  );
}

/**
 * One name and value pair, to be placed inside a `dl`. `min-w-0` together with `wrap-anywhere`
 * lets a long account or category name break instead of pushing the line wider than the sheet.
 */
function Line({ name, icon, children }: { name: string; icon?: string; children: ReactNode }) {
  return (
    <div className="flex min-h-12 items-center justify-between gap-4 py-2">
      <dt className="text-sm text-on-surface-variant">{name}</dt>
      <dd className="flex min-w-0 items-center gap-2 text-right font-medium wrap-anywhere">
        {icon && <Icon name={icon} size={18} className="text-on-surface-variant" />}
        {children}
      </dd>
    </div>
  );
}
