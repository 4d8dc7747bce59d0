import { writeAddressNotice } from '../mailbox/letters.ts';
import { putMail } from '../mailbox/mails.ts';
import type { Database, Service, Sql } from '../types.ts';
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

/** Staff change addresses inside the database, so it is the database that notes whom to tell. */
export const noteAddressChanges = (database: Database) =>
  database.asPlatform(async (sql) => {
    await sql(
      `create table if not exists mailbox.address_changes (
         former text not null, present text not null, metadata jsonb not null)`,
    );
    await sql(
      `create or replace function mailbox.note_address_change() returns trigger
       language plpgsql security definer set search_path = '' as $$ begin
         insert into mailbox.address_changes values (old.email, new.email, old.raw_user_meta_data);
         return new;
       end $$`,
    );
    await sql(
      `create or replace trigger note_address_change after update of email on auth.users
       for each row when (old.email <> new.email) execute function mailbox.note_address_change()`,
    );
    await tellFormerAddresses(sql);
  });

export async function tellFormerAddresses(sql: Sql): Promise<void> {
  const changes = await sql<{ former: string; present: string; metadata: Record<string, unknown> }>(
    'delete from mailbox.address_changes returning *',
  );
  for (const { former, present, metadata } of changes) {
    const notice = writeAddressNotice(present, metadata.language, metadata.name);
    await putMail(sql, { to: former, ...notice, account: present });
  }
}

/** The table interface, with the mail that follows a change of address by staff. */
export const withAddressNotices =
  (database: Database, rest: Service): Service =>
  async (call) => {
    const response = await rest(call);
    if (response.ok && call.path === '/rpc/admin_update_user_email') {
      await database.asPlatform(tellFormerAddresses);
    }
    return response;
  };
