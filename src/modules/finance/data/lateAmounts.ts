// The database converts an amount that was entered before another device changed its account's
// currency. A queued one may be sent by the worker, so the device notes the rows and asks later.

import { getCurrentUserId } from '@/core/auth/session';
import { must, refresh } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import { readLocalJson, writeLocalList } from '@/core/device/localValues';
import { exclusively } from '@/core/device/locks';
import { readQueue } from '@/core/offline';
import { namedRowIds } from '@/core/offline/operation';
import { useWhenSent } from '@/core/offline/useWhenSent';
import { notifyConvertedLate } from './notices';

/** The tables that a change of currency reaches. */
export const CONVERTED = [
  'finance_accounts',
  'finance_transactions',
  'finance_recurring_transactions',
];

const TABLES = ['finance_transactions', 'finance_recurring_transactions'] as const;
/** As many ids as fit into the address of a request. */
const BATCH = 100;

interface Amount {
  id: string;
  title?: string;
  entered_in?: string | null;
  /** Missing while the row is queued. */
  account?: { currency: string } | null;
}

const mayBeConverted = ({ entered_in, account }: Amount) =>
  Boolean(entered_in) && entered_in !== account?.currency;

const keyOf = (userId: string) => `${userId}_finance_unchecked_amounts`;
const readNoted = (userId: string) => (readLocalJson(keyOf(userId)) ?? []) as string[];
const writeNoted = (userId: string, ids: string[]) => writeLocalList(keyOf(userId), ids);

/** Takes rows just saved with their amounts; the user is told of those that arrive converted. */
export function watchAmounts(userId: string, saved: Amount[]) {
  const ids = saved.filter(mayBeConverted).map(({ id }) => id);
  if (ids.length === 0) return;
  writeNoted(userId, [...readNoted(userId), ...ids]);
  void checkAmounts(userId);
}

/** Checks the noted amounts when the page opens, and when a queued write may have arrived. */
export function useLateAmounts() {
  useWhenSent(() => void checkAmounts(getCurrentUserId()));
}

/** Never throws: what can't be checked now stays noted. */
async function checkAmounts(userId: string) {
  if (readNoted(userId).length === 0) return;
  await exclusively('finance_late_amounts', async () => {
    const noted = readNoted(userId);
    const queued = new Set((await readQueue(userId)).flatMap(namedRowIds));
    const arrived = noted.filter((id) => !queued.has(id));
    const converted = (await readAmounts(userId, arrived)).filter(mayBeConverted);
    if (userId !== getCurrentUserId()) return;
    // Ids that were added since this check began stay noted: their rows may have been edited again.
    const since = readNoted(userId).slice(noted.length);
    writeNoted(userId, [...noted.filter((id) => queued.has(id)), ...since]);
    if (converted.length === 0) return;
    refresh(CONVERTED);
    notifyConvertedLate(converted);
  }).catch((error) => console.warn('Saved amounts could not be checked:', error));
}

async function readAmounts(userId: string, ids: string[]): Promise<Amount[]> {
  const rows: Amount[] = [];
  for (let from = 0; from < ids.length; from += BATCH) {
    const batch = ids.slice(from, from + BATCH);
    for (const table of TABLES) {
      const query = ownRows(table).select(
        userId,
        'id, title, entered_in, account:finance_accounts(currency)',
      );
      rows.push(...(await must(query.in('id', batch))));
    }
    // An account has amounts of its own: its balance, limit and goal.
    const accounts = ownRows('finance_accounts').select(
      userId,
      'id, title:name, entered_in, currency',
    );
    for (const account of await must(accounts.in('id', batch))) rows.push({ ...account, account });
  }
  return rows;
}
