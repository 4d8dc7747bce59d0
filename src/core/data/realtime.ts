import { RealtimeClient } from '@supabase/realtime-js';
import { config } from '../config';
import { databaseUrl, db } from './database';

const address = new URL('/realtime/v1', databaseUrl);
address.protocol = address.protocol.replace('http', 'ws');

/**
 * The client for live changes, in a file of its own so that the first screen needn't load it. Use it through
 * `openFeed` or `acquirePresenceChannel`.
 */
export const realtime = new RealtimeClient(address.href, {
  params: { apikey: config.publicKey },
  accessToken: async () =>
    (await db.auth.getSession()).data.session?.access_token ?? config.publicKey,
});

db.auth.onAuthStateChange((event) => {
  if (event !== 'INITIAL_SESSION') void realtime.setAuth();
});
