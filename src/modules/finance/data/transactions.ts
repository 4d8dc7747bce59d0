import { useEffect } from 'react';
import { defineQuery, queryClient, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowVersion } from '@/core/data/ownRows';
import { toDayKey } from '@/core/dates';
import { applyToRows } from '@/core/offline';
import { freshId } from '@/core/offline/operation';
import { within } from '@/core/within';
import { newestFirst } from '../rules/list';
import {
  dayAfter,
  type Frequency,
  firstOccurrence,
  isRunning,
  ruleIdOf,
} from '../rules/recurrence';
import { changesOfOtherSide, otherSideOf, writesToBothSides } from '../rules/transfers';
import type { FinanceAccount } from './accounts';
import { CONVERTED, watchAmounts } from './lateAmounts';
import { LARGEST_RECEIPT, receiptRows, removeReceiptFiles } from './receipts';
import { saveWithReceipts } from './receiptUploads';
import { insertRule, type RecurringRule, removeRule, restartRule, updateRule } from './recurring';
import { changedColumns, newColumns, type TransactionDraft } from './transactionDraft';

export interface FinanceTransaction extends Row<'finance_transactions'> {
  /** Also of a deleted account; missing while the row waits for a connection. */
  account?: Pick<FinanceAccount, 'name' | 'color' | 'currency'> | null;
}

interface Repeat {
  frequency: Frequency;
  until: string | null;
}

interface NewTransaction extends TransactionDraft {
  receipts?: File[];
  /** Makes a rule of it, whose first occurrence is the next one. */
  repeat?: Repeat;
}

interface ChangedTransaction extends Partial<TransactionDraft>, RowVersion {
  receipts?: File[];
  /** The whole form. Without a running rule it becomes one, whose first occurrence is the next one after today. */
  repeat?: Repeat & TransactionDraft;
  /** Those behind the transaction. Running ones take over how `repeat` differs, and are deleted without it. */
  rules?: RecurringRule[];
}

/** What wasn't stored as it was given: the keys of texts in `financeNotices`. */
type Missing = 'receiptTooLarge' | 'missingRule';

/** A line that hangs must not hold up a delete, which can be queued. */
const RECEIPTS_WAIT_MS = 3000;

const columns = '*, account:finance_accounts(name, color, currency)';

export const transactionRows = ownRows<'finance_transactions', FinanceTransaction>(
  'finance_transactions',
  { columns },
);

const transactionsQuery = defineQuery(
  'finance_transactions',
  (userId) =>
    transactionRows.list(userId, (query) =>
      query.order('date', { ascending: false }).order('created_at', { ascending: false }),
    ),
  {
    columns,
    applyWrite: (rows, write) => writesToBothSides(rows, write).reduce(applyToRows, rows),
    listsRows: true,
  },
);

const knownRows = () => queryClient.getQueryData(transactionsQuery().queryKey) ?? [];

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
      const row = { ...columns, id: freshId() };
      const { fitting, missing } = checkReceipts(receipts);
      const saving = saveWithReceipts(userId, row, fitting, () =>
        transactionRows.insert(userId, row),
      );
      // Sent together with the transaction: if the page is closed while one request hangs, the other is safe.
      const repeating = repeat && insertRule(userId, ruleOf(row, repeat));
      const ruleId = repeating?.then(
        ({ id }) => id,
        () => void missing.push('missingRule'),
      );
      try {
        const transaction = await saving;
        upsertCachedRows('finance_transactions', [transaction]);
        watchAmounts(userId, [transaction]);
        await ruleId;
        return { transaction, missing };
      } catch (error) {
        const id = await ruleId;
        if (id) await removeRule(userId, id);
        throw error;
      }
    },
    { refreshes: ['finance_recurring_transactions'] },
  );

function ruleOf(
  {
    id,
    date,
    transfer_id: _none,
    ...common
  }: Awaited<ReturnType<typeof newColumns>> & { id: string },
  { frequency, until }: Repeat,
  lastRecorded = date,
) {
  const days = { frequency, start_date: date, interval_count: 1 };
  const next_run_date = firstOccurrence(days, dayAfter(lastRecorded));
  return { ...common, ...days, id: ruleIdOf(id), next_run_date, end_date: until };
}

export const useUpdateTransaction = () =>
  useUserMutation(
    async (
      userId,
      { id, seen, receipts = [], repeat, rules = [], ...changes }: ChangedTransaction,
    ) => {
      const columns = await changedColumns(changes);
      const { fitting, missing } = checkReceipts(receipts);
      const known = knownRows();
      const row = known.find((one) => one.id === id);
      const other = otherSideOf(known, id);
      const title = changes.title ?? row?.title ?? '';
      const transaction = await saveWithReceipts(userId, { id, title }, fitting, () =>
        transactionRows.update(userId, { ...columns, id, seen }),
      );
      updateCachedRow('finance_transactions', transaction);
      if (row && other) {
        const changes = changesOfOtherSide(row, other, columns);
        updateCachedRow('finance_transactions', { ...changes, id: other.id });
        refresh(['finance_transactions']);
      }
      if (columns.entered_in) watchAmounts(userId, [transaction]);
      const running = rules.filter(isRunning);
      if (repeat) {
        const saving = running.length
          ? changeRules(userId, running, repeat)
          : startRule(userId, id, repeat, rules[0]);
        await saving.catch(() => missing.push('missingRule'));
      } else {
        for (const rule of running) await removeRule(userId, rule.id);
      }
      return { transaction, missing };
    },
    { refreshes: ['finance_recurring_transactions'] },
  );

async function startRule(
  userId: string,
  id: string,
  repeat: Repeat & TransactionDraft,
  stopped: RecurringRule | undefined,
) {
  const whole = { ...(await newColumns(userId, repeat)), id };
  const lastRecorded = [whole.date, toDayKey(new Date())].sort().at(-1);
  const rule = ruleOf(whole, repeat, lastRecorded);
  return stopped ? restartRule(userId, stopped, rule) : insertRule(userId, rule);
}

/** The form shows the first rule. Earlier releases could store a second one behind the same payment. */
async function changeRules(userId: string, rules: RecurringRule[], { frequency, until }: Repeat) {
  const changes = {
    ...(frequency !== rules[0]?.frequency && { frequency }),
    ...(until !== rules[0]?.end_date && { end_date: until }),
  };
  for (const rule of rules) await updateRule(userId, { ...changes, id: rule.id, seen: rule });
}

export const useDeleteTransaction = () =>
  useUserMutation(
    async (userId, id: string) => {
      // The delete cascades to the receipts' rows, so their paths are read first.
      const ids = [id, otherSideOf(knownRows(), id)?.id ?? []].flat();
      const reading = receiptRows.select(userId, 'storage_path').in('transaction_id', ids);
      const receipts = (await within(RECEIPTS_WAIT_MS, reading))?.data;
      await transactionRows.remove(userId, id);
      for (const one of ids) removeCachedRow('finance_transactions', one);
      if (receipts?.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    },
    { refreshes: ['finance_receipts'] },
  );

function checkReceipts(files: File[]) {
  const fitting = files.filter(({ size }) => size <= LARGEST_RECEIPT);
  const missing: Missing[] = fitting.length < files.length ? ['receiptTooLarge'] : [];
  return { fitting, missing };
}
