import { defineQuery, useUserMutation, useUserQuery } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowVersion } from '@/core/data/ownRows';
import { newestFirst } from '../rules/list';
import { advanceRecurrenceDate, type Frequency } from '../rules/recurrence';
import type { FinanceAccount } from './accounts';
import { receiptRows, removeReceiptFiles, uploadReceipts } from './receipts';
import { insertRule } from './recurring';
import { changedColumns, newColumns, type TransactionDraft } from './transactionDraft';

export interface FinanceTransaction extends Row<'finance_transactions'> {
  /** Also of a deleted account; missing while the row waits for a connection. */
  account?: Pick<FinanceAccount, 'name' | 'color'> | null;
}

interface NewTransaction extends TransactionDraft {
  receipts?: File[];
  /** Makes a rule of it, whose first occurrence is the next one. */
  repeat?: { frequency: Frequency; until: string | null };
}

interface ChangedTransaction extends Partial<TransactionDraft>, RowVersion {
  receipts?: File[];
}

/** What was given with a transaction and couldn't be stored: the keys of texts in `financeNotices`. */
type Missing = 'missingReceipts' | 'missingRule';

export const transactionRows = ownRows<'finance_transactions', FinanceTransaction>(
  'finance_transactions',
  { columns: '*, account:finance_accounts(name, color)' },
);

const transactionsQuery = defineQuery('finance_transactions', (userId) =>
  transactionRows.list(userId, (query) =>
    query.order('date', { ascending: false }).order('created_at', { ascending: false }),
  ),
);

/** Of every account, deleted ones included; the latest day first. */
export const useFinanceTransactions = () =>
  useUserQuery(transactionsQuery(), { select: newestFirst });

/** Succeeds once the transaction itself is stored; the user has to be told what is `missing`. */
export const useCreateTransaction = () =>
  useUserMutation(
    async (userId, { receipts = [], repeat, ...draft }: NewTransaction) => {
      const columns = await newColumns(userId, draft);
      const transaction = await transactionRows.insert(userId, columns);
      upsertCachedRows('finance_transactions', [transaction]);
      const missing: Missing[] = [];
      if (!(await storeReceipts(userId, transaction.id, receipts))) missing.push('missingReceipts');
      if (repeat) {
        const { date, transfer_id: _none, ...common } = columns;
        const rule = insertRule(userId, {
          ...common,
          frequency: repeat.frequency,
          start_date: advanceRecurrenceDate(date, repeat.frequency),
          end_date: repeat.until,
        });
        await rule.catch(() => missing.push('missingRule'));
      }
      return { transaction, missing };
    },
    { refreshes: ['finance_receipts', 'finance_recurring_transactions'] },
  );

export const useUpdateTransaction = () =>
  useUserMutation(
    async (userId, { id, seenAt, receipts = [], ...changes }: ChangedTransaction) => {
      const columns = await changedColumns(changes);
      const transaction = await transactionRows.update(userId, { ...columns, id, seenAt });
      updateCachedRow('finance_transactions', transaction);
      const missing: Missing[] = [];
      if (!(await storeReceipts(userId, id, receipts))) missing.push('missingReceipts');
      return { transaction, missing };
    },
    { refreshes: ['finance_receipts'] },
  );

export const useDeleteTransaction = () =>
  useUserMutation(
    async (userId, id: string) => {
      // The delete cascades to the receipts' rows, so their paths are read first.
      const { data: receipts } = await receiptRows
        .select(userId, 'storage_path')
        .eq('transaction_id', id);
      await transactionRows.remove(userId, id);
      removeCachedRow('finance_transactions', id);
      if (receipts?.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    },
    { refreshes: ['finance_receipts'] },
  );

/** Whether all files were stored. Never throws, because the transaction is already saved. */
async function storeReceipts(userId: string, transactionId: string, files: File[]) {
  if (files.length === 0) return true;
  try {
    return (await uploadReceipts(userId, transactionId, files)) === files.length;
  } catch {
    return false;
  }
}
