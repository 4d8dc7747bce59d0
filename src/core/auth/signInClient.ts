// Loaded with the first use of the sign-in client, which is too large for the first screen.

import { AuthClient, type GoTrueClientOptions, type Session } from '@supabase/auth-js';
import { readLocalJson } from '../device/localValues';
import { isSessionRefused } from '../offline/failures';
import { sessionClaims } from '../totp/verifiedSession';
import { isFromMail, linkToken, replacesAccount } from './linkSession';
import { getCurrentUserId, SESSION_KEY } from './session';

type Settings = GoTrueClientOptions & { fetch: typeof fetch; storageKey: string };

/**
 * When the service answers `session_not_found`, the client deletes the session on the device, which signs out
 * every tab. But the request may have carried the token of a mailed link or of a saved account, so only that
 * session is over. The client gets `session_expired` instead, which it only reports.
 */
export const createClient = (settings: Settings) =>
  new AuthClient({
    ...settings,
    async fetch(input, init) {
      const response = await settings.fetch(input, init);
      if (response.status !== 403) return response;
      const stored = readLocalJson(settings.storageKey) as Session | undefined;
      const token = new Headers(init?.headers).get('Authorization');
      if (token === `Bearer ${stored?.access_token}`) return response;
      const isUnknown = (await response.clone().text()).includes('session_not_found');
      return isUnknown
        ? Response.json({ error_code: 'session_expired', msg: 'Session expired' }, { status: 403 })
        : response;
    },
  });

/**
 * Saves the account that the link's session replaces, so that its user can switch back without a password,
 * and the account of the link, because its address may have changed.
 */
async function keepAccounts(before: Session | undefined, now: Session) {
  const { getSavedAccounts, saveCurrentAccount } = await import('./accounts');
  const saved = await getSavedAccounts();
  for (const session of before?.user.id === now.user.id ? [now] : [before, now]) {
    const { fullName, avatarUrl } = saved.find(({ userId }) => userId === session?.user.id) ?? {};
    if (session) await saveCurrentAccount({ session, fullName, avatarUrl });
  }
}

/** Whether Back or Forward has loaded this page. */
const isReturn = () =>
  performance
    .getEntriesByType('navigation')
    .some((visit) => (visit as PerformanceNavigationTiming).type === 'back_forward');

/**
 * The pages to which mailed links lead. On other pages a session in the address is ignored: anybody could
 * write such a link, and sign its reader into an account of their own.
 */
const MAILED_PAGES = ['/email-confirmed', '/reset-password'];

/**
 * Takes over the session that a mailed link has put into the address. Returns null if there is none, if
 * another account is signed in and its user hasn't agreed (`mayReplace`), or if the page was reached by Back:
 * whoever pressed it may not be the link's owner.
 */
export async function openLinkSession(
  client: Pick<InstanceType<typeof AuthClient>, 'setSession'>,
  mayReplace = false,
): Promise<Session | null> {
  const { hash, pathname, search } = location;
  const access_token = linkToken();
  if (!access_token || !MAILED_PAGES.includes(pathname)) return null;
  const { sub: linkOwner, email = '' } = sessionClaims(access_token);
  const isOwner = linkOwner === getCurrentUserId();
  // Takes the tokens out of the address: they go on working, and Back would lead to them.
  const leave = (fragment = '') => {
    if (location.hash === hash)
      history.replaceState({ ...history.state, linkOwner }, '', pathname + search + fragment);
  };
  // Leaves only the owner's e-mail address, with which the sign-in form then begins.
  const giveUp = () => leave(isOwner ? '' : `#email=${encodeURIComponent(email)}`);
  // What the service writes into the address for a link that is too old.
  const expire = () => location.replace('#error_code=otp_expired');
  // Back may also show the page as it was left, without loading it.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted || location.hash !== hash) return;
    expire();
    location.reload();
  });
  const setsPassword = pathname === '/reset-password';
  // That page refuses any other session, so none may stay on the device.
  if (setsPassword && (!isFromMail(access_token) || (isReturn() && !isOwner))) {
    expire();
    throw new Error('The session of the link has expired');
  }
  if (isReturn()) {
    giveUp();
    return null;
  }
  if (!mayReplace && replacesAccount()) {
    // The page for a new password asks; the other one leads to the sign-in form.
    if (!setsPassword) giveUp();
    return null;
  }

  const before = readLocalJson(SESSION_KEY) as Session | undefined;
  const refresh_token = new URLSearchParams(hash.slice(1)).get('refresh_token') ?? '';
  const { data, error } = await client.setSession({ access_token, refresh_token });
  if (!error) {
    leave();
    if (data.session) keepAccounts(before, data.session).catch(() => {});
    return data.session;
  }
  if (isSessionRefused(error)) expire();
  // For a new password the tokens stay in the address for another try: the mail's link works only once.
  else if (!setsPassword) giveUp();
  throw error;
}
