/*
 * Answers the authentication requests: createAuth builds one context with its limits and returns a
 * service that picks a handler by method and path. Handlers return plain values, which become
 * JSON, or a finished Response for redirects and empty answers. Links from mails are redeemed
 * either by a JSON request or by opening them in a browser, and both ways end in openLinkSession.
 * Refusals pass through to whoever calls the service, except for an opened link, which carries
 * them to the page in its address.
 */
import { readJson } from '../http/messages.ts';
import { isBadValue, Refusal } from '../http/refusal.ts';
import type { Call, Database, Service, Sql } from '../types.ts';
import { needAccount } from './accounts.ts';
import { recover, resend, signUp, updateUser } from './changes.ts';
import { textOf } from './input.ts';
import { createLimit } from './limits.ts';
import { redeemLinkToken } from './links.ts';
import { redirectTarget, redirectWith, type Site } from './redirects.ts';
import {
  deviceOf,
  endSessions,
  isVerified,
  openSession,
  signedInAccount,
  verifiedAccount,
} from './sessions.ts';
import { refresh, signIn } from './signin.ts';

/**
 * The first number is how many pass before a refusal: of seven recoveries for one address, six go
 * through and the seventh gets 429.
 */
const createLimits = () => ({
  /** For each caller and address. */
  guesses: createLimit(10, 300),
  /** For each address. */
  mails: createLimit(6, 600),
  // These for each caller.
  wrongSignIns: createLimit(30, 300),
  signUps: createLimit(30, 3600),
  accountRequests: createLimit(30, 300),
});

export interface AuthContext {
  database: Database;
  /** Signs the access tokens. */
  key: Buffer;
  site: Site;
  /** There is no mail server, so mails stay in the mailbox. */
  keepsMail: boolean;
  /**
   * Made once for each createAuth call and shared by all its requests; a fresh set for each
   * request would count nothing.
   */
  limits: ReturnType<typeof createLimits>;
}

/**
 * A Response goes out as it is; any other result is sent as JSON.
 */
type Handler = (context: AuthContext, call: Call) => Promise<unknown>;

const settings = {
  external: { email: true, phone: false, anonymous_users: false },
  disable_signup: false,
  mailer_autoconfirm: false,
  phone_autoconfirm: false,
};

/** In the hosted service's words: the page that the link leads to looks for a message. */
const otherLinkOwed =
  'Confirmation link accepted. Please proceed to confirm link sent to the other email';

/**
 * Only a recovery link passes true at the end. Setting a new password later depends on such a
 * session, so the other types must not get it.
 */
const openLinkSession = ({ key }: AuthContext, sql: Sql, call: Call, user: string, type: string) =>
  openSession(sql, key, user, deviceOf(call.request), type === 'recovery');

async function verifyToken(context: AuthContext, call: Call): Promise<unknown> {
  const { type, token_hash } = await readJson(call.request);
  return context.database.asPlatform(async (sql) => {
    const userId = await redeemLinkToken(sql, textOf(type), textOf(token_hash));
    // Without a user id the link was accepted, but a change of address waits for the link in the
    // other mailbox, so no session is opened yet.
    if (!userId) return { msg: otherLinkOwed };
    return openLinkSession(context, sql, call, userId, textOf(type));
  });
}

