/*
 * Generates random sequences of money operations and plays each one twice, through the app's write
 * hooks and in a plain ledger, so that the two can be compared afterwards. A step holds just the
 * name of an operation and some numbers; play turns these into an existing account and hands both
 * to the matching entry of plays. The History object is the shared state: operations change its
 * accounts, date, connection and backup in place, and later steps build on that. Steps must
 * therefore be awaited one after another, in order.
 */
import fc from 'fast-check';
import { addDays, toDayKey } from '@/core/dates';
import {
  type FinanceAccount,
  useConvertAccountCurrency,
  useCreateAccount,
  useDeleteAccount,
  useUpdateAccount,
} from '../data/accounts';
import { buildFinanceBackupJson, useImportFinanceBackup } from '../data/backup';
import { runDueRecurringTransactions, useCreateRecurringTransaction } from '../data/recurring';
import {
  type FinanceTransaction,
  useCreateTransaction,
  useDeleteTransaction,
  useUpdateTransaction,
} from '../data/transactions';
import { useCreateTransfer } from '../data/transfers';
import { convert, type Ledger } from './money.ledger';

/**
 * Calls hooks, so it has to run inside a mounted component or hook.
 */
export const useWrites = () => ({
  open: useCreateAccount().mutateAsync,
  correct: useUpdateAccount().mutateAsync,
  close: useDeleteAccount().mutateAsync,
  convert: useConvertAccountCurrency().mutateAsync,
  add: useCreateTransaction().mutateAsync,
  edit: useUpdateTransaction().mutateAsync,
  remove: useDeleteTransaction().mutateAsync,
  transfer: useCreateTransfer().mutateAsync,
  repeat: useCreateRecurringTransaction().mutateAsync,
  restore: useImportFinanceBackup().mutateAsync,
});

export interface Lists {
  accounts: FinanceAccount[];
  transactions: FinanceTransaction[];
}

/** One user's doings with money, each written down in the ledger as well. */
export interface History {
  userId: string;
  writes: ReturnType<typeof useWrites>;
  readLists: () => Promise<Lists>;
  /**
   * Called with the state just entered: true when the connection is back, false when it is lost.
   */
  connect: (again: boolean) => Promise<void>;
  isConnected: boolean;
  ledger: Ledger;
  /**
   * The open accounts. Steps pick from them by position, so closing one shifts those after it.
   */
  accounts: Account[];
  /**
   * The pretended today. Just wait moves it, and it dates new payments and rules.
   */
  now: Date;
  /**
   * Set by backUp and cleared once restoreOlder has used it.
   */
  backup?: { text: string; accounts: Account[]; restoreLedger: () => void };
}

interface Account extends Pick<FinanceAccount, 'id' | 'name' | 'currency'> {
  /** The exchange rate of the account's last conversion. */
  rate?: number;
}

/**
 * One record serves all the operations, and each takes what it needs. So row may pick a payment, a
 * second account, a number of days or an interval.
 */
const details = fc.record({
  type: fc.constantFrom('income' as const, 'expense' as const),
  /** Picks one of the existing accounts: the number wraps round at the end of their list. */
  account: fc.nat(5),
  row: fc.nat(20),
  cents: fc.oneof(fc.integer({ min: 1, max: 300 }), fc.integer({ min: 1, max: 99_999_999 })),
  rate: fc.constantFrom(4000, 0.00025, 0.057, 0.5, 1.09),
});
type Details = typeof details extends fc.Arbitrary<infer Value> ? Value : never;

/** For work that is never queued: without a connection it must fail and change nothing. */
async function needsConnection({ isConnected }: History, work: () => Promise<unknown>) {
  // A refusal becomes false, whatever its reason, so that it can be compared with the connection.
  // Both mismatches throw: done while offline, and refused while online.
  const isDone = await work().then(
    () => true,
    () => false,
  );
  if (isDone !== isConnected)
    throw new Error(isDone ? 'It can’t have been done' : 'It was refused');
  return isDone;
}

/** One side of some transfer, then the other. */
async function findTransfer({ readLists }: History, number: number) {
  const sides = (await readLists()).transactions.filter(({ transfer_id }) => transfer_id);
  // Without transfers this is a remainder by 0, NaN, which finds no side; callers return when
  // either side is absent.
  const side = sides[number % sides.length];
  return [side, sides.find((row) => row !== side && row.transfer_id === side?.transfer_id)];
}

/**
 * The account's present currency comes first; entered_in steps in where the row has no account.
 */
const currencyOf = ({ account, entered_in }: FinanceTransaction) =>
  account?.currency ?? entered_in ?? undefined;

/**
 * Must give the same keys that transfer writes into the ledger: the income side of transfer 7 is
 * "7 in", the other "7 out".
 */
