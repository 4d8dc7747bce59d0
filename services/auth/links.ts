import { randomBytes } from 'node:crypto';
import { Refusal } from '../http/refusal.ts';
import type { Sql } from '../types.ts';
import { changeEmail, confirmEmail } from './accounts.ts';
import { tellFormerAddresses } from './addressChanges.ts';
import { hashOf } from './sessions.ts';

export type LinkType = 'signup' | 'recovery' | 'email_change';

const kinds: Record<LinkType, { token: string; sentAt: string }> = {
  signup: { token: 'confirmation_token', sentAt: 'confirmation_sent_at' },
  recovery: { token: 'recovery_token', sentAt: 'recovery_sent_at' },
  email_change: { token: 'email_change_token_new', sentAt: 'email_change_sent_at' },
};

const linkHours = 24;

export const isLinkType = (type: string): type is LinkType => Object.hasOwn(kinds, type);

/** A newer link of the same kind takes the place of the older one. */
export async function createLinkToken(
  sql: Sql,
  userId: string,
  type: LinkType,
  email: string,
): Promise<string> {
  const token = randomBytes(32).toString('base64url');
  await sql(
    `insert into auth.one_time_tokens (user_id, token_type, token_hash, relates_to)
     values ($1, $2, $3, $4)
     on conflict (user_id, token_type) do update set
       token_hash = excluded.token_hash, relates_to = excluded.relates_to, created_at = now()`,
    [userId, kinds[type].token, hashOf(token), email],
  );
  await sql(`update auth.users set ${kinds[type].sentAt} = now() where id = $1`, [userId]);
  return token;
}

/** Uses up a link and gives the account that it belongs to. */
export async function redeemLinkToken(sql: Sql, type: string, token: string): Promise<string> {
  // Clients send "email" for whatever confirms an address.
  const types = type === 'email' ? (['signup'] as const) : isLinkType(type) ? [type] : [];
  const [found] = await sql<{ userId: string; email: string; isFresh: boolean }>(
    `delete from auth.one_time_tokens where token_hash = $1 and token_type = any($2)
     returning user_id as "userId", relates_to as email,
       created_at > now() - make_interval(hours => ${linkHours}) as "isFresh"`,
    [hashOf(token), types.map((one) => kinds[one].token)],
  );
  if (!found?.isFresh) {
    throw new Refusal(403, 'otp_expired', 'Email link is invalid or has expired');
  }
  if (type === 'email_change') {
    await changeEmail(sql, found.userId, found.email);
    await tellFormerAddresses(sql);
  }
  // Whoever signed up never showed that the address is theirs: this link must not confirm their password.
  if (type === 'recovery') {
    await sql(
      'update auth.users set encrypted_password = null where id = $1 and email_confirmed_at is null',
      [found.userId],
    );
  }
  await confirmEmail(sql, found.userId);
  return found.userId;
}
