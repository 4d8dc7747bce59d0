/*
 * Goes through the tables, views and functions that signed-in users have rights to, and checks
 * that a session which has ended or still owes its code is turned away with the right hint. The
 * statements aren't written by hand but built from the database's catalogue, so a new table or
 * function is covered as soon as it exists. Exceptions are listed by name, and a result that
 * differs from its list in either direction fails. The same statements are used once more for a
 * suspended account.
 */
import { afterAll, describe, expect, test } from 'vitest';
import { readTables } from './catalogue';
import { openTestDatabase } from './database';

/** What the gates read before the code is entered. */
const readBeforeCode = [
  'app_announcements',
  'app_modules',
  'app_roles',
  'app_system_settings',
  'app_user_roles',
  'app_user_totp',
  'app_users',
];
/** The challenge itself, and what tells that it is owed. */
const calledBeforeCode = [
  'get_my_access',
  'is_device_trusted',
  'lock_my_session',
  'totp_session_verified',
  'verify_totp_challenge',
];

/**
 * The setup runs while the file loads and not in a hook, because describe.each needs the id of the
 * ended session when the tests are declared.
 */
const database = await openTestDatabase();
afterAll(() => database.close());
const tables = await readTables(database.sql);

// An owner, whom no other rule would hold back.
const user = await database.newUser();
await database.sql(`insert into app_user_roles select $1, id from app_roles where name = 'owner'`, [
  user,
]);
// Stored directly instead of through enable_totp, so the user's first session is left owing its
// code.
await database.sql(`insert into app_user_totp (user_id, secret, last_step) values ($1, '', 0)`, [
  user,
]);
/**
 * This session has had its code entered before it is deleted, so it should be told that it has
 * ended and not that a code is missing.
 */
const ended = await database.signIn(user);
await database.sql('insert into private.verified_sessions values ($1, $2)', [ended, user]);
await database.sql('delete from auth.sessions where id = $1', [ended]);

/**
 * The name is what a failing test reports; the text is the statement that gets run.
 */
type Use = { name: string; text: string };

/**
 * Selecting no columns needs a right to just one of them, so tables that are readable in part can
 * be tested the same way.
 */
const reads = await database.sql<Use>(
  `select oid::regclass::text as name, format('select from %s', oid::regclass) as text from pg_class
   where (relnamespace = 'public'::regnamespace or oid = 'storage.objects'::regclass)
     and relkind in ('r', 'p', 'v', 'm') and has_any_column_privilege('authenticated', oid, 'select')`,
);
const removals = await database.sql<Use>(
  `select relname as name, format('delete from %I', relname) as text from pg_class
   where relnamespace = 'public'::regnamespace and relkind in ('r', 'p')
     and has_table_privilege('authenticated', oid, 'delete')`,
);
/**
 * One updatable column is enough to try an update. A table without any yields no statement, since
 * no right to update is there to test.
 */
const changes = tables.flatMap(({ name, columns }): Use[] => {
  const column = columns.find(({ updatable }) => updatable)?.name;
  return column ? [{ name, text: `update ${name} set "${column}" = default` }] : [];
});
/**
 * Default values may well break a not-null rule. That error would have another code and count as a
 * miss, so the refusal has to come before the constraints.
 */
const additions = tables.flatMap(({ name, columns }): Use[] =>
  columns.some(({ insertable }) => insertable)
    ? [{ name, text: `insert into ${name} default values` }]
    : [],
);
/** Those that pass every policy; what a visitor may call needs no session. */
const calls = await database.sql<Use>(
  `select proname as name, format('select public.%I(%s)', proname, (
     select string_agg('null::' || type::regtype, ', ') from unnest(proargtypes::oid[]) type
   )) as text
   from pg_proc
   where pronamespace = 'public'::regnamespace and prosecdef and prorettype <> 'trigger'::regtype
     and has_function_privilege('authenticated', oid, 'execute')
     and not has_function_privilege('anon', oid, 'execute')`,
);

/**
 * Runs the statements one by one and returns the names of those that weren't refused as expected.
 */
async function notRefused(uses: Use[], caller: string, session: string, hint: string) {
  const names = [];
  for (const { name, text } of uses) {
    // Holds the rows when the statement succeeds. They have no code, so a success is counted as a
    // miss, just like an error of another kind.
    const error = await database
      .as(
        caller,
        session,
      )(text)
      .catch((error) => error);
    if (error.code !== 'PT401' || error.hint !== hint) names.push(name);
  }
  // One table can appear for its delete, update and insert, and overloaded functions share a name.
  // Sorting makes the result comparable with the alphabetical lists.
  return [...new Set(names)].sort();
}

describe.each([
  { who: 'an ended session', session: ended, hint: 'session_ended', read: [], called: [] },
  {
    who: 'a session that owes its code',
    session: user,
    hint: 'code_required',
    read: readBeforeCode,
    called: calledBeforeCode,
  },
])('$who is told that it is not signed in', ({ session, hint, read, called }) => {
  const missing = (uses: Use[]) => notRefused(uses, user, session, hint);

  test('by every table, view and bucket, empty ones too (private.protect)', async () => {
    // An exact comparison: a table that wrongly opens up fails the test, and so does a listed one
    // that becomes closed.
    expect(await missing(reads)).toEqual(read);
    expect(await missing([...removals, ...changes, ...additions])).toEqual([]);
  });

  test("by every function with definer's rights (private.protect_function)", async () => {
    // The calls pass a null of the right type for each argument, so the refusal must come before a
    // function looks at its input.
    expect(await missing(calls)).toEqual(called);
  });
});

test('before the code, staff read only their own account', async () => {
  // Another account has to exist, or seeing a single row would prove nothing about an owner who
  // could otherwise read them all.
  await database.newUser();
  expect(await database.as(user)('select id from app_users')).toEqual([{ id: user }]);
});

test('a suspended account’s writes are put off, not refused for good', async () => {
  const suspended = await database.newUser();
  await database.sql('update app_users set is_suspended = true where id = $1', [suspended]);
  const writes = [...removals, ...changes, ...additions];
  // Here the listed tables are those that answer with something other than this hint.
  expect(await notRefused(writes, suspended, suspended, 'account_suspended')).toEqual([
    // Only staff write to these, and to their own account and preferences all.
    'app_announcements',
    'app_audit_logs',
    'app_modules',
    'app_system_settings',
    'app_user_preferences',
    'app_user_roles',
    'app_users',
  ]);
});