const keyOf = ({ transfer_id, type }: FinanceTransaction) =>
  `${transfer_id} ${type === 'income' ? 'in' : 'out'}`;

/**
 * Whole cents as a BigInt, so the ledger adds without rounding: an expense of 250 becomes -250n.
 */
const signed = ({ type, cents }: Details) => BigInt(type === 'income' ? cents : -cents);

/** Each does the same on the page and in the ledger. */
const plays = {
  async open({ writes, ledger, accounts }: History, details: Details) {
    const name = ledger.nextName();
    accounts.push(await writes.open({ name, balance: Number(signed(details)) / 100 }));
    ledger.accounts.set(name, signed(details));
  },

  async correct({ writes, ledger }: History, details: Details, { id, name }: Account) {
    await writes.correct({ id, balance: Number(signed(details)) / 100 });
    ledger.accounts.set(name, signed(details));
  },

  async close({ writes, ledger, accounts }: History, _: Details, account: Account) {
    await writes.close(account.id);
    ledger.accounts.delete(account.name);
    // Finds the account by identity, so it must be the very object from history.accounts and not a
    // copy.
    accounts.splice(accounts.indexOf(account), 1);
  },

  async convert(history: History, { rate }: Details, account: Account) {
    const { writes, ledger } = history;
    // Beyond this the page's own numbers don't tell cents any more.
    if (ledger.largest > 1e9) return;
    const newCurrency = account.currency === 'USD' ? 'COP' : 'USD';
    const conversion = { accountId: account.id, oldCurrency: account.currency, newCurrency, rate };
    if (!(await needsConnection(history, () => writes.convert(conversion)))) return;
    // Reached after success alone; a refused conversion must leave the currency, the rate and the
    // ledger as they were.
    Object.assign(account, { currency: newCurrency, rate });
    ledger.convert(account.name, rate);
  },

  async add({ writes, ledger, now }: History, details: Details, account: Account) {
    const { transaction } = await writes.add({
      account_id: account.id,
      amount: details.cents / 100,
      type: details.type,
      title: 'Compra',
      date: toDayKey(now),
    });
    ledger.entries.set(transaction.id, { account: account.name, cents: signed(details) });
  },

  /** From a device that missed the account's last conversion. */
  async addLate({ writes, ledger, now, isConnected }: History, details: Details, account: Account) {
    // Needs an earlier conversion, as the amount is entered in the currency from before it. After
    // USD to COP at 4000, a late 250 cents count as 250 × 4000 = 1,000,000.
    if (!account.rate || !isConnected) return;
    const { transaction } = await writes.add({
      account_id: account.id,
      amount: details.cents / 100,
      entered_in: account.currency === 'USD' ? 'COP' : 'USD',
      type: 'income',
      title: 'Venta',
      date: toDayKey(now),
    });
    const cents = convert(BigInt(details.cents), account.rate);
    ledger.entries.set(transaction.id, { account: account.name, cents });
  },

  async edit({ writes, ledger }: History, details: Details, account: Account) {
    const id = ledger.rowAt(details.row);
    if (!id) return;
    const { type, cents } = details;
    await writes.edit({ id, account_id: account.id, type, amount: (cents / 100).toFixed(2) });
    ledger.entries.set(id, { account: account.name, cents: signed(details) });
  },

  async remove({ writes, ledger }: History, { row }: Details) {
    const id = ledger.rowAt(row);
    if (!id) return;
    await writes.remove(id);
    ledger.entries.delete(id);
  },

  async transfer({ writes, ledger, accounts, now }: History, details: Details, from: Account) {
    // The row number wraps round the accounts too. It may land on the paying account, and then
    // nothing is done.
    const to = accounts[details.row % accounts.length];
    if (!to || to === from) return;
    const { cents, rate } = details;
    const isConverted = to.currency !== from.currency;
    // At least one cent arrives: 200 cents at 0.00025 round to 0 and are raised to 1. Between
    // equal currencies the rate is ignored.
    const credited = isConverted ? Math.max(1, Math.round(cents * rate)) : cents;
    const { id } = await writes.transfer({
      fromAccountId: from.id,
      toAccountId: to.id,
      amount: cents / 100,
      targetAmount: credited / 100,
      date: toDayKey(now),
      fromCurrency: from.currency,
      toCurrency: to.currency,
    });
    ledger.entries.set(`${id} out`, { account: from.name, cents: BigInt(-cents) });
    ledger.entries.set(`${id} in`, { account: to.name, cents: BigInt(credited) });
  },

  async editSide(history: History, { cents }: Details) {
    const { writes, ledger } = history;
    const [side, other] = await findTransfer(history, cents);
    if (!side || !other) return;
    const currency = currencyOf(side);
    // The page is told about one side, while the ledger gets both keys and whether the sides share
    // a currency.
    ledger.changeSide(keyOf(side), keyOf(other), BigInt(cents), currency === currencyOf(other));
    await writes.edit({ id: side.id, amount: (cents / 100).toFixed(2), entered_in: currency });
  },

  async removeSide(history: History, { cents }: Details) {
    const [side, other] = await findTransfer(history, cents);
    if (!side || !other) return;
    await history.writes.remove(side.id);
    // One removal on the page must take both sides away, so the ledger drops both.
    for (const row of [side, other]) history.ledger.entries.delete(keyOf(row));
  },

  async repeat({ writes, ledger, now }: History, details: Details, account: Account) {
    const { type, cents, row } = details;
    const rule = await writes.repeat({
      account_id: account.id,
      category_id: null,
      title: 'Cuota',
      amount: cents / 100,
      type,
      frequency: 'daily',
      interval_count: row + 1,
      start_date: toDayKey(now),
    });
    const common = { account: account.name, cents: signed(details) };
    // Row 0 repeats daily and row 20 every 21 days. The first payment is due today, but is
    // recorded when wait next runs.
    ledger.rules.set(rule.id, { ...common, every: row + 1, next: now });
  },

  /** Up to forty days pass, then two pages open at once. */
  async wait(history: History, { row }: Details) {
    // Time passes offline as well: the date moves before the run that may be refused, and a later
    // connected wait catches up to it.
    history.now = addDays(history.now, row * 2);
    const { userId, now, ledger } = history;
    const run = () => runDueRecurringTransactions(userId, now);
    // Both runs find the same payments due, yet the ledger runs once: a payment recorded twice
    // would show as a difference.
    if (!(await needsConnection(history, () => Promise.all([run(), run()])))) return;
    ledger.run(now);
  },

  async restore({ writes, readLists, ledger, isConnected }: History) {
    if (!isConnected) return;
    const { accounts, transactions } = await readLists();
    await writes.restore(buildFinanceBackupJson(accounts, transactions));
    // backUp returns the function that puts the ledger back, and it is called at once, to mirror
    // an export that is imported straight away.
    ledger.backUp()();
  },

  async backUp(history: History) {
    if (!history.isConnected) return;
    const { accounts, transactions } = await history.readLists();
    history.backup = {
      text: buildFinanceBackupJson(accounts, transactions),
      accounts: structuredClone(history.accounts),
      restoreLedger: history.ledger.backUp(),
    };
  },

  async restoreOlder(history: History) {
    const { backup, writes, ledger, accounts } = history;
    // A closed account keeps its currency and its rules, which this ledger doesn't follow.
    if (!backup?.accounts.every(({ id }) => accounts.some((open) => open.id === id))) return;
    if (!(await needsConnection(history, () => writes.restore(backup.text)))) return;
    backup.restoreLedger();
    // Goes through the accounts as they were just before the restore, with their latest currency
    // and rate, so it has to come before history.accounts is replaced.
    for (const { id, name, currency, rate } of accounts) {
      const then = backup.accounts.find((account) => account.id === id);
      if (then && rate && then.currency !== currency) ledger.convertRulesBack(name, rate);
    }
    // The rate is left out, so addLate skips these accounts until they are converted again.
    // Accounts opened since the backup drop out of the list.
    history.accounts = backup.accounts.map(({ id, name, currency }) => ({ id, name, currency }));
    history.backup = undefined;
  },

  async connect(history: History) {
    history.isConnected = !history.isConnected;
    await history.connect(history.isConnected);
  },
};

export interface Step {
  does: keyof typeof plays;
  details: Details;
}

/**
 * Added to the full list below to weight the draw: of 26 entries "add" has four, "edit" two and
 * "connect" one.
 */
const often = [
  'add',
  'add',
  'add',
  'edit',
  'transfer',
  'editSide',
  'wait',
  'backUp',
  'convert',
] as const;
const all = Object.keys(plays) as Step['does'][];

/**
 * Steps carry no ids, so a sequence stays playable when fast-check shortens it to find a smaller
 * failing case.
 */
export const steps: fc.Arbitrary<Step[]> = fc.array(
  fc.record({ does: fc.constantFrom(...often, ...all), details }),
  { minLength: 1, maxLength: 12 },
);

/** Whatever comes first needs an account. */
export async function play(history: History, { does, details }: Step) {
  const { accounts } = history;
  // Wraps round: number 5 with three accounts gives 5 % 3 = 2, the third. With none open the
  // remainder is NaN, and whatever the step was, an account is opened instead, also after the last
  // one was closed.
  const account = accounts[details.account % accounts.length];
  if (account) await plays[does](history, details, account);
  else await plays.open(history, details);
}
