import { must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';

export type FinanceReceipt = Row<'finance_receipts'>;

const files = () => db.storage.from('finance-receipts');

export const useTransactionReceipts = (transactionId: string | undefined) =>
  useUserQuery(
    ['finance_receipts', transactionId],
    (userId) =>
      must(
        db
          .from('finance_receipts')
          .select('*')
          .eq('user_id', userId)
          .eq('transaction_id', transactionId ?? '')
          .order('created_at', { ascending: false }),
      ),
    { enabled: Boolean(transactionId) },
  );

export const useDeleteReceipt = () =>
  useUserMutation(
    async (userId, { id, storage_path }: Pick<FinanceReceipt, 'id' | 'storage_path'>) => {
      await must(db.from('finance_receipts').delete().eq('id', id).eq('user_id', userId));
      await removeReceiptFiles([storage_path]);
    },
    { refreshes: ['finance_receipts'] },
  );

/** Nobody sees a file without its row, so one that stays behind is no failure. */
export async function removeReceiptFiles(paths: string[]) {
  try {
    const { error } = await files().remove(paths);
    if (error) throw error;
  } catch (error) {
    console.warn('Receipt row deleted but file cleanup failed:', paths, error);
  }
}

/** Stores each file with its row, and tells how many of them are stored completely. */
export async function uploadReceipts(userId: string, transactionId: string, chosen: File[]) {
  let stored = 0;
  for (const file of chosen) {
    const path = `${userId}/${transactionId}/${Date.now()}-${file.name.replace(/[^\w.-]/g, '_')}`;
    const contentType = file.type || 'application/octet-stream';
    const upload = await files().upload(path, file, { contentType, upsert: false });
    if (upload.error) continue;

    const { error } = await db.from('finance_receipts').insert({
      user_id: userId,
      transaction_id: transactionId,
      storage_path: path,
      file_name: file.name,
      mime_type: file.type || null,
      size_bytes: file.size,
    });
    if (!error) stored += 1;
    else {
      console.warn('Receipt row insert failed, removing uploaded file:', error);
      await removeReceiptFiles([path]);
    }
  }
  return stored;
}

/** A link that opens for an hour, or null when the storage refuses. */
export async function getReceiptSignedUrl(storagePath: string, seconds = 3600) {
  const { data } = await files().createSignedUrl(storagePath, seconds);
  return data?.signedUrl ?? null;
}
