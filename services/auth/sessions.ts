import { createHash, createHmac, randomBytes } from 'node:crypto';
import type { Session } from '@supabase/supabase-js';
import { Refusal } from '../http/refusal.ts';
import type { Claims, Sql } from '../types.ts';
import { type Account, needAccount } from './accounts.ts';
import { allowNewPassword, maySetPassword } from './recovery.ts';
import { nowInSeconds, signToken } from './tokens.ts';

const sessionSeconds = 3600;
/** Two pages of one device may refresh at the same moment. */
const reuseSeconds = 10;

export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('base64url');

/**
 * Each refresh token follows from the one before it. So the folder holds hashes alone, and a client
 * that lost our answer on the way gets the same successor when it asks again.
 */
const successorOf = (key: Buffer, token: string) =>
  createHmac('sha256', key).update(`refresh:${token}`).digest('base64url');

async function answerSession(
  sql: Sql,
  key: Buffer,
  account: Account,
  sessionId: string,
  refreshToken: string,
): Promise<Session> {
  const { answer: user } = account;
  const now = nowInSeconds();
  const [session] = await sql<{ openedAt: number }>(
    `select floor(extract(epoch from created_at))::int as "openedAt"
     from auth.sessions where id = $1`,
    [sessionId],
  );
  // By the method the client knows whether to offer a new password.
  const method = (await maySetPassword(sql, account, sessionId)) ? 'otp' : 'password';
  const claims = {
    aud: 'authenticated',
    iat: now,
    exp: now + sessionSeconds,
    sub: account.id,
    email: account.email,
    role: 'authenticated',
    session_id: sessionId,
    aal: 'aal1',
    amr: [{ method, timestamp: session?.openedAt }],
    app_metadata: user.app_metadata,
    user_metadata: user.user_metadata,
    is_anonymous: false,
  };
  return {
    access_token: signToken(key, claims),
    token_type: 'bearer',
    expires_in: sessionSeconds,
    expires_at: claims.exp,
    refresh_token: refreshToken,
    user,
  };
}

const addRefreshToken = (
  sql: Sql,
  account: Account,
  sessionId: string,
  token: string,
  parent?: string,
) =>
  sql(
    `insert into auth.refresh_tokens (token, user_id, session_id, parent) values ($1, $2, $3, $4)`,
    [hashOf(token), account.id, sessionId, parent ?? null],
  );

/** People see in their settings where they are signed in. The address also counts for the second factor's limits. */
export const deviceOf = ({ headers }: Request) => ({
  userAgent: headers.get('user-agent'),
  address: headers.get('x-real-ip'),
});

export async function openSession(
  sql: Sql,
  key: Buffer,
  userId: string,
  { userAgent, address }: Partial<ReturnType<typeof deviceOf>> = {},
  isRecovery = false,
): Promise<Session> {
  await sql(`update auth.users set last_sign_in_at = now() where id = $1`, [userId]);
  const account = await needAccount(sql, userId);
  if (account.isBanned) throw new Refusal(400, 'user_banned', 'User is banned');
  const [session] = await sql<{ id: string }>(
    `insert into auth.sessions (user_id, user_agent, ip) values ($1, $2, $3) returning id`,
    [userId, userAgent ?? null, address || null],
  );
  const sessionId = session?.id ?? '';
  const token = randomBytes(32).toString('base64url');
  await addRefreshToken(sql, account, sessionId, token);
  if (isRecovery) await allowNewPassword(sql, userId, sessionId);
  return answerSession(sql, key, account, sessionId, token);
}

interface StoredToken {
  sessionId: string;
  userId: string;
  isRevoked: boolean;
  isRecent: boolean;
}

async function storedToken(sql: Sql, token: string): Promise<StoredToken | undefined> {
  const [stored] = await sql<StoredToken>(
    `select session_id as "sessionId", user_id as "userId", revoked as "isRevoked",
       updated_at > now() - make_interval(secs => ${reuseSeconds}) as "isRecent"
     from auth.refresh_tokens where token = $1`,
    [hashOf(token)],
  );
  return stored;
}

