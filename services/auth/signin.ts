import type { Session } from '@supabase/supabase-js';
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import type { Call } from '../types.ts';
import { accountByEmail } from './accounts.ts';
import type { AuthRoom } from './index.ts';
import { textOf } from './input.ts';
import { isPassword } from './passwords.ts';
import { deviceOf, openSession, refreshSession } from './sessions.ts';

export async function signIn(room: AuthRoom, { request }: Call): Promise<Session> {
  const body = await readJson(request);
  const email = textOf(body.email).trim().toLowerCase();
  const who = `${request.headers.get('x-real-ip')} ${email}`;
  const { guesses } = room.limits;
  if (guesses.wait(who)) {
    throw new Refusal(429, 'over_request_rate_limit', 'Request rate limit reached');
  }
  // Counted before the slow test, so that tries at the same moment don't slip through together.
  guesses.take(who);

  const account = await room.database.asPlatform((sql) => accountByEmail(sql, email));
  if (!(await isPassword(textOf(body.password), account?.password)) || !account) {
    throw new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
  }
  guesses.forget(who);
  if (!account.isConfirmed) {
    throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
  }
  const device = deviceOf(request);
  return room.database.asPlatform((sql) => openSession(sql, room.key, account.id, device));
}

export async function refresh(room: AuthRoom, { request }: Call): Promise<Session> {
  const token = textOf((await readJson(request)).refresh_token);
  const session = await room.database.asPlatform((sql) => refreshSession(sql, room.key, token));
  if (session) return session;
  throw new Refusal(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
}
