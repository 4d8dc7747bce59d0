import { getCurrentUserId, NOBODY } from '../auth/session';
import { must } from '../data';
import { db } from '../data/database';
import { decryptForDevice, encryptForDevice } from '../device/cipher';
import { readLocal, removeLocal, writeLocal } from '../device/localValues';
import { isNetworkError, useOfflineStore } from '../offline';
import { owesCode, sessionId, wasVerified } from './verifiedSession';

export interface ChallengeAnswer {
  valid: boolean;
  /** Too many failures: the account waits. */
  locked: boolean;
  /** Attempts left; 0 when the server gives no count. */
  remaining: number;
}

const refused: ChallengeAnswer = { valid: false, locked: false, remaining: 0 };

const trustKey = (userId: string) => `totp_trusted_${userId}`;

/** Whether the signed-in user has a second factor; throws when the server doesn't answer. */
export async function isTotpEnabled(): Promise<boolean> {
  if (getCurrentUserId() === NOBODY) return false;
  // Without a filter: the database shows the token's owner no other row, and the token is what will be let in.
  return (await must(db.from('app_user_totp').select('user_id').maybeSingle())) !== null;
}

export async function isDeviceTrusted(): Promise<boolean> {
  const kept = readLocal(trustKey(getCurrentUserId()));
  if (!kept) return false;
  try {
    const token = await decryptForDevice(kept);
    if (!token) return false;
    const { data } = await db.rpc('is_device_trusted', { p_token: token });
    return data === true;
  } catch {
    return false;
  }
}

/**
 * Undefined when the server doesn't answer. Neither `true` nor `false` would do then: an account without a
 * second factor must not be asked for a code, and an account with one must not be let in without it.
 */
export const isSecondFactorNeeded = () =>
  isTotpEnabled().then(
    async (isEnabled) => isEnabled && !(await isDeviceTrusted()),
    () => undefined,
  );

let ahead: { session: string | undefined; isNeeded: Promise<boolean | undefined> } | undefined;

/** Asks while the gates before this one are still reading. Only the first check of this session takes the answer. */
export function askAhead() {
  if (getCurrentUserId() !== NOBODY && !wasVerified())
    ahead = { session: sessionId(), isNeeded: isSecondFactorNeeded() };
}

function answerAhead() {
  const asked = ahead;
  ahead = undefined;
  return asked?.session === sessionId() ? asked?.isNeeded : undefined;
}

/** How this device is called in the list of trusted ones. */
export const deviceName = () => globalThis.navigator?.userAgent.slice(0, 60) || 'unknown';

export async function trustCurrentDevice(name: string | null = null, days = 30): Promise<void> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return;
  const { data: token, error } = await db.rpc('trust_device', {
    ...(name && { p_device_name: name }),
    p_expires_days: days,
  });
  if (error) throw error;
  if (!token) return;
  const kept = await encryptForDevice(token).catch(() => null);
  if (kept) writeLocal(trustKey(userId), kept);
}

export async function revokeAllTrustedDevices(): Promise<void> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return;
  await must(db.rpc('revoke_all_trusted_devices'));
  removeLocal(trustKey(userId));
}

/** Throws only when the connection is lost; any other failure counts as a wrong code. */
export async function verifyTotpChallenge(code: string): Promise<ChallengeAnswer> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return refused;
  const { data, error } = await db.rpc('verify_totp_challenge', {
    p_user_id: userId,
    p_code: code.replace(/\s/g, ''),
  });
  if (isNetworkError(error)) throw error;
  return { ...refused, ...(data as Partial<ChallengeAnswer> | null) };
}

/**
 * `unclear`: the account has a second factor, but the server failed to say whether this session has passed
 * it. `offline`: the server couldn't be reached, or failed to say whether the account has a second factor.
 */
type SecondFactorState = 'passed' | 'required' | 'unclear' | 'offline';

/** Whether the present session has passed its second factor, if it needs one. */
export async function checkSecondFactor(): Promise<SecondFactorState> {
  if (!useOfflineStore.getState().online) return 'offline';
  const isNeeded = (await answerAhead()) ?? (await isSecondFactorNeeded());
  if (isNeeded === undefined) return 'offline';
  if (!isNeeded) return 'passed';
  try {
    if (owesCode()) await must(db.rpc('lock_my_session'));
    return (await must(db.rpc('totp_session_verified'))) ? 'passed' : 'required';
  } catch (error) {
    return isNetworkError(error) ? 'offline' : 'unclear';
  }
}
