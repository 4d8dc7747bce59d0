/*
 * Runs the finance hooks for accounts, transactions, transfers, categories, recurring rules and
 * backups, then compares the rows and files left in the database and storage with what is
 * expected. Most tests open an account, write through the wrapped hooks, and read back with
 * `stored`, because an answer on the page doesn't prove what was kept. Several cut the connection,
 * refuse a request or change rows behind the page's back to act as a second device. Dates are
 * pinned by passing a day to the run or by faking `Date`, since the expected next days depend on
 * what today is.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { toDayKey } from '@/core/dates';
import { explain } from '@/core/notices/failure';
import { useOfflineStore } from '@/core/offline';
import { usePreferencesStore } from '@/core/preferences';
import {
  connect,
  database,
  loseAnswers,
  mount,
  refuse,
  userPerTest,
  write,
} from '@/core/testing/services';
import { useConvertAccountCurrency, useCreateAccount, useUpdateAccount } from '../data/accounts';
import {
  buildFinanceBackupJson,
  useExportSource,
  useImportFinanceBackup,
  useResetFinanceData,
} from '../data/backup';
import { useCreateCategory, useDeleteCategory, useFinanceCategories } from '../data/categories';
import { useLateAmounts } from '../data/lateAmounts';
import {
  runDueRecurringTransactions,
  useCreateRecurringTransaction,
  useDeleteRecurringTransaction,
  useRecurringRun,
  useRecurringTransactions,
  useUpdateRecurringTransaction,
} from '../data/recurring';
import {
  type FinanceTransaction,
  useCreateTransaction,
  useDeleteTransaction,
  useFinanceTransactions,
  useUpdateTransaction,
} from '../data/transactions';
import { useCreateTransfer } from '../data/transfers';
import { dayAfter, rulesBehind } from '../rules/recurrence';

const openAccount = write(useCreateAccount);
const add = write(useCreateTransaction);
const update = write(useUpdateTransaction);
const remove = write(useDeleteTransaction);
const repeat = write(useCreateRecurringTransaction);

/**
 * Take `user.id` inside a test or a callback, as the code below does, and not at module level,
 * because the user belongs to the test that is running.
 */
const { user, stored } = userPerTest();

/**
 * Lists the names of files whose path starts with the user's id. This prefix is the only thing
 * that keeps files of other users out of the result.
 */
const receiptFiles = () =>
  database.asPlatform((sql) =>
    sql(`select name from storage.objects where starts_with(name, $1)`, [user.id]),
  );

/**
 * Returns the array itself, which keeps growing as notices arrive, so a test can poll it or empty
 * it in place. It has to be called from within a running test, since it registers the removal of
 * its listener there.
 */
function listenToNotices() {
  const titles: string[] = [];
  const listen = (event: Event) => titles.push((event as CustomEvent).detail.title);
  window.addEventListener('in-app-notification', listen);
  onTestFinished(() => window.removeEventListener('in-app-notification', listen));
  return titles;
}

/**
 * Names no account and no date, so a test that leaves them out also relies on the defaults of
 * `add`. Tests that check due days or budgets add both.
 */
const bread = { title: 'Pan', type: 'expense' as const, amount: 2 };
/**
 * The accent and the space are there on purpose: the storage path has to replace them, while the
 * file name shown to the user keeps them.
 */
const photo = new File(['...'], 'café 1.png', { type: 'image/png' });

test('a transaction is stored in its proper form, or refused in words', async () => {
  // This has to come before the first account is opened, because afterwards an entry without an
  // account finds one to go into.
  await expect(add(bread)).rejects.toThrow(/^No se encontró una cuenta activa/);
  const oldest = await openAccount({ name: ' Efectivo ' });
  await openAccount({ name: 'Banco' });
  await expect(add({ ...bread, amount: '0.00' })).rejects.toThrow(/mayor a 0/);

  // Each field needs repair: the sign and the thousands comma go, which gives 2000.75, the blank
  // title becomes "Transacción", the unknown account "1" falls back to the oldest account, and
  // "COMIDA" finds the category "Comida" despite its case.
  await add({ ...bread, amount: '-2,000.75', title: ' ', account_id: '1', category_id: 'COMIDA' });
  const [comida] = await database.asPlatform((sql) =>
    sql(`select id from finance_categories where user_id = $1 and name = 'Comida'`, [user.id]),
  );
  expect(
    await stored('account_id, category_id, amount::float, title', 'finance_transactions'),
  ).toEqual([
    { account_id: oldest.id, category_id: comida?.id, amount: 2000.75, title: 'Transacción' },
  ]);
});

test('receipts come and go with their transaction, files included', async () => {
  await openAccount({});
  const { transaction } = await add({ ...bread, receipts: [photo] });
  await update({ id: transaction.id, title: 'Café', receipts: [photo] });
  // The update adds its receipt to the first one and doesn't replace it, hence two. The count is
  // polled, as the rows may arrive after the update has returned.
  await expect.poll(() => stored('id', 'finance_receipts')).toHaveLength(2);
  const [receipt] = await stored('storage_path, file_name', 'finance_receipts');
  expect(receipt).toEqual({
    file_name: 'café 1.png',
    storage_path: expect.stringMatching(
      new RegExp(`^${user.id}/${transaction.id}/\\d+-caf__1.png$`),
    ),
  });

  expect(await receiptFiles()).toHaveLength(2);
  // Rows and files live in different places, so both are checked: a file left in storage would
  // have no row pointing to it any more.
  await remove(transaction.id);
  expect(await stored('id', 'finance_receipts')).toEqual([]);
  expect(await receiptFiles()).toEqual([]);
  // A second delete succeeds: another page may still have listed the transaction.
  await remove(transaction.id);
});

