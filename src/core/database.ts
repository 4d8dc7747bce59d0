import { createClient } from '@supabase/supabase-js';
import { config } from './config';
import type { Database } from './database.types';
import { SESSION_KEY } from './session';

/** Without a configured address the page's own origin serves the database. */
export const databaseUrl = config.databaseUrl || globalThis.location?.origin || 'http://localhost';

/** Writes go through the offline layer, which wraps `from` at start-up. */
export const db = createClient<Database>(databaseUrl, config.publicKey, {
  auth: {
    storageKey: SESSION_KEY,
    flowType: 'implicit',
    persistSession: true,
    autoRefreshToken: true,
    detectSessionInUrl: true,
  },
});
