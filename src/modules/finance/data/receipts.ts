/*
 * Keeps the receipts of transactions, each as a file in a storage bucket and a table row that
 * holds its path. Uploading stores the file first and then the row, while deleting takes the row
 * first, so a failure in between leaves no row without its file. Failed uploads are returned by
 * name, and failed cleanups are only logged. Reading goes through a query for one transaction,
 * which uploads and deletions refresh.
 */
import { defineQuery, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';

export type FinanceReceipt = Row<'finance_receipts'>;

const files = () => db.storage.from('finance-receipts');

/** The bucket's limit. */
export const LARGEST_RECEIPT = 20 * 1024 * 1024;

export const receiptRows = ownRows('finance_receipts');

/**
 * The condition in matches repeats the filter of the list for a single row, so the two must change
 * together.
 */
const receiptsQuery = defineQuery(
  'finance_receipts',
  (userId, transactionId: string) =>
    receiptRows.list(userId, (query) =>
      query.eq('transaction_id', transactionId).order('created_at', { ascending: false }),
    ),
  { matches: (receipt, transactionId) => receipt.transaction_id === transactionId },
);

/**
 * Without an id the query is disabled; the empty string only fills the parameter.
 */
export const useTransactionReceipts = (transactionId: string | undefined) =>
  useUserQuery(receiptsQuery(transactionId ?? ''), { enabled: Boolean(transactionId) });

export const useDeleteReceipt = () =>
  useUserMutation(
    async (userId, { id, storage_path }: Pick<FinanceReceipt, 'id' | 'storage_path'>) => {
      // If this throws, the file is left alone and the receipt stays whole.
      await receiptRows.remove(userId, id);
      await removeReceiptFiles([storage_path]);
    },
    { refreshes: ['finance_receipts'] },
  );

/** Never throws: a leftover file is invisible without its row. */
export async function removeReceiptFiles(paths: string[]) {
  try {
    // The storage client returns a refusal as a value. Throwing it lets one catch handle that and
    // a rejected request.
    const { error } = await files().remove(paths);
    if (error) throw error;
  } catch (error) {
    console.warn('Receipt row deleted but file cleanup failed:', paths, error);
  }
}

/** Stores each file with its row, and returns the names of those that didn't arrive. Never throws. */
export async function uploadReceipts(userId: string, transactionId: string, chosen: File[]) {
  const missing: string[] = [];
  for (const file of chosen) {
    // The search for lost receipts reads the time from the third part of the path, so the order of
    // the parts and the leading digits must stay. "mi foto.jpg" becomes
    // "<milliseconds>-mi_foto.jpg"; the row keeps the name as chosen.
    const path = `${userId}/${transactionId}/${Date.now()}-${file.name.replace(/[^\w.-]/g, '_')}`;
    const contentType = file.type || 'application/octet-stream';
    try {
      // With upsert off, a path that is already taken gives an error and the stored file isn't
      // overwritten.
      const { error } = await files().upload(path, file, { contentType, upsert: false });
      if (error) throw error;
      await receiptRows
        .insert(userId, {
          transaction_id: transactionId,
          storage_path: path,
          file_name: file.name,
          mime_type: file.type || null,
          size_bytes: file.size,
        })
        .catch(async (error) => {
          // Without its row the file could not be found again, so it is removed. The error then
          // goes on to the outer catch, which counts the receipt as missing.
          await removeReceiptFiles([path]);
          throw error;
        });
      refresh(['finance_receipts']);
    } catch (error) {
      // One failure doesn't stop the loop: the remaining files are still tried.
      console.warn('A receipt could not be stored:', error);
      missing.push(file.name);
    }
  }
  return missing;
}

/** A link that opens for an hour, or null when the storage refuses. */
export async function getReceiptSignedUrl(storagePath: string, seconds = 3600) {
  const { data } = await files().createSignedUrl(storagePath, seconds);
  return data?.signedUrl ?? null;
}
