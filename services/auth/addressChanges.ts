import { writeAddressNotice } from '../mailbox/letters.ts';
import { putMail } from '../mailbox/mails.ts';
import type { Database, Service, Sql } from '../types.ts';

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
    await putMail(sql, { to: former, ...notice });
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