test('without a connection a transaction is kept, and what was lost of it is told', async () => {
  const { id } = await openAccount({});
  await connect(false);
  const repeatIt = { frequency: 'monthly' as const, until: null };
  const draft = { ...bread, account_id: id, date: '2026-01-31' };
  const told = listenToNotices();
  await add({ ...draft, receipts: [photo], repeat: repeatIt });
  // The receipt is the part that can't wait for the connection. The user is told while still
  // offline, and the transaction itself and its rule are kept and sent later.
  await expect.poll(() => told).toEqual(['Sin comprobante: Pan']);
  await connect(true);
  expect(await stored('title', 'finance_transactions')).toEqual([{ title: 'Pan' }]);
  // A monthly rule from January 31st has no such day in February, so its next day is the last one
  // of that month, 2026-02-28.
  const days = 'start_date::text as first, next_run_date::text as next';
  expect(await stored(days, 'finance_recurring_transactions')).toEqual([
    { first: '2026-01-31', next: '2026-02-28' },
  ]);
});

test('a stored transaction can be repeated from now on, by one rule however often it is asked for', async () => {
  const { id: account_id } = await openAccount({});
  const draft = { ...bread, account_id, date: '2026-01-31' };
  const monthly = { frequency: 'monthly' as const, until: null };
  const { transaction } = await add({ ...draft, repeat: monthly });
  // Only `Date` is faked, so that the timers behind polling and requests keep running. Months
  // count from zero, which makes this April 30th.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 3, 30, 12) });
  onTestFinished(() => void vi.useRealTimers());
  // The transaction already has a rule, so this changes that rule and doesn't add a second. Its
  // days are January 31st, February 28th, March 31st, April 30th and May 31st. The next one after
  // today is May 31st, which also shows that the 31st is remembered after shorter months.
  await update({ id: transaction.id, repeat: { ...draft, ...monthly, amount: 3 } });
  const columns = 'amount::float, start_date::text as first, next_run_date::text as next';
  expect(await stored(columns, 'finance_recurring_transactions')).toEqual([
    { amount: 3, first: '2026-01-31', next: '2026-05-31' },
  ]);
});

test('a payment that gets another frequency changes the rules behind it, and their next day', async () => {
  const { id: account_id } = await openAccount({});
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 3, 29, 12) });
  onTestFinished(() => void vi.useRealTimers());
  const draft = { ...bread, account_id, date: '2026-04-28' };
  const { transaction } = await add({ ...draft, repeat: { frequency: 'weekly', until: null } });
  // Earlier releases could store a second one.
  await repeat({
    ...{ ...rent, account_id, id: transaction.id, frequency: 'yearly' },
    ...{ start_date: '2026-03-10', next_run_date: '2027-03-10' },
  });
  const listed = mount(useRecurringTransactions).result;
  // Both rules have to be in the list before `rulesBehind` picks from it, otherwise the second
  // would keep its yearly frequency.
  await vi.waitFor(() => expect(listed.current.data).toHaveLength(2));
  const rules = rulesBehind(transaction.id, listed.current.data ?? []);
  // The new amount of 9 is for the payment alone, so the rules keep 2 and 20. The frequency
  // reaches both, and each counts from its own start: April 28th leads to May 28th, and March 10th
  // to May 10th, since April 10th has passed by the 29th.
  await update({
    ...{ id: transaction.id, amount: 9, rules },
    repeat: { ...draft, frequency: 'monthly', until: null },
  });
  const columns = 'amount::float, frequency, next_run_date::text as next';
  expect(await stored(columns, 'finance_recurring_transactions')).toEqual([
    { amount: 2, frequency: 'monthly', next: '2026-05-28' },
    { amount: 20, frequency: 'monthly', next: '2026-05-10' },
  ]);
});

test('a payment and the start of its rule are moved to today without a second payment', async () => {
  const { id: account_id } = await openAccount({});
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 3, 29, 12) });
  onTestFinished(() => void vi.useRealTimers());
  const monthly = { frequency: 'monthly' as const, until: null };
  const { transaction } = await add({ ...bread, account_id, date: '2026-04-28', repeat: monthly });
  const lists = mount(() => [useFinanceTransactions(), useRecurringTransactions()] as const).result;
  await vi.waitFor(() => expect(lists.current.map(({ data }) => data?.length)).toEqual([1, 1]));
  // The payment moves first and the rule follows. Once both stand on April 29th, the run finds
  // that day already paid, records nothing, and leaves May 29th as the next day.
  await update({ id: transaction.id, date: '2026-04-29' });
  const [rule] = lists.current[1].data ?? [];
  await write(useUpdateRecurringTransaction)({ id: String(rule?.id), start_date: '2026-04-29' });
  expect(await runDueRecurringTransactions(user.id)).toBe(0);
  expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual([
    { next: '2026-05-29' },
  ]);
});

