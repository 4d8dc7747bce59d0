/*
 * Checks the rules that the migrations put into the database, by sending SQL as the platform, as a
 * signed-in user or as a visitor and looking at the rows or the error that comes back. One
 * database is opened before the tests and shared by them, and nothing is rolled back in between.
 * So most tests make users of their own, settings are deleted again after use, and a few counts
 * depend on what earlier tests wrote. Setup and inspection go through `database.sql`, past
 * row-level security, while the behaviour under test goes through `database.as`.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { openTestDatabase, type TestDatabase } from './database';

let database: TestDatabase;
// Applies the platform script and then the migrations in the order of their names, so a migration
// that fails stops the whole file here, with its name in the message.
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.close());

/**
 * 42501 is PostgreSQL's code for insufficient privilege. It comes both from a missing grant and
 * from a new row that a row-level policy rejects, so tests with this object don't tell the two
 * apart.
 */
const refused = { code: '42501' };
/**
 * Finds the role by name, so no test has to know ids. A misspelt name selects no row and inserts
 * nothing, without an error.
 */
const grantRole = `insert into app_user_roles (user_id, role_id)
  select $1, id from app_roles where name = $2`;

/**
 * Grants the role with the platform's rights, so that setting up doesn't depend on the granting
 * rules tested below. 'nobody' stands for an account without a role and skips the grant.
 */
async function newStaff(role: string): Promise<string> {
  const user = await database.newUser();
  if (role !== 'nobody') await database.sql(grantRole, [user, role]);
  return user;
}

/**
 * Reads past row-level security, so it shows what is really stored even when the acting user could
 * not see the row. It gives undefined if the account doesn't exist.
 */
const storedAccount = async (id: string) =>
  (await database.sql('select * from app_users where id = $1', [id]))[0];

describe('signing up', () => {
  test('makes the account, with the terms that were just accepted', async () => {
    // The value is a JSON string that itself contains JSON: once unwrapped, it reads {"version":
    // 4}. The 4 expected below shows that signing up unwraps it.
    await database.sql(
      `insert into app_system_settings values ('legal_docs', '"{\\"version\\": 4}"')`,
    );
    const user = await database.newUser('nora@example.com', {
      name: 'Nora',
      username: 'Nora_1',
      accepted_terms: true,
    });
    expect(await storedAccount(user)).toMatchObject({
      email: 'nora@example.com',
      full_name: 'Nora',
      username: 'Nora_1',
      accepted_terms_version: 4,
      is_suspended: false,
    });
    // Differs from Nora_1 in case alone. The address is a fresh random one, so the user name must
    // be what is refused.
    await expect(database.newUser(undefined, { username: 'nora_1' })).rejects.toThrow('username');
    // The setting still says version 4, but this sign-up carries no accepted_terms, so 0 is stored
    // instead.
    expect(await storedAccount(await database.newUser())).toMatchObject({
      accepted_terms_version: 0,
    });
    // The table is shared with the later tests, which expect to start without settings.
    await database.sql('delete from app_system_settings');
  });

  test('is refused while registration is closed', async () => {
    // The value is the JSON string "false", not the boolean, and must still count as closed.
    await database.sql(
      `insert into app_system_settings values ('registration_enabled', '"false"')`,
    );
    await expect(database.newUser()).rejects.toThrow('Registration is closed');
    // Without this, each later `newUser` in the file would be refused.
    await database.sql('delete from app_system_settings');
  });
});

test('a name is free for its own holder in any spelling, and taken for others', async () => {
  const ana = await database.newUser('ana@example.com', { username: 'ana_m' });
  const isFree = 'select check_username_availability($1) as free';
  // The same spelling is asked about twice: free for Ana, who holds ana_m, and taken for a
  // visitor. The case of the letters makes no difference.
  expect(await database.as(ana)(isFree, ['Ana_M'])).toEqual([{ free: true }]);
  expect(await database.as(null)(isFree, ['Ana_M'])).toEqual([{ free: false }]);
  // An underscore is a wildcard in LIKE. If the stored ana_m were used as a pattern, it would
  // match anaxm and this name would wrongly count as taken.
  expect(await database.as(null)(isFree, ['anaxm'])).toEqual([{ free: true }]);
});

