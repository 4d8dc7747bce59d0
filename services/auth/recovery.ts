import { Refusal } from '../http/refusal.ts';
import type { Claims, Sql } from '../types.ts';
import type { Account } from './accounts.ts';

const allowedHours = 24;

/** Lets this session set a password, until one is set. */
export const allowNewPassword = (sql: Sql, userId: string, sessionId: string) =>
  sql(
    `insert into auth.one_time_tokens (user_id, token_type, token_hash, relates_to)
     values ($1, 'reauthentication_token', $2, $2)
     on conflict (user_id, token_type) do update set
       token_hash = excluded.token_hash, relates_to = excluded.relates_to, created_at = now()`,
    [userId, sessionId],
  );

/** Only a followed recovery link lets a session set a password: an unlocked device must not be enough. */
export async function maySetPassword(sql: Sql, account: Account, sessionId?: string) {
  // The link that confirmed a contested address leads to this choice.
  if (!account.password) return true;
  const allowed = await sql(
    `select from auth.one_time_tokens
     where user_id = $1 and token_type = 'reauthentication_token' and relates_to = $2
       and created_at > now() - make_interval(hours => ${allowedHours})`,
    [account.id, sessionId],
  );
  return allowed.length > 0;
}

export async function needRecovery(sql: Sql, account: Account, { session_id }: Claims) {
  if (await maySetPassword(sql, account, session_id)) return;
  throw new Refusal(400, 'reauthentication_needed', 'Password update requires reauthentication');
}
