import type { User } from '@supabase/supabase-js';
import { Refusal } from '../http/refusal.ts';
import type { Sql } from '../types.ts';
import { metadataOf } from './input.ts';

export interface Account {
  id: string;
  email: string;
  /** Null until the owner of the address has chosen one. */
  password: string | null;
  isConfirmed: boolean;
  isBanned: boolean;
  metadata: Record<string, unknown>;
  /** What the client library gets to see of the account. */
  answer: User;
}

const selectAccount = `
  select u.id, u.email, u.encrypted_password as password, u.raw_user_meta_data as metadata,
    u.email_confirmed_at is not null as "isConfirmed",
    coalesce(u.banned_until > now(), false) as "isBanned",
    jsonb_strip_nulls(jsonb_build_object(
      'id', u.id, 'aud', u.aud, 'role', u.role, 'email', u.email, 'phone', '',
      'email_confirmed_at', u.email_confirmed_at, 'confirmed_at', u.email_confirmed_at,
      'confirmation_sent_at', u.confirmation_sent_at, 'recovery_sent_at', u.recovery_sent_at,
      'new_email', u.email_change, 'email_change_sent_at', u.email_change_sent_at,
      'last_sign_in_at', u.last_sign_in_at, 'created_at', u.created_at, 'updated_at', u.updated_at
    )) || jsonb_build_object(
      'app_metadata', u.raw_app_meta_data, 'user_metadata', u.raw_user_meta_data,
      'identities', coalesce((
        select json_agg(json_build_object(
          'identity_id', i.id, 'id', i.provider_id, 'user_id', i.user_id, 'provider', i.provider,
          'identity_data', i.identity_data, 'email', i.email, 'last_sign_in_at', i.last_sign_in_at,
          'created_at', i.created_at, 'updated_at', i.updated_at))
        from auth.identities i where i.user_id = u.id), '[]'),
      'is_anonymous', false) as answer
  from auth.users u`;

export async function accountByEmail(sql: Sql, email: string): Promise<Account | undefined> {
  const [account] = await sql<Account>(`${selectAccount} where lower(u.email) = $1`, [email]);
  return account;
}

async function accountById(sql: Sql, id: string): Promise<Account | undefined> {
  const [account] = await sql<Account>(`${selectAccount} where u.id = $1`, [id]);
  return account;
}

export async function needAccount(sql: Sql, id: string): Promise<Account> {
  const account = await accountById(sql, id);
  if (account) return account;
  throw new Refusal(403, 'user_not_found', 'User from sub claim in JWT does not exist');
}

export const emailExists = () =>
  new Refusal(422, 'email_exists', 'A user with this email address has already been registered');

/** A trigger of the schema may refuse an account, with words of its own. */
function refusalOfDatabase(error: unknown): unknown {
  const { code, message } = error as { code?: unknown; message?: unknown };
  if (code === 'P0001') return new Refusal(422, 'signup_disabled', String(message));
  if (typeof code !== 'string' || !/^(22|23)/.test(code)) return error;
  return new Refusal(422, 'unexpected_failure', 'Database error saving new user');
}

export async function createAccount(
  sql: Sql,
  email: string,
  passwordHash: string | null,
  metadata: Record<string, unknown>,
): Promise<Account> {
  try {
    const [row] = await sql<{ id: string }>(
      `insert into auth.users (email, encrypted_password, raw_user_meta_data)
       values ($1, $2, $3) returning id`,
      [email, passwordHash, JSON.stringify(metadata)],
    );
    const id = row?.id ?? '';
    await sql(
      `insert into auth.identities (provider_id, user_id, provider, identity_data)
       values ($1, $2, 'email', $3)`,
      [id, id, JSON.stringify({ ...metadata, sub: id, email, email_verified: false })],
    );
    return await needAccount(sql, id);
  } catch (error) {
    throw refusalOfDatabase(error);
  }
}

export async function confirmEmail(sql: Sql, id: string): Promise<void> {
  await sql(
    `update auth.users set email_confirmed_at = coalesce(email_confirmed_at, now()),
       updated_at = now() where id = $1`,
    [id],
  );
  await sql(
    `update auth.identities set updated_at = now(),
       identity_data = identity_data || '{"email_verified": true}' where user_id = $1`,
    [id],
  );
}

/** Takes over the address that waited for its confirmation. */
export async function changeEmail(sql: Sql, id: string, email: string): Promise<void> {
  if (await accountByEmail(sql, email)) throw emailExists();
  await sql(
    `update auth.users set email = $2, email_change = null, updated_at = now() where id = $1`,
    [id, email],
  );
  await sql(
    `update auth.identities set updated_at = now(),
       identity_data = identity_data || jsonb_build_object('email', $2::text) where user_id = $1`,
    [id, email],
  );
}

/** A value of null removes its field, as on the hosted platform. */
export async function changeMetadata(
  sql: Sql,
  id: string,
  changes: Record<string, unknown>,
): Promise<void> {
  const [changed] = await sql<{ metadata: unknown }>(
    `update auth.users set updated_at = now(),
       raw_user_meta_data = (
         select coalesce(jsonb_object_agg(key, value), '{}')
         from jsonb_each(raw_user_meta_data || $2::jsonb) where value <> 'null')
     where id = $1 returning raw_user_meta_data as metadata`,
    [id, JSON.stringify(changes)],
  );
  // Small changes add up; the refusal undoes this one.
  metadataOf(changed?.metadata);
}
