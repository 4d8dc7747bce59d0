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
  { amount, date, type, entered_in }: Changes,
): Changes {
  const changes: Changes = {};
  if (type && type !== side.type) changes.type = side.type;
  if (date && side.date === other.date) changes.date = date;
  const currency = currencyOf(side);
  const isOneCurrency = currencyOf(other) === currency && (entered_in ?? currency) === currency;
  if (amount && side.amount === other.amount && isOneCurrency) changes.amount = amount;
  return changes;
}

/** A queued write, followed by what it does to the other side of a transfer. */
export function writesToBothSides(rows: readonly FinanceTransaction[], write: WriteRecord) {
  const id = getTargetId(write);
  const side = rows.find((row) => row.id === id);
  const other = otherSideOf(rows, id);
  if (!side || !other) return [write];
  const [payload = {}] = rowsOf(write);
  return [
    write,
    {
      ...write,
      payload: changesOfOtherSide(side, other, payload),
      filters: [{ method: 'eq', args: ['id', other.id] }],
    },
  ];
}
