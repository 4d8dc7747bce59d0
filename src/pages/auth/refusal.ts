import { isNetworkError } from '@/core/offline';
import type { TextKey } from '@/core/texts';

const TEXTS: Record<string, TextKey> = {
  same_password: 'auth.refusals.samePassword',
  weak_password: 'auth.refusals.weakPassword',
  email_exists: 'auth.signup.emailRegistered',
  email_address_invalid: 'auth.signup.emailInvalid',
  validation_failed: 'auth.signup.emailInvalid',
  over_email_send_rate_limit: 'auth.refusals.tooOften',
  over_request_rate_limit: 'auth.refusals.tooOften',
};

/** The service words its refusals in English only, so they are told by their code. */
export const refusalText = (error: unknown): TextKey | undefined =>
  isNetworkError(error)
    ? 'auth.login.networkError'
    : TEXTS[(error as { code?: string } | undefined)?.code ?? ''];
