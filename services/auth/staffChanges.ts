import type { Database, Service, Sql } from '../types.ts';
import { accountByEmail } from './accounts.ts';
import { tellFormerAddresses } from './addressChanges.ts';
import { mailLink } from './changes.ts';
import type { Site } from './redirects.ts';

/** Staff change addresses inside the database, so it is the database that notes whom to tell. */
export const noteAddressChanges = (database: Database, site: Site) =>
  database.asPlatform(async (sql) => {
    await sql(
      `create table if not exists mailbox.address_changes (
         former text, present text not null, metadata jsonb not null)`,
    );
    await sql('alter table mailbox.address_changes alter column former drop not null');
    // An address that was never confirmed may be a stranger's, who mustn't learn the right one.
    await sql(
      `create or replace function mailbox.note_address_change() returns trigger
       language plpgsql security definer set search_path = '' as $$ begin
         insert into mailbox.address_changes values (
           case when old.email_confirmed_at is not null then old.email end,
           new.email, old.raw_user_meta_data
         );
         return new;
       end $$`,
    );
    await sql(
      `create or replace trigger note_address_change after update of email on auth.users
       for each row when (old.email <> new.email) execute function mailbox.note_address_change()`,
    );
    await mailAfterChanges(sql, site);
  });

async function mailAfterChanges(sql: Sql, site: Site): Promise<void> {
  await tellFormerAddresses(sql);
  const unconfirmed = await sql<{ present: string }>(
    'delete from mailbox.address_changes returning present',
  );
  for (const { present } of unconfirmed) {
    const account = await accountByEmail(sql, present);
    if (account) await mailLink(sql, site, null, account, 'signup');
  }
}

/** The table interface, with the mails that follow a change of address by staff. */
export const withAddressMails =
  (database: Database, site: Site, rest: Service): Service =>
  async (call) => {
    const response = await rest(call);
    if (response.ok && call.path === '/rpc/admin_update_user_email') {
      await database.asPlatform((sql) => mailAfterChanges(sql, site));
    }
    return response;
  };
