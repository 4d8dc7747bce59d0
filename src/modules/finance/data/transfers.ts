/*
 * Stores a transfer between two accounts as one transfer row and two transactions that carry its
 * id. The transfer goes in first, because the transactions need that id. If they can't be stored,
 * the transfer is removed again and the caller gets the error.
 */
import { useUserMutation } from '@/core/data';
import { upsertCachedRows } from '@/core/data/cachedRows';
import { ownRows } from '@/core/data/ownRows';
import { watchAmounts } from './lateAmounts';
import { transactionRows } from './transactions';

interface TransferDraft {
  fromAccountId: string;
  toAccountId: string;
  /** What leaves the first account. */
  amount: number;
  /** What reaches the second one, where it keeps another currency. */
  targetAmount?: number;
  date: string;
  note?: string;
  fromAccountName?: string;
  toAccountName?: string;
  /** As the form showed them. */
  fromCurrency?: string;
  toCurrency?: string;
}

const transferRows = ownRows('finance_transfers');

/** One transfer with its two transactions: an expense here, an income there. */
export const useCreateTransfer = () =>
  useUserMutation(async (userId, draft: TransferDraft) => {
    const { fromAccountId, toAccountId, amount, date, note } = draft;
    // Holds only what leaves the first account. A differing target amount is kept in the income
    // transaction alone.
    const transfer = await transferRows.insert(userId, {
      from_account_id: fromAccountId,
      to_account_id: toAccountId,
      amount,
      date,
      note: note || null,
    });
    try {
      const stored = await transactionRows.insertMany(userId, legs(transfer.id, draft));
      upsertCachedRows('finance_transactions', stored);
      watchAmounts(userId, stored);
      return transfer;
    } catch (error) {
      // A failed removal is only logged, so that the caller still gets the error that caused it.
      await transferRows
        .remove(userId, transfer.id)
        .catch((cleanupError) => console.warn('An empty transfer was left behind:', cleanupError));
      throw error;
    }
  });

/**
 * Sending 100 with a target amount of 90 gives an expense of 100 and an income of 90. Without a
 * target amount, or with 0, both are 100. Both amounts are positive, as the type tells the
 * direction.
 */
function legs(transferId: string, draft: TransferDraft) {
  const { amount, targetAmount = 0, fromAccountName, toAccountName } = draft;
  const common = {
    category_id: null,
    description: draft.note || null,
    date: draft.date,
    transfer_id: transferId,
  };
  return [
    {
      ...common,
      account_id: draft.fromAccountId,
      type: 'expense',
      entered_in: draft.fromCurrency ?? null,
      amount,
      title: toAccountName ? `Transferencia a ${toAccountName}` : 'Transferencia enviada',
    },
    {
      ...common,
      account_id: draft.toAccountId,
      type: 'income',
      entered_in: draft.toCurrency ?? null,
      amount: targetAmount > 0 ? targetAmount : amount,
      title: fromAccountName ? `Transferencia de ${fromAccountName}` : 'Transferencia recibida',
    },
  ];
}
