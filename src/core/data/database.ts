import { PostgrestClient } from '@supabase/postgrest-js';
import type { Session, SupabaseClient } from '@supabase/supabase-js';
import { createAuthClient, hasExpired, isFresh } from '../auth/lazyAuth';
import { SESSION_KEY } from '../auth/session';
import { noteSessionRefusal } from '../auth/sessionRefusals';
import { config } from '../config';
import { readLocalJson } from '../device/localValues';
import { fetchAnswer, noConnection } from '../offline/fetchAnswer';
import { within } from '../within';
import type { Database } from './database.types';
import { LazyStorageClient } from './lazyStorage';
import { PAGE_HEADER, pageId } from './pageId';

/** Without a configured address the page's own origin serves the database. */
export const databaseUrl = config.databaseUrl || globalThis.location?.origin || 'http://localhost';

const READ_MS = 15_000;
/** Also for functions of the database, which may carry and change thousands of rows. */
const WRITE_MS = 90_000;
const SIGN_IN_MS = 30_000;
const RENEWAL_MS = 5000;

const key = config.publicKey;
const addressOf = (service: string) => `${databaseUrl}/${service}/v1`;

const auth = createAuthClient({
  url: addressOf('auth'),
  headers: { Authorization: `Bearer ${key}`, apikey: key },
  storageKey: SESSION_KEY,
  flowType: 'implicit',
  persistSession: true,
  autoRefreshToken: true,
  fetch: (input, init) => fetchAnswer(input, init, SIGN_IN_MS),
});

let tellMissingToken = () => {};

export function onMissingToken(listener: () => void) {
  tellMissingToken = listener;
}

const storedSession = () => readLocalJson(SESSION_KEY) as Session | undefined;

/**
 * Null for a visitor. Throws like a lost connection while a user's expired token can't be renewed: without a
 * token the request would be answered as a visitor's.
 */
export async function usableSession(): Promise<Session | null> {
  const stored = storedSession();
  const asking = auth.getSession();
  if (!stored || isFresh(stored)) return (await asking).data.session;
  const mustWait = hasExpired(stored) && globalThis.navigator?.onLine !== false;
  const renewed = (await within(mustWait ? RENEWAL_MS : 0, asking))?.data.session;
  if (renewed) return renewed;
  const left = storedSession();
  if (!left || !hasExpired(left)) return left ?? null;
  tellMissingToken();
  throw noConnection('the session could not be renewed');
}

const asUser =
  (send: typeof fetch): typeof fetch =>
  async (input, init) => {
    const token = (await usableSession())?.access_token;
    const headers = new Headers(init?.headers);
    if (!headers.has('apikey')) headers.set('apikey', key);
    headers.set(PAGE_HEADER, pageId);
    if (!headers.has('Authorization')) headers.set('Authorization', `Bearer ${token ?? key}`);
    const response = await send(input, { ...init, headers });
    void noteSessionRefusal(response, token);
    return response;
  };

/** Half a minute, and as long as a very slow line needs for the files: 25 bytes a millisecond. */
function uploadMs(body: BodyInit) {
  const parts = body instanceof FormData ? [...body.values()] : [body];
  return 30_000 + parts.reduce((sum, part) => sum + (part instanceof Blob ? part.size : 0), 0) / 25;
}

// Only uploads have a time limit: a download takes as long as the connection needs.
const fetchFile = asUser((input, init) =>
  init?.body ? fetchAnswer(input, init, uploadMs(init.body)) : fetch(input, init),
);
const fetchRows = asUser((input, init) =>
  fetchAnswer(input, init, /GET|HEAD/.test(init?.method ?? '') ? READ_MS : WRITE_MS),
);

const storage = new LazyStorageClient(addressOf('storage'), {}, fetchFile);
const tables = new PostgrestClient<Database>(addressOf('rest'), { fetch: fetchRows });

/**
 * The platform's client, assembled from its parts, because the full one adds 50 kB to the first load.
 * Realtime has its own client in `./realtime`. The offline layer wraps `from` at start-up.
 */
export const db = {
  auth,
  storage,
  from: tables.from.bind(tables),
  rpc: tables.rpc.bind(tables),
} as unknown as Pick<SupabaseClient<Database>, 'from' | 'rpc'> & {
  auth: typeof auth;
  storage: typeof storage;
};
