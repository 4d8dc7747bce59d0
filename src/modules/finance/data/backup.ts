import { allRows, must, useUserMutation } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json } from '@/core/data/database.types';
import { drainQueue } from '@/core/offline/drainQueue';
import { usePreferencesStore } from '@/core/preferences';
import type { FinanceAccount } from './accounts';
import { receiptRows, removeReceiptFiles } from './receipts';
import type { FinanceTransaction } from './transactions';

const VERSION = 1;

const EVERYTHING = {
  refreshes: [
    'finance_accounts',
    'finance_transactions',
    'finance_categories',
    'finance_recurring_transactions',
    'finance_receipts',
  ],
};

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

/**
 * Replaces all accounts and transactions with those of a backup, or changes nothing and throws
 * (`invalid-format` if the text isn't a backup).
 */
export const useImportFinanceBackup = () =>
  useUserMutation(async (_userId, text: string) => {
    const { accounts, transactions } = readBackup(text);
    await drainQueue();
    const counts = await must(
      db.rpc('restore_finance_backup', { p_accounts: accounts, p_transactions: transactions }),
    );
    return counts as { accounts: number; transactions: number };
  }, EVERYTHING);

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
    await drainQueue();
    const receipts = await allRows(receiptRows.select(userId, 'id, storage_path'));
    await must(db.rpc('reset_finance_data'));
    if (receipts.length) await removeReceiptFiles(receipts.map((one) => one.storage_path));
    await usePreferencesStore.getState().updatePreferences({
      finance_onboarding: false,
      finance_budget_limit: 0,
      finance_strict_limit: false,
      finance_custom_categories: [],
    });
  }, EVERYTHING);
