import { useEffect } from 'react';
import { defineQuery, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowVersion } from '@/core/data/ownRows';
import { within } from '@/core/within';
import { newestFirst } from '../rules/list';
import { advanceRecurrenceDate, type Frequency } from '../rules/recurrence';
import type { FinanceAccount } from './accounts';
import { CONVERTED, watchAmounts } from './lateAmounts';
import { LARGEST_RECEIPT, receiptRows, removeReceiptFiles, uploadReceipts } from './receipts';
import { insertRule } from './recurring';
import { changedColumns, newColumns, type TransactionDraft } from './transactionDraft';

export interface FinanceTransaction extends Row<'finance_transactions'> {
  /** Also of a deleted account; missing while the row waits for a connection. */
  account?: Pick<FinanceAccount, 'name' | 'color' | 'currency'> | null;
}

interface NewTransaction extends TransactionDraft {
  receipts?: File[];
  /** Makes a rule of it, whose first occurrence is the next one. */
  repeat?: { frequency: Frequency; until: string | null };
}

interface ChangedTransaction extends Partial<TransactionDraft>, RowVersion {
  receipts?: File[];
}

/** What wasn't stored as it was given: the keys of texts in `financeNotices`. */
type Missing = 'missingReceipts' | 'receiptTooLarge' | 'missingRule';

/** A line that hangs must not hold up a delete, which can be queued. */
const RECEIPTS_WAIT_MS = 3000;

export const transactionRows = ownRows<'finance_transactions', FinanceTransaction>(
  'finance_transactions',
  { columns: '*, account:finance_accounts(name, color, currency)' },
);

const transactionsQuery = defineQuery('finance_transactions', (userId) =>
  transactionRows.list(userId, (query) =>
    query.order('date', { ascending: false }).order('created_at', { ascending: false }),
  ),
);

/** Of every account, deleted ones included; the latest day first. */
export const useFinanceTransactions = () =>
  useUserQuery(transactionsQuery(), { select: newestFirst });

/** Fetches a transaction that the cached list lacks, and adds it there. */
export async function fetchTransaction(userId: string, id: string) {
  const rows = await transactionRows.list(userId, (query) => query.eq('id', id));
  upsertCachedRows('finance_transactions', rows);
  return rows[0];
}

/**
 * The two lists are refetched apart. When only one of them has seen another device's conversion, their
 * sum would mix two currencies.
 */
export function useSameCurrencies(accounts: FinanceAccount[], transactions: FinanceTransaction[]) {
  const currencies = new Map(accounts.map(({ id, currency }) => [id, currency]));
  const differ = transactions.some(({ account_id, account }) => {
    const listed = currencies.get(account_id);
    return listed && account && listed !== account.currency;
  });
  useEffect(() => {
    if (differ) refresh(CONVERTED);
  }, [differ]);
}

/** Succeeds once the transaction itself is stored; the user has to be told what is `missing`. */
export const useCreateTransaction = () =>
  useUserMutation(
    async (userId, { receipts = [], repeat, ...draft }: NewTransaction) => {
      const columns = await newColumns(userId, draft);
      const transaction = await transactionRows.insert(userId, columns);
      upsertCachedRows('finance_transactions', [transaction]);
      watchAmounts(userId, [transaction]);
      const missing = await storeReceipts(userId, transaction.id, receipts);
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
    async (userId, { id, seen, receipts = [], ...changes }: ChangedTransaction) => {
      const columns = await changedColumns(changes);
      const transaction = await transactionRows.update(userId, { ...columns, id, seen });
      updateCachedRow('finance_transactions', transaction);
      if (columns.entered_in) watchAmounts(userId, [transaction]);
      return { transaction, missing: await storeReceipts(userId, id, receipts) };
    },
    { refreshes: ['finance_receipts'] },
  );

export const useDeleteTransaction = () =>
  useUserMutation(
    async (userId, id: string) => {
      // The delete cascades to the receipts' rows, so their paths are read first.
      const reading = receiptRows.select(userId, 'storage_path').eq('transaction_id', id);
      const receipts = (await within(RECEIPTS_WAIT_MS, reading))?.data;
      await transactionRows.remove(userId, id);
      removeCachedRow('finance_transactions', id);
      if (receipts?.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    },
    { refreshes: ['finance_receipts'] },
  );

/** Never throws, because the transaction is already saved. */
async function storeReceipts(userId: string, transactionId: string, files: File[]) {
  const fitting = files.filter(({ size }) => size <= LARGEST_RECEIPT);
  const stored = await uploadReceipts(userId, transactionId, fitting).catch(() => 0);
  const missing: Missing[] = [];
  if (fitting.length < files.length) missing.push('receiptTooLarge');
  if (stored < fitting.length) missing.push('missingReceipts');
  return missing;
}
