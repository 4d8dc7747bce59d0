import { readdirSync, readFileSync } from 'node:fs';
import { PGlite, type Transaction } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';
import type { Sql } from '../../services/types.ts';

export interface TestDatabase {
  /** With the platform's own rights, past row-level security. */
  sql: Sql;
  /**
   * As a signed-in user, or as a visitor (null); each statement is a request of its own. Unless
   * another is named, in the session that the user got at signing up. `amr` says how and when the
   * session was opened; by default with the password, just now.
   */
  as(userId: string | null, sessionId?: string, amr?: unknown): Sql;
  /** Gives `work` the same two, and undoes whatever it does. */
  rehearse<Result>(
    work: (database: Pick<TestDatabase, 'sql' | 'as'>) => Promise<Result>,
  ): Promise<Result>;
  /** Signs somebody up, with a confirmed address, and gives the new user's id. */
  newUser(email?: string, metadata?: Record<string, unknown>): Promise<string>;
  /** Opens one more session and gives its id. */
  signIn(userId: string): Promise<string>;
  close(): Promise<void>;
}

const root = new URL('../../', import.meta.url);
const read = (path: string) => readFileSync(new URL(path, root), 'utf8');

const addSession = 'insert into auth.sessions (id, user_id) values ($1, $2)';

export function migrationFiles(): string[] {
  return readdirSync(new URL('supabase/migrations/', root))
    .filter((name) => name.endsWith('.sql'))
    .sort()
    .map((name) => `supabase/migrations/${name}`);
}

export async function openTestDatabase(): Promise<TestDatabase> {
  const database = await PGlite.create({ extensions: { pgcrypto } });
  for (const file of ['services/database/platform.sql', ...migrationFiles()]) {
    await database.exec(read(file)).catch((error: Error) => {
      throw new Error(`${file}: ${error.message}`, { cause: error });
    });
  }

  const run = async <Row>(on: PGlite | Transaction, text: string, values?: unknown[]) =>
    (await on.query<Row>(text, values)).rows;
  const sql: Sql = (text, values) => run(database, text, values);
  const become = (
    on: Transaction,
    userId: string | null,
    sessionId = userId ?? undefined,
    amr: unknown = [{ method: 'password', timestamp: Math.floor(Date.now() / 1000) }],
  ) => {
    const role = userId ? 'authenticated' : 'anon';
    return on.query(
      `select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)`,
      [
        JSON.stringify({
          role,
          sub: userId ?? undefined,
          session_id: sessionId,
          amr,
        }),
        role,
      ],
    );
  };

  return {
    sql,
    as: (userId, sessionId, amr) => (text, values) =>
      database.transaction(async (transaction) => {
        await become(transaction, userId, sessionId, amr);
        return run(transaction, text, values);
      }),
    rehearse: (work) =>
      database.transaction(async (transaction) => {
        const result = await work({
          sql: (text, values) => run(transaction, text, values),
          as:
            (userId, sessionId) =>
            async <Row>(text: string, values?: unknown[]) => {
              await become(transaction, userId, sessionId);
              const rows = await run<Row>(transaction, text, values);
              await transaction.query('reset role');
              return rows;
            },
        });
        await transaction.rollback();
        return result;
      }),
    newUser: async (email = `${crypto.randomUUID()}@example.com`, metadata = {}) => {
      const [user] = await sql<{ id: string }>(
        `insert into auth.users (email, raw_user_meta_data, email_confirmed_at)
         values ($1, $2, now()) returning id`,
        [email, metadata],
      );
      if (!user) throw new Error('The user was not stored.');
      await sql(addSession, [user.id, user.id]);
      return user.id;
    },
    signIn: async (userId) => {
      const id = crypto.randomUUID();
      await sql(addSession, [id, userId]);
      return id;
    },
    close: () => database.close(),
  };
}
