import { writeFactorNotice } from '../mailbox/letters.ts';
import { putMail } from '../mailbox/mails.ts';
import type { Database, Service } from '../types.ts';
import { needAccount } from './accounts.ts';

/** The table interface, with the mail to an account that has got a second factor. */
export const withFactorNotices =
  (database: Database, rest: Service): Service =>
  async (call) => {
    const response = await rest(call);
    const { sub } = call.claims;
    if (response.ok && sub && call.path === '/rpc/enable_totp') {
      await database.asPlatform(async (sql) => {
        const { email, metadata } = await needAccount(sql, sub);
        await putMail(sql, { to: email, ...writeFactorNotice(metadata) });
      });
    }
    return response;
  };

/** For whoever has lost the authenticator; the answer is a sentence for the command line. */
export const removeSecondFactor = (database: Database, email: string): Promise<string> =>
  database.asPlatform(async (sql) => {
    const removed = await sql(
      `delete from public.app_user_totp
       where user_id = (select id from auth.users where lower(email) = lower($1)) returning user_id`,
      [email.trim()],
    );
    if (!removed.length) throw new Error(`There is no account ${email} with a second factor.`);
    return `${email} now signs in without a code.`;
  });
