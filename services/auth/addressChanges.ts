import { writeAddressNotice } from '../mailbox/letters.ts';
import { putMail } from '../mailbox/mails.ts';
import type { Sql } from '../types.ts';
import { changeEmail } from './accounts.ts';

/**
 * The address changes once both mailboxes have followed their links, in either order: an unlocked
 * device alone must not be enough. A followed link keeps its place, so that it can be opened again.
 */
export async function confirmAddressChange(sql: Sql, linkId: string, userId: string) {
  await sql(`update auth.one_time_tokens set updated_at = 'infinity' where id = $1`, [linkId]);
  const followed = await sql<{ type: string; email: string }>(
    `select token_type as type, relates_to as email from auth.one_time_tokens
     where user_id = $1 and token_type like 'email_change%' and updated_at = 'infinity'`,
    [userId],
  );
  const wanted = followed.find(({ type }) => type === 'email_change_token_new');
  if (!wanted || followed.length < 2) return false;
  await changeEmail(sql, userId, wanted.email);
  await tellFormerAddresses(sql);
  return true;
}

export async function tellFormerAddresses(sql: Sql): Promise<void> {
  const changes = await sql<{ former: string; present: string; metadata: Record<string, unknown> }>(
    'delete from mailbox.address_changes where former is not null returning *',
  );
  for (const { former, present, metadata } of changes) {
    const notice = writeAddressNotice(present, metadata.language, metadata.name);
    await putMail(sql, { to: former, ...notice, account: present });
  }
}
