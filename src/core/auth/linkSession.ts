import { sessionClaims } from '../totp/verifiedSession';
import { getCurrentUserId, NOBODY } from './session';

/** The token that a mailed link has put into the address. */
export const linkToken = () => new URLSearchParams(location.hash.slice(1)).get('access_token');

/**
 * Whether a mail's link has opened the token's session, by default the one on the device. The service takes
 * a new password from no other.
 */
export const isFromMail = (token?: string) =>
  /otp|recovery/.test(JSON.stringify(sessionClaims(token).amr));

/** Whether the session in the address would take the place of another account on this device. */
export function replacesAccount(): boolean {
  const token = linkToken();
  const user = getCurrentUserId();
  if (!token || user === NOBODY) return false;
  const { sub, exp = 0 } = sessionClaims(token);
  // The service never checks an expired token, so anybody may have written this user's id into it.
  return sub !== user || exp * 1000 < Date.now();
}