test('visitors ask for few addresses by user name', async () => {
  await database.newUser('eva@example.com', { username: 'eva' });
  // Sends no address header, so these requests count as coming from one and the same visitor. The
  // capitals find the user name eva.
  const ask = () => database.as(null)(`select get_email_by_username('EVA') as email`);
  expect(await ask()).toEqual([{ email: 'eva@example.com' }]);
  // With the first question this makes 31, one more than the 30 that get an answer, so the next
  // must come back empty. The refusal is a null, not an error.
  for (let count = 0; count < 30; count++) await ask();
  expect(await ask()).toEqual([{ email: null }]);
});

test('an IPv6 network asks as one visitor, IPv4 addresses each for itself', async () => {
  await database.newUser('luz@example.com', { username: 'luz' });
  // Puts the address into the request headers, where the function looks for it. The call in the
  // FROM clause runs before the select list, and `true` limits the setting to this transaction, so
  // the next request starts without it.
  const askFrom = async (address: string) => {
    const [answer] = await database.as(null)(
      `select get_email_by_username('luz') as email from set_config('request.headers', $1, true)`,
      [JSON.stringify({ 'x-real-ip': address })],
    );
    return answer?.email;
  };
  const known = 'luz@example.com';
  // Thirty hosts of one IPv6 network use up that network's share. The thirty mapped IPv4 addresses
  // have equal first halves too, so they would also be one network if they were treated as IPv6.
  for (let host = 1; host <= 30; host++) {
    expect(await askFrom(`2001:db8:0:1::${host}`)).toBe(known);
    expect(await askFrom(`::ffff:192.0.2.${host}`)).toBe(known);
  }
  // Written out, this is 2001:db8:0:1:a:b:c:d. Its first four groups are those of the loop, so it
  // is the 31st question from that network.
  expect(await askFrom('2001:db8::1:a:b:c:d')).toBeNull();
  // A neighbouring network, a 31st mapped address and a plain IPv4 address each have questions
  // left. The last was asked for once before, in its mapped form.
  for (const address of ['2001:db8:0:2::1', '::ffff:192.0.2.31', '192.0.2.1']) {
    expect(await askFrom(address)).toBe(known);
  }
});

describe('suspension', () => {
  const suspend = 'update app_users set is_suspended = $2 where id = $1';

  // Support may suspend ordinary users but not an admin; admins reach their own rank but not an
  // owner; owners reach each other.
  test.each([
    { actor: 'nobody', target: 'nobody', allowed: false },
    { actor: 'support', target: 'nobody', allowed: true },
    { actor: 'support', target: 'admin', allowed: false },
    { actor: 'admin', target: 'admin', allowed: true },
    { actor: 'admin', target: 'owner', allowed: false },
    { actor: 'owner', target: 'owner', allowed: true },
  ])('of $target by $actor: $allowed', async ({ actor, target, allowed }) => {
    const [staff, user] = [await newStaff(actor), await newStaff(target)];
    // A forbidden update can fail in two ways: with an error, or by matching no row because a
    // policy hides it. The catch accepts just the refusal code, and the stored flag read
    // afterwards decides in both cases.
    await database
      .as(staff)(suspend, [user, true])
      .catch((error) => {
        expect(error).toMatchObject(refused);
      });
    expect(await storedAccount(user)).toMatchObject({ is_suspended: allowed });
  });

  test('closes the data, ends staff rights, and is not lifted by its owner', async () => {
    const admin = await newStaff('admin');
    // Nothing is sent yet. Each later call is a transaction of its own in the same session, so the
    // one function shows the rights before and after the suspension.
    const asAdmin = database.as(admin);
    // This row stays in the database, and the count of recipes in the console tests includes it.
    await asAdmin(`insert into recipes (user_id, title) values ($1, 'Soup')`, [admin]);
    await database.sql(suspend, [admin, true]);

    // Whether this raises an error or just changes nothing is left open; the next check shows that
    // the suspension still stands.
    await asAdmin(suspend, [admin, false]).catch(() => {});
    expect(await storedAccount(admin)).toMatchObject({ is_suspended: true });
    // The account still sees its own row, so a client can learn of the suspension. The single
    // result also shows that an admin's view of other accounts is gone.
    expect(await asAdmin('select is_suspended from app_users')).toEqual([{ is_suspended: true }]);
    expect(await asAdmin('select title from recipes')).toEqual([]);
    // PostgREST turns a code of the form PTxyz into the HTTP status xyz, so a client gets 401
    // here.
    await expect(
      asAdmin(`insert into recipes (user_id, title) values ($1, 'Stew')`, [admin]),
    ).rejects.toMatchObject({ code: 'PT401' });
    // Rows hidden by a policy make an update match nothing instead of failing, which is why an
    // empty result is expected, not an error.
    expect(await asAdmin('update app_modules set is_active = true returning id')).toEqual([]);
  });
});

