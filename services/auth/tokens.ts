/*
 * Signs claims into a header.body.signature token with HMAC-SHA256 and reads them back with the
 * same key.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const header = encode({ alg: 'HS256', typ: 'JWT' });

const signatureOf = (key: Buffer, text: string) => createHmac('sha256', key).update(text).digest();

export const nowInSeconds = () => Math.floor(Date.now() / 1000);

export function signToken(key: Buffer, claims: { exp: number; [claim: string]: unknown }): string {
  const text = `${header}.${encode(claims)}`;
  return `${text}.${signatureOf(key, text).toString('base64url')}`;
}

/** The claims of a token that this key signed; "expired" when its time is over. */
export function readToken(
  key: Buffer,
  token: string,
): Record<string, unknown> | 'expired' | undefined {
  const [head, body, signature, surplus] = token.split('.');
  // Only the exact header that signToken writes passes, so a token can't choose another algorithm.
  if (head !== header || !body || !signature || surplus !== undefined) return undefined;
  const given = Buffer.from(signature, 'base64url');
  const right = signatureOf(key, `${head}.${body}`);
  // timingSafeEqual throws on unequal lengths, so these are compared first. The body is parsed
  // only once its signature matches.
  if (given.length !== right.length || !timingSafeEqual(given, right)) return undefined;
  const claims = JSON.parse(Buffer.from(body, 'base64url').toString()) as Record<string, unknown>;
  // exp counts seconds, Date.now() milliseconds. A missing exp becomes NaN, the comparison is
  // false, and the token counts as expired.
  return Number(claims.exp) * 1000 > Date.now() ? claims : 'expired';
}
