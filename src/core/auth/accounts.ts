import type { Session } from '@supabase/supabase-js';
import { emptyCache } from '../data';
import { db } from '../data/database';
import { decryptForDevice, encryptForDevice } from '../device/cipher';
import { deviceValueStore } from '../device/deviceValues';
import { readLocal, removeLocal, writeLocal } from '../device/localValues';
import { exclusively } from '../device/locks';
import { isSessionRefused } from '../offline/failures';
import { whenServerUp } from '../platform/reload';
import { isSecondFactorNeeded } from '../totp/secondFactor';
import { oweCode } from '../totp/verifiedSession';
import { within } from '../within';
import { SESSION_KEY } from './session';

/** An account that this device remembers. */
export interface SavedAccount {
  userId: string;
  email: string;
  fullName: string;
  avatarUrl: string | null;
  accessToken: string | null;
  refreshToken: string | null;
  /** Of the access token, in ms. */
  expiresAt: number | null;
  savedAt: number;
  lastUsedAt: number;
  /** Its tokens are gone: it needs its password again. */
  signedOut: boolean;
}

const KEY = 'saved_accounts';
const MOST_ACCOUNTS = 10;
const PROFILE_WAIT_MS = 600;
const STOP_WAIT_MS = 1000;
/** If the next page hasn't loaded by then, a spinner takes the place of the former user's content. */
const EMPTY_MS = 1000;

export async function getSavedAccounts(): Promise<SavedAccount[]> {
  try {
    const text = await decryptForDevice(await deviceValueStore.getItem(KEY));
    const list: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list : [];
  } catch (error) {
    console.warn('savedAccounts: no se pudo leer la lista guardada', error);
    return [];
  }
}

/** One change after another, also from other tabs: each writes the whole list. */
async function changeList(change: (list: SavedAccount[]) => SavedAccount[]) {
  try {
    await exclusively(KEY, async () => {
      const list = change(await getSavedAccounts());
      // Never in plain: the list holds the keys to the accounts.
      await deviceValueStore.setItem(KEY, await encryptForDevice(JSON.stringify(list)));
    });
  } catch (error) {
    console.warn('savedAccounts: no se pudo guardar la lista', error);
  }
}

const OWNER_KEY = 'rememberedUserId';

/** Notes whose address the sign-in form begins with, so that `renewRememberedEmail` can keep it current. */
export const noteRememberedUser = (userId: string) => writeLocal(OWNER_KEY, userId);

export function renewRememberedEmail(userId: string, email: string | undefined) {
  const isAddress = readLocal('rememberedEmail')?.includes('@', 1);
  if (email && isAddress && readLocal(OWNER_KEY) === userId) writeLocal('rememberedEmail', email);
}

interface AccountDetails {
  userId?: string;
  email?: string;
  fullName?: string;
  avatarUrl?: string | null;
  session?: Session | null;
}

/** Remembers the signed-in account, with its present tokens, as the one used last. */
export async function saveCurrentAccount(details: AccountDetails = {}): Promise<void> {
  try {
    const session = details.session ?? (await db.auth.getSession()).data.session;
    const userId = details.userId ?? session?.user.id;
    if (!session || !userId) return;
    const account = await describe(userId, session, details);
    await changeList((list) =>
      [account, ...list.filter((other) => other.userId !== userId)].slice(0, MOST_ACCOUNTS),
    );
  } catch (error) {
    console.warn('savedAccounts: no se pudo guardar la cuenta', error);
  }
}

async function describe(
  userId: string,
  { user, ...session }: Session,
  details: AccountDetails,
): Promise<SavedAccount> {
  const { avatar_url, full_name, name } = user.user_metadata;
  let avatarUrl: string | null = details.avatarUrl || avatar_url || null;
  let fullName: string = details.fullName || full_name || name || '';
  let email = details.email || user.email || '';
  if (!avatarUrl || !fullName) {
    const profile = await readProfile(userId);
    avatarUrl = profile?.avatar_url || avatarUrl;
    fullName = profile?.full_name || fullName;
    email = profile?.email || email;
  }
  const now = Date.now();
  return {
    userId,
    email,
    fullName: fullName || email.split('@')[0] || '',
    avatarUrl,
    accessToken: session.access_token,
    refreshToken: session.refresh_token,
    expiresAt: session.expires_at ? session.expires_at * 1000 : null,
    savedAt: now,
    lastUsedAt: now,
    signedOut: false,
  };
}