test('nothing new is entered into an account that another device has deleted, and a sentence says why', async () => {
  const { id: account_id } = await openAccount({});
  const { id: other } = await openAccount({});
  const { transaction } = await add({ ...bread, account_id });
  const { transaction: moved } = await add({ ...bread, account_id: other });
  await repeat({ ...rent, account_id, start_date: '2026-03-03' });
  // Goes straight to the table and past the app's own hooks, as a deletion on another device
  // would. The account's row stays and is only marked inactive.
  await user.client.from('finance_accounts').update({ is_active: false }).eq('id', account_id);

  // Three ways into the deleted account: a new transaction, an existing one moved over from the
  // other account, and a new rule.
  for (const attempt of [
    () => add({ ...bread, account_id }),
    () => update({ id: moved.id, account_id }),
    () => repeat({ ...rent, account_id }),
  ]) {
    // Turns the rejection into a value, so that the sentence built from it can be checked.
    const error = await attempt().catch((thrown) => thrown);
    expect(explain('No', error)).toMatch(/^No\. La cuenta se eliminó en otro dispositivo/);
  }
  // The rule is due on this very day, March 3rd, so the zero comes from the deleted account and
  // not from the date.
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 3))).toBe(0);
  // What was in the account before its deletion can still be edited. Only new entries are refused.
  await update({ id: transaction.id, title: 'Pan de ayer' });

  const told: string[] = [];
  const listen = (event: Event) => told.push((event as CustomEvent).detail.message);
  window.addEventListener('show-toast', listen);
  onTestFinished(() => window.removeEventListener('show-toast', listen));
  await connect(false);
  // Without a connection the entry can't be refused yet, so this resolves. The refusal comes when
  // it is sent, and the toast has to name the transaction because the user may have moved on by
  // then.
  await add({ ...bread, account_id, title: 'Leche' });
  await connect(true);
  await expect.poll(() => told.join()).toMatch(/Leche.*La cuenta se eliminó/);
  expect(await stored('title', 'finance_transactions')).toEqual([
    { title: 'Pan de ayer' },
    { title: 'Pan' },
  ]);
});

test('a refused transfer leaves nothing behind', async () => {
  const { id } = await openAccount({});
  const other = await openAccount({});
  const transfer = write(useCreateTransfer);
  const draft = { fromAccountId: id, toAccountId: other.id, amount: 10, date: '2026-01-31' };
  // The amount sent is fine and only the one that arrives is too large for its column. Finding no
  // transfer and no transaction afterwards shows that the two sides are stored together or not at
  // all.
  await expect(transfer({ ...draft, targetAmount: 1e20 })).rejects.toThrow(/overflow/);
  expect(await stored('id', 'finance_transfers')).toEqual([]);
  expect(await stored('id', 'finance_transactions')).toEqual([]);
});

