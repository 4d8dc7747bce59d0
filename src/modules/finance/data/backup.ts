import { useQuery } from '@tanstack/react-query';
import { allRows, must, queryClient, useUserMutation } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import { savePreferences } from '@/core/preferences';
import { isRunning } from '../rules/recurrence';
import type { FinanceAccount } from './accounts';
import { receiptRows, removeReceiptFiles } from './receipts';
import type { FinanceTransaction } from './transactions';

const VERSION = 1;
/** What the server takes in one request. */
const LARGEST_REQUEST = 16 * 1024 * 1024;

const EVERYTHING = {
  refreshes: [
    'finance_accounts',
    'finance_transactions',
    'finance_categories',
    'finance_recurring_transactions',
    'finance_receipts',
  ],
};

/**
 * Reads the lists again for an export, and tells whose they are. A backup made from the cache could lack
 * another device's rows, and restoring it would delete them.
 */
export const useExportSource = () =>
  useQuery({
    queryKey: ['finance_export'],
    queryFn: () =>
      Promise.all(
        ['finance_accounts', 'finance_transactions', 'finance_categories'].map((name) =>
          queryClient.refetchQueries({ queryKey: [name] }, { throwOnError: true }),
        ),
      ).then(
        () => 'server' as const,
        () => 'device' as const,
      ),
    networkMode: 'always',
    staleTime: 0,
    gcTime: 0,
    meta: { persist: false },
  });

export const buildFinanceBackupJson = (
  accounts: readonly FinanceAccount[],
  transactions: readonly FinanceTransaction[],
  now = new Date(),
) =>
  JSON.stringify(
    { version: VERSION, exportedAt: now.toISOString(), accounts, transactions },
    null,
    2,
  );

/** Whether a backup of these could be saved, but not be restored. */
export const isTooLargeToRestore = (
  p_accounts: readonly FinanceAccount[],
  p_transactions: readonly FinanceTransaction[],
) => new Blob([JSON.stringify({ p_accounts, p_transactions })]).size > LARGEST_REQUEST;

/**
 * Replaces all accounts and transactions with those of a backup, or changes nothing and throws
 * (`invalid-format` if the text isn't a backup).
 */
export const useImportFinanceBackup = () =>
  useUserMutation(async (userId, text: string) => {
    const { accounts, transactions } = readBackup(text);
    await drainQueue('finance_');
    const before = await readDependents(userId);
    const counts = await must(
      db.rpc('restore_finance_backup', { p_accounts: accounts, p_transactions: transactions }),
    );
    // The backup is restored by now, so nothing below may throw.
    const after = await readDependents(userId).catch(() => before);
    const orphans = [...before.files].filter((path) => !after.files.has(path));
    if (orphans.length > 0) await removeReceiptFiles(orphans);
    const hasStoppedRules = [...before.rules].some(
      ([id, wasOn]) => wasOn && after.rules.get(id) === false,
    );
    return { ...(counts as { accounts: number; transactions: number }), hasStoppedRules };
  }, EVERYTHING);

/** What hangs on accounts and transactions without being in a backup. */
async function readDependents(userId: string) {
  const [receipts, rules] = await Promise.all([
    allRows(receiptRows.select(userId, 'id, storage_path')),
    allRows(
      ownRows('finance_recurring_transactions').select(
        userId,
        'id, is_active, end_date, next_run_date',
      ),
    ),
  ]);
  return {
    files: new Set(receipts.map(({ storage_path }) => storage_path)),
    rules: new Map(rules.map((rule) => [rule.id, isRunning(rule)])),
  };
}

/** The database checks each record. */
function readBackup(text: string): { accounts: Json[]; transactions: Json[] } {
  try {
    const { version, accounts, transactions } = JSON.parse(text);
    if (version === VERSION && Array.isArray(accounts) && Array.isArray(transactions)) {
      return { accounts, transactions };
    }
  } catch {}
  throw new Error('invalid-format');
}

/** Erases everything but the default categories, and shows the first run again. */
export const useResetFinanceData = () =>
  useUserMutation(async (userId) => {
    await drainQueue('finance_');
    const receipts = await allRows(receiptRows.select(userId, 'id, storage_path'));
    await must(db.rpc('reset_finance_data'));
    if (receipts.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    await savePreferences({
      finance_onboarding: false,
      finance_budget_limit: 0,
      finance_strict_limit: false,
      finance_custom_categories: [],
    });
  }, EVERYTHING);
