import { readToken, signToken } from '../auth/tokens.ts';
import type { Claims } from '../types.ts';
import { Refusal } from './refusal.ts';

export const publicKey = 'corvelle-local';

export const visitor: Claims = { role: 'anon' };

export function checkKey(key: string | null): void {
  if (!key) throw new Refusal(401, 'no_api_key', 'No API key found in request');
  if (key !== publicKey) throw new Refusal(401, 'invalid_api_key', 'Invalid API key');
}

/** Passes every row rule. It lasts as long as the secret it is made from. */
export const serviceKeyOf = (key: Buffer) =>
  signToken(key, { role: 'service_role', exp: Number.MAX_SAFE_INTEGER });

export function isServiceKey(key: Buffer, given: string | null): boolean {
  const claims = readToken(key, given ?? '');
  return typeof claims === 'object' && claims.role === 'service_role';
}

/** Who a token speaks for; clients without a session send the public key in its place. */
export function claimsOf(key: Buffer, token: string | undefined): Claims {
  if (!token || token === publicKey) return visitor;
  const claims = readToken(key, token);
  if (claims === 'expired') throw new Refusal(401, 'PGRST303', 'JWT expired');
  if (!claims) throw new Refusal(401, 'PGRST301', 'Invalid JWT: the token was not signed here');
  return claims as Claims;
}

export const bearerOf = (headers: Headers): string | undefined =>
  headers.get('authorization')?.match(/^bearer\s+(\S+)$/i)?.[1];
