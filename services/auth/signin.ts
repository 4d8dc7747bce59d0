import type { Session } from '@supabase/supabase-js';
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import type { Call } from '../types.ts';
import { accountByEmail } from './accounts.ts';
import type { AuthContext } from './index.ts';
import { textOf } from './input.ts';
import { callerOf, needTry, takeTry } from './limits.ts';
import { isPassword } from './passwords.ts';
import { deviceOf, hashOf, openSession, refreshSession } from './sessions.ts';

const wrongCredentials = () => new Refusal(400, 'invalid_credentials', 'Invalid login credentials');

export async function signIn(context: AuthContext, { request }: Call): Promise<Session> {
  const body = await readJson(request);
  const email = textOf(body.email).trim().toLowerCase();
  const caller = callerOf(request);
  const who = `${caller} ${hashOf(email)}`;
  const { guesses, wrongSignIns } = context.limits;
  // Neither counts what the other refuses: one account's guesses lock nobody else at the same address,
  // and a caller beyond its limit leaves no further counts in memory.
  needTry(guesses, who);
  takeTry(wrongSignIns, caller);
  guesses.take(who);

  const account = await context.database.asPlatform((sql) => accountByEmail(sql, email));
  if (!(await isPassword(textOf(body.password), account?.password)) || !account) {
    throw wrongCredentials();
  }
  guesses.forget(who);
  // Takes back this try alone: signing in to one's own account must not reset the count of wrong guesses.
  wrongSignIns.giveBack(caller);
  if (!account.isConfirmed) {
    throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
  }
  const device = deviceOf(request);
  return context.database.asPlatform(async (sql) => {
    // The password may have been changed during the slow test, to get this very caller out.
    if ((await accountByEmail(sql, email))?.password !== account.password) throw wrongCredentials();
    return openSession(sql, context.key, account.id, device);
  });
}

export async function refresh(context: AuthContext, { request }: Call): Promise<Session> {
  const token = textOf((await readJson(request)).refresh_token);
  const session = await context.database.asPlatform((sql) =>
    refreshSession(sql, context.key, token, deviceOf(request).address),
  );
  if (session) return session;
  throw new Refusal(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
}
