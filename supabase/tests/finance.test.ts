/*
 * Checks the finance rules that live in the database: backups, currency conversion, separation of
 * users, categories and transfers. Helpers insert accounts, transactions and repeating payments as
 * the user concerned, so that policies and triggers apply to the test data too. `backup` reads a
 * user's rows into the form of a file and `restore` hands such a file back, which lets tests
 * change data in between and compare. The database is shared and not reset, but tests make their
 * own users and read mostly as them, so row-level security keeps their rows apart.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { builtInCategories } from '@/modules/finance/rules/categories';
import { openTestDatabase } from './database';

type TestDatabase = Awaited<ReturnType<typeof openTestDatabase>>;
type Row = Record<string, unknown>;

let database: TestDatabase;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.close());

/** A uuid of one repeated digit, so that rows are told apart at a glance. */
const id = (digit: string) => '00000000-0000-4000-8000-000000000000'.replaceAll('0', digit);

/**
 * The given fields come last and so override the defaults. An account without a currency gets USD
 * from the database, which the first restore test relies on.
 */
async function addAccount(user: string, fields: Row = {}): Promise<string> {
  const row = { user_id: user, name: 'Efectivo', ...fields };
  return insert(user, 'finance_accounts', row);
}

/**
 * Builds the statement from the keys of the row: { user_id, name } becomes (user_id,name) values
 * ($1,$2). Table and column names go into the text as they are and must be fixed names from the
 * tests; the values are passed as parameters.
 */
async function insert(user: string, table: string, row: Row): Promise<string> {
  const columns = Object.keys(row);
  const [stored] = await database.as(user)<{ id: string }>(
    `insert into public.${table} (${columns}) values (${columns.map((_, n) => `$${n + 1}`)})
     returning id`,
    Object.values(row),
  );
  if (!stored) throw new Error('no row came back');
  return stored.id;
}

/**
 * Callers override what matters to them, even `user_id` or `type`. The first argument decides who
 * sends the insert, which need not be the user named in the row.
 */
const expense = (user: string, account: string, fields: Row = {}) =>
  insert(user, 'finance_transactions', {
    user_id: user,
    account_id: account,
    amount: 10,
    type: 'expense',
    title: 'Pan',
    date: '2026-01-31',
    ...fields,
  });

/** As the page deletes an account: its transactions stay. */
const closeAccount = (user: string, account: string) =>
  database.as(user)('update public.finance_accounts set is_active = false where id = $1', [
    account,
  ]);

/**
 * The amount is the part that differs between tests, as conversions change it.
 */
const rule = (user: string, account: string, amount: number) =>
  insert(user, 'finance_recurring_transactions', {
    user_id: user,
    account_id: account,
    title: 'Alquiler',
    amount,
    type: 'expense',
    frequency: 'monthly',
    start_date: '2026-01-31',
    next_run_date: '2026-01-31',
  });

/** What the page puts into a backup file, taken from the tables themselves. */
async function backup(user: string) {
  // Lists the active accounts but the transactions of closed ones too, so each transaction carries
  // its account's name and colour, from which a closed account can be rebuilt. `jsonb_agg` gives
  // null for no rows, hence the empty lists as fallback. No user is named in the query: row-level
  // security does the filtering.
  const sql = database.as(user);
  const [file] = await sql<{ accounts: Row[]; transactions: Row[] }>(`
    select
      (select coalesce(jsonb_agg(to_jsonb(a)), '[]') from public.finance_accounts a where is_active)
        as accounts,
      (select coalesce(jsonb_agg(to_jsonb(t) || jsonb_build_object(
        'account', (select jsonb_build_object('name', name, 'color', color)
                    from public.finance_accounts where id = t.account_id)
      )), '[]') from public.finance_transactions t) as transactions`);
  if (!file) throw new Error('no backup');
  return file;
}

/**
 * Takes unknown values on purpose, so that tests can pass malformed files as well.
 */
const restore = (user: string, file: { accounts: unknown; transactions: unknown }) =>
  database.as(user)<{ counts: Row }>('select public.restore_finance_backup($1, $2) as counts', [
    JSON.stringify(file.accounts),
    JSON.stringify(file.transactions),
  ]);