describe('what waits for both sides of a transfer', () => {
  /** The side that was sent, 100 USD, then the one that arrived. */
  async function makeTransfer(targetAmount = 100, currency = 'USD') {
    const [from, to] = [await openAccount({}), await openAccount({ currency })];
    const list = mount(useFinanceTransactions).result;
    await write(useCreateTransfer)({
      ...{ fromAccountId: from.id, toAccountId: to.id, amount: 100, targetAmount },
      ...{ fromCurrency: 'USD', toCurrency: currency, date: '2026-01-31' },
    });
    // Reads the list anew at each call, in the order sent, received, and gives undefined for a
    // side that is gone. `sides` below is a snapshot from the start and doesn't follow later
    // changes.
    const shown = () =>
      [from, to].map(({ id }) => list.current.data?.find((row) => row.account_id === id));
    await vi.waitFor(() => expect(shown()).not.toContain(undefined));
    return { shown, sides: shown() as FinanceTransaction[] };
  }

  const amounts = (rows: ({ amount: number } | undefined)[]) => rows.map((row) => row?.amount);
  // Sorted by amount, so the comparison doesn't depend on the order in which the two sides were
  // written.
  const storedAmounts = async () =>
    amounts((await stored('amount::float', 'finance_transactions', 'amount')) as never);

  test('the same correction twice, by a page that shows them apart', async () => {
    const { sides } = await makeTransfer();
    await connect(false);
    // `seen` is the row as the page showed it when the user made the change. Both snapshots still
    // say 100, although the first update already brings the other side to 120. The second asks for
    // the same 120, so it must not count as a conflict.
    for (const seen of sides) await update({ id: seen.id, amount: 120, seen });
    await connect(true);
    await vi.waitFor(async () => expect(await storedAmounts()).toEqual([120, 120]));
    expect(useOfflineStore.getState()).toMatchObject({ pending: 0, conflicts: [] });
  });

  test('asks before it replaces what another device has changed with the other side', async () => {
    const [sent, received] = (await makeTransfer()).sides as [
      FinanceTransaction,
      FinanceTransaction,
    ];
    // The other device corrects the sent side, and the database carries the 120 over to the
    // received one. The page still believes in 100 there, so its 500 must wait as a conflict and
    // both stored amounts stay at 120.
    await user.client.from('finance_transactions').update({ amount: 120 }).eq('id', sent.id);
    await update({ id: received.id, amount: 500, seen: received });
    await vi.waitFor(() => expect(useOfflineStore.getState().conflicts).toHaveLength(1));
    expect(await storedAmounts()).toEqual([120, 120]);
  });

  // With one currency a change reaches both sides: 120 gives [120, 120], then 130 gives [130,
  // 130]. With 100 USD against 404 COP each side stands alone: first [120, 404], then [120, 130].
  test.each([
    ['both accounts', 'USD', 100, [120, 120], [130, 130]],
    ['its own account alone', 'COP', 404, [120, 404], [120, 130]],
  ])(
    'shows at once in %s, and is stored without a question',
    async (_, currency, credited, first, second) => {
      const { shown } = await makeTransfer(credited, currency);
      await connect(false);
      for (const [side, amount, expected] of [
        [0, 120, first],
        [1, 130, second],
      ] as const) {
        // Read again in each round, so the second change is based on the outcome of the first. A
        // snapshot from the start would carry an outdated amount in the first case.
        const seen = shown()[side] as FinanceTransaction;
        await update({ id: seen.id, amount, seen });
        await vi.waitFor(() => expect(amounts(shown())).toEqual(expected));
      }
      await connect(true);
      await vi.waitFor(async () => expect(await storedAmounts()).toEqual(second));
      expect(useOfflineStore.getState()).toMatchObject({ pending: 0, conflicts: [] });
    },
  );

  test('is news of the other side also to the page that changes one', async () => {
    const { sides } = await makeTransfer();
    const [sent, received] = sides as [FinanceTransaction, FinanceTransaction];
    const rows = user.client.from('finance_transactions');
    // The header names the page that makes the change. The side it touches is logged under that
    // name, while the side that the database adjusts gets null, so a page that ignores its own
    // changes still hears of the other side.
    await rows.update({ amount: 120 }).eq('id', sent.id).setHeader('x-client-info', 'page');
    await rows.delete().eq('id', received.id).setHeader('x-client-info', 'page');
    const { data } = await user.client
      .from('app_changes')
      .select('row_ids, page')
      .order('changed_at');
    // Each statement logs two rows, one per side, so the last four belong to the update and the
    // deletion. Earlier entries are cut off.
    expect(data?.slice(-4)).toEqual([
      { row_ids: [received.id], page: null },
      { row_ids: [sent.id], page: 'page' },
      { row_ids: [sent.id], page: null },
      { row_ids: [received.id], page: 'page' },
    ]);
  });

  test('a deletion takes both, receipts included, and a second one finds nothing to do', async () => {
    const { shown, sides } = await makeTransfer();
    const [sent, received] = sides as [FinanceTransaction, FinanceTransaction];
    // The receipt hangs on the received side while the deletion below names the sent one, which
    // shows that files of the partner are removed as well.
    await update({ id: received.id, receipts: [photo] });
    await expect.poll(() => stored('id', 'finance_receipts')).toHaveLength(1);
    await remove(sent.id);
    expect(shown()).toEqual([undefined, undefined]);
    expect(await receiptFiles()).toEqual([]);

    const { sides: others, shown: shownLater } = await makeTransfer();
    await connect(false);
    // The first deletion also takes the partner, so the second one in the queue names a row that
    // is gone by the time it is sent. That has to pass quietly, with nothing pending and no
    // conflict.
    for (const { id } of others) await remove(id);
    expect(shownLater()).toEqual([undefined, undefined]);
    await connect(true);
    await vi.waitFor(async () => expect(await storedAmounts()).toEqual([]));
    expect(useOfflineStore.getState()).toMatchObject({ pending: 0, conflicts: [] });
  });
});

/**
 * A daily rule that lacks only its account. With this start, a run on March 3rd owes three
 * payments, for the 1st, 2nd and 3rd, unless a test overrides the dates.
 */
const rent = {
  category_id: null,
  title: 'Alquiler',
  amount: 20,
  type: 'expense' as const,
  frequency: 'daily' as const,
  start_date: '2026-03-01',
};

test('a payment is recorded once, even when the rule was never told', async () => {
  // Three payments of 20 use 60 of the 70, so another 20 would not fit. When the rule is set back
  // to March 1st, the run must recognise the recorded payments before the budget can hold them
  // back, or the rule would never get on to March 4th.
  const { id } = await openAccount({ budget_limit: 70, strict_limit: true });
  await repeat({ ...rent, account_id: id });
  const run = () => runDueRecurringTransactions(user.id, new Date(2026, 2, 3));
  expect(await run()).toBe(3);
  await database.asPlatform((sql) =>
    sql(`update finance_recurring_transactions set next_run_date = '2026-03-01'`),
  );
  expect(await run()).toBe(0);
  expect(await stored('date::text', 'finance_transactions')).toHaveLength(3);
  expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual([
    { next: '2026-03-04' },
  ]);
});

