/*
 * Renders the one sheet or dialog that is open over the finance page, or nothing. The parent owns
 * the `sheet` value; its `name` selects the component and its other fields carry the row
 * concerned. Sheets lead on to one another by calling `open` with a new value, as from details to
 * the editor or to the delete dialog. Deletions are started here, while the editors are given the
 * lists they need.
 */
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { lazySheet } from '@/ui/lazySheet';
import type { CloseSheet } from '@/ui/useSheet';
import { type FinanceAccount, useDeleteAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import { type FinanceTransaction, useDeleteTransaction } from '../data/transactions';
import type { MoneyType } from '../rules/money';

/**
 * Each sheet's code is loaded through a dynamic import, so the page does not have to bring the
 * editors with it.
 */
const AccountEditor = lazySheet(
  async () => (await import('../editors/AccountEditor')).AccountEditor,
);
const AccountOptions = lazySheet(async () => (await import('./AccountOptions')).AccountOptions);
const TransactionEditor = lazySheet(
  async () => (await import('../editors/TransactionEditor')).TransactionEditor,
);
const TransferEditor = lazySheet(
  async () => (await import('../editors/TransferEditor')).TransferEditor,
);
const TransactionDetails = lazySheet(
  async () => (await import('./TransactionDetails')).TransactionDetails,
);

/**
 * `name` tells the variants apart, except that 'editor' comes in two forms: with `type` for a new
 * transaction, or with `transaction` for a stored one. 'account' without an account opens the
 * editor for a new one.
 */
export type OpenSheet =
  | { name: 'editor'; type: MoneyType }
  | { name: 'editor' | 'details' | 'deleteTransaction'; transaction: FinanceTransaction }
  | { name: 'transfer' }
  | { name: 'account'; account?: FinanceAccount }
  | { name: 'accountOptions' | 'deleteAccount'; account: FinanceAccount };

interface FinanceSheetsProps {
  sheet: OpenSheet | undefined;
  open: (sheet: OpenSheet) => void;
  close: CloseSheet;
  accounts: FinanceAccount[];
  transactions: FinanceTransaction[];
  categories: FinanceCategory[];
  /**
   * Undefined when no account is active; the editors then get no preselected id.
   */
  active: FinanceAccount | undefined;
  onNewAccount: (id: string) => void;
}

/** The row as it is listed now: its sheet may have been open for a while. */
const present = <Row extends { id: string }>(row: Row, listed: Row[]) =>
  listed.find(({ id }) => id === row.id) ?? row;

/** The sheet or dialog that is open over the page. */
export function FinanceSheets({
  sheet,
  open,
  close,
  accounts,
  transactions,
  categories,
  active,
  onNewAccount,
}: FinanceSheetsProps) {
  const { t } = useTranslation();
  // Both hooks stand before the switch because React needs the same hooks to run on every render,
  // whichever sheet is open.
  const removeAccount = useDeleteAccount();
  const removeTransaction = useDeleteTransaction();

  switch (sheet?.name) {
    // The spread hands over either `type` or `transaction`, whichever the variant holds. The row
    // is the one stored when the sheet opened, so a refreshed list does not replace it during
    // editing.
    case 'editor':
      return (
        <TransactionEditor
          {...sheet}
          accounts={accounts}
          categories={categories}
          activeAccountId={active?.id}
          onClose={close}
        />
      );
    // Looked up again on each render, so the details follow later changes, and editing or deleting
    // starts from the current row. If the row has left the list, the one the sheet was opened with
    // stays on show.
    case 'details': {
      const transaction = present(sheet.transaction, transactions);
      return (
        <TransactionDetails
          transaction={transaction}
          accounts={accounts}
          categories={categories}
          currency={active?.currency}
          onEdit={() => open({ name: 'editor', transaction })}
          onDelete={() => open({ name: 'deleteTransaction', transaction })}
          onClose={close}
        />
      );
    }
    case 'transfer':
      return <TransferEditor accounts={accounts} activeAccountId={active?.id} onClose={close} />;
    // As with transactions, the editor gets the account as it was on opening. `onCreated` reports
    // a new account's id to the page.
    case 'account':
      return (
        <AccountEditor
          account={sheet.account}
          transactions={transactions}
          onCreated={onNewAccount}
          onClose={close}
        />
      );
    case 'accountOptions': {
      const account = present(sheet.account, accounts);
      return (
        <AccountOptions
          account={account}
          onEdit={() => open({ name: 'account', account })}
          onDelete={() => open({ name: 'deleteAccount', account })}
          onClose={close}
        />
      );
    }
    // The id is all a deletion needs, so the row is not looked up again. `mutateAsync` returns a
    // promise, which lets the dialog follow the outcome.
    case 'deleteAccount':
      return (
        <DeleteDialog
          title={t('finance.deleteAccountTitle')}
          message={t('finance.deleteAccountMsg')}
          onDelete={() => removeAccount.mutateAsync(sheet.account.id)}
          onClose={close}
        />
      );
    case 'deleteTransaction':
      return (
        <DeleteDialog
          title={t('finance.deleteTxTitle')}
          message={t('finance.deleteTxMsg')}
          onDelete={() => removeTransaction.mutateAsync(sheet.transaction.id)}
          onClose={close}
        />
      );
    // Also reached when `sheet` is undefined, that is, when nothing is open.
    default:
      return null;
  }
}