describe('restoring a backup', () => {
  test('brings back every column, keeps what hangs on surviving rows and removes the rest', async () => {
    const user = await database.newUser();
    const sql = database.as(user);
    const savings = await addAccount(user, { balance: 250, savings_goal: 900, currency: 'EUR' });
    const closed = await addAccount(user, { name: 'Antigua' });
    const bread = await expense(user, savings);
    await expense(user, closed, { title: 'Viejo' });
    await closeAccount(user, closed);
    await rule(user, savings, 700);
    // The receipt hangs on the transaction and the repeating payment on the account. Neither is
    // part of the file.
    await insert(user, 'finance_receipts', {
      user_id: user,
      transaction_id: bread,
      storage_path: 'x',
      file_name: 'x',
    });
    const file = await backup(user);

    // Spoils the data in several ways: amounts are zeroed, the closed account is reopened, its
    // transaction is deleted, and a new account with an expense is added that the file doesn't
    // know.
    await sql('update public.finance_accounts set balance = 0, savings_goal = 0, is_active = true');
    await sql('delete from public.finance_transactions where account_id = $1', [closed]);
    await expense(user, await addAccount(user, { name: 'Nueva' }));
    const [answer] = await restore(user, file);

    // The closed account isn't counted, because the file lists just the one active account; both
    // transactions are.
    expect(answer?.counts).toEqual({ accounts: 1, transactions: 2 });
    // Ids are compared too, so the rows must come back as themselves. The balance is the 250 of
    // the file, not lowered by the expense of 10, and the closed account is closed again.
    expect(
      await sql(`select id, name, balance::float, savings_goal::float, currency, is_active
                 from public.finance_accounts order by is_active desc`),
    ).toEqual([
      {
        id: savings,
        name: 'Efectivo',
        balance: 250,
        savings_goal: 900,
        currency: 'EUR',
        is_active: true,
      },
      {
        id: closed,
        name: 'Antigua',
        balance: 0,
        savings_goal: 0,
        currency: 'USD',
        is_active: false,
      },
    ]);
    expect(
      await sql('select title, account_id from public.finance_transactions order by title'),
    ).toEqual([
      { title: 'Pan', account_id: savings },
      { title: 'Viejo', account_id: closed },
    ]);
    // Since the file holds neither, both would be missing if restoring had removed them on the
    // way.
    expect(await sql('select from public.finance_receipts')).toHaveLength(1);
    expect(await sql('select from public.finance_recurring_transactions')).toHaveLength(1);
  });

  // In the first two cases the file's currency counts, even against a converted account. In the
  // last the file names none and the stored one is kept; the bare 'select' is a valid statement
  // that changes nothing.
  test.each([
    ['is gone', 'delete from public.finance_accounts', 'COP'],
    ['was converted since', `update public.finance_accounts set currency = 'EUR'`, 'COP'],
    ['is in an older file', 'select', undefined],
  ])('a deleted account that %s keeps its currency', async (_case, change, currency) => {
    const user = await database.newUser();
    const closed = await addAccount(user, { currency: 'COP' });
    await expense(user, closed);
    await closeAccount(user, closed);
    const file = await backup(user);
    // Replaces the nested account with the currency alone. An undefined currency disappears when
    // the file is turned into JSON, just as if the key had never been there.
    const transactions = (file.transactions as Row[]).map((row) => ({
      ...row,
      account: { currency },
    }));
    await database.as(user)(change);
    await restore(user, { ...file, transactions });
    expect(await database.as(user)('select currency, is_active from finance_accounts')).toEqual([
      { currency: 'COP', is_active: false },
    ]);
  });

  test('refuses an unsound file and leaves everything as it was', async () => {
    const user = await database.newUser();
    await expense(user, await addAccount(user));
    const before = await backup(user);
    // Sound on its own, as is the transaction below, so that each file in the list fails for the
    // one thing changed in it.
    const account = { id: id('a'), name: 'Otra', currency: 'USD' };
    const transaction = {
      id: id('b'),
      account_id: id('a'),
      amount: 5,
      type: 'income',
      title: 'Pago',
      date: '2026-02-28',
    };
    // Some of these would pass a plain cast: PostgreSQL accepts 'NaN' as a numeric and 'today' as
    // a date. Others have a missing or repeated id, a day that doesn't exist, or an object in
    // place of a list.
    const files = [
      { accounts: [{ ...account, currency: 'xx' }], transactions: [] },
      { accounts: [{ ...account, balance: 'NaN' }], transactions: [] },
      { accounts: [{ name: 'Sin id' }], transactions: [] },
      { accounts: [account, account], transactions: [] },
      { accounts: [account], transactions: [{ ...transaction, amount: 'mucho' }] },
      { accounts: [account], transactions: [{ ...transaction, type: 'gift' }] },
      { accounts: [account], transactions: [{ ...transaction, date: '2026-02-30' }] },
      { accounts: [account], transactions: [{ ...transaction, date: 'today' }] },
      { accounts: [account], transactions: [{ ...transaction, account_id: null }] },
      { accounts: {}, transactions: [] },
    ];
    for (const file of files) {
      // The file is given as the message, so a failure shows which one was accepted.
      await expect(restore(user, file), JSON.stringify(file)).rejects.toThrow('invalid-format');
    }
    await expect(
      database.as(user)('select public.restore_finance_backup(null, null)'),
    ).rejects.toThrow('invalid-format');
    // After all the refusals the data is unchanged, so a file that fails late must not leave its
    // accounts behind.
    expect(await backup(user)).toEqual(before);
  });

  test("of another user's file makes own rows, the same ones each time", async () => {
    const [ana, ben] = [await database.newUser(), await database.newUser()];
    await expense(ana, await addAccount(ana));
    const original = await backup(ana);

    // Ana's rows still exist under the ids in the file, so Ben's copies need ids of their own.
    await restore(ben, original);
    const copy = await backup(ben);
    await restore(ben, original);

    // The copied transaction must point to Ben's copied account, not to the id that stands in the
    // file.
    expect(copy.transactions[0]).toMatchObject({ title: 'Pan', account_id: copy.accounts[0]?.id });
    // The second restore arrives at the same id as the first, so the new ids can't be random.
    expect((await backup(ben)).transactions[0]?.id).toBe(copy.transactions[0]?.id);
    expect(await backup(ana)).toEqual(original);
  });

  test('is refused to a suspended account', async () => {
    const user = await database.newUser();
    // Set with the platform's rights. The session remains, so the refusal comes from the
    // suspension.
    await database.sql('update public.app_users set is_suspended = true where id = $1', [user]);
    await expect(restore(user, { accounts: [], transactions: [] })).rejects.toThrow(
      'not-authenticated',
    );
  });
});

