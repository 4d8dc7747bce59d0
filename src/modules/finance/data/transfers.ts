import { must, useUserMutation } from '@/core/data';
import { upsertCachedRows } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';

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
}

/** One transfer with its two transactions: an expense here, an income there. */
export const useCreateTransfer = () =>
  useUserMutation(async (userId, draft: TransferDraft) => {
    const { fromAccountId, toAccountId, amount, date, note } = draft;
    const transfer = await must(
      db
        .from('finance_transfers')
        .insert({
          user_id: userId,
          from_account_id: fromAccountId,
          to_account_id: toAccountId,
          amount,
          date,
          note: note || null,
        })
        .select()
        .single(),
    );
    try {
      const stored = await must(
        db
          .from('finance_transactions')
          .insert(legs(userId, transfer.id, draft))
          .select(),
      );
      upsertCachedRows('finance_transactions', stored);
      return transfer;
    } catch (error) {
      await db.from('finance_transfers').delete().eq('id', transfer.id).eq('user_id', userId);
      throw error;
    }
  });

function legs(userId: string, transferId: string, draft: TransferDraft) {
  const { amount, targetAmount = 0, fromAccountName, toAccountName } = draft;
  const common = {
    user_id: userId,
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
      amount,
      title: toAccountName ? `Transferencia a ${toAccountName}` : 'Transferencia enviada',
    },
    {
      ...common,
      account_id: draft.toAccountId,
      type: 'income',
      amount: targetAmount > 0 ? targetAmount : amount,
      title: fromAccountName ? `Transferencia de ${fromAccountName}` : 'Transferencia recibida',
    },
  ];
}