/** What a link in a mail opens: it leads back into the application, with a session or an error. */
async function followLink(context: AuthContext, call: Call): Promise<Response> {
  const type = call.query.get('type') ?? '';
  const token = call.query.get('token') ?? '';
  // Worked out again although mailLink did the same: the query can be edited between the letter
  // and the click.
  const target = redirectTarget(call.query.get('redirect_to'), type, context.site);
  // Also with a refusal: the page then speaks as the letter did.
  const language = call.query.get('language') ?? '';
  try {
    const opened = await context.database.asPlatform(async (sql) => {
      const userId = await redeemLinkToken(sql, type, token);
      if (!userId) return undefined;
      // Read in the same callback that redeems the link, so the choice of page below fits the
      // account that was just confirmed.
      const { password } = await needAccount(sql, userId);
      return { password, session: await openLinkSession(context, sql, call, userId, type) };
    });
    if (!opened) return redirectWith(target, { message: otherLinkOwed, language });
    const { session, password } = opened;
    const mustChoose = type === 'signup' && !password;
    return redirectWith(mustChoose ? new URL('/reset-password', target).href : target, {
      access_token: session.access_token,
      expires_at: String(session.expires_at),
      expires_in: String(session.expires_in),
      refresh_token: session.refresh_token,
      token_type: session.token_type,
      type,
      language,
    });
  } catch (error) {
    // Only refusals are meant for the page. Other errors go on to createAuth, which turns bad
    // values into a 400.
    if (!(error instanceof Refusal)) throw error;
    return redirectWith(target, {
      error: 'access_denied',
      error_code: error.code,
      error_description: error.message,
      language,
    });
  }
}

async function openToken(context: AuthContext, call: Call): Promise<unknown> {
  const grant = call.query.get('grant_type') ?? '';
  if (grant === 'password') return signIn(context, call);
  if (grant === 'refresh_token') return refresh(context, call);
  throw new Refusal(400, 'validation_failed', `Unsupported grant type "${grant}"`);
}

async function readUser({ database }: AuthContext, { claims }: Call): Promise<unknown> {
  const account = await database.asPlatform((sql) => signedInAccount(sql, claims));
  return account.answer;
}

async function signOut({ database }: AuthContext, { claims, query }: Call): Promise<Response> {
  const scope = query.get('scope') ?? 'global';
  await database.asPlatform(async (sql) => {
    // A session that was ended must not end the others in return.
    if (scope !== 'local') await signedInAccount(sql, claims);
    // Ending the other sessions takes a verified session, not just a signed-in one. The scope
    // "local" skips both checks, so a device can always ask to leave.
    if (scope === 'others') await verifiedAccount(sql, claims);
    // Whoever still owes the code can leave, but takes no other device along.
    const isAlone = scope === 'global' && !(await isVerified(sql, claims));
    // A session without its second factor that asks for "global" is treated as "local". With the
    // factor the scope is passed on unchanged.
    await endSessions(sql, claims, isAlone ? 'local' : scope);
  });
  return new Response(null, { status: 204 });
}

/**
 * Keys are the method, a space and the path without the "/auth/v1" prefix, just as createAuth puts
 * them together. A new route needs only an entry here.
 */
const handlers: Record<string, Handler> = {
  'GET /health': async () => ({ name: 'Corvelle', description: 'Embedded authentication' }),
  'GET /settings': async ({ keepsMail }) => ({ ...settings, mailbox: keepsMail }),
  'POST /signup': signUp,
  'POST /token': openToken,
  'POST /verify': verifyToken,
  'GET /verify': followLink,
  'POST /recover': recover,
  'POST /resend': resend,
  'GET /user': readUser,
  'PUT /user': updateUser,
  'POST /logout': signOut,
};

export function createAuth(place: Omit<AuthContext, 'limits'>): Service {
  const context: AuthContext = {
    ...place,
    limits: createLimits(),
  };
  return async (call) => {
    const handler = handlers[`${call.request.method} ${call.path}`];
    if (!handler) {
      throw new Refusal(404, 'not_found', `${call.request.method} ${call.path} is not available`);
    }
    // The handlers are all async, so whatever they throw arrives here as a rejection. Only errors
    // that isBadValue recognises are reworded; the rest keep their status.
    const answer = await handler(context, call).catch((error: unknown) => {
      throw isBadValue(error) ? new Refusal(400, 'validation_failed', 'Invalid value') : error;
    });
    if (answer instanceof Response) return answer;
    // Answers may carry tokens and personal data, which no cache should keep.
    return Response.json(answer, { headers: { 'cache-control': 'no-store' } });
  };
}