/** Today is March 10th, and the lists of payments and rules are on the screen. */
async function addListedRule(values: object) {
  const { id: account_id } = await openAccount({});
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 10, 12) });
  onTestFinished(() => void vi.useRealTimers());
  // `values` comes after the defaults and can replace the frequency or the dates, but not the
  // account.
  const { id } = await repeat({ ...rent, frequency: 'monthly', ...values, account_id });
  const lists = mount(() => [useFinanceTransactions(), useRecurringTransactions()] as const).result;
  // A list that hasn't loaded has no length, so zero payments and one rule means that both have
  // arrived.
  await vi.waitFor(() => expect(lists.current.map(({ data }) => data?.length)).toEqual([0, 1]));
  return id;
}

// The columns are the name, the values at creation, the change during the run, a change after it,
// and the next day expected. Today is March 10th. Weekly from January 31st passes March 7th and
// comes to March 14th, while a later start on January 5th gives April 5th, as March 5th is over.
test.each([
  ['amount', {}, { amount: 25 }, { start_date: '2026-01-05' }, '2026-04-05'],
  ['frequency', {}, { frequency: 'weekly' }, {}, '2026-03-14'],
  ['end', { end_date: '2026-03-01' }, { end_date: null }, {}, '2026-03-31'],
  [
    'end',
    { end_date: '2026-03-01' },
    { end_date: null },
    { start_date: '2026-01-05' },
    '2026-04-05',
  ],
  ['start', {}, { start_date: '2026-01-05' }, {}, '2026-03-31'],
  ['start', { start_date: '2026-02-16' }, { start_date: '2026-02-20' }, {}, '2026-03-20'],
  [
    'start',
    { start_date: '2026-02-16' },
    { start_date: '2026-02-20' },
    { start_date: '2026-02-05' },
    '2026-04-05',
  ],
])(
  'a rule whose %s changes while a run records its payments gets each payment once, and none is missed',
  async (_, values, changes, later, next) => {
    const id = await addListedRule({ start_date: '2026-01-31', ...values });
    const change = write(useUpdateRecurringTransaction);
    // Keeps the real function from before the stub, which would otherwise call itself.
    const send = globalThis.fetch;
    onTestFinished(() => void vi.unstubAllGlobals());
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      // Matches the recording of payments only: the table of rules is called
      // `finance_recurring_transactions`, which doesn't contain this text. Waiting for the change
      // before the payment is sent puts it between the run's look at the rule and its write.
      if (request[1]?.method === 'POST' && String(request[0]).includes('finance_transactions')) {
        await change({ id, ...changes });
      }
      return send(...request);
    });
    expect(await runDueRecurringTransactions(user.id)).toBeGreaterThan(0);
    vi.unstubAllGlobals();
    // Some rows pass nothing but the id here. Either way the second run must find nothing due,
    // neither a payment already made nor a day before today on the new schedule.
    await change({ id, ...later });
    expect(await runDueRecurringTransactions(user.id)).toBe(0);
    expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual([
      { next },
    ]);
  },
);

describe.each([true, false])('with a connection: %s', (isOnline) => {
  // Today is March 10th. The weekly rule moved from the 2nd to the 4th pays March 4th but not the
  // 9th, an old day, and goes on to the 11th. In the last row the next day was already in 2027, so
  // January 20th and February 20th aren't made up for, and the rule goes on from March 20th.
  test.each<[string, object, object[], string[], string]>([
    ['start', { start_date: '2026-03-10' }, [{ start_date: '2026-04-01' }], [], '2026-04-01'],
    [
      'weekday',
      { frequency: 'weekly', start_date: '2026-03-02' },
      [{ start_date: '2026-03-04' }],
      ['03-04'],
      '2026-03-11',
    ],
    [
      'frequency',
      { frequency: 'weekly', start_date: '2026-01-01' },
      [{ frequency: 'monthly' }],
      ['01-01', '02-01', '03-01'],
      '2026-04-01',
    ],
    [
      'frequency and then its start',
      { frequency: 'yearly', start_date: '2026-01-15', next_run_date: '2027-01-15' },
      [{ frequency: 'monthly' }, { start_date: '2026-01-20' }],
      [],
      '2026-03-20',
    ],
  ])(
    'a rule that gets another %s comes on its new days alone',
    async (_, values, edits, paid, next) => {
      const id = await addListedRule(values);
      await connect(isOnline);
      // Without a pause, so that the list isn't fetched again in between.
      for (const edit of edits) await write(useUpdateRecurringTransaction)({ id, ...edit });
      // In the offline round this sends the waiting edits, which have to arrive before the run
      // reads the rule.
      await connect(true);
      await runDueRecurringTransactions(user.id);
      expect(await stored('date::text', 'finance_transactions', 'date')).toEqual(
        paid.map((day) => ({ date: `2026-${day}` })),
      );
      expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual(
        [{ next }],
      );
    },
  );
});

