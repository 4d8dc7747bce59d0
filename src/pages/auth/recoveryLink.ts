import { isFromMail, replacesAccount } from '@/core/auth/linkSession';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { db } from '@/core/data/database';
import { readLocal, writeLocal } from '@/core/device/localValues';
import { sessionId } from '@/core/totp/verifiedSession';
import { isRefusedLink } from '@/shell/incomingLinks';

const SECOND_LOOK_MS = 1200;
const DONE_KEY = 'password_reset_session';

type LinkAddress = Pick<Location, 'hash' | 'search'>;

/** False once a link in another tab has brought somebody else's session, or Back has led to an unopened one. */
export const isStillGood = () =>
  !isRefusedLink(location) && [undefined, getCurrentUserId()].includes(history.state?.linkOwner);

const hasSession = async () => (await db.auth.getSession()).data.session !== null && isStillGood();

const canGoOn = async () => ((await hasSession()) && isFromMail()) || (await isResetDone());

/** A token works once, but the page may be rendered again when its session begins. */
const verified = new Map<string, Promise<boolean>>();

async function verify(token: string, type: string): Promise<boolean> {
  const { error } = await db.auth.verifyOtp({ token_hash: token, type: type as 'recovery' });
  if (error) console.warn('The recovery link was refused:', error.message);
  return !error;
}

/** Whether the link would open its own account in the place of whoever is signed in here. */
export function needsConsent(): boolean {
  const token = new URLSearchParams(location.search).get('token_hash');
  // Whose account such a token opens shows only once it has been used.
  return token ? !verified.has(token) && getCurrentUserId() !== NOBODY : replacesAccount();
}

/** Whether the address that opened the page gives, or already gave, a session to set a password with. */
export async function isLinkGood({ hash, search }: LinkAddress): Promise<boolean> {
  if (isRefusedLink({ search, hash }) || search.includes('expired=true')) return false;

  const query = new URLSearchParams(search);
  const token = query.get('token_hash');
  if (token) {
    const answer = verified.get(token) ?? verify(token, query.get('type') || 'recovery');
    verified.set(token, answer);
    return answer;
  }

  if (await canGoOn()) return true;
  await new Promise((resolve) => setTimeout(resolve, SECOND_LOOK_MS));
  return canGoOn();
}

/** A link's session that couldn't be opened at the start, or had to wait for consent, stays in the address. */
export async function takeLinkSession() {
  // The sign-in client may still be opening it.
  await db.auth.getSession();
  const { openLinkSession } = await import('@/core/auth/signInClient');
  await openLinkSession(db.auth, true);
}

export const noteResetDone = () => writeLocal(DONE_KEY, sessionId() ?? '');

/**
 * Whether this session has set its password already. In some browsers taking the token out of the address
 * adds a step to the history, so Back leads here again; a new link brings a new session.
 */
export const isResetDone = async () => (await hasSession()) && readLocal(DONE_KEY) === sessionId();

/** Refusals that a new link mends. */
export const isSessionLost = (message: string) =>
  /session|expired|jwt|token|unauthorized|reauthentication|user not found/i.test(message);
