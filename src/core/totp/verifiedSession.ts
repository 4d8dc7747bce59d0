import { useSyncExternalStore } from 'react';
import { getCurrentUserId, SESSION_KEY } from '../auth/session';
import { readLocal, readLocalJson, removeLocal, writeLocal } from '../device/localValues';

const KEY = 'totp_verified_session';
const owedKey = (userId = getCurrentUserId()) => `totp_owed_${userId}`;

interface Claims {
  session_id?: string;
  amr?: unknown;
  /** The user's id. */
  sub?: string;
  email?: string;
  /** When the token ends, in seconds. */
  exp?: number;
}

const storedToken = () => (readLocalJson(SESSION_KEY) as { access_token: string }).access_token;

/** What a token says of its session, by default the one on the device. */
export function sessionClaims(token?: string): Claims {
  try {
    const claims = (token ?? storedToken()).split('.')[1] ?? '';
    const bytes = atob(claims.replaceAll('-', '+').replaceAll('_', '/'));
    return JSON.parse(
      new TextDecoder().decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0))),
    );
  } catch {
    return {};
  }
}

/** The id of the session on the device: unlike its tokens it never changes. */
export const sessionId = () => sessionClaims().session_id;

const listeners = new Set<() => void>();

function changed() {
  for (const listener of listeners) listener();
}

/** Lets the next start show the pages of this session at once, even without a connection. */
export function rememberVerified() {
  writeLocal(KEY, sessionId() ?? '');
  removeLocal(owedKey());
  changed();
}

export function forgetVerified() {
  removeLocal(KEY);
  changed();
}

/** Demands a new code for a saved account's session, which passed long ago; a reload doesn't change that. */
export const oweCode = (userId: string) => writeLocal(owedKey(userId), 'true');

export const owesCode = () => Boolean(readLocal(owedKey()));

/** Whether the session on the device has passed its second factor here, or was told to need none. */
export const wasVerified = () =>
  Boolean(readLocal(KEY)) && readLocal(KEY) === sessionId() && !owesCode();

function subscribe(listener: () => void) {
  listeners.add(listener);
  window.addEventListener('storage', listener);
  return () => {
    listeners.delete(listener);
    window.removeEventListener('storage', listener);
  };
}

export const useIsVerified = () => useSyncExternalStore(subscribe, wasVerified);
