import { forget, must, refresh, useUserMutation } from '@/core/data';
import { db } from '@/core/data/database';
import { drainQueue } from '@/core/offline/drainQueue';
import { clearingQuery } from './clearings';
import { rangeQuery } from './days';
import { habitLogsQuery } from './habits';
import { journalQuery } from './journal';
import { mealsQuery } from './meals';

const historyQueries = [rangeQuery, mealsQuery, journalQuery, habitLogsQuery];

/** Stale data would still be shown, and the journal would stay on the device. */
export function forgetHistory() {
  for (const { queryKey } of historyQueries) forget(queryKey);
}

/** Deletes every logged day, all or nothing. Habits, goals and the cycle stay. */
export const useClearSelfCareHistory = () =>
  useUserMutation(
    async () => {
      try {
        await drainQueue();
        await must(db.rpc('clear_selfcare_history'));
      } catch (error) {
        // Perhaps only the answer was lost.
        refresh(historyQueries);
        throw error;
      }
      forgetHistory();
    },
    { refreshes: [clearingQuery] },
  );
