import { getTargetId, rowsOf, type WriteRecord } from '@/core/offline/operation';
import type { FinanceTransaction } from '../data/transactions';

type Changes = Partial<FinanceTransaction>;

/** The transaction that a transfer has made in its other account. */
export function otherSideOf(rows: readonly FinanceTransaction[], id: unknown) {
  const transfer = rows.find((row) => row.id === id)?.transfer_id;
  return transfer ? rows.find((row) => row.transfer_id === transfer && row.id !== id) : undefined;
}

const currencyOf = ({ account, entered_in }: FinanceTransaction) => account?.currency ?? entered_in;

/** What the database changes in the other side (`change_other_side`), as long as it hasn't answered. */
export function changesOfOtherSide(
  side: FinanceTransaction,
  other: FinanceTransaction,
  { amount = side.amount, date, type, entered_in }: Changes,
): Changes {
  const changes: Changes = {};
  if (date && date !== side.date) changes.date = date;
  if (type && type !== side.type) changes.type = side.type;
  if (amount === side.amount) return changes;
  const currency = entered_in ?? currencyOf(side);
  if (currency === currencyOf(other)) return { ...changes, amount, unrounded: null };
  if (currency !== currencyOf(side)) return changes;
  const unrounded = ((other.unrounded ?? other.amount) * amount) / (side.unrounded ?? side.amount);
  // Only as exact as a number is: 1.005 times 100 is less than 100.5.
  const cents = Math.round(Number((unrounded * 100).toFixed(6)));
  return { ...changes, amount: Math.max(cents, 1) / 100, unrounded };
}

/** A queued write, followed by what it does to the other side of a transfer. */
export function writesToBothSides(rows: readonly FinanceTransaction[], write: WriteRecord) {
  const id = getTargetId(write);
  const side = rows.find((row) => row.id === id);
  const other = otherSideOf(rows, id);
  if (!side || !other) return [write];
  const [payload = {}] = rowsOf(write);
  const own = 'amount' in payload ? { ...payload, unrounded: null } : payload;
  return [
    { ...write, payload: own },
    {
      ...write,
      payload: changesOfOtherSide(side, other, payload),
      filters: [{ method: 'eq', args: ['id', other.id] }],
    },
  ];
}
