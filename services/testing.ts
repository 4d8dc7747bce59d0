import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import WebSocket from 'ws';
import { confirmEmail, createAccount } from './auth/accounts.ts';
import { hashPassword } from './auth/passwords.ts';
import { openSession } from './auth/sessions.ts';
import { publicKey } from './http/gate.ts';
import { listMails, type Mail } from './mailbox/mails.ts';
import { type Services, type ServicesOptions, startServices } from './server.ts';

export interface TestUser {
  id: string;
  email: string;
  client: SupabaseClient;
}

export interface TestServices extends Services {
  /** A client of its own, signed out. */
  createClient(): SupabaseClient;
  /** A confirmed account, signed in on a client of its own; its password is `testPassword`. */
  createUser(name: string, metadata?: Record<string, unknown>): Promise<TestUser>;
  /** Newest first. */
  mails(): Promise<Mail[]>;
}

export const testPassword = 'correct horse';
let testHash: Promise<string> | undefined;

export function createTestClient(url: string): SupabaseClient {
  return createClient(url, publicKey, {
    // Clients that share a storage key print a warning.
    auth: { persistSession: false, autoRefreshToken: false, storageKey: crypto.randomUUID() },
    // Node 20 has no WebSocket of its own.
    realtime: { transport: WebSocket as unknown as typeof globalThis.WebSocket },
  });
}

/** The whole server, in memory, with a database of its own. */
export async function startTestServices(options: ServicesOptions = {}): Promise<TestServices> {
  const services = await startServices(options);
  const { url, database, secrets } = services;
  const clients: SupabaseClient[] = [];

  function newClient(): SupabaseClient {
    const client = createTestClient(url);
    clients.push(client);
    return client;
  }

  return {
    ...services,
    createClient: newClient,
    mails: () => listMails(database),
    async createUser(name, metadata = {}) {
      testHash ??= hashPassword(testPassword);
      const hash = await testHash;
      const email = `${name}@example.org`;
      const session = await database.asPlatform(async (sql) => {
        const { id } = await createAccount(sql, email, hash, { name, username: name, ...metadata });
        await confirmEmail(sql, id);
        return openSession(sql, secrets.sessions, id);
      });
      const client = newClient();
      const { error } = await client.auth.setSession(session);
      if (error) throw error;
      return { id: session.user.id, email, client };
    },
    async stop() {
      await Promise.all(clients.map((client) => client.removeAllChannels()));
      await services.stop();
    },
  };
}
