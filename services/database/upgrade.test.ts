/*
 * Takes a database with rows in it from an early set of migrations to the full one. It starts from
 * an empty database in memory, not from `openMigrated`, which would have every file applied
 * already. Rows go in between the two steps and are read back afterwards under the role
 * `authenticated`.
 */
import { afterAll, expect, test } from 'vitest';
import { applyMigrations, readMigrations } from './migrations.ts';
import { openPostgres } from './snapshot.ts';

const postgres = await openPostgres({});
afterAll(() => postgres.close());

const rowsOf = async (text: string) => (await postgres.query(text)).rows;
const activeModules = () => rowsOf('select id from app_modules where is_active');

test('a database from when finance was the only module keeps its rows and gets the others', async () => {
  // Compared as text: a path that goes on after 20260103 is greater than the bound, so files of
  // that day are left out too.
  const early = readMigrations().filter(({ path }) => path < 'supabase/migrations/20260103');
  await applyMigrations(postgres, early);
  const id = crypto.randomUUID();
  await postgres.exec(`
    insert into auth.users (id, email, email_confirmed_at) values ('${id}', 'ana@example.org', now());
    insert into auth.sessions (id, user_id) values ('${id}', '${id}');
    insert into finance_accounts (id, user_id, name, type) values ('${id}', '${id}', 'Cash', 'wallet');
    insert into finance_transactions (user_id, account_id, amount, type, title, date)
    values ('${id}', '${id}', 3, 'expense', 'Tea', '2026-01-31');
    insert into app_user_fcm_tokens (user_id, token)
    select '${id}', repeat('a', place * 100) from generate_series(1, 100) place`);
  expect(await activeModules()).toEqual([{ id: 'finance' }]);

  await applyMigrations(postgres);
  const claims = JSON.stringify({ role: 'authenticated', sub: id, session_id: id });
  // Both settings last as long as the session, so they hold for all queries below.
  await postgres.exec(`set request.jwt.claims = '${claims}'; set role authenticated`);
  expect((await activeModules()).length).toBeGreaterThan(6);
  expect(
    await rowsOf(`select name, title, amount::int from finance_transactions
      join finance_accounts account on account.id = account_id`),
  ).toEqual([{ name: 'Cash', title: 'Tea', amount: 3 }]);
  // A hundred tokens went in, 100 to 10,000 characters long.
  expect(await rowsOf('select from app_user_fcm_tokens')).toHaveLength(20);
}, 60_000);
