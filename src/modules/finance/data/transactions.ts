import { allRows, must, useUserMutation, useUserQuery } from '@/core/data';
import { removeCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { newestFirst } from '../rules/list';
import { advanceRecurrenceDate, type Frequency } from '../rules/recurrence';
import type { FinanceAccount } from './accounts';
import { removeReceiptFiles, uploadReceipts } from './receipts';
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

interface ChangedTransaction extends Partial<TransactionDraft> {
  id: string;
  receipts?: File[];
}

/** What was given with a transaction and couldn't be stored: the keys of texts in `financeNotices`. */
type Missing = 'missingReceipts' | 'missingRule';

const WITH_ACCOUNT = '*, account:finance_accounts(name, color)';

/** Of every account, deleted ones included; the latest day first. */
export const useFinanceTransactions = () =>
  useUserQuery(
    ['finance_transactions'],
    (userId): Promise<FinanceTransaction[]> =>
      allRows(
        db
          .from('finance_transactions')
          .select(WITH_ACCOUNT)
          .eq('user_id', userId)
          .order('date', { ascending: false })
          .order('created_at', { ascending: false }),
      ),
    { select: newestFirst },
  );

/** Succeeds once the transaction itself is stored; the user has to be told what is `missing`. */
export const useCreateTransaction = () =>
  useUserMutation(
    async (userId, { receipts = [], repeat, ...draft }: NewTransaction) => {
      const columns = { ...(await newColumns(userId, draft)), user_id: userId };
      const transaction = await must(
        db.from('finance_transactions').insert(columns).select(WITH_ACCOUNT).single(),
      );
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
    async (userId, { id, receipts = [], ...changes }: ChangedTransaction) => {
      const transaction = await must(
        db
          .from('finance_transactions')
          .update(await changedColumns(changes))
          .eq('id', id)
          .eq('user_id', userId)
          .select(WITH_ACCOUNT)
          .single(),
      );
      upsertCachedRows('finance_transactions', [transaction]);
      const missing: Missing[] = [];
      if (!(await storeReceipts(userId, id, receipts))) missing.push('missingReceipts');
      return { transaction, missing };
    },
    { refreshes: ['finance_receipts'] },
  );

export const useDeleteTransaction = () =>
  useUserMutation(
    async (userId, id: string) => {
      // The receipts' rows go with it, so their files have to be known before.
      const { data: receipts } = await db
        .from('finance_receipts')
        .select('storage_path')
        .eq('user_id', userId)
        .eq('transaction_id', id);
      await must(db.from('finance_transactions').delete().eq('id', id).eq('user_id', userId));
      removeCachedRow('finance_transactions', id);
      if (receipts?.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    },
    { refreshes: ['finance_receipts'] },
  );

/** Whether all files were stored. The transaction is by now, so nothing here may raise. */
async function storeReceipts(userId: string, transactionId: string, files: File[]) {
  if (files.length === 0) return true;
  try {
    return (await uploadReceipts(userId, transactionId, files)) === files.length;
  } catch {
    return false;
  }
}