test('a strict budget holds payments back, says so, and leaves them due, also in two runs at once', async () => {
  const toasts = vi.fn();
  window.addEventListener('show-toast', (event) => toasts((event as CustomEvent).detail.message));
  const { id } = await openAccount({ budget_limit: 100, strict_limit: true });
  await add({ ...bread, amount: 70, account_id: id, date: '2026-03-01' });
  await repeat({ ...rent, account_id: id });
  await repeat({ ...rent, account_id: id, title: 'Luz', amount: 15 });
  const run = () => runDueRecurringTransactions(user.id, new Date(2026, 2, 1));
  // With 70 spent, 30 of the 100 are left. "Alquiler" takes 20, and "Luz" with 15 would reach 105,
  // so it is held back and stays due on March 1st. Both runs meet the same payment, but only one
  // may count it, hence one 1 and one 0 in either order.
  expect((await Promise.all([run(), run()])).sort()).toEqual([0, 1]);
  await vi.waitFor(() =>
    expect(toasts).toHaveBeenCalledWith(
      'Recurrente "Luz" omitida: límite estricto de presupuesto alcanzado',
    ),
  );
  expect(
    await stored('title, next_run_date::text as next', 'finance_recurring_transactions'),
  ).toEqual([
    { title: 'Alquiler', next: '2026-03-02' },
    { title: 'Luz', next: '2026-03-01' },
  ]);
});

test('own categories come first, also those that only the preferences hold', async () => {
  // Two entries that exist in the preferences but not in the table of categories. The one without
  // an id never shows up in the list, yet it must survive the deletions below unchanged.
  const copy = { id: crypto.randomUUID(), name: 'Zapatos' };
  await database.asPlatform((sql) =>
    sql('insert into app_user_preferences (user_id, preferences) values ($1, $2)', [
      user.id,
      { finance_custom_categories: [copy, { name: 'sin id' }] },
    ]),
  );
  await usePreferencesStore.getState().fetchPreferences(user.id);
  const fields = { type: 'expense' as const, icon: 'pets', color: 'bg-primary' };
  const id = crypto.randomUUID();
  await write(useCreateCategory)({ id, name: ' Árbol ', ...fields });
  const { result } = mount(useFinanceCategories);
  const names = () => result.current.data?.map(({ name }) => name).slice(0, 3);
  await vi.waitFor(() => expect(names()).toEqual(['Árbol', 'Zapatos', 'Comida']));

  await openAccount({});
  await add({ ...bread, category_id: id });
  // With its copy still there, the other device would store the category again.
  const accept = refuse('PATCH', 'app_user_preferences');
  // The preferences can't be written, so the deletion fails as a whole: the category is still
  // there and the transaction still points to it.
  await expect(write(useDeleteCategory)(id)).rejects.toThrow();
  accept();
  expect(await stored('name', 'finance_categories', 'name')).toContainEqual({ name: 'Árbol' });
  expect(await stored('category_id', 'finance_transactions')).toEqual([{ category_id: id }]);

  // Now the category itself can't be deleted. The copies in the preferences must read as before,
  // so a deletion that fails halfway loses nothing there.
  const keep = refuse('DELETE', 'finance_categories');
  await expect(write(useDeleteCategory)(id)).rejects.toThrow();
  keep();
  expect(
    await stored(
      `preferences -> 'finance_custom_categories' as copies`,
      'app_user_preferences',
      'user_id',
    ),
  ).toEqual([{ copies: [copy, { name: 'sin id' }] }]);

  await write(useDeleteCategory)(id);
  await vi.waitFor(() => expect(names()).toEqual(['Zapatos', 'Comida', 'Compras']));
  expect(await stored('category_id', 'finance_transactions')).toEqual([{ category_id: null }]);
});

test('what is no backup changes nothing; a reset takes the files along', async () => {
  await openAccount({});
  await add({ ...bread, receipts: [photo] });
  await expect.poll(() => stored('id', 'finance_receipts')).toHaveLength(1);
  const restore = write(useImportFinanceBackup);
  // Three ways to be no backup: broken JSON, a version that is text and not a number, and a right
  // version without its lists. Each has to be refused before anything is erased, as the count
  // below shows.
  for (const text of ['{', '{"version":"1","accounts":[],"transactions":[]}', '{"version":1}']) {
    await expect(restore(text)).rejects.toThrow('invalid-format');
  }
  expect(await stored('id', 'finance_transactions')).toHaveLength(1);

  await write(useResetFinanceData)();
  expect(await stored('id', 'finance_accounts')).toEqual([]);
  expect(await receiptFiles()).toEqual([]);
});

test('a rate is applied only to the currency that it was looked up for', async () => {
  const { id: accountId } = await openAccount({ balance: 100 });
  const convert = write(useConvertAccountCurrency);
  const toPesos = { accountId, oldCurrency: 'USD', newCurrency: 'COP', rate: 4000 };
  await convert(toPesos);
  // Repeating the same conversion succeeds without effect. Applied twice, the rate would turn 100
  // USD into 1,600,000,000 and not 400,000. The third call still claims USD while the account is
  // in COP, so it is refused.
  await convert(toPesos);
  await expect(convert({ ...toPesos, newCurrency: 'EUR', rate: 0.9 })).rejects.toThrow();
  expect(await stored('currency, balance::float', 'finance_accounts')).toEqual([
    { currency: 'COP', balance: 400_000 },
  ]);
});

