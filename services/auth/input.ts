/*
 * Turns untyped request fields into checked values, and refuses those that can't be used.
 */
import { Refusal } from '../http/refusal.ts';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Every access token carries the metadata, and must fit into a request's headers. */
const mostMetadataBytes = 4096;

/**
 * Anything but a plain object, a list included, counts as empty metadata and isn't refused.
 */
export function metadataOf(value: unknown): Record<string, unknown> {
  const metadata = isRecord(value) ? value : {};
  // Bytes, not characters: an "é" counts twice.
  if (Buffer.byteLength(JSON.stringify(metadata)) <= mostMetadataBytes) return metadata;
  throw new Refusal(400, 'validation_failed', 'The user metadata is too large');
}

export function emailOf(value: unknown): string {
  const email = textOf(value).trim().toLowerCase();
  if (email.length <= 254 && /^[^\s@<>,;:"()[\]\\]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email))
    return email;
  throw new Refusal(400, 'validation_failed', 'Unable to validate email address: invalid format');
}

/** Characters; the hosted platform takes no longer one either. */
const longestPassword = 72;

export function newPasswordOf(value: unknown): string {
  const password = textOf(value);
  // A value that isn't text has become an empty string and fails here too.
  if (password.length >= 6 && password.length <= longestPassword) return password;
  throw new Refusal(422, 'weak_password', 'Password should be 6 to 72 characters long.', {
    weak_password: { reasons: ['length'] },
  });
}
