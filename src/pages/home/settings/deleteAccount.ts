import { removeSavedAccount, restartAt } from '@/core/auth/accounts';
import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { db, usableSession } from '@/core/data/database';
import { type ToastDetail, toastAfterLoad } from '@/core/notices/toast';
import { clearQueue } from '@/core/offline';
import { isUndecided } from '@/core/offline/failures';
import { within } from '@/core/within';

const FILES_AT_ONCE = 100;
const PATIENCE_MS = 5000;

/** The deletion failed after it had begun: files, or the whole account, may be gone. */
export class InterruptedDeletion extends Error {}

/** The database can't remove a file's contents, so it refuses to delete an account that has any. */
async function removeFiles(beforeRemoval: () => void) {
  let lastList = '';
  for (;;) {
    const files = await must(db.rpc('list_my_files').limit(FILES_AT_ONCE));
    if (files.length === 0) return;
    // The storage service skips a file that may not be removed, without an error.
    if (JSON.stringify(files) === lastList) throw new Error('Some files could not be removed');
    lastList = JSON.stringify(files);
    beforeRemoval();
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

/** Only the sign-in service still tells a deleted account from a session that has ended. */
async function isGone(token: string | undefined) {
  const answer = await within(PATIENCE_MS, db.auth.getUser(token));
  return answer?.error?.code === 'user_not_found';
}

async function removeFromServer(userId: string) {
  // Kept, because a request of a deleted account ends the session on the device.
  const token = (await usableSession())?.access_token;
  let hasBegun = false;
  try {
    await removeFiles(() => {
      hasBegun = true;
    });
    const answer = await db.rpc('delete_my_account', { p_user_id: userId });
    if (answer.data === true) return;
    hasBegun ||= isUndecided(answer);
    throw new Error('The account was not deleted', { cause: answer.error });
  } catch (cause) {
    // The answer may have been lost, in this attempt or in an earlier one.
    if (await isGone(token)) return;
    throw hasBegun ? new InterruptedDeletion('The deletion was interrupted', { cause }) : cause;
  }
}

/** Throws, and leaves the device as it is, unless the account is gone. Ends with a page load. */
export async function deleteAccount(farewell: ToastDetail) {
  const userId = getCurrentUserId();
  await removeFromServer(userId);
  await leaveDevice(userId);
  toastAfterLoad(farewell);
  // The start page runs without the application, so it could not show the toast.
  await restartAt('/login');
}