test('a change of currency converts the account, its transactions and its payments, once', async () => {
  const user = await database.newUser();
  const sql = database.as(user);
  // Chosen so that halving ends exactly between two cents: -0.125 and 0.125.
  const account = await addAccount(user, { balance: -0.25, budget_limit: 0.25 });
  const other = await addAccount(user);
  await expense(user, account, { amount: 3 });
  await expense(user, other, { amount: 3 });
  await rule(user, account, 9);
  const convert = (rate: number) =>
    sql('select public.convert_account_currency($1, $2, $3)', [account, 'EUR', rate]);

  await convert(0.5);
  // The account is in EUR already, so the repetition must do nothing. Otherwise the amount of 3
  // would go from 1.5 on to 0.75.
  await convert(0.5);

  // Halves are rounded upwards, also below zero: -0.125 becomes -0.12 and 0.125 becomes 0.13.
  // PostgreSQL's own `round` on numerics would give -0.13 for the first.
  expect(
    await sql(
      `select currency, balance::float, budget_limit::float from public.finance_accounts
       where id = $1`,
      [account],
    ),
  ).toEqual([{ currency: 'EUR', balance: -0.12, budget_limit: 0.13 }]);
  // The 3 belongs to the other account and stays; the converted one is 3 × 0.5 = 1.5.
  expect(
    await sql('select amount::float from public.finance_transactions order by amount'),
  ).toEqual([{ amount: 1.5 }, { amount: 3 }]);
  expect(await sql('select amount::float from public.finance_recurring_transactions')).toEqual([
    { amount: 4.5 },
  ]);
  const stranger = database.as(await database.newUser());
  // A stranger gets the answer for an account that doesn't exist.
  await expect(
    stranger('select public.convert_account_currency($1, $2, $3)', [account, 'USD', 2]),
  ).rejects.toThrow('Account not found');
});

test("nothing can be seen of, or hung on, another user's account", async () => {
  const [ana, ben] = [await database.newUser(), await database.newUser()];
  const account = await addAccount(ana);
  await expense(ana, account);

  // For Ben, Ana's account fails the foreign key, as an id that doesn't exist would.
  await expect(expense(ben, account)).rejects.toThrow(/foreign key/);
  // Sent by Ana with Ben as the row's user, so the policy stops it.
  await expect(expense(ana, account, { user_id: ben })).rejects.toThrow(/row-level security/);
  // A signed-in user gets an empty list, while a visitor has no right to the table at all and gets
  // an error.
  expect(await database.as(ben)('select from public.finance_transactions')).toEqual([]);
  await expect(database.as(null)('select from public.finance_accounts')).rejects.toThrow(
    /permission denied/,
  );
});

