import { removeSavedAccount, restartAt } from '@/core/auth/accounts';
import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { type ToastDetail, toastAfterLoad } from '@/core/notices/toast';
import { clearQueue } from '@/core/offline';
import { within } from '@/core/within';

const FILES_AT_ONCE = 100;
const PATIENCE_MS = 5000;

/** The database can't remove a file's contents, so it refuses to delete an account that has any. */
async function removeFiles() {
  let lastList = '';
  for (;;) {
    const files = await must(db.rpc('list_my_files').limit(FILES_AT_ONCE));
    if (files.length === 0) return;
    // The storage service skips a file that may not be removed, without an error.
    if (JSON.stringify(files) === lastList) throw new Error('Some files could not be removed');
    lastList = JSON.stringify(files);
    for (const bucket of new Set(files.map((file) => file.bucket_id))) {
      const names = files.filter((file) => file.bucket_id === bucket).map(({ name }) => name);
      await must(db.storage.from(bucket).remove(names));
    }
  }
}

async function leaveDevice(userId: string) {
  globalThis.__manualSignout = true;
  await Promise.allSettled([clearQueue(), removeSavedAccount(userId)]);
  await within(PATIENCE_MS, db.auth.signOut({ scope: 'local' }));
  try {
    localStorage.clear();
    sessionStorage.clear();
  } catch {}
}

/** Throws, and leaves the device as it is, unless the account is gone. Ends with a page load. */
export async function deleteAccount(farewell: ToastDetail) {
  const userId = getCurrentUserId();
  await removeFiles();
  const isGone = await must(db.rpc('delete_my_account', { p_user_id: userId }));
  if (isGone !== true) throw new Error('The account was not deleted');
  await leaveDevice(userId);
  toastAfterLoad(farewell);
  // The start page runs without the application, so it could not show the toast.
  await restartAt('/login');
}