test('amounts from a device that missed a conversion are converted and told of, or else refused', async () => {
  const { id, name } = await openAccount({ currency: 'COP' });
  // `entered_in` is the currency the user saw while typing. It lets a late amount be recognised:
  // at 0.00025, these 40,000 COP are 10 USD.
  const pesos = { ...bread, account_id: id, amount: 40_000, entered_in: 'COP' };
  // Called directly and not through the hook, so that the conversion comes from elsewhere, as on
  // another device.
  await user.client.rpc('convert_account_currency', {
    p_account_id: id,
    p_new_currency: 'USD',
    p_rate: 0.00025,
  });
  const told = listenToNotices();
  await connect(false);
  await add(pesos);
  await repeat({ ...rent, ...pesos, title: 'Gas' });
  await connect(true);
  onTestFinished(mount(useLateAmounts).unmount);
  await expect.poll(() => told.join()).toMatch(/Pan.*Gas/);

  await write(useUpdateAccount)({ id, budget_limit: 400_000, entered_in: 'COP' });
  await expect.poll(() => told.at(-1)).toBe(`Monto convertido: ${name}`);
  // Empties the array that the listener pushes to. Assigning a new one would leave the listener
  // writing to the old.
  told.length = 0;
  await add({ ...pesos, title: 'Leche' });
  await expect.poll(() => told).toEqual(['Monto convertido: Leche']);
  // The account was converted from COP and has never been in EUR, so there is no rate for this
  // amount and it is refused rather than stored as it stands.
  await expect(add({ ...pesos, entered_in: 'EUR' })).rejects.toThrow();
  expect(await stored('amount::float, description', 'finance_transactions')).toEqual(
    Array(2).fill({ amount: 10, description: '40000 COP → 10 USD' }),
  );
  expect(await stored('amount::float', 'finance_recurring_transactions')).toEqual([{ amount: 10 }]);
  expect(await stored('budget_limit::float', 'finance_accounts')).toEqual([{ budget_limit: 100 }]);
});

// After the conversion the rule stands at 850 × 4000 = 3,400,000 COP. A backup in USD brings it
// back to 850 and leaves it running. For EUR no rate is known, so the amount stays and the rule is
// stopped, since 3,400,000 would otherwise be charged in euros.
test.each([
  ['USD', { amount: 850, is_active: true }],
  ['EUR', { amount: 3_400_000, is_active: false }],
])('a backup in %s leaves no rule running in pesos, and no stray file', async (currency, rule) => {
  const account = await openAccount({});
  await repeat({ ...rent, account_id: account.id, amount: 850 });
  await add({ ...bread, receipts: [photo] });
  await expect.poll(() => stored('id', 'finance_receipts')).toHaveLength(1);
  await write(useConvertAccountCurrency)({
    accountId: account.id,
    oldCurrency: 'USD',
    newCurrency: 'COP',
    rate: 4000,
  });

  // Holds the account alone, without transactions. The import replaces what is there, so the
  // stored transaction goes, and its receipt file has to go with it.
  const backup = buildFinanceBackupJson([{ ...account, currency }], []);
  const { hasStoppedRules } = await write(useImportFinanceBackup)(backup);
  expect(hasStoppedRules).toBe(!rule.is_active);
  expect(await stored('amount::float, is_active', 'finance_recurring_transactions')).toEqual([
    rule,
  ]);
  expect(await receiptFiles()).toEqual([]);
});

test.each([
  [true, 'server', 1],
  [false, 'device', 0],
])('an export reads the server if it can (%s), and tells', async (isOnline, source, rows) => {
  const { id } = await openAccount({});
  const list = mount(useFinanceTransactions).result;
  await vi.waitFor(() => expect(list.current.data).toEqual([]));
  // Inserted past the hooks once the list has loaded as empty. Only an export that asks the server
  // again can see the row; offline the list stays at zero and the source is "device".
  await user.client
    .from('finance_transactions')
    .insert({ ...bread, user_id: user.id, account_id: id, date: '2026-01-31' });
  await connect(isOnline);
  const { result, unmount } = mount(useExportSource);
  await vi.waitFor(() => expect(result.current.data).toBe(source));
  expect(list.current.data).toHaveLength(rows);
  unmount();
});

test('a rule deleted without a connection is not charged', async () => {
  const { id } = await openAccount({});
  const rule = await repeat({ ...rent, account_id: id });
  await connect(false);
  await write(useDeleteRecurringTransaction)(rule.id);
  // Not awaited on purpose: the run starts while the deletion may still be on its way. The run
  // itself may fail in that state, which is why its error is dropped; what counts is that none of
  // the three due payments is stored.
  const connecting = connect(true);
  await runDueRecurringTransactions(user.id, new Date(2026, 2, 3)).catch(() => {});
  await connecting;
  expect(await stored('id', 'finance_transactions')).toEqual([]);
});

test('a stopped rule books nothing', async () => {
  const { id } = await openAccount({});
  const rule = await repeat({ ...rent, account_id: id });
  await database.asPlatform((sql) =>
    sql('update finance_recurring_transactions set is_active = false where id = $1', [rule.id]),
  );
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 3))).toBe(0);
  expect(await stored('id', 'finance_transactions')).toEqual([]);
});

