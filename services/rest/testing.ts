/*
 * Gives tests a REST service over a newly opened database, without a server or a port. fetchAs
 * builds a request and calls the service directly, and the client from "as" uses fetchAs in place
 * of the network, so both take the same way.
 */
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { openDatabase } from '../database/index.ts';
import type { Claims, Database } from '../types.ts';
import { createRest } from './index.ts';

export interface TestRest {
  database: Database;
  /** The platform's client library, whose requests carry these claims. */
  as(claims: Claims): SupabaseClient;
  fetchAs(claims: Claims, path: string, init?: RequestInit): Promise<Response>;
}

const origin = 'http://rest.test';

export async function openTestRest(schema: string): Promise<TestRest> {
  const database = await openDatabase({});
  await database.asPlatform(async (sql) => {
    // Splits only at a semicolon before an empty line, so a function's body may contain semicolons
    // at the ends of its lines.
    for (const statement of schema.split(/;\n\n/)) await sql(statement);
  });
  const rest = createRest(database);

  async function fetchAs(claims: Claims, path: string, init?: RequestInit): Promise<Response> {
    const request = new Request(new URL(path, origin), init);
    const { pathname, searchParams: query } = new URL(request.url);
    // The client library puts /rest/v1 before its paths; the service expects them without it.
    return rest({ request, path: pathname.replace('/rest/v1', ''), query, claims });
  }

  return {
    database,
    fetchAs,
    as: (claims) =>
      createClient(origin, 'key', {
        auth: { persistSession: false, autoRefreshToken: false },
        global: { fetch: (input, init) => fetchAs(claims, String(input), init) },
        // Node 20 has no WebSocket of its own, and nothing here opens one.
        realtime: { transport: class {} as unknown as typeof WebSocket },
      }),
  };
}