test.each([
  { actor: 'nobody', role: 'beta_tester', allowed: false },
  { actor: 'support', role: 'admin', allowed: false },
  { actor: 'admin', role: 'admin', allowed: true },
  { actor: 'admin', role: 'owner', allowed: false },
  { actor: 'owner', role: 'owner', allowed: true },
])('$actor takes and withdraws the role $role: $allowed', async ({ actor, role, allowed }) => {
  // The holder has the role from the start, so withdrawing is tested apart from the grant to a
  // third account.
  const [staff, holder] = [await newStaff(actor), await newStaff(role)];
  const user = await database.newUser();
  const grant = database.as(staff)(grantRole, [user, role]);
  // A forbidden insert raises an error, whereas the forbidden delete below silently skips the row.
  // That is why the first is checked by its code and the second by counting what is left.
  if (allowed) await grant;
  else await expect(grant).rejects.toMatchObject(refused);

  await database.as(staff)('delete from app_user_roles where user_id = $1', [holder]);
  // A select without columns still returns one empty object per row, which is enough for counting.
  const left = await database.sql('select from app_user_roles where user_id = $1', [holder]);
  expect(left).toHaveLength(allowed ? 0 : 1);
});

test('users know of each other the card alone, and staff changes no more than its part', async () => {
  const [ana, eva, support] = [
    await database.newUser(),
    await database.newUser('secret@example.com', { name: 'Eva' }),
    await newStaff('support'),
  ];
  const byId = (columns: string, table: string) => `select ${columns} from ${table} where id = $1`;
  // Ana gets no row instead of an error, so the answer doesn't tell her whether the account
  // exists.
  expect(await database.as(ana)(byId('email', 'app_users'), [eva])).toEqual([]);
  // Selects with * and compares exactly, so a column added to the cards fails here until somebody
  // decides that users may see it.
  expect(await database.as(ana)(byId('*', 'app_user_cards'), [eva])).toEqual([
    { id: eva, full_name: 'Eva', username: null, avatar_url: null },
  ]);
  await expect(database.as(null)('select from app_user_cards')).rejects.toMatchObject(refused);
  // Support may change a full name, as the tests of the console show, but not a user name.
  await expect(
    database.as(support)(`update app_users set username = 'taken' where id = $1`, [eva]),
  ).rejects.toMatchObject(refused);
  // Not even the holder writes the address directly in this table.
  await expect(
    database.as(eva)(`update app_users set email = 'other@example.com'`),
  ).rejects.toMatchObject(refused);
});

