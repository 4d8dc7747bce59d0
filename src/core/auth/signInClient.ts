// Loaded with the first use of the sign-in client, which is too large for the first screen.

import { AuthClient, type GoTrueClientOptions, type Session } from '@supabase/auth-js';
import { isSessionRefused } from '../offline/failures';
import { readLocalJson } from '../platform/localValues';
import { sessionClaims } from '../totp/verifiedSession';
import { linkToken, replacesAccount } from './linkSession';
import { getCurrentUserId, SESSION_KEY } from './session';

type Settings = GoTrueClientOptions & { fetch: typeof fetch; storageKey: string };

/**
 * When the service doesn't know a token's session, the client ends the one on the device, in every tab. The
 * token of a mailed link or of a saved account may belong to another session, so there it hears less.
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

/** Whoever gives way to a link's owner can come back without a password; the owner's address may be new. */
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

/** Where mailed links lead. Anybody can write a link to another page, with a session of their own. */
const MAILED_PAGES = ['/email-confirmed', '/reset-password'];

/**
 * Takes over the session that a mailed link has put into the address; null when there is none, when another
 * account is open here and its user hasn't agreed, or when Back has led to it, perhaps somebody else.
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
  // The tokens go on working, and Back would lead to them.
  const leave = (fragment = '') => {
    if (location.hash === hash)
      history.replaceState({ ...history.state, linkOwner }, '', pathname + search + fragment);
  };
  const giveUp = () => leave(isOwner ? '' : `#email=${encodeURIComponent(email)}`);
  // As the service marks a link that is too old.
  const expire = () => location.replace('#error_code=otp_expired');
  // Back may also show the page as it was left, without loading it.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted || location.hash !== hash) return;
    expire();
    location.reload();
  });
  const setsPassword = pathname === '/reset-password';
  if (isReturn()) {
    if (!setsPassword || isOwner) {
      giveUp();
      return null;
    }
    expire();
    throw new Error('The session of the link has expired');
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
  // A new password can't be set without the tokens, and the mail's link works once.
  else if (!setsPassword) giveUp();
  throw error;
}
