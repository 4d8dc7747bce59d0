import { useEffect } from 'react';
import { readLocal } from '@/core/device/localValues';
import { useOfflineStore } from '@/core/offline';

/** Set while the user's queue holds something, so that other pages load its code only then. */
export const unsentKey = (userId: string) => `fitness_unsent_${userId}`;

/** Sends and counts what an earlier visit left on the device, whichever page is opened first. */
export function UnsentWorkouts({ session }: { session: { user: { id: string } } | null }) {
  const userId = session?.user.id;
  useEffect(() => {
    if (!userId) return undefined;
    if (readLocal(unsentKey(userId)))
      import('./syncQueue').then(({ startSync }) => startSync(), console.warn);
    return () => useOfflineStore.setState({ pendingApart: 0 });
  }, [userId]);
  return null;
}