test('anybody counts a download; other entries name their author and need the right', async () => {
  const user = await database.newUser();
  const count = 'insert into app_audit_logs (action, details) values ($1, $2)';
  // The same three inserts run for a visitor and for a user, which leaves two download entries
  // behind.
  for (const sql of [database.as(null), database.as(user)]) {
    await sql(count, ['download_click', { platform: 'android', timestamp: 'now' }]);
    await expect(sql(count, ['suspend_user', {}])).rejects.toMatchObject(refused);
    // The details are checked as well: this platform is not accepted and the timestamp is missing.
    await expect(sql(count, ['download_click', { platform: 'x' }])).rejects.toMatchObject(refused);
  }
  const log = 'select log_audit_action($1)';
  // Signed-in users may log their login through the function, while an action of staff needs the
  // matching right.
  await database.as(user)(log, ['user_login']);
  await expect(database.as(user)(log, ['suspend_user'])).rejects.toMatchObject(refused);
  // The user has just written an entry and still can't read it back.
  expect(await database.as(user)('select from app_audit_logs')).toEqual([]);
  const read = `select from app_audit_logs where action in ('download_click', 'user_login')`;
  // Two downloads and one login. The sum holds because no earlier test logs these actions and the
  // next one, which adds logins, runs later.
  expect(await database.as(await newStaff('admin'))(read)).toHaveLength(3);
});

test('nobody fills the log', async () => {
  const user = await database.newUser();
  // A single statement makes 100 calls. Those beyond the limit of 30 are dropped without an error,
  // so logging never breaks the action that it accompanies.
  await database.as(user)(`select log_audit_action('user_login') from generate_series(1, 100)`);
  const rows = await database.sql('select from app_audit_logs where user_id = $1', [user]);
  expect(rows).toHaveLength(30);
});

test('visitors call these functions only', async () => {
  // The hosted service lets everybody call a new function until that is taken back.
  const found = await database.sql<{ name: string }>(
    `select proname as name from pg_proc
     where pronamespace = 'public'::regnamespace and has_function_privilege('anon', oid, 'execute')
     order by proname`,
  );
  // The comparison is exact and sorted by name. A function that visitors are meant to call has to
  // be added at its alphabetical place; another one that turns up here still needs its right
  // revoked.
  expect(found.map(({ name }) => name)).toEqual([
    'check_username_availability',
    'create_guest_ticket',
    'get_email_by_username',
    'get_guest_ticket_data',
    'send_guest_message',
  ]);
});

