import {
  getSavedAccounts,
  restartAt,
  saveCurrentAccount,
  switchToSavedAccount,
} from '@/core/auth/accounts';
import { passBiometricLock } from '@/core/auth/biometrics';
import { SESSION_KEY } from '@/core/auth/session';
import { readLocalJson } from '@/core/device/localValues';
import { type PushActionDetail, showToast } from '@/core/notices';
import { inAppPath, openTarget } from '@/core/security';
import { loadTexts, storedLanguage, translate } from '@/core/texts';

type Navigate = (path: string) => void;

interface Owner {
  id?: string;
  email?: string;
}

/** From the device, so that it also answers without a connection. */
const signedInUser = () => (readLocalJson(SESSION_KEY) as { user?: Owner } | undefined)?.user;

const isSameText = (one: string | undefined, other: string) =>
  one?.toLowerCase() === other.toLowerCase();

/**
 * Opens the address of a notification. If the notification is for another account, switches to that
 * account first. If the device has no session of it, opens the sign-in page; the present user stays
 * signed in meanwhile.
 */
export async function followNotification(
  detail: PushActionDetail | string | null | undefined,
  navigate: Navigate,
) {
  const action = typeof detail === 'string' ? { url: detail } : (detail ?? {});
  const { accountEmail, targetUserId }: PushActionDetail = action;
  const target = action.url || '/';
  const isFor = ({ id, email }: Owner) =>
    (!!targetUserId && id === targetUserId) || (!!accountEmail && isSameText(email, accountEmail));

  const user = signedInUser();
  if ((!accountEmail && !targetUserId) || (user && isFor(user))) {
    openTarget(target, navigate);
    return;
  }
  await loadTexts(storedLanguage(), 'user');
  if (await switchAccount(isFor, target)) return;

  const account = accountEmail || translate('user.notices.otherAccount');
  showToast({
    message: translate('user.notices.forAnother', { account }),
    icon: 'account_circle',
    type: 'warning',
    duration: 5000,
  });
  navigate(`/login?email=${encodeURIComponent(accountEmail ?? '')}`);
}

async function switchAccount(isFor: (owner: Owner) => boolean, target: string) {
  const account = (await getSavedAccounts()).find(({ userId, email }) =>
    isFor({ id: userId, email }),
  );
  if (!account?.accessToken || !account.refreshToken || !(await passBiometricLock())) return false;

  showToast({
    message: translate('user.notices.switching', { email: account.email }),
    icon: 'sync',
  });
  // Saves the present account's tokens, which change about hourly: its user couldn't switch back with older ones.
  await saveCurrentAccount();
  const { ok } = await switchToSavedAccount(account);
  if (ok) await restartAt(inAppPath(target) ?? '/');
  return ok;
}
