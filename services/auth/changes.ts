/*
 * Creates accounts, mails the links that confirm or recover them, and changes password, address
 * and metadata. The exported functions read a request's fields, count tries and mails against the
 * limits in the shared context, and do their database work in asPlatform callbacks. Links are made
 * and put into the mailbox through mailLink, on the same sql as the account's changes. Signing up
 * and updating hash a password between two such callbacks, so the account is read again in the
 * second one and that later reading decides.
 */
import { randomUUID } from 'node:crypto';
import type { User } from '@supabase/supabase-js';
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import { languageOf } from '../mailbox/layout.ts';
import { writeLetter } from '../mailbox/letters.ts';
import { putMail } from '../mailbox/mails.ts';
import type { Call, Sql } from '../types.ts';
import {
  type Account,
  accountByEmail,
  changeMetadata,
  createAccount,
  emailExists,
  needAccount,
} from './accounts.ts';
import type { AuthContext } from './index.ts';
import { emailOf, metadataOf, newPasswordOf } from './input.ts';
import { callerOf, takeTry } from './limits.ts';
import { createLinkToken, type LinkType } from './links.ts';
import { hashPassword, isPassword } from './passwords.ts';
import { needRecovery } from './recovery.ts';
import { redirectTarget, type Site } from './redirects.ts';
import { endSessions, verifiedAccount } from './sessions.ts';

/** Where the answer mustn't tell who has an account, this comes before the account is looked for. */
function countMail({ limits: { mails } }: AuthContext, to: string): void {
  // A wait of 0 lets the mail through and counts it. Otherwise the refusal is thrown before take,
  // so a refused request isn't counted as a mail.
  const wait = mails.wait(to);
  if (wait) {
    throw new Refusal(
      429,
      'over_email_send_rate_limit',
      `For security purposes, you can only request this after ${wait} seconds.`,
    );
  }
  mails.take(to);
}

/** `redirectTo`: where the caller asks the link to lead. */
export async function mailLink(
  sql: Sql,
  site: Site,
  redirectTo: string | null,
  account: Account,
  type: LinkType,
  newAddress = '',
): Promise<void> {
  // Only the type "email_change" writes to the new address. Its counterpart "email_change_current"
  // goes to the present one, and the letter there gets the new address as text.
  const to = type === 'email_change' ? newAddress : account.email;
  const { language, name } = account.metadata;
  const link = new URL('/auth/v1/verify', site.url);
  // The token is made for the recipient as well as the account and type. The caller's wish passes
  // through redirectTarget before it enters the letter.
  link.search = new URLSearchParams({
    token: await createLinkToken(sql, account.id, type, to),
    type,
    language: languageOf(language),
    redirect_to: redirectTarget(redirectTo, type, site),
  }).toString();
  const letter = writeLetter(type, link.href, language, name, newAddress);
  await putMail(sql, { to, ...letter, account: account.email });
}

const redirectOf = ({ query }: Call) => query.get('redirect_to');

/** Looks like a new account, except for its identities: who asks learns no more than the platform tells. */
const answerForKnown = (email: string, metadata: Record<string, unknown>): User => {
  // Nothing is stored for this answer, and the id is drawn anew each time, so it doesn't give away
  // the id of the existing account.
  const now = new Date().toISOString();
  return {
    id: randomUUID(),
    aud: 'authenticated',
    role: 'authenticated',
    email,
    phone: '',
    confirmation_sent_at: now,
    app_metadata: { provider: 'email', providers: ['email'] },
    user_metadata: metadata,
    identities: [],
    created_at: now,
    updated_at: now,
    is_anonymous: false,
  };
};

/**
 * Values that have already passed emailOf, newPasswordOf and metadataOf.
 */
interface SignUp {
  email: string;
  password: string;
  metadata: Record<string, unknown>;
}

async function register(
  context: AuthContext,
  call: Call,
  { email, password, metadata }: SignUp,
): Promise<User> {
  // Counted before any password is checked or hashed, so a caller over the limit doesn't cause
  // that work.
  takeTry(context.limits.signUps, callerOf(call.request));
  const earlier = await context.database.asPlatform((sql) => accountByEmail(sql, email));
  // Checked outside the later callback, because comparing passwords is slow on purpose. A missing
  // or confirmed account gives false without a comparison.
  const isRepeated =
    earlier?.isConfirmed === false && (await isPassword(password, earlier.password));
  const hash = await hashPassword(password);
  return context.database.asPlatform(async (sql) => {
    const known = await accountByEmail(sql, email);
    // For a confirmed address it ends here: the account stays as it is, and no mail is counted or
    // sent.
    if (known?.isConfirmed) return answerForKnown(email, metadata);
    countMail(context, email);
    // Of two passwords for one address nobody can tell which is the owner's: neither is kept, and
    // whoever opens the link chooses one.
    const isContested = known && !(isRepeated && known.password === earlier.password);
    // The unconfirmed row is replaced, not updated: the new account starts from the metadata of
    // this sign-up alone.
    if (known) await sql('delete from auth.users where id = $1', [known.id]);
    const account = await createAccount(sql, email, isContested ? null : hash, metadata);
    await mailLink(sql, context.site, redirectOf(call), account, 'signup');
    return (await needAccount(sql, account.id)).answer;
  });
}

