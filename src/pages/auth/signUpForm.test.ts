/*
 * Checks the sign-up form on two levels: whether the button is enabled, and which fault is named
 * first. It also checks how refusals of the service become text keys.
 */
import { AuthApiError } from '@supabase/supabase-js';
import { afterEach, expect, test, vi } from 'vitest';
import { db } from '@/core/data/database';
import { createAccount, findFault, isReady, type SignUpDraft } from './signUpForm';

/**
 * A draft without faults; each row below changes only what it is about.
 */
const whole: SignUpDraft = {
  name: 'Ana Ruiz',
  username: 'ana',
  email: 'ana@example.org',
  password: 'secret',
  confirmPassword: 'secret',
  gender: 'prefer_not_to_say',
  acceptedTerms: true,
  acceptedPrivacy: true,
};

afterEach(() => vi.unstubAllGlobals());

// Ready and faulty can go together. `Admin` is long enough for the button but reserved. The 73
// letters differ from the confirmation as well, yet the length is reported because it is checked
// first.
test.each<[Partial<SignUpDraft>, ready: boolean, fault: string | undefined]>([
  [{}, true, undefined],
  [{ name: '  ', email: '' }, false, 'auth.signup.nameRequired'],
  [{ username: 'an' }, false, 'user.username.short'],
  [{ username: 'Admin' }, true, 'user.username.reserved'],
  [{ email: ' ana@example.org' }, true, 'auth.signup.emailInvalid'],
  [{ email: 'ana@example' }, true, 'auth.signup.emailInvalid'],
  [{ password: 'short', confirmPassword: 'short' }, false, 'auth.signup.passwordInvalid'],
  [{ password: 'a'.repeat(73) }, true, 'auth.refusals.longPassword'],
  [{ confirmPassword: 'Secret' }, true, 'auth.signup.passwordsDoNotMatch'],
  [{ acceptedPrivacy: false }, false, 'auth.signup.privacyError'],
])('%j', (changes, ready, fault) => {
  const draft = { ...whole, ...changes };
  expect(isReady(draft)).toBe(ready);
  expect(findFault(draft, false)).toBe(fault);
});

// The closed registration is told by its code, the known address by its message, and everything
// else gets the default text.
test.each([
  ['User already registered', 'user_already_exists', 'emailRegistered'],
  ['Registration is closed.', 'signup_disabled', 'closed'],
  ['Database error saving new user', 'unexpected_failure', 'defaultError'],
])('the service says "%s"', async (message, code, fault) => {
  const error = new AuthApiError(message, 422, code);
  vi.spyOn(db.auth, 'signUp').mockResolvedValue({ data: { user: null, session: null }, error });
  vi.stubGlobal('location', { origin: 'https://corvelle.example' });
  expect(await createAccount(whole, 'es')).toEqual({ fault: `auth.signup.${fault}` });
});
