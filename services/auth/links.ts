import { randomBytes } from 'node:crypto';
import { Refusal } from '../http/refusal.ts';
import type { Sql } from '../types.ts';
import { confirmEmail } from './accounts.ts';
import { confirmAddressChange } from './addressChanges.ts';
import { hashOf } from './sessions.ts';

/** A change of address has two: one for the new mailbox, one for the present one. */
export type LinkType = 'signup' | 'recovery' | 'email_change' | 'email_change_current';

const kinds: Record<LinkType, { token: string; sentAt: string }> = {
  signup: { token: 'confirmation_token', sentAt: 'confirmation_sent_at' },
  recovery: { token: 'recovery_token', sentAt: 'recovery_sent_at' },
  email_change: { token: 'email_change_token_new', sentAt: 'email_change_sent_at' },
  email_change_current: { token: 'email_change_token_current', sentAt: 'email_change_sent_at' },
};

const linkHours = 24;

const isLinkType = (type: string): type is LinkType => Object.hasOwn(kinds, type);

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
       token_hash = excluded.token_hash, relates_to = excluded.relates_to,
       created_at = now(), updated_at = now()`,
    [userId, kinds[type].token, hashOf(token), email],
  );
  await sql(`update auth.users set ${kinds[type].sentAt} = now() where id = $1`, [userId]);
  return token;
}

/**
 * Uses up a link and gives the account that it opens: none while a change of address still needs the
 * link in the other mailbox.
 */
export async function redeemLinkToken(
  sql: Sql,
  type: string,
  token: string,
): Promise<string | undefined> {
  // Clients send "email" for whatever confirms an address.
  const types = type === 'email' ? (['signup'] as const) : isLinkType(type) ? [type] : [];
  const [found] = await sql<{ id: string; userId: string; isFresh: boolean }>(
    `select id, user_id as "userId",
       created_at > now() - make_interval(hours => ${linkHours}) as "isFresh"
     from auth.one_time_tokens where token_hash = $1 and token_type = any($2)`,
    [hashOf(token), types.map((one) => kinds[one].token)],
  );
  if (!found?.isFresh) {
    throw new Refusal(403, 'otp_expired', 'Email link is invalid or has expired');
  }
  if (type.startsWith('email_change')) {
    if (!(await confirmAddressChange(sql, found.id, found.userId))) return undefined;
  } else await sql('delete from auth.one_time_tokens where id = $1', [found.id]);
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
