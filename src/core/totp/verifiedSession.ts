import { SESSION_KEY } from '../auth/session';
import { readLocal, readLocalJson, removeLocal, writeLocal } from '../platform/localValues';

const KEY = 'totp_verified_session';

/** The id of the session on the device: unlike its tokens it never changes. */
function sessionId(): string | undefined {
  try {
    const { access_token } = readLocalJson(SESSION_KEY) as { access_token: string };
    const claims = access_token.split('.')[1] ?? '';
    return JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))).session_id;
  } catch {
    return undefined;
  }
}

/**
 * Lets the next start show the pages at once, while the server is asked again. It opens nothing that
 * a start without a connection wouldn't show.
 */
export const rememberVerified = () => writeLocal(KEY, sessionId() ?? '');

export const forgetVerified = () => removeLocal(KEY);

export const wasVerified = () => Boolean(readLocal(KEY)) && readLocal(KEY) === sessionId();
