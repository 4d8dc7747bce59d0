import { defineQuery, must, queryClient, useUserQuery } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';

const clearingRows = ownRows('selfcare_clearings');
const CLEARING = 'selfcare_clearing';

/** The last clearing of the history. One that this device hasn't seen takes the copies with it. */
export const clearingQuery = defineQuery(
  CLEARING,
  async (userId) => {
    const last = await must(clearingRows.select(userId, 'id').maybeSingle());
    const id = last?.id ?? null;
    if (id !== (queryClient.getQueryData([CLEARING]) ?? null)) {
      // Loaded only now, because every page keeps up with the clearings.
      (await import('./history')).forgetHistory();
    }
    return id;
  },
  { dependsOn: ['selfcare_clearings'] },
);

/** Keeps up with the user's other devices, whichever page is open. */
export function useClearings() {
  useUserQuery(clearingQuery(), { staleTime: 0 });
}
