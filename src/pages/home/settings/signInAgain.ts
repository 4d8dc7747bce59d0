import { saveCurrentAccount } from '@/core/auth/accounts';
import { db } from '@/core/data/database';
import { rememberVerified, sessionClaims, sessionId } from '@/core/totp/verifiedSession';
import { holdSession, releaseSession } from '@/shell/sessionHold';

const RECENT_MS = 10 * 60_000;

/** Whether the session was opened, with a password or a mailed link, within the last ten minutes. */
export function hasSignedInLately() {
  const { amr } = sessionClaims() as { amr?: { timestamp: number }[] };
  return Boolean(amr?.some(({ timestamp }) => timestamp * 1000 > Date.now() - RECENT_MS));
}

/**
 * Opens a new session in place of the present one; throws when the password is wrong. Only for an account
 * without a second factor, because the new session counts as verified.
 */
export async function signInAgain(password: string) {
  const former = sessionId();
  const email = (await db.auth.getSession()).data.session?.user.email ?? '';
  holdSession();
  try {
    const { data, error } = await db.auth.signInWithPassword({ email, password });
    if (error) throw error;
    rememberVerified();
    await saveCurrentAccount({ session: data.session });
    if (former) await db.rpc('revoke_my_session', { p_session_id: former });
  } finally {
    releaseSession();
  }
}
