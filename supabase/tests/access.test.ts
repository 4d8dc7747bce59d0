import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { readTables } from './catalogue';
import { openTestDatabase } from './database';
import { rightsTo, settle } from './reach';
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
  await database.sql('create table public.forgotten (id int)');
  await database.sql(`select private.protect('public.later')`);
  const wrong = await database.sql(
    `select distinct relname, role from pg_class,
       unnest(array['select', 'insert', 'update', 'delete']) as action,
       unnest(array['service_role', 'anon', 'authenticated']) as role
     where relnamespace = 'public'::regnamespace and relkind = 'r'
       and (role = 'service_role' or relname in ('later', 'forgotten'))
       and has_table_privilege(role, oid, action) <> (role = 'service_role' and relname <> 'forgotten')`,
  );
  await database.sql('drop table public.later, public.forgotten');
  expect(wrong).toEqual([]);
});

test('every function of the API is granted to somebody', async () => {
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
  const views = await database.sql<{ name: string }>(
    `select relname as name from pg_class
     where relnamespace = 'public'::regnamespace and relkind in ('v', 'm')
       and not coalesce(reloptions, '{}') @> '{security_invoker=true}' order by relname`,
  );
  expect(views.map(({ name }) => name)).toEqual(openViews);
});

/** What each kind of caller may do with what isn't its own. Whatever isn't named is closed. */
const forVisitors = {
  app_announcements: 'read',
  app_modules: 'read',
  app_system_settings: 'read',
};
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

const [ana, eva, friend] = [
  await database.newUser(),
  await database.newUser(),
  await database.newUser(),
];
const { belongings, parts } = await settle(database, tables, ana, friend);
// A rule that asks whether there is a parent, and not whose, lets in whoever owns the same.
await settle(database, tables, eva, friend);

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
  const isNew = status === 1;
  beforeAll(async () => {
    if (!isNew) await enterState(database, [...belongings, ...parts], friend, status, flags);
  });

  test.each<Caller>([
    { who: 'a visitor', caller: null, allowed: forVisitors },
    { who: 'a user', caller: eva, allowed: forUsers },
    { who: 'a friend', caller: friend, allowed: { ...forUsers, ...toFriends } },
    { who: 'support', caller: eva, role: 'support', allowed: forSupport },
    { who: 'an administrator', caller: eva, role: 'admin', allowed: forAdministrators },
    ...(isNew ? twins : []),
  ])('of what belongs to others, $who reaches only this', async ({ caller, role, allowed }) => {
    await database.sql('insert into app_user_roles select $1, id from app_roles where name = $2', [
      eva,
      role,
    ]);
    const reached: Record<string, string> = {};
    for (const belonging of belongings) {
      if (!isNew && !dependsOnState(belonging.table)) continue;
      const rights = await rightsTo(database, belonging, caller);
      if (rights) reached[belonging.name] = rights;
    }
    await database.sql(
      'delete from app_user_roles using app_roles where id = role_id and name = $1',
      [role],
    );
    expect(reached).toEqual({ ...(caller && toUsers), ...allowed });
  });
});
