import { readLocalJson } from '../device/localValues';
import { SESSION_KEY } from './session';

/** The database's reasons for answering a valid token with 401. */
type SessionRefusal = 'session_ended' | 'code_required' | 'account_suspended';

const listeners = new Set<(refusal: SessionRefusal) => void>();

export function onSessionRefusal(listener: (refusal: SessionRefusal) => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Calls the listeners, unless the refused token belongs to a session that the device no longer has. */
export async function noteSessionRefusal(response: Response, token: string | undefined) {
  if (response.status !== 401) return;
  const body = await response
    .clone()
    .json()
    .catch(() => undefined);
  const stored = readLocalJson(SESSION_KEY) as { access_token?: string } | undefined;
  if (body?.code !== 'PT401' || stored?.access_token !== token) return;
  for (const listener of listeners) listener(body.hint);
}