/** A slow or failed answer must not hold a sign-in up. */
export async function readProfile(userId: string, patienceMs = PROFILE_WAIT_MS) {
  const reading = db
    .from('app_users')
    .select('full_name, avatar_url, email')
    .eq('id', userId)
    .maybeSingle();
  return (await within(patienceMs, reading))?.data;
}

export const removeSavedAccount = (userId: string) =>
  changeList((list) => list.filter((account) => account.userId !== userId));

export const markSavedAccountSignedOut = (userId: string, email?: string) =>
  changeList((list) =>
    list.map((account) =>
      account.userId === userId
        ? {
            ...account,
            email: email || account.email,
            accessToken: null,
            refreshToken: null,
            signedOut: true,
          }
        : account,
    ),
  );

type Switch =
  /** `requiresTotp` is undefined when the server doesn't answer: the gate then asks at the next start. */
  | { ok: true; session: Session; requiresTotp: boolean | undefined }
  | { ok: false; error: string | Error };

/**
 * Restores a remembered account's session. The caller first saves the account that is signed in, or its user
 * couldn't switch back without the password, and afterwards asks for the code or goes on with `restartAt`.
 */
export async function switchToSavedAccount(account?: SavedAccount | null): Promise<Switch> {
  const { userId, email, accessToken, refreshToken } = account ?? {};
  if (!userId || !accessToken || !refreshToken) {
    if (userId) await markSavedAccountSignedOut(userId);
    return { ok: false, error: 'No tokens for account' };
  }
  writeLocal('rememberMe', 'true');
  writeLocal('rememberedEmail', email ?? '');
  noteRememberedUser(userId);
  oweCode(userId);

  try {
    const session = await openSession(userId, accessToken, refreshToken);
    const [requiresTotp] = await Promise.all([
      isSecondFactorNeeded(),
      saveCurrentAccount({ userId, session }),
    ]);
    // If this request is lost, the gate repeats it at the next start.
    if (requiresTotp !== false) await db.rpc('lock_my_session');
    return { ok: true, session, requiresTotp };
  } catch (error) {
    // Unless the server has refused the tokens, they stay: with a connection the next try may succeed.
    if (isSessionRefused(error)) await markSavedAccountSignedOut(userId);
    return { ok: false, error: error instanceof Error ? error : String(error) };
  }
}

async function openSession(userId: string, accessToken: string, refreshToken: string) {
  const { data, error } = await db.auth.setSession({
    access_token: accessToken,
    refresh_token: refreshToken,
  });
  if (error) throw error;
  // If the client is just renewing another session, it answers with that one.
  if (data.session?.user.id !== userId) throw new Error('Another session was being renewed');
  return data.session;
}

/** The document shows a spinner while its root is empty. */
function emptyPage() {
  const root = Object.assign(document.createElement('div'), { id: 'root' });
  document.getElementById('root')?.replaceWith(root);
}

/**
 * Reloads the page after a change of session, so that nothing of the former user stays in it.
 * Never settles: whoever waits for it stays busy until the page is gone.
 */
export async function restartAt(path: string): Promise<never> {
  setTimeout(emptyPage, EMPTY_MS);
  await emptyCache();
  // A dialog that closes now would step back in the history, which cancels the load.
  globalThis.history?.replaceState(null, '');
  await whenServerUp();
  location.replace(path);
  return new Promise(() => {});
}

/** Signs out without ending the session on the server, so that its saved tokens work for a later switch. */
export async function hardSignOut(): Promise<never> {
  // This may first have to load the sign-in client, which a dead connection could hold up.
  await within(STOP_WAIT_MS, db.auth.stopAutoRefresh());
  for (const key of [SESSION_KEY, `${SESSION_KEY}-code-verifier`]) {
    removeLocal(key);
    try {
      sessionStorage.removeItem(key);
    } catch {}
  }
  return restartAt('/login');
}
