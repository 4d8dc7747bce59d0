/*
 * Plays random histories of money operations against the services and checks that the database,
 * the page's own arithmetic and an independent ledger agree on the balances. Each history starts
 * from emptied data, runs its steps in order, then goes through a backup that a second user
 * restores and that must give the same balances. The mounted writes and the two users are shared
 * by all histories, so the reset at the start is what keeps runs apart.
 */
import fc from 'fast-check';
import { expect, test, vi } from 'vitest';
import { openServicedPage } from '@/core/testing/services';

/**
 * The modules below are imported dynamically because static imports would be evaluated before this
 * call has prepared the page.
 */
const { createUser, signIn, mount, database } = await openServicedPage();
const { play, steps, useWrites } = await import('./money.history');
const { Ledger } = await import('./money.ledger');
const { useFinanceAccounts } = await import('./accounts');
const { useFinanceTransactions } = await import('./transactions');
const { buildFinanceBackupJson, useResetFinanceData } = await import('./backup');
const { accountTotals } = await import('./rules');

/** `npm test` plays as many histories as fit; `MONEY_SECONDS=600` gives them longer. */
const SECONDS = Number(process.env.MONEY_SECONDS ?? 20);

const writes = mount(useWrites).result.current;
const reset = mount(useResetFinanceData).result.current;
const ana = await createUser('ana');
const ben = await createUser('ben');

/** The lists as the page gets them. */
async function readLists() {
  // A fresh mount reads for whoever is signed in now. Cached data may show while a refetch is
  // running, so `isFetching` must be false too; the throw makes `waitFor` try again.
  const page = mount(() => [useFinanceAccounts(), useFinanceTransactions()] as const);
  const lists = await vi.waitFor(
    () => {
      const [accounts, transactions] = page.result.current;
      if (!accounts.data || !transactions.data || accounts.isFetching || transactions.isFetching) {
        throw new Error('The lists are still on their way');
      }
      return { accounts: accounts.data, transactions: transactions.data };
    },
    { interval: 1, timeout: 10_000 },
  );
  page.unmount();
  return lists;
}

/**
 * Keyed by account name, not id, so that a restored copy can be compared with the same ledger.
 */
async function shownBalances() {
  const { accounts, transactions } = await readLists();
  const totals = accountTotals(accounts, transactions);
  return Object.fromEntries(accounts.map(({ id, name }) => [name, totals.get(id)?.balance]));
}

/**
 * Computes the balance in SQL, apart from `accountTotals`: an opening 100 with an income of 50.25
 * and an expense of 20 gives 130.25. Without `coalesce`, an account with no transactions would
 * come out null.
 */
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

test('money adds up to the cent, whatever is done with it', {
  timeout: (SECONDS + 60) * 1000,
}, async () => {
  let histories = 0;
  await fc.assert(
    fc.asyncProperty(steps, async (steps) => {
      await signIn(ana);
      await reset.mutateAsync();
      const ledger = new Ledger();
      // Month 0 is January, so every history begins on 31 January 2026.
      const now = new Date(2026, 0, 31);
      const history = { userId: ana.id, writes, readLists, ledger, accounts: [], now };
      for (const step of steps) await play(history, step);
      expect(await storedBalances(ana.id)).toEqual(ledger.balances);
      expect(await shownBalances()).toEqual(ledger.balances);

      // These must be read before `ben` signs in, since the backup is made from `ana`'s lists.
      const { accounts, transactions } = await readLists();
      await signIn(ben);
      await reset.mutateAsync();
      await writes.restore(buildFinanceBackupJson(accounts, transactions));
      expect(await storedBalances(ben.id)).toEqual(ledger.balances);
      expect(await shownBalances()).toEqual(ledger.balances);
      histories += 1;
    }),
    { numRuns: 1_000_000, interruptAfterTimeLimit: SECONDS * 1000 },
  );
  console.log(histories);
});
