/*
 * Turns the bearer token of a request into a `Caller`, or refuses the request by throwing. The
 * account and the access level are fetched at the same time, then the account's standing is
 * checked before its rank.
 */
import { Refusal } from '../http/refusal.ts';
import { type Language, languageOf } from '../mailbox/layout.ts';
import { type DataClient, notSignedIn, type Platform } from './platform.ts';

/** Each may do what those before it may. Owners count as admins. */
const ranks = ['user', 'staff', 'admin'] as const;
export type Rank = (typeof ranks)[number];

export interface Caller {
  id: string;
  email: string;
  language: Language;
  /** With the caller's own token, so that row-level security holds. */
  data: DataClient;
}

export async function admit(platform: Platform, request: Request, needed: Rank): Promise<Caller> {
  const token = request.headers.get('authorization')?.match(/^bearer\s+([\w.-]+)$/i)?.[1];
  if (!token) throw notSignedIn();
  const data = platform.asUser(token);
  // Waiting for both to settle makes the error predictable: if both fail, the account's is thrown,
  // whichever came first.
  const [account, access] = await Promise.allSettled([
    platform.accountOf(token),
    data.call<Rank | 'unverified' | 'suspended'>('get_my_access'),
  ]);
  if (account.status === 'rejected') throw account.reason;
  if (access.status === 'rejected') throw access.reason;

  if (access.value === 'unverified') throw notSignedIn();
  if (access.value === 'suspended') {
    throw new Refusal(403, 'suspended', 'This account is suspended');
  }
  // Ranks compare by their place in the list: staff (1) is below admin (2). A value not in the
  // list gives -1 and is refused everywhere.
  if (ranks.indexOf(access.value) < ranks.indexOf(needed)) {
    throw new Refusal(403, 'forbidden', 'Your account may not do this');
  }
  const { id, email, user_metadata } = account.value;
  return { id, email, language: languageOf(user_metadata?.language), data };
}
