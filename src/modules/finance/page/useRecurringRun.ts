/*
 * Starts the run of due recurring transactions from an effect, as soon as there are accounts.
 */
import { useEffect, useRef } from 'react';
import { refresh } from '@/core/data';
import { getCurrentUserId } from '@/core/session';
import { notifyRecurringCreated } from '../notices';
import { runDueRecurringTransactions } from '../recurringRun';

/** Records what has fallen due, once in each opening of the page. */
export function useRecurringRun(hasAccounts: boolean) {
  const started = useRef(false);
  useEffect(() => {
    if (!hasAccounts || started.current) return;
    // Set before the run begins, so a repeated effect can't start a second one. A failed run is
    // logged and not tried again until the next mount.
    started.current = true;
    runDueRecurringTransactions(getCurrentUserId())
      .then((count) => {
        // Nothing recorded means nothing to reload or announce.
        if (count === 0) return;
        refresh(['finance_transactions', 'finance_accounts']);
        return notifyRecurringCreated(count);
      })
      .catch((error) => console.error('Error processing recurring transactions:', error));
  }, [hasAccounts]);
}
