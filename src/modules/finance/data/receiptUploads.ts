// Receipts are uploaded after the form has closed, and the page may be closed before they have arrived.
// The device notes what is under way, so that the user learns what is missing.

import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import { readLocalJson, writeLocalList } from '@/core/device/localValues';
import { holdWrite } from '@/core/device/locks';
import { randomUuid } from '@/core/ids';
import { drainQueue } from '@/core/offline/drainQueue';
import { useWhenSent } from '@/core/offline/useWhenSent';
import { notifyMissingReceipts } from './notices';
import { receiptRows, uploadReceipts } from './receipts';

interface Upload {
  id: string;
  /** Of the transaction, as the user wrote it. */
  title: string;
  files: string[];
  /** Milliseconds of the device's clock, as in the receipts' paths. */
  startedAt: number;
  transactionId?: string;
}

/** A reload aborts an upload too, and what its page still says is seen by nobody. */
const FAILED_OR_LEAVING_MS = 1000;

const keyOf = (userId: string) => `${userId}_finance_receipt_uploads`;
const readNoted = (userId: string) => (readLocalJson(keyOf(userId)) ?? []) as Upload[];
const writeNoted = (userId: string, uploads: Upload[]) => writeLocalList(keyOf(userId), uploads);

/** The uploads of this page. Without a secure context, no lock would tell them from interrupted ones. */
const underway = new Set<string>();

/** Saves a transaction, and then uploads its receipts without keeping the caller waiting. */
export async function saveWithReceipts<Saved extends { id: string }>(
  userId: string,
  { id: transactionId, title }: { id: string; title: string },
  receipts: File[],
  save: () => Promise<Saved>,
): Promise<Saved> {
  if (receipts.length === 0) return save();
  const files = receipts.map(({ name }) => name);
  const startedAt = Date.now();
  const upload: Upload = { id: randomUuid(), title, files, startedAt, transactionId };
  const others = () => readNoted(userId).filter(({ id }) => id !== upload.id);
  underway.add(upload.id);
  const release = await holdWrite(upload.id);
  writeNoted(userId, [...others(), upload]);
  const end = async (missing: string[]) => {
    try {
      if (missing.length > 0) {
        await new Promise((resolve) => setTimeout(resolve, FAILED_OR_LEAVING_MS));
      }
      // Somebody else may be signed in by now: then the note waits for its user.
      if (userId !== getCurrentUserId()) return;
      notifyMissingReceipts(title, missing);
      writeNoted(userId, others());
    } catch (error) {
      console.warn('Missing receipts could not be named yet:', error);
    } finally {
      underway.delete(upload.id);
      release();
    }
  };
  try {
    const saved = await save();
    void uploadReceipts(userId, saved.id, receipts).then(end);
    return saved;
  } catch (error) {
    void end([]);
    throw error;
  }
}

/** Tells of receipts whose page was closed too early, once there is a connection. */
export function useLostReceipts() {
  useWhenSent((pending) => {
    if (pending === 0) void tellLostReceipts(getCurrentUserId());
  });
}

async function tellLostReceipts(userId: string) {
  for (const { id } of readNoted(userId).filter((upload) => !underway.has(upload.id))) {
    // Another page that is still uploading lets go when it has finished.
    const release = await holdWrite(id);
    try {
      const upload = readNoted(userId).find((noted) => noted.id === id);
      if (!upload) continue;
      await drainQueue('finance_', { isAutomatic: true });
      const missing = await findMissing(userId, upload);
      if (userId !== getCurrentUserId()) return;
      notifyMissingReceipts(upload.title, missing);
      writeNoted(
        userId,
        readNoted(userId).filter((noted) => noted.id !== id),
      );
    } catch (error) {
      console.warn('Interrupted uploads could not be checked:', error);
    } finally {
      release();
    }
  }
}

async function findMissing(userId: string, { transactionId, files, startedAt }: Upload) {
  // Notes of an earlier release can lack it.
  if (!transactionId) return files;
  // The page may have been closed before the transaction itself was on the device.
  const saved = ownRows('finance_transactions').select(userId, 'id').eq('id', transactionId);
  if ((await must(saved)).length === 0) return [];
  const stored = await must(
    receiptRows.select(userId, 'file_name, storage_path').eq('transaction_id', transactionId),
  );
  // Cameras give every photo the same name.
  const arrived = stored
    .filter(
      ({ storage_path }) => Number.parseInt(storage_path.split('/')[2] ?? '', 10) >= startedAt,
    )
    .map(({ file_name }) => file_name);
  return files.filter((name) => {
    const index = arrived.indexOf(name);
    if (index >= 0) arrived.splice(index, 1);
    return index < 0;
  });
}
