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
    const [answer] = await sql<{ done: boolean }>(
      'select private.remove_second_factor($1) as done',
      [email],
    );
    if (!answer?.done) throw new Error(`There is no account ${email} with a second factor.`);
    return `${email} now signs in without a code, but with a new password: the sign-in page mails a link for it ("Forgot your password?").`;
  });