/** The built-in categories' former ids, in the order in which the client lists them. */
const formerCategories = [
  '6b7f44cd-e649-4a39-ae02-51015ab3894e',
  '7da0abe6-89e6-4c80-aa97-e0202f1814c2',
  'cbfe82fe-4ebe-4daa-a8f3-cca42ad85bc0',
  '62f41776-ad8d-4852-88a9-186582fb9b91',
  '3bc878ca-7465-447d-917a-0267e8752280',
  'b2380c3f-2c18-4624-ac63-cf848072a562',
  '3533d2b6-04fc-4b74-91a8-d16418226ad8',
  '89748b2d-fe54-420f-b1e9-b61f096fc60f',
  '00427a90-fd48-4a27-9d48-8f54b550b966',
];

// Old and new ids belong together by position: the first former id stands for the first built-in
// category, and so on. Reordering either list breaks the test.
test('former ids of built-in categories become the present ones, also from a backup', async () => {
  const user = await database.newUser();
  const sql = database.as(user);
  const account = await addAccount(user);
  // An id outside the list, which has to pass through unchanged.
  const own = id('c');
  // Inserted one after another, so that sorting by `created_at` gives the order of the list again.
  for (const category_id of [...formerCategories, own]) {
    await expense(user, account, { category_id });
  }
  await rule(user, account, 5);
  // Writes a former id by an update, so the translation has to work there and not on inserts
  // alone.
  await sql('update public.finance_recurring_transactions set category_id = $1', [
    formerCategories[0],
  ]);
  const categories = async (table: string) =>
    (await sql(`select category_id from public.${table} order by created_at`)).map(
      (row) => row.category_id,
    );
  const present = builtInCategories.map((category) => category.id);
  expect(await categories('finance_transactions')).toEqual([...present, own]);
  expect(await categories('finance_recurring_transactions')).toEqual([present[0]]);

  const file = await backup(user);
  // Turns the present ids back into the former ones, as an older file would have them. For the
  // user's own category `indexOf` gives -1, the lookup is undefined, and the id stays as it is.
  const transactions = file.transactions.map((row) => ({
    ...row,
    category_id: formerCategories[present.indexOf(String(row.category_id))] ?? row.category_id,
  }));
  await restore(user, { ...file, transactions });
  // The order also relies on `created_at` coming through the restore unchanged.
  expect(await categories('finance_transactions')).toEqual([...present, own]);
});

test('a new user has the default categories; a reset removes all but them', async () => {
  const user = await database.newUser();
  const sql = database.as(user);
  const category = { id: id('c'), name: 'Gatos' };
  await insert(user, 'finance_categories', { user_id: user, ...category });
  // The user's own category is stored a second time within the preferences, next to a setting that
  // has nothing to do with categories.
  await insert(user, 'app_user_preferences', {
    user_id: user,
    preferences: { finance_custom_categories: [category], finance_currency: 'EUR' },
  });
  await expense(user, await addAccount(user));
  // Takes away one of the defaults, so that the set has to be completed again.
  await sql('delete from public.finance_categories where name = $1', ['Comida']);

  await sql('select public.ensure_default_categories($1)', [user]);
  await sql('select public.reset_finance_data()');

  // The full set of defaults: Comida is back, Gatos is gone, and the extra call has doubled
  // nothing.
  expect(await sql('select from public.finance_categories')).toHaveLength(14);
  expect(await backup(user)).toEqual({ accounts: [], transactions: [] });
  // The reset empties the list of custom categories inside the preferences but keeps the currency
  // beside it.
  expect(await sql('select preferences from public.app_user_preferences')).toEqual([
    { preferences: { finance_custom_categories: [], finance_currency: 'EUR' } },
  ]);
  await expect(
    sql('select public.ensure_default_categories($1)', [await database.newUser()]),
  ).rejects.toThrow('Only your own categories');
});

