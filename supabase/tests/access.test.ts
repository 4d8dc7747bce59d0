/*
 * Opens a test database, fills it with rows of one user, and tries what other callers can do with
 * them. The first tests ask PostgreSQL's catalogue about rules for all tables, functions and
 * views; the later ones go through the rows that `settle` gives. The expected rights are compared
 * for equality, so a right too many fails a test just as a missing one does. The rows are shared,
 * and the last block moves them from state to state without going back, so its order counts.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { readTables } from './catalogue';
import { openTestDatabase } from './database';
import { functionsReaching } from './functions';
import { type Belonging, rightsTo, settle } from './reach';
import { dependsOnState, enterState } from './states';

/** Views that read past the rules of their tables, on purpose. */
const openViews = [
  'app_user_cards', // names and pictures, by which users find each other
];

const database = await openTestDatabase();
afterAll(() => database.close());
const tables = await readTables(database.sql);

test('every table has row-level security', () => {
  expect(tables.filter(({ secured }) => !secured).map(({ name }) => name)).toEqual([]);
});

test('the server may use every table, a later one too, and others only what they are granted', async () => {
  await database.sql('create table public.later (id int)');
  // The counterpart of `later`: it never goes through `private.protect`, so nobody at all may have
  // rights to it, not even `service_role`.
  await database.sql('create table public.forgotten (id int)');
  await database.sql(`select private.protect('public.later')`);
  // Gives a row wherever the actual right differs from the expected one. For `later`,
  // `service_role` must have all four rights and the other two roles none; for the remaining
  // tables only `service_role` is looked at.
  const wrong = await database.sql(
    `select distinct relname, role from pg_class,
       unnest(array['select', 'insert', 'update', 'delete']) as action,
       unnest(array['service_role', 'anon', 'authenticated']) as role
     where relnamespace = 'public'::regnamespace and relkind = 'r'
       and (role = 'service_role' or relname in ('later', 'forgotten'))
       and has_table_privilege(role, oid, action) <> (role = 'service_role' and relname <> 'forgotten')`,
  );
  // Dropped before the comparison, so that a failure doesn't leave the two tables to the tests
  // that follow.
  await database.sql('drop table public.later, public.forgotten');
  expect(wrong).toEqual([]);
});

test('every function of the API is granted to somebody', async () => {
  // Trigger functions are left out, because they run through their triggers and nobody calls them
  // directly.
  const forgotten = await database.sql(
    `select proname from pg_proc
     where pronamespace = 'public'::regnamespace and prorettype <> 'trigger'::regtype
       and not exists (
         select from unnest(array['service_role', 'anon', 'authenticated']) as role
         where has_function_privilege(role, oid, 'execute'))`,
  );
  expect(forgotten).toEqual([]);
});

test("every view keeps to its reader's rights", async () => {
  // Without `security_invoker` a view reads its tables with the rights of its owner. The
  // `coalesce` matters: a view without options has null there, the whole condition would become
  // null, and the view would slip through unlisted.
  const views = await database.sql<{ name: string }>(
    `select relname as name from pg_class
     where relnamespace = 'public'::regnamespace and relkind in ('v', 'm')
       and not coalesce(reloptions, '{}') @> '{security_invoker=true}' order by relname`,
  );
  expect(views.map(({ name }) => name)).toEqual(openViews);
});

test('files are open to everybody in these buckets only', async () => {
  const open = await database.sql('select id from storage.buckets where public order by id');
  expect(open.map(({ id }) => id)).toEqual(['avatars', 'public-recipe-images']);
});

test('the live feed, which tells everybody the key of a deleted row, tells no more than an id', async () => {
  // Looks for published tables with a column in the primary key that isn't a uuid, and so could
  // carry meaning. Tables that `anon` may read are left out, since their keys are no secret.
  const telling = await database.sql(
    `select tablename, attname
     from pg_publication_tables join pg_class on oid = format('%I.%I', schemaname, tablename)::regclass
     join pg_index on indrelid = pg_class.oid and indisprimary
     join pg_attribute on attrelid = pg_class.oid and attnum = any (indkey)
     where atttypid <> 'uuid'::regtype and not has_table_privilege('anon', pg_class.oid, 'select')`,
  );
  expect(telling).toEqual([]);
});

/** What each kind of caller may do with what isn't its own. Whatever isn't named is closed. */
const forVisitors = {
  app_announcements: 'read',
  app_modules: 'read',
  app_system_settings: 'read',
};
/**
 * Each list starts from a smaller one, and a later entry replaces the inherited one: `app_modules`
 * is 'read' here and becomes 'read, change' for administrators. A right added to `forVisitors` is
 * thus expected of every other caller too, unless overwritten.
 */
const forUsers = {
  ...forVisitors,
  app_changelog_translations: 'read',
  app_changelogs: 'read',
  app_roles: 'read',
};
const forSupport = {
  ...forUsers,
  app_user_roles: 'read',
  app_users: 'read, change',
  support_chats: 'read, change',
  support_messages: 'read, add',
};
const forAdministrators = {
  ...forSupport,
  app_announcements: 'read, change, remove, add',
  app_audit_logs: 'read',
  app_changelog_translations: 'read, change, remove, add',
  app_changelogs: 'read, change, remove, add',
  app_legal_documents: 'read',
  app_modules: 'read, change',
  app_system_settings: 'read, change, add',
  app_user_roles: 'read, remove, add',
  recipe_publication_ingredients: 'read',
  recipe_publication_notes: 'read',
  recipe_publication_steps: 'read',
  recipe_publication_tags: 'read',
  recipe_publications: 'read',
};

