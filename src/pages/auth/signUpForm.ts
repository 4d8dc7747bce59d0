/*
 * Checks a sign-up draft and creates the account from it. `isReady` is the quick check for the
 * button, `findFault` the full one that names what to correct, and `createAccount` sends the draft
 * and turns the answer into a fault or the next step. None of them keeps state or changes the
 * draft.
 */
import type { AuthError } from '@supabase/supabase-js';
import { validateUsername } from '@/core/auth/usernames';
import { db } from '@/core/data/database';
import type { Language, TextKey } from '@/core/texts';
import { isEmail } from './email';
import { mailLinkTo } from './mailLinks';

export interface SignUpDraft {
  name: string;
  username: string;
  email: string;
  password: string;
  confirmPassword: string;
  gender: 'male' | 'female' | 'prefer_not_to_say';
  acceptedTerms: boolean;
  acceptedPrivacy: boolean;
}

export const SHORTEST_PASSWORD = 6;
/**
 * The limit itself is allowed: 72 characters pass, 73 are refused.
 */
export const LONGEST_PASSWORD = 72;
const SHORTEST_USERNAME = 3;

/** Whether the button is enabled. Faults that this doesn't check are explained after sending. */
export const isReady = (draft: SignUpDraft) =>
  draft.name.trim() !== '' &&
  draft.username.length >= SHORTEST_USERNAME &&
  draft.email.trim() !== '' &&
  draft.password.length >= SHORTEST_PASSWORD &&
  draft.confirmPassword !== '' &&
  draft.acceptedTerms &&
  draft.acceptedPrivacy;

/** The first fault of the form, from top to bottom. */
export function findFault(draft: SignUpDraft, isUsernameTaken: boolean): TextKey | undefined {
  // The order of these checks is the order in which the user hears of faults, and only one is told
  // at a time.
  if (draft.name.trim() === '') return 'auth.signup.nameRequired';
  const { error } = validateUsername(draft.username);
  if (error) return error;
  if (isUsernameTaken) return 'auth.signup.usernameUnavailable';
  // Tested as typed, without trimming, so a leading space is a fault here although `isReady` lets
  // it through.
  if (!isEmail(draft.email)) return 'auth.signup.emailInvalid';
  if (draft.password.length < SHORTEST_PASSWORD) return 'auth.signup.passwordInvalid';
  if (draft.password.length > LONGEST_PASSWORD) return 'auth.refusals.longPassword';
  if (draft.confirmPassword !== draft.password) return 'auth.signup.passwordsDoNotMatch';
  if (!draft.acceptedTerms) return 'auth.signup.termsError';
  return draft.acceptedPrivacy ? undefined : 'auth.signup.privacyError';
}

/**
 * The optional `fault` in the second form lets a caller read `result.fault` straight away; when it
 * is undefined, `needsConfirmation` is there.
 */
type SignUpResult = { fault: TextKey } | { fault?: undefined; needsConfirmation: boolean };

/**
 * Expects a draft that `findFault` has passed: both consents are sent as given, whatever the draft
 * holds.
 */
export async function createAccount(draft: SignUpDraft, language: Language): Promise<SignUpResult> {
  // Taken once, so both consents carry the same moment.
  const now = new Date().toISOString();
  const { data, error } = await db.auth.signUp({
    email: draft.email,
    password: draft.password,
    options: {
      emailRedirectTo: mailLinkTo('/email-confirmed'),
      data: {
        name: draft.name,
        username: draft.username,
        gender: draft.gender,
        language,
        accepted_terms: true,
        accepted_privacy: true,
        accepted_terms_at: now,
        accepted_privacy_at: now,
      },
    },
  });
  if (error) return { fault: faultOf(error) };
  // How the service answers for an address that already has an account.
  if (data.user?.identities?.length === 0) return { fault: 'auth.signup.emailRegistered' };
  // An account without a session has to be confirmed by mail before anybody can sign in to it.
  return { needsConfirmation: data.session === null };
}

/**
 * The code is looked at first; the message is compared in lower case, so its capitals don't
 * matter.
 */
function faultOf({ code, message }: AuthError): TextKey {
  // Closed after this page had read the settings, or before they could be read.
  if (code === 'signup_disabled') return 'auth.signup.closed';
  return message.toLowerCase().includes('already registered')
    ? 'auth.signup.emailRegistered'
    : 'auth.signup.defaultError';
}