/**
 * The fields are checked before the try block, so malformed input is refused without touching a
 * stored password.
 */
export async function signUp(context: AuthContext, call: Call): Promise<User> {
  const body = await readJson(call.request);
  const email = emailOf(body.email);
  const password = newPasswordOf(body.password);
  const metadata = metadataOf(body.data);
  try {
    // Without "await" here a rejected promise would leave the function past the catch block.
    return await register(context, call, { email, password, metadata });
  } catch (refusal) {
    // It may be the owner who is refused, while a link with a stranger's password waits in the mailbox.
    await context.database.asPlatform((sql) =>
      sql(
        `update auth.users set encrypted_password = null
         where lower(email) = $1 and email_confirmed_at is null`,
        [email],
      ),
    );
    throw refusal;
  }
}

/** Answers alike for known and unknown addresses. */
export async function recover(context: AuthContext, call: Call): Promise<object> {
  const email = emailOf((await readJson(call.request)).email);
  takeTry(context.limits.accountRequests, callerOf(call.request));
  // An unknown address uses up its mails too. Otherwise a refusal after several requests would
  // tell that the account exists.
  countMail(context, email);
  await context.database.asPlatform(async (sql) => {
    const account = await accountByEmail(sql, email);
    if (account) await mailLink(sql, context.site, redirectOf(call), account, 'recovery');
  });
  return {};
}

/**
 * The answer is the same empty object whether the address is unknown, confirmed or waiting for its
 * confirmation; only the last gets a mail.
 */
export async function resend(context: AuthContext, call: Call): Promise<object> {
  const body = await readJson(call.request);
  const email = emailOf(body.email);
  if (body.type !== 'signup') {
    throw new Refusal(
      400,
      'validation_failed',
      'Only mails of the type "signup" can be sent again',
    );
  }
  takeTry(context.limits.accountRequests, callerOf(call.request));
  countMail(context, email);
  await context.database.asPlatform(async (sql) => {
    const account = await accountByEmail(sql, email);
    // Comparing with false leaves out a missing account, for which the expression is undefined, as
    // well as a confirmed one.
    if (account?.isConfirmed === false) {
      await mailLink(sql, context.site, redirectOf(call), account, 'signup');
    }
  });
  return {};
}

/**
 * Also drops a pending change of address, so one that was asked for with the old password doesn't
 * outlive it. The session that makes the call stays.
 */
async function changePassword(sql: Sql, call: Call, account: Account, hash: string): Promise<void> {
  await sql(
    `update auth.users set encrypted_password = $2, email_change = null, updated_at = now() where id = $1`,
    [account.id, hash],
  );
  // Whoever knew the old password is out, on every other device; a trigger ends the mailed links.
  await endSessions(sql, call.claims, 'others');
}

async function askNewEmail(
  context: AuthContext,
  sql: Sql,
  call: Call,
  account: Account,
  email: string,
): Promise<void> {
  if (await accountByEmail(sql, email)) throw emailExists();
  await sql(`update auth.users set email_change = $2 where id = $1`, [account.id, email]);
  for (const address of [account.email, email]) countMail(context, address);
  // Each address gets its own link: the present one agrees to the change, the new one proves that
  // it can be read.
  for (const type of ['email_change_current', 'email_change'] as const) {
    await mailLink(sql, context.site, redirectOf(call), account, type, email);
  }
}

async function newHash(account: Account, value: unknown): Promise<string> {
  const password = newPasswordOf(value);
  if (await isPassword(password, account.password)) {
    throw new Refusal(
      422,
      'same_password',
      'New password should be different from the old password.',
    );
  }
  return hashPassword(password);
}

export async function updateUser(context: AuthContext, call: Call): Promise<User> {
  const { database } = context;
  const body = await readJson(call.request);
  // The session, and for a password the recovery, are checked before a try is counted or anything
  // is hashed.
  const before = await database.asPlatform(async (sql) => {
    const account = await verifiedAccount(sql, call.claims);
    if (body.password) await needRecovery(sql, account, call.claims);
    return account;
  });
  if (body.password || body.email) takeTry(context.limits.accountRequests, callerOf(call.request));
  const hash = body.password ? await newHash(before, body.password) : undefined;
  // A missing or empty address means no change: the present one is filled in, and the comparison
  // below then skips askNewEmail.
  const email = body.email ? emailOf(body.email) : before.email;

  return database.asPlatform(async (sql) => {
    // Time has passed while hashing, so the session is checked and the account read once more
    // before anything is written.
    const account = await verifiedAccount(sql, call.claims);
    // The password comes first because changePassword clears email_change. In the other order it
    // would wipe out an address asked for in the same request.
    if (hash) await changePassword(sql, call, account, hash);
    if (body.data) await changeMetadata(sql, account.id, metadataOf(body.data));
    if (email !== account.email) await askNewEmail(context, sql, call, account, email);
    return (await needAccount(sql, account.id)).answer;
  });
}
