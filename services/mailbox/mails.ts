import type { Database, Sql } from '../types.ts';
import type { OutgoingMail } from './mailer.ts';

export interface Mail {
  to: string;
  subject: string;
  text: string;
  html: string;
  /** ISO instant. */
  sentAt: string;
}

const keptMails = 500;

/** `keepsMail`: no mail server is set. What is written meanwhile stays here, also when there is one later. */
export const prepareMailbox = (database: Database, keepsMail: boolean) =>
  database.asPlatform(async (sql) => {
    await sql('create schema if not exists mailbox');
    await sql(
      `create table if not exists mailbox.mails (
         id bigint generated always as identity primary key,
         "to" text not null, subject text not null, text text not null, html text not null,
         sent_at timestamptz not null default now())`,
    );
    await sql(
      `alter table mailbox.mails
         add column if not exists user_id uuid references auth.users on delete cascade,
         add column if not exists is_kept boolean not null default ${keepsMail},
         alter column is_kept set default ${keepsMail}`,
    );
    // Mails from before there was that column.
    await sql(
      `update mailbox.mails set user_id = account.id from auth.users account
       where user_id is null and lower("to") = lower(account.email)`,
    );
  });

/**
 * In the transaction of whatever the mail speaks of: there is never one without the other. It goes with
 * the account that it is about.
 */
export async function putMail(sql: Sql, mail: OutgoingMail): Promise<void> {
  const { to, subject, text, html, account = to } = mail;
  const [put] = await sql<{ id: number }>(
    `insert into mailbox.mails ("to", subject, text, html, user_id)
     values ($1, $2, $3, $4, (select id from auth.users where lower(email) = lower($5))) returning id`,
    [to, subject, text, html, account],
  );
  await sql('delete from mailbox.mails where id <= $1', [Number(put?.id) - keptMails]);
}

export const listMails = (database: Database): Promise<Mail[]> =>
  database.asPlatform((sql) =>
    sql<Mail>(
      `select "to", subject, text, html,
         to_char(sent_at at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"') as "sentAt"
       from mailbox.mails order by id desc`,
    ),
  );