/** What else users may do while a publication is approved. */
const published = {
  recipe_publication_ingredients: 'read',
  recipe_publication_likes: 'add',
  recipe_publication_reports: 'add',
  recipe_publication_steps: 'read',
  recipe_publication_tags: 'read',
  recipe_publications: 'read',
};
/** What else a friend may do while the two have invited each other, and after the answers. */
const invited = { app_collaboration_invites: 'read, add', app_users: 'read' };
const answered = { app_collaboration_invites: 'read' };

/**
 * Made at the top level and not in a `beforeAll`, because `test.each` and `twins` need Eva's id
 * while the tests are still being collected.
 */
const [ana, eva, friend] = [
  await database.newUser(undefined, { name: 'Ana Ruiz', username: 'ana_ruiz' }),
  await database.newUser(),
  await database.newUser(),
];
const { belongings, parts } = await settle(database, tables, ana, friend);
// A rule that asks whether there is a parent, and not whose, lets in whoever owns the same.
const { belongings: evas } = await settle(database, tables, eva, friend);

/**
 * Tries the rows one after the other and leaves out those without any right, so a table that is
 * missing from an expected list counts as closed.
 */
async function reach(caller: string | null, owned: Belonging[]): Promise<Record<string, string>> {
  const reached: Record<string, string> = {};
  for (const belonging of owned) {
    const rights = await rightsTo(database, belonging, caller);
    if (rights) reached[belonging.name] = rights;
  }
  return reached;
}

test('of what a friend does with shared things, their owner reaches only this', async () => {
  expect(await reach(ana, parts)).toEqual({
    app_collaboration_invites: 'read, add',
    app_project_members: 'read',
  });
});

test('a suspended account reaches only this of its own', async () => {
  const suspended = await database.newUser();
  await database.sql('update app_users set is_suspended = true where id = $1', [suspended]);
  const own = await settle(database, tables, suspended, friend);
  // The names of stored files are taken from what `settle` made, so a further bucket needs no
  // change here: each of the account's files may be read and removed, but not changed.
  const files = own.belongings.flatMap(({ name, table }) =>
    table.name === 'storage.objects' ? [[name, 'read, remove']] : [],
  );
  expect(await reach(suspended, own.belongings)).toEqual({
    ...Object.fromEntries(files),
    ...forVisitors,
    // What the gates read, and the preferences: a client that finds none starts a new document.
    app_roles: 'read',
    app_user_preferences: 'read, change, remove, add',
    app_user_roles: 'read',
    app_user_totp: 'read',
    app_users: 'read',
  });
});

test.each([
  ['a user', eva],
  ['a visitor', null],
])('no function gives %s what belongs to others, or changes it', async (_, caller) => {
  // Signing in with a name needs its address.
  const open = ['get_email_by_username'];
  expect(await functionsReaching(database, belongings, evas, caller)).toEqual(open);
});

interface Caller {
  who: string;
  caller: string | null;
  role?: string;
  allowed: Record<string, string>;
}
// Their rights are those of others, so they are tried in the first state only.
const twins: Caller[] = [
  { who: 'a beta tester', caller: eva, role: 'beta_tester', allowed: forUsers },
  { who: 'an owner', caller: eva, role: 'owner', allowed: forAdministrators },
];

// Rules can open a row later. By status, publications are pending, approved, rejected and removed, and
// invitations pending, accepted, rejected and pending again.
describe.each([
  { status: 1, flags: false, toUsers: {}, toFriends: invited },
  { status: 2, flags: true, toUsers: published, toFriends: answered },
  { status: 2, flags: false, toUsers: published, toFriends: answered },
  { status: 3, flags: true, toUsers: {}, toFriends: answered },
  { status: 4, flags: false, toUsers: {}, toFriends: invited },
])('with status $status and flags $flags', ({ status, flags, toUsers, toFriends }) => {
  // With status 1 the rows are still as `settle` left them, so only the later blocks have to
  // change them.
  const isNew = status === 1;
  // Has to be a hook: run directly in the block, the change would happen during collection, before
  // the first test.
  beforeAll(async () => {
    if (!isNew) await enterState(database, [...belongings, ...parts], eva, status, flags);
  });

  test.each<Caller>([
    { who: 'a visitor', caller: null, allowed: forVisitors },
    { who: 'a user', caller: eva, allowed: forUsers },
    { who: 'a friend', caller: friend, allowed: { ...forUsers, ...toFriends } },
    { who: 'support', caller: eva, role: 'support', allowed: forSupport },
    { who: 'an administrator', caller: eva, role: 'admin', allowed: forAdministrators },
    ...(isNew ? twins : []),
  ])('of what belongs to others, $who reaches only this', async ({ caller, role, allowed }) => {
    // Eva gets the role for this one test. For callers without a role no name matches, and the
    // statement inserts nothing.
    await database.sql('insert into app_user_roles select $1, id from app_roles where name = $2', [
      eva,
      role,
    ]);
    // After the first state only tables that depend on it are tried again, to save time. The
    // expected list isn't shortened with them, so `dependsOnState` has to accept every table named
    // there.
    const reached = await reach(
      caller,
      belongings.filter(({ table }) => isNew || dependsOnState(table)),
    );
    // Taken back before the comparison, because a failed one would end the test and leave Eva with
    // the role in the next. It takes the role from everybody who has it, not from Eva alone.
    await database.sql(
      'delete from app_user_roles using app_roles where id = role_id and name = $1',
      [role],
    );
    // For a visitor `caller` is null, and spreading null adds nothing, so approved publications
    // stay closed to them. A user with status 2 is expected to have the entries of `forUsers` and
    // those of `published`. Where both name a table, `allowed` wins.
    expect(reached).toEqual({ ...(caller && toUsers), ...allowed });
  });
});