describe('the console', () => {
  test('changes an address at once, but never that of staff', async () => {
    const [support, owner, user, other] = [
      await newStaff('support'),
      await newStaff('owner'),
      await database.newUser('old@example.com'),
      await database.newUser(),
    ];
    const change = 'select admin_update_user_email($1, $2)';
    // The spaces and capitals are part of the test: the address is stored trimmed and in lower
    // case.
    await database.as(support)(change, [user, ' New@Example.com ']);
    expect(await storedAccount(user)).toMatchObject({ email: 'new@example.com' });
    await expect(database.as(support)(change, [other, 'new@example.com'])).rejects.toThrow(
      'another account',
    );
    // Acting as an owner, the highest rank here, this tries the owner's own address, another
    // owner's and that of support; each is refused.
    for (const staff of [owner, await newStaff('owner'), support]) {
      await expect(database.as(owner)(change, [staff, 'mine@example.com'])).rejects.toMatchObject(
        refused,
      );
    }
    // Both statements are run with one parameter, so the second placeholder of the first is
    // replaced by a literal.
    for (const ask of [
      change.replace('$2', `'mine@example.com'`),
      'select admin_is_email_confirmed($1)',
    ]) {
      // The second argument of `expect` names the failing statement in the message.
      await expect(database.as(other)(ask, [support]), ask).rejects.toMatchObject(refused);
    }
  });

  test('records a change of address itself, and ends the links and sessions of the one before', async () => {
    const [support, user] = [await newStaff('support'), await database.newUser('was@example.com')];
    // Stands for a recovery link that was sent to the old address and could otherwise still open
    // the account.
    await database.sql(
      `insert into auth.one_time_tokens (user_id, token_type, token_hash, relates_to)
       values ($1, 'recovery_token', 'hash', 'was@example.com')`,
      [user],
    );
    await database.as(support)('select admin_update_user_email($1, $2)', [user, 'is@example.com']);
    // Nothing here writes to the log, so the entry must come from the change itself. Matching
    // against an array of one also requires that there is exactly one.
    expect(
      await database.sql('select * from app_audit_logs where target_id = $1', [user]),
    ).toMatchObject([
      { user_id: support, details: { old_email: 'was@example.com', new_email: 'is@example.com' } },
    ]);
    expect(await database.sql('select from auth.one_time_tokens')).toEqual([]);
    // `newUser` opened a session for this account, so an empty result means that it was ended.
    expect(await database.sql('select from auth.sessions where user_id = $1', [user])).toEqual([]);
  });

  test('records each role that is given or taken, whatever fails afterwards', async () => {
    const [admin, user] = [await newStaff('admin'), await database.newUser()];
    // Both changes are plain table statements without a call to the log. The role is recorded by
    // name, also when it is taken away.
    await database.as(admin)(grantRole, [user, 'support']);
    await database.as(admin)('delete from app_user_roles where user_id = $1', [user]);
    const logged = 'select user_id, action, details from app_audit_logs where target_id = $1';
    expect(await database.sql(`${logged} order by created_at`, [user])).toEqual([
      { user_id: admin, action: 'add_user_role', details: { role: 'support' } },
      { user_id: admin, action: 'delete_user_role', details: { role: 'support' } },
    ]);
  });

  test("records what staff change in others' accounts, and nothing of anybody's own", async () => {
    const [support, user] = [await newStaff('support'), await database.newUser()];
    const change = (actor: string, changes: string) =>
      database.as(actor)(`update app_users set ${changes} where id = $1`, [user]);
    await change(user, "full_name = 'Eva'");
    // Repeats the name that the user has just sent and is expected to be logged all the same,
    // because staff did it.
    await change(support, "full_name = 'Eva'");
    // Suspending twice gives one entry, since the second time the flag doesn't change; lifting it
    // gives another.
    for (const isSuspended of [true, true, false]) {
      await change(support, `is_suspended = ${isSuspended}`);
    }
    await database.as(support)("update app_users set full_name = 'Ana' where id = $1", [support]);
    const logged = 'select user_id, action, target_id, details from app_audit_logs';
    // Looks at both accounts, so an entry about the user's own edit or support's own edit would
    // make the list too long.
    expect(
      await database.sql(`${logged} where target_id = any ($1) order by created_at`, [
        [user, support],
      ]),
    ).toEqual(
      ['update_user_info', 'suspend_user', 'reactivate_user'].map((action) => ({
        user_id: support,
        action,
        target_id: user,
        details: null,
      })),
    );
  });

  test('keeps no trace of a deleted account in the log, whoever wrote the entry', async () => {
    // Made with known addresses instead of through `newStaff`, because the addresses are searched
    // for in the log below.
    const [support, user] = [
      await database.newUser('helper@example.com'),
      await database.newUser('gone@example.com'),
    ];
    await database.sql(grantRole, [support, 'support']);
    await database.as(support)('select admin_update_user_email($1, $2)', [
      user,
      'left@example.com',
    ]);
    // The details are a bare JSON string here, not an object, so clearing them has to cope with
    // entries that have no keys.
    await database.as(support)(`select log_audit_action('suspend_user', $1, '"text"')`, [user]);
    // Turns the whole log into one text, so that a trace is found under whichever key it stands.
    const log = async () =>
      JSON.stringify(await database.sql('select target_id, details from app_audit_logs'));
    for (const [id, traces] of [
      [user, [user, 'gone@example.com', 'left@example.com']],
      [support, ['helper@example.com']],
    ] as const) {
      // Looks for the traces before the deletion too, as their absence afterwards would otherwise
      // prove nothing. In the second round this also shows that deleting the user left the other's
      // entry in place.
      for (const trace of traces) expect(await log()).toContain(trace);
      // The change of address ended the session that the user got at signing up, so the deletion
      // needs a new one, passed on by its id.
      const session = await database.signIn(id);
      expect(await database.as(id, session)('select delete_my_account($1) as gone', [id])).toEqual([
        { gone: true },
      ]);
      for (const trace of traces) expect(await log()).not.toContain(trace);
    }
  });

  test("leaves an owner's name and roles to owners", async () => {
    const [support, admin] = [await newStaff('support'), await newStaff('admin')];
    const owner = await newStaff('owner');
    // Gives the owner a role that an admin could withdraw from somebody else, so the empty result
    // below is due to the holder being an owner.
    await database.sql(grantRole, [owner, 'admin']);
    const rename = `update app_users set full_name = 'Renamed' where id = $1 returning id`;
    // Shows that support can rename ordinary users, so the refusal that follows concerns the
    // owner.
    expect(await database.as(support)(rename, [await database.newUser()])).toHaveLength(1);
    await expect(database.as(support)(rename, [owner])).rejects.toMatchObject(refused);
    await expect(database.as(admin)(grantRole, [owner, 'support'])).rejects.toMatchObject(refused);
    const withdraw = 'delete from app_user_roles where user_id = $1 returning role_id';
    expect(await database.as(admin)(withdraw, [owner])).toEqual([]);
  });

  test('publishes legal documents once a version', async () => {
    const admin = database.as(await newStaff('admin'));
    const publish = (version: number) =>
      admin('select publish_legal_documents($1)', [
        JSON.stringify({ version, terms_es: 'Términos', terms_en: 'Terms' }),
      ]);
    // Versions must follow one another: 2 is accepted, a second 2 is not, and then 3 is.
    await publish(2);
    await expect(publish(2)).rejects.toThrow('not the next one');
    await publish(3);
    // The content is text that holds JSON, with terms_en stored under 'en'. The single active row
    // shows that publishing version 3 retired version 2.
    expect(
      await admin(`select version, content::json ->> 'en' as text from app_legal_documents
        where is_active and type = 'terms'`),
    ).toEqual([{ version: 3, text: 'Terms' }]);
    await expect(
      database.as(await newStaff('support'))(`select publish_legal_documents('{"version": 4}')`),
    ).rejects.toMatchObject(refused);
  });

  test('counts records for owners only', async () => {
    const count = 'select count_service_rows() as counts';
    const [row] = await database.as(await newStaff('owner'))(count);
    // The one recipe was stored by the suspended admin in an earlier test, so this count needs
    // that test to have run. It also shows that the owner's count includes rows of others.
    expect(row?.counts).toMatchObject({ recipes: 1, finance_transactions: 0 });
    await expect(database.as(await newStaff('admin'))(count)).rejects.toMatchObject(refused);
  });

  test('locks the PIN after five wrong ones, and only the server renews it', async () => {
    const staff = await newStaff('support');
    const sql = database.as(staff);
    const verify = (pin: string) => sql('select verify_admin_pin($1) as answer', [pin]);
    await sql(`select set_admin_pin('012345')`);
    // 23505 is PostgreSQL's unique violation: staff set a first PIN themselves but can't replace
    // it this way.
    await expect(sql(`select set_admin_pin('111111')`)).rejects.toMatchObject({ code: '23505' });
    expect(await verify('012345')).toMatchObject([{ answer: { valid: true } }]);
    for (const remaining of [4, 3, 2, 1, 0]) {
      // Lacks just the leading zero, so it would pass if PINs were compared as numbers. Five wrong
      // tries count down from 4 to 0.
      expect(await verify('12345')).toMatchObject([{ answer: { valid: false, remaining } }]);
    }
    // Once locked, even the right PIN is turned down.
    expect(await verify('012345')).toMatchObject([{ answer: { valid: false, locked: true } }]);

    const store = `select store_admin_pin($1, '777777')`;
    await expect(sql('select draw_admin_pin($1)', [staff])).rejects.toMatchObject(refused);
    await expect(sql(store, [staff])).rejects.toMatchObject(refused);
    // Runs with the platform's rights, as a server would. The new PIN also lifts the lock, which
    // the next check shows.
    await database.sql(store, [staff]);
    expect(await verify('777777')).toMatchObject([{ answer: { valid: true } }]);
  });
});

