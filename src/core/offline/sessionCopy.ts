/*
 * Hands the signed-in user's access from a page to the background worker through the device's
 * storage. `copySession` stores the parts under four keys with the token encrypted, and
 * `readSessionCopy` puts them together again.
 */
import { decryptValue, encryptValue, isCryptoAvailable } from '../device/cipher';
import { deviceValues } from '../device/deviceValues';
import type { Access } from './replay';

const USER_ID = 'supabase_current_user_id';
const ADDRESS = 'supabase_url_raw';
const PUBLIC_KEY = 'supabase_anon_key_raw';
const TOKEN = 'supabase_session_token';

/** Copies the session for the background worker, which can't read localStorage; null removes the copy. */
export async function copySession(access: Access | null): Promise<void> {
  // Without the crypto functions the token is left undefined instead of being stored as plain
  // text.
  const token =
    access && isCryptoAvailable() ? await encryptValue(access.token, access.userId) : undefined;
  await deviceValues.setAll(
    access
      ? {
          [USER_ID]: access.userId,
          [ADDRESS]: access.address,
          [PUBLIC_KEY]: access.publicKey,
          [TOKEN]: token,
        }
      : { [USER_ID]: undefined, [TOKEN]: undefined },
  );
}

export async function readSessionCopy(): Promise<Access | null> {
  const [userId, address, publicKey, sealedToken] = await Promise.all(
    [USER_ID, ADDRESS, PUBLIC_KEY, TOKEN].map((key) => deviceValues.get<string>(key)),
  );
  if (!userId || !address || !publicKey) return null;
  // The token was encrypted with this user id, so it has to be decrypted with the same one.
  const token = await decryptValue(sealedToken, userId);
  return token ? { userId, address, publicKey, token } : null;
}