test('payments that another device has just recorded show up, and nobody is asked about them', async () => {
  const { id } = await openAccount({});
  await repeat({ ...rent, account_id: id });
  const lists = mount(() => [useFinanceTransactions(), useRecurringTransactions()] as const);
  onTestFinished(lists.unmount);
  const shown = () => lists.result.current.map(({ data }) => data?.length);
  await expect.poll(shown).toEqual([0, 1]);
  // Another device records March 1st and moves the rule on, while the list here still says that
  // day is due. The run must count nothing of its own and bring the new payment onto the screen.
  await database.asPlatform(async (sql) => {
    await sql(
      `insert into finance_transactions (user_id, account_id, amount, type, title, date)
       values ($1, $2, 20, 'expense', 'Alquiler', '2026-03-01')`,
      [user.id, id],
    );
    await sql(`update finance_recurring_transactions set next_run_date = '2026-03-02'`);
  });
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 1))).toBe(0);
  await expect.poll(shown).toEqual([1, 1]);

  await database.asPlatform((sql) =>
    sql(`update finance_recurring_transactions set next_run_date = '2026-03-03'`),
  );
  // The page last saw March 2nd as the next day, but the database now says March 3rd. The stored
  // day wins, so one payment is made and not two, and the difference isn't put to the user as a
  // conflict.
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 3))).toBe(1);
  expect(useOfflineStore.getState().conflicts).toEqual([]);
  expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual([
    { next: '2026-03-04' },
  ]);
});

test('a rule that starts today is charged when the open page gets its connection', async () => {
  const { id } = await openAccount({});
  await connect(false);
  // Uses the real day, because the hook that starts the run takes no date. Nothing is due on the
  // server until the connection returns and the waiting rule is sent.
  await repeat({ ...rent, account_id: id, start_date: toDayKey(new Date()) });
  onTestFinished(mount(() => useRecurringRun(true)).unmount);
  await connect(true);
  await expect.poll(() => stored('id', 'finance_transactions')).toHaveLength(1);
});

test('a rule whose end another device has just removed goes on after its last payment', async () => {
  const { id } = await openAccount({});
  await repeat({ ...rent, account_id: id, end_date: rent.start_date });
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 1))).toBe(1);
  // The end is reached, so nothing is recorded, but this run mustn't lose track of where the rule
  // stands. Once the end is gone, March 2nd is still owed and gets paid.
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 2))).toBe(0);
  await user.client
    .from('finance_recurring_transactions')
    .update({ end_date: null })
    .eq('title', rent.title);
  expect(await runDueRecurringTransactions(user.id, new Date(2026, 2, 2))).toBe(1);
});

test('a run goes on when a single answer is lost', async () => {
  const { id } = await openAccount({});
  await repeat({ ...rent, account_id: id });
  const { fetch } = globalThis;
  // Fails the first time only and then returns undefined, so one POST loses its answer and later
  // ones pass.
  const lose = vi.fn().mockRejectedValueOnce(new TypeError('Failed to fetch'));
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // The request is completed before the failure is thrown, so the server has done its work and
    // just the answer is missing. The run has to cope with that and still move the rule on to
    // March 2nd.
    const answer = await fetch(url, init);
    if (init?.method === 'POST') await lose();
    return answer;
  });
  await runDueRecurringTransactions(user.id, new Date(2026, 2, 1));
  expect(await stored('next_run_date::text as next', 'finance_recurring_transactions')).toEqual([
    { next: '2026-03-02' },
  ]);
});

test('a start that is corrected after the answer to a payment was lost leads to no second one', async () => {
  const id = await addListedRule({ start_date: '2026-03-09' });
  const restore = loseAnswers('POST', 'finance_transactions');
  // Here the answers stay lost until `restore`, so the run gives up with an error although the
  // payment of March 9th is stored.
  await expect(runDueRecurringTransactions(user.id)).rejects.toThrow('Failed to fetch');
  restore();
  // The rule would now be due on March 8th for the same month. The payment of the 9th already
  // covers it, so the next run records nothing.
  await write(useUpdateRecurringTransaction)({ id, start_date: '2026-03-08' });
  expect(await runDueRecurringTransactions(user.id)).toBe(0);
  expect(await stored('date::text', 'finance_transactions')).toEqual([{ date: '2026-03-09' }]);
});

test('a run that loses its connection is made up for, so that the next day is known', async () => {
  const { id } = await openAccount({});
  const today = toDayKey(new Date());
  await repeat({ ...rent, account_id: id, start_date: today });
  const restore = loseAnswers('POST', 'finance_transactions');
  onTestFinished(mount(() => useRecurringRun(true)).unmount);
  // The payment is stored, but the page doesn't learn of it. Answers may be restored only after
  // this point, or the run might simply succeed.
  await expect.poll(() => stored('id', 'finance_transactions')).toHaveLength(1);
  restore();
  await connect(false);
  // Coming back online starts another run in the mounted hook. It finds today's payment recorded,
  // moves the rule on to tomorrow and adds no second payment.
  await connect(true);
  await expect
    .poll(() => stored('next_run_date::text as next', 'finance_recurring_transactions'))
    .toEqual([{ next: dayAfter(today) }]);
  expect(await stored('id', 'finance_transactions')).toHaveLength(1);
});
