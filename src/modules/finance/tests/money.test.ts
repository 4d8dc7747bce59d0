import fc from 'fast-check';
import { expect, test, vi } from 'vitest';
import { exclusively } from '@/core/device/locks';
import { clearQueue, useOfflineStore } from '@/core/offline';
import { connect, createUser, database, mount, signIn } from '@/core/testing/services';
import { useFinanceAccounts } from '../data/accounts';
import { buildFinanceBackupJson } from '../data/backup';
import { useFinanceTransactions } from '../data/transactions';
import { accountTotals } from '../rules/money';
import { type Lists, play, type Step, steps, useWrites } from './money.history';
import { Ledger } from './money.ledger';

/** `npm test` plays as many histories as fit; `MONEY_SECONDS=600` gives them longer. */
const SECONDS = Number(process.env.MONEY_SECONDS ?? 20);

const writes = mount(useWrites).result.current;
const ana = await createUser('ana');
const ben = await createUser('ben');

/** The lists as the page gets them, once both are up to date. */
async function readLists(): Promise<Lists> {
  const { result, unmount } = mount(() => {
    const accounts = useFinanceAccounts();
    const transactions = useFinanceTransactions();
    const isFetching = accounts.isFetching || transactions.isFetching;
    return { accounts: accounts.data, transactions: transactions.data, isFetching };
  });
  try {
    return await vi.waitFor(
      () => {
        const { accounts, transactions, isFetching } = result.current;
        if (accounts && transactions && !isFetching) return { accounts, transactions };
        throw new Error('The lists are still on their way');
      },
      { interval: 1, timeout: 10_000 },
    );
  } finally {
    unmount();
  }
}

const shownBalances = ({ accounts, transactions }: Lists) => {
  const totals = accountTotals(accounts, transactions);
  return Object.fromEntries(accounts.map(({ id, name }) => [name, totals.get(id)?.balance]));
};

async function storedBalances(userId: string) {
  const rows = await database.asPlatform((sql) =>
    sql<{ name: string; balance: number }>(
      `select name, (balance + coalesce((
         select sum(case type when 'income' then amount else -amount end)
         from finance_transactions where account_id = account.id
       ), 0))::float as balance
       from finance_accounts account where is_active and user_id = $1`,
      [userId],
    ),
  );
  return Object.fromEntries(rows.map(({ name, balance }) => [name, balance]));
}

async function playThrough(steps: Step[]): Promise<Ledger> {
  const ledger = new Ledger();
  const now = new Date(2026, 0, 31);
  const page = { userId: ana.id, writes, readLists, connect, isConnected: true };
  const history = { ...page, ledger, accounts: [], now };
  for (const step of steps) {
    await play(history, step);
    expect(shownBalances(await readLists())).toEqual(ledger.balances);
  }
  await connect(true);
  // A replay that has failed just before is repeated, and that a moment later.
  const isSent = () => expect(useOfflineStore.getState().pending).toBe(0);
  await vi.waitFor(isSent, { timeout: 20_000 });
  return ledger;
}

/** The history before may have failed without a connection, and with changes in the queue. */
async function startAfresh() {
  await connect(true);
  await signIn(ana);
  await clearQueue();
  // A change that was just being sent has arrived then.
  await exclusively('offline_replay', async () => {});
  await database.asPlatform((sql) => sql('delete from finance_accounts'));
}

const addsUp = fc.asyncProperty(steps, fc.boolean(), async (steps, movesOut) => {
  await startAfresh();
  const { balances } = await playThrough(steps);
  const lists = await readLists();
  expect(await storedBalances(ana.id)).toEqual(balances);
  if (!movesOut) return;

  await signIn(ben);
  await writes.restore(buildFinanceBackupJson(lists.accounts, lists.transactions));
  expect(await storedBalances(ben.id)).toEqual(balances);
  expect(shownBalances(await readLists())).toEqual(balances);
});

const title = 'money adds up to the cent, whatever is done with it';
test(title, { timeout: (SECONDS + 60) * 1000 }, async () => {
  const end = Date.now() + SECONDS * 1000;
  while (Date.now() < end) {
    // The search for the shortest history that fails ends in time for it to be printed.
    const interruptAfterTimeLimit = end - Date.now() + 40_000;
    await fc.assert(addsUp, { numRuns: 10, interruptAfterTimeLimit });
  }
});
