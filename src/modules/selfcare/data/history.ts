import {
  defineQuery,
  forget,
  must,
  queryClient,
  refresh,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { db } from '@/core/data/database';
import { useRealtimeInvalidation } from '@/core/data/feeds';
import { ownRows } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import { rangeQuery } from './days';
import { habitLogsQuery } from './habits';
import { journalQuery } from './journal';
import { mealsQuery } from './meals';

const historyQueries = [rangeQuery, mealsQuery, journalQuery, habitLogsQuery];

/** Stale data would still be shown, and the journal would stay on the device. */
function forgetHistory() {
  for (const { queryKey } of historyQueries) forget(queryKey);
}

const clearingRows = ownRows('selfcare_clearings');
const CLEARING = 'selfcare_clearing';

/** The last clearing of the history. One that this device hasn't seen takes the copies with it. */
const clearingQuery = defineQuery(
  CLEARING,
  async (userId) => {
    const last = await must(clearingRows.select(userId, 'id').maybeSingle());
    const id = last?.id ?? null;
    if (id !== (queryClient.getQueryData([CLEARING]) ?? null)) forgetHistory();
    return id;
  },
  { dependsOn: ['selfcare_clearings'] },
);

/** Keeps up with the user's other devices, whichever page is open. */
export function useClearings() {
  useUserQuery(clearingQuery(), { staleTime: 0 });
  useRealtimeInvalidation('selfcare_clearings', clearingQuery.queryKey);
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
