import { Refusal } from '../http/refusal.ts';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const recordOf = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});

export function emailOf(value: unknown): string {
  const email = textOf(value).trim().toLowerCase();
  if (email.length <= 254 && /^[^\s@<>,;:"()[\]\\]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email))
    return email;
  throw new Refusal(400, 'validation_failed', 'Unable to validate email address: invalid format');
}

export function newPasswordOf(value: unknown): string {
  const password = textOf(value);
  if (password.length >= 6) return password;
  throw new Refusal(422, 'weak_password', 'Password should be at least 6 characters.', {
    weak_password: { reasons: ['length'] },
  });
}
