import { queryClient } from '../data';
import { db } from '../data/database';
import { isCryptoAvailable } from '../device/cipher';
import { toastAfterLoad } from '../notices/toast';
import { translate } from '../texts';
import { sessionClaims } from '../totp/verifiedSession';
import { within } from '../within';
import {
  hardSignOut,
  markSavedAccountSignedOut,
  readProfile,
  renewRememberedEmail,
  saveCurrentAccount,
} from './accounts';
import { getCurrentUserId, NOBODY, noteSignOut } from './session';

/** A bad connection must not keep somebody signed in on this device. */
const PATIENCE_MS = 5000;
const READ_WAIT_MS = 3000;
/** The service has to receive the request; its answer changes nothing here. */
const REQUEST_MS = 2000;

/** It may have changed on another device, and the sign-in page would ask for the password at the old one. */
async function renewAddress(userId: string) {
  const answer = await readProfile(userId, READ_WAIT_MS);
  const profile =
    answer ?? queryClient.getQueryData<{ email?: string | null }>(['user_profile', 'bar']);
  const email = profile?.email ?? sessionClaims().email;
  renewRememberedEmail(userId, email);
  return email;
}

/** Leaves for the sign-in page, from where this account can be opened again without its password. */
export async function switchAccount() {
  try {
    const { session } = (await db.auth.getSession()).data;
    if (session) {
      const userId = session.user.id;
      await saveCurrentAccount({ userId, session, email: await renewAddress(userId) });
    }
  } catch (error) {
    console.warn('Switch account warning during save:', error);
  }
  if (!isCryptoAvailable()) {
    toastAfterLoad({ message: translate('common.needsHttps'), icon: 'lock_open', duration: 8000 });
  }
  await hardSignOut();
}

async function forgetThisDevice() {
  const { pushService } = await import('../push');
  await pushService.revokeCurrentDevice();
}

/** Ends this session at the user's request, and no other device's; whatever fails on the way, the device is signed out. */
export async function signOut() {
  globalThis.__manualSignout = true;
  noteSignOut();
  const userId = getCurrentUserId();
  try {
    const address = renewAddress(userId);
    await within(PATIENCE_MS, forgetThisDevice());
    if (userId !== NOBODY) await markSavedAccountSignedOut(userId, await address);
  } catch (error) {
    console.warn('Logout warning during cleanup:', error);
  }
  await within(REQUEST_MS, db.auth.signOut({ scope: 'local' }));
  const message = translate('common.signedOut');
  toastAfterLoad({ message, icon: 'check_circle', type: 'success', duration: 4000 });
  // Without a connection the service's client keeps the session.
  await hardSignOut();
}
