/*
 * Signs a user in with an e-mail address or a user name and says which step the form should take
 * next. A user name is first turned into its address, since the service signs in by e-mail. Then
 * the identifier is remembered, the current account is saved, and the password is sent. Refusals
 * come back as text keys in the result.
 */
import { noteRememberedUser, saveCurrentAccount } from '@/core/auth/accounts';
import { literally, sanitizeUsername } from '@/core/auth/usernameRules';
import { db } from '@/core/data/database';
import { removeLocal, writeLocal } from '@/core/device/localValues';
import { isNetworkError } from '@/core/offline';
import type { TextKey } from '@/core/texts';
import { isSecondFactorNeeded } from '@/core/totp/secondFactor';
import { isEmail } from './email';

const SHORTEST_USERNAME = 3;

/** What is wrong with a typed e-mail address or user name, before anybody is asked. */
export function identifierFault(typed: string): TextKey | undefined {
  const identifier = typed.trim();
  if (!identifier) return 'auth.login.identifierRequired';
  // Length is measured after cleaning, so signs that a user name can't contain don't count towards
  // the three characters.
  const isShort = sanitizeUsername(identifier).length < SHORTEST_USERNAME;
  return !isEmail(identifier) && isShort ? 'auth.login.identifierInvalid' : undefined;
}

/** The e-mail address of an account; without an answer it throws the lost connection. */
async function findAddress(identifier: string): Promise<string | undefined> {
  if (isEmail(identifier)) return identifier;
  const username = sanitizeUsername(identifier);
  const answer = await db.rpc('get_email_by_username', { p_username: username });
  // Only a lost connection stops the search here. Any other error leaves `data` empty and leads on
  // to the table below.
  if (isNetworkError(answer.error)) throw answer.error;
  if (answer.data) return answer.data;
  // `ilike` ignores case, and `literally` keeps characters such as the underscore from acting as
  // wildcards.
  const { data } = await db
    .from('app_users')
    .select('email')
    .ilike('username', literally(username));
  // The address counts only when exactly one row matches; with two, it would be a guess whose
  // account is meant.
  return data?.length === 1 ? (data[0]?.email ?? undefined) : undefined;
}

/**
 * The order decides when several parts match: a message with both "rate limit" and "fetch" is told
 * as too many requests.
 */
export function explainRefusal(message = ''): TextKey {
  const words = message.toLowerCase();
  const says = (...parts: string[]) => parts.some((part) => words.includes(part));
  if (says('invalid login credentials')) return 'auth.login.invalidCredentials';
  if (says('too many requests', 'rate limit')) return 'auth.login.tooManyRequests';
  if (says('fetch', 'network')) return 'auth.login.networkError';
  return 'auth.login.defaultError';
}

/**
 * Keeps the text as typed, not the address found for it. Without consent an earlier one is removed
 * too.
 */
function keepIdentifier(typed: string, remember: boolean) {
  writeLocal('rememberMe', String(remember));
  if (remember) writeLocal('rememberedEmail', typed);
  else removeLocal('rememberedEmail');
}

export interface Credentials {
  identifier: string;
  password: string;
  remember: boolean;
}

export type SignIn =
  | { step: 'refused'; text: TextKey }
  | { step: 'unconfirmed'; email: string }
  | { step: 'code' }
  /** Nobody says whether a code is needed: the gate in front of the pages asks again. */
  | { step: 'gate' }
  | { step: 'enter' };

/**
 * The order matters: nothing is remembered until an address is known, and the account in use is
 * saved before the new sign-in takes its place.
 */
export async function signIn({ identifier, password, remember }: Credentials): Promise<SignIn> {
  let email: string | undefined;
  try {
    email = await findAddress(identifier.trim());
  } catch (error) {
    return { step: 'refused', text: explainRefusal((error as Error | null)?.message) };
  }
  if (!email) return { step: 'refused', text: 'auth.login.usernameNotFound' };

  keepIdentifier(identifier, remember);
  // Emptied first and filled again only after success, so a refused attempt leaves no remembered
  // user.
  noteRememberedUser('');
  // Of an account that is signed in already only the saved tokens lead back.
  await saveCurrentAccount();
  const { data, error } = await db.auth.signInWithPassword({ email, password });
  if (error) {
    return error.message.toLowerCase().includes('email not confirmed')
      ? { step: 'unconfirmed', email }
      : { step: 'refused', text: explainRefusal(error.message) };
  }
  noteRememberedUser(data.user.id);
  const [needsCode] = await Promise.all([
    isSecondFactorNeeded(),
    saveCurrentAccount({ userId: data.user.id, session: data.session }),
  ]);
  // Must come before the test below, where `undefined` would pass for "no code needed" and let the
  // user straight in.
  if (needsCode === undefined) return { step: 'gate' };
  return { step: needsCode ? 'code' : 'enter' };
}
