import { readLocal, writeLocal } from '../device/localValues';

/** The database client keeps the session under this key of the local storage. */
export const SESSION_KEY = 'supabase.auth.token';

export const NOBODY = 'anon';

/**
 * The signed-in user's id from the session on the device, so it also answers
 * without a connection; "anon" when nobody is signed in.
 */
export function getCurrentUserId(): string {
  try {
    const session: unknown = JSON.parse(globalThis.localStorage.getItem(SESSION_KEY) ?? 'null');
    return userIdOf(session) ?? NOBODY;
  } catch {
    return NOBODY;
  }
}

function userIdOf(session: unknown): string | undefined {
  const id = (session as { user?: { id?: unknown } } | null)?.user?.id;
  return typeof id === 'string' && id !== '' ? id : undefined;
}

const SIGN_OUT_KEY = 'signed_out_at';
const SIGN_OUT_MS = 10_000;

/** Lets the other tabs know that the session ended because the user signed out, and for no other reason. */
export const noteSignOut = () => writeLocal(SIGN_OUT_KEY, String(Date.now()));
export const hasJustSignedOut = () => Date.now() - Number(readLocal(SIGN_OUT_KEY)) < SIGN_OUT_MS;
