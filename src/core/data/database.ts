import { PostgrestClient } from '@supabase/postgrest-js';
import type { SupabaseClient } from '@supabase/supabase-js';
import { createAuthClient } from '../auth/lazyAuth';
import { SESSION_KEY } from '../auth/session';
import { noteSessionRefusal } from '../auth/sessionRefusals';
import { config } from '../config';
import type { Database } from './database.types';
import { LazyStorageClient } from './lazyStorage';

/** Without a configured address the page's own origin serves the database. */
export const databaseUrl = config.databaseUrl || globalThis.location?.origin || 'http://localhost';

const key = config.publicKey;
const addressOf = (service: string) => `${databaseUrl.replace(/\/+$/, '')}/${service}/v1`;

const auth = createAuthClient({
  url: addressOf('auth'),
  headers: { Authorization: `Bearer ${key}`, apikey: key },
  storageKey: SESSION_KEY,
  flowType: 'implicit',
  persistSession: true,
  autoRefreshToken: true,
  detectSessionInUrl: true,
});

const fetchAsUser: typeof fetch = async (input, init) => {
  const { data } = await auth.getSession();
  const headers = new Headers(init?.headers);
  if (!headers.has('apikey')) headers.set('apikey', key);
  if (!headers.has('Authorization')) {
    headers.set('Authorization', `Bearer ${data.session?.access_token ?? key}`);
  }
  const response = await fetch(input, { ...init, headers });
  void noteSessionRefusal(response, data.session?.access_token);
  return response;
};

const storage = new LazyStorageClient(addressOf('storage'), {}, fetchAsUser);
const tables = new PostgrestClient<Database>(addressOf('rest'), { fetch: fetchAsUser });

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