describe('invitations', () => {
  const invite = `insert into app_collaboration_invites (sender_id, receiver_id, type, target_id, title)
    values ($1, $2, 'academic_project', $3, 'Essay') returning id`;
  const join = 'insert into app_project_members (project_id, user_id) values ($1, $2)';

  test('alone open a project, and only its owner sends them', async () => {
    const [ana, eva, mallory] = [
      await database.newUser('sender@example.com'),
      await database.newUser(),
      await database.newUser(),
    ];
    const [project] = await database.as(ana)(
      `insert into academic_projects (user_id, title) values ($1, 'Essay') returning id`,
      [ana],
    );
    await expect(database.as(mallory)(invite, [mallory, eva, project?.id])).rejects.toMatchObject(
      refused,
    );
    // Eva has no invitation yet, and knowing the project's id is not enough to join.
    await expect(database.as(eva)(join, [project?.id, eva])).rejects.toMatchObject(refused);

    const [sent] = await database.as(ana)(invite, [ana, eva, project?.id]);
    await expect(database.as(ana)(invite, [ana, eva, project?.id])).rejects.toThrow('unique');
    const sender = 'select email from app_users where id = $1';
    // The pending invitation lets Eva see the sender's account, which users otherwise can't see of
    // each other.
    expect(await database.as(eva)(sender, [ana])).toHaveLength(1);

    const answer = `update app_collaboration_invites set status = $2 where id = $1 returning status`;
    // The sender can't accept in the receiver's place; the update matches no row.
    expect(await database.as(ana)(answer, [sent?.id, 'accepted'])).toEqual([]);
    // Joining works while the invitation is still pending, and a repeated join is no error. The
    // member list below still holds Eva once.
    await database.as(eva)(join, [project?.id, eva]);
    await database.as(eva)(join, [project?.id, eva]);
    expect(await database.as(eva)(answer, [sent?.id, 'accepted'])).toHaveLength(1);
    // An answer is final: once accepted, the invitation can't be turned into a rejected one.
    expect(await database.as(eva)(answer, [sent?.id, 'rejected'])).toEqual([]);
    expect(await database.as(ana)('select user_id from app_project_members')).toEqual([
      { user_id: eva },
    ]);

    const [declined] = await database.as(ana)(invite, [ana, mallory, project?.id]);
    // Accepts but also points the invitation at another target, which would open a project that
    // nobody offered.
    const redirect = `update app_collaboration_invites
      set status = 'accepted', target_id = gen_random_uuid()`;
    await expect(database.as(mallory)(redirect)).rejects.toMatchObject(refused);
    expect(await database.as(mallory)(answer, [declined?.id, 'rejected'])).toHaveLength(1);
    // A rejected invitation no longer lets its receiver in.
    await expect(database.as(mallory)(join, [project?.id, mallory])).rejects.toMatchObject(refused);
  });

  test('end when somebody sends them in heaps, or endless ones', async () => {
    const [sender, receiver] = [await database.newUser(), await database.newUser()];
    // Sends the given number in one statement. Each gets a random target, so the unique constraint
    // met above doesn't interfere with the limit.
    const send = (count: number, type = 'routine') =>
      database.as(sender)(
        `insert into app_collaboration_invites (sender_id, receiver_id, type, target_id, title)
         select $1, $2, $4, gen_random_uuid(), 'Look' from generate_series(1, $3::int)`,
        [sender, receiver, count, type],
      );
    // One character more than the 100 that the type may have.
    await expect(send(1, 'a'.repeat(101))).rejects.toThrow('check constraint');
    // Fails as a whole and stores nothing, so the 30 that follow still fit; one more is then the
    // 31st.
    await expect(send(31)).rejects.toThrow('Too many');
    await send(30);
    await expect(send(1)).rejects.toThrow('Too many');
  });
});