describe('the two sides of a transfer', () => {
  const day = '2026-01-31';

  /** From an account in pesos to one in the given currency. */
  async function transfer(currency: string, amount: number, credited: number) {
    const user = await database.newUser();
    const [from, to] = [
      await addAccount(user, { currency: 'COP' }),
      await addAccount(user, { currency }),
    ];
    // The transfer is a row of its own, and the expense and the income point to it by
    // `transfer_id`. That shared id makes them two sides of one transfer.
    const transfer_id = await insert(user, 'finance_transfers', {
      ...{ user_id: user, from_account_id: from, to_account_id: to, amount, date: day },
    });
    const sent = await expense(user, from, { amount, transfer_id });
    const received = await expense(user, to, { amount: credited, transfer_id, type: 'income' });
    // False sorts before true, so the sending side comes first and the receiving side second,
    // whatever their amounts or dates.
    const sides = () =>
      database.as(user)(
        `select amount::float, type, date::text from public.finance_transactions order by account_id = $1`,
        [to],
      );
    return { user, sql: database.as(user), from, to, sent, received, sides };
  }

  const change = 'update public.finance_transactions set amount = $2 where id = $1';

  // Amounts move together just when both currency and amount agree: 100 and 100 in pesos become 90
  // and 90. In the last case the numbers are equal but the currencies are not, so correcting the
  // received amount to 98 leaves 100 alone.
  test.each([
    ['in one currency equal amounts stay equal', 'COP', 100, 100, ['sent 90'], [90, 90]],
    ['with a fee each is corrected alone', 'COP', 120, 100, ['sent 90', 'received 80'], [90, 80]],
    ['between two currencies, too', 'USD', 404_000, 100, ['sent 395000'], [395_000, 100]],
    ['also when the numbers are equal', 'USD', 100, 100, ['received 98'], [100, 98]],
  ])('%s', async (_case, currency, amount, credited, changes, expected) => {
    const { sql, sides, ...ids } = await transfer(currency, amount, credited);
    // 'sent 90' is split into the name of an id that `transfer` returned and the new amount. The
    // cast is there for the type checker; the side may also be 'received'.
    for (const [side, value] of changes.map((one) => one.split(' '))) {
      await sql(change, [ids[side as 'sent'], value]);
    }
    expect((await sides()).map((row) => row.amount)).toEqual(expected);
  });

  test('keep a common day and opposite signs, and go together, but not with an account', async () => {
    const { sql, from, sent, received, sides } = await transfer('COP', 100, 98);
    // Changes the receiving side alone. The sending side is expected to take over the day and to
    // become the income, while the differing amounts stay at 100 and 98.
    await sql(`update public.finance_transactions set date = $2, type = 'expense' where id = $1`, [
      received,
      '2026-02-01',
    ]);
    const common = { date: '2026-02-01' };
    expect(await sides()).toEqual([
      { ...common, amount: 100, type: 'income' },
      { ...common, amount: 98, type: 'expense' },
    ]);
    // It arrived two days later.
    await database.sql(`update finance_transactions set date = '2026-02-03' where id = $1`, [
      received,
    ]);
    // The days differ by now, so moving one side no longer moves the other. They follow each other
    // just while they are the same.
    await sql('update public.finance_transactions set date = $2 where id = $1', [sent, day]);
    expect((await sides()).map((row) => row.date)).toEqual([day, '2026-02-03']);
    // Deletes the account for good instead of closing it. Its side goes with it, but the other
    // remains, as it belongs to an account that still exists.
    await sql('delete from public.finance_accounts where id = $1', [from]);
    expect(await sides()).toHaveLength(1);
  });

  test('are left as they are by a conversion and a restored backup', async () => {
    const { user, sql, from, sent, sides } = await transfer('USD', 100_000, 25);
    // 100,000 × 0.0002 = 20. The conversion updates the amount of one side, which must not be
    // taken for a correction and carried to the other.
    await sql('select public.convert_account_currency($1, $2, $3)', [from, 'EUR', 0.0002]);
    expect((await sides()).map((row) => row.amount)).toEqual([20, 25]);
    const file = await backup(user);
    await sql('delete from public.finance_transactions where id = $1', [sent]);
    // Deleting one transaction by itself removes its counterpart too, unlike the deletion of an
    // account.
    expect(await sides()).toEqual([]);
    const [one, other] = file.transactions;
    // The first restore has to create both rows again, the second finds them in place. Each time
    // one side's amount is altered in the file, and it must arrive as written without touching the
    // other.
    await restore(user, { ...file, transactions: [{ ...one, amount: 7 }, other] });
    await restore(user, { ...file, transactions: [one, { ...other, amount: 8 }] });
    // `sort` without a comparison function orders numbers as text, so 20 comes before 8.
    expect((await sides()).map((row) => row.amount).sort()).toEqual([20, 8]);
  });
});
