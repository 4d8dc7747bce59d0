// Loaded with the first use of the sign-in client, which is too large for the first screen.

import { AuthClient, type GoTrueClientOptions, type Session } from '@supabase/auth-js';
import { isSessionRefused } from '../offline/failures';
import { readLocalJson } from '../platform/localValues';
import { sessionClaims } from '../totp/verifiedSession';
import { getCurrentUserId, NOBODY, SESSION_KEY } from './session';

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

/** Whether somebody other than the link's owner has signed in since the link led here. */
function isLeftBehind(owner?: string) {
  const user = getCurrentUserId();
  const { userBefore = user } = history.state ?? {};
  history.replaceState({ ...history.state, userBefore }, '');
  return ![userBefore, owner, NOBODY].includes(user);
}

/**
 * Takes over the session that a mailed link has put into the address; null when there is none. Back may lead
 * somebody else to it, who has to ask for it.
 */
export async function openLinkSession(
  client: Pick<InstanceType<typeof AuthClient>, 'setSession'>,
  isAsked = false,
): Promise<Session | null> {
  const { hash, pathname, search } = location;
  const link = new URLSearchParams(hash.slice(1));
  const access_token = link.get('access_token');
  if (!access_token) return null;
  const { sub, email = '' } = sessionClaims(access_token);
  // The tokens go on working, and Back would lead to them.
  const leave = (fragment = '') => {
    if (location.hash === hash)
      history.replaceState(history.state, '', pathname + search + fragment);
  };
  const giveUp = () => {
    // A new password can't be set without them, and the mail's link works once.
    if (pathname === '/reset-password') return;
    leave(sub === getCurrentUserId() ? '' : `#email=${encodeURIComponent(email)}`);
  };
  if (pathname === '/reset-password' && isLeftBehind(sub)) {
    location.replace('#error_code=otp_expired');
    throw new Error('Link session expired: somebody else has signed in since');
  }
  if (isReturn() && !isAsked) {
    giveUp();
    return null;
  }

  const before = readLocalJson(SESSION_KEY) as Session | undefined;
  const refresh_token = link.get('refresh_token') ?? '';
  const { data, error } = await client.setSession({ access_token, refresh_token });
  if (!error) {
    leave();
    if (data.session) keepAccounts(before, data.session).catch(() => {});
    return data.session;
  }
  // As the service marks a link that is too old.
  if (isSessionRefused(error)) location.replace('#error_code=otp_expired');
  else giveUp();
  throw error;
}