/** The session's current token, if the given older one may still be exchanged for it. */
async function liveSuccessor(sql: Sql, key: Buffer, token: string): Promise<string | undefined> {
  let next = successorOf(key, token);
  let stored = await storedToken(sql, next);
  if (stored && !stored.isRevoked) return next;
  if (!(await storedToken(sql, token))?.isRecent) return undefined;
  while (stored?.isRevoked) {
    next = successorOf(key, next);
    stored = await storedToken(sql, next);
  }
  return stored && next;
}

/** Undefined when an old token came back: its session is ended then, as somebody else may hold it. */
export async function refreshSession(
  sql: Sql,
  key: Buffer,
  token: string,
  address: string | null,
): Promise<Session | undefined> {
  const stored = await storedToken(sql, token);
  if (!stored) {
    throw new Refusal(
      400,
      'refresh_token_not_found',
      'Invalid Refresh Token: Refresh Token Not Found',
    );
  }
  const { sessionId } = stored;
  const account = await needAccount(sql, stored.userId);
  if (account.isBanned) throw new Refusal(400, 'user_banned', 'User is banned');

  if (stored.isRevoked) {
    const live = await liveSuccessor(sql, key, token);
    if (live) return answerSession(sql, key, account, sessionId, live);
    await sql(`delete from auth.sessions where id = $1`, [sessionId]);
    return undefined;
  }

  const next = successorOf(key, token);
  await sql(`update auth.refresh_tokens set revoked = true, updated_at = now() where token = $1`, [
    hashOf(token),
  ]);
  await addRefreshToken(sql, account, sessionId, next, hashOf(token));
  await sql(
    `update auth.sessions
     set refreshed_at = now() at time zone 'utc', updated_at = now(), ip = coalesce($2, ip)
     where id = $1`,
    [sessionId, address || null],
  );
  return answerSession(sql, key, account, sessionId, next);
}

function needSignedIn({ sub }: Claims): string {
  if (sub) return sub;
  throw new Refusal(401, 'no_authorization', 'This endpoint requires a valid Bearer token');
}

/** The account behind a token whose session is still open. */
export async function signedInAccount(sql: Sql, claims: Claims): Promise<Account> {
  const account = await needAccount(sql, needSignedIn(claims));
  const open = await sql(`select from auth.sessions where id = $1 and user_id = $2`, [
    claims.session_id,
    account.id,
  ]);
  if (open.length) return account;
  throw new Refusal(
    403,
    'session_not_found',
    'Session from session_id claim in JWT does not exist',
  );
}

const speakAs = (sql: Sql, claims: Claims) =>
  sql(`select set_config('request.jwt.claims', $1, true)`, [JSON.stringify(claims)]);

/** Whether the token's session is open and has passed the second factor, where there is one. */
export async function isVerified(sql: Sql, claims: Claims): Promise<boolean> {
  await speakAs(sql, claims);
  return (await sql(`select where private.session_standing() = 'open'`)).length > 0;
}

/** The account for a change of it, which the password alone must not be enough for. */
export async function verifiedAccount(sql: Sql, claims: Claims): Promise<Account> {
  const account = await signedInAccount(sql, claims);
  await speakAs(sql, claims);
  await sql('select private.need_session()');
  return account;
}

export async function endSessions(sql: Sql, claims: Claims, scope: string): Promise<void> {
  if (!['global', 'local', 'others'].includes(scope)) {
    throw new Refusal(400, 'validation_failed', `Unsupported logout scope "${scope}"`);
  }
  await sql(
    `delete from auth.sessions where user_id = $1
       and case $3 when 'local' then id = $2 when 'others' then id <> $2 else true end`,
    [needSignedIn(claims), claims.session_id, scope],
  );
}
