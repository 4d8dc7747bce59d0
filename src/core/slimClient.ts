// Stands in the built page for the whole database client: the same `createClient`, with what the
// application uses of it. Live changes have a client of their own in `./realtime`.

import { PostgrestClient } from '@supabase/postgrest-js';
import type { SupabaseClientOptions } from '@supabase/supabase-js';
import { createAuthClient } from './lateAuth';
import { StorageClient } from './lateStorage';

export * from '@supabase/auth-js/dist/module/lib/errors';

export function createClient(
  address: string,
  key: string,
  { auth: settings }: SupabaseClientOptions<'public'>,
) {
  const addressOf = (service: string) => `${address.replace(/\/+$/, '')}/${service}/v1`;
  const auth = createAuthClient({
    ...settings,
    url: addressOf('auth'),
    headers: { Authorization: `Bearer ${key}`, apikey: key },
  });

  const fetchAsUser: typeof fetch = async (input, init) => {
    const { data } = await auth.getSession();
    const headers = new Headers(init?.headers);
    if (!headers.has('apikey')) headers.set('apikey', key);
    if (!headers.has('Authorization')) {
      headers.set('Authorization', `Bearer ${data.session?.access_token ?? key}`);
    }
    return fetch(input, { ...init, headers });
  };

  const tables = new PostgrestClient(addressOf('rest'), { fetch: fetchAsUser });
  return {
    auth,
    storage: new StorageClient(addressOf('storage'), {}, fetchAsUser),
    from: tables.from.bind(tables),
    rpc: tables.rpc.bind(tables),
  };
}
