/*
 * Reports the presence of staff, starting from an empty state and recomputing it at every sync of
 * the channel. The channel's module is loaded only after mounting, so the cleanup has to work both
 * before and after that import settles.
 */
import { useEffect, useState } from 'react';
import { readPresence } from '../rules/presence';

/** Whether and how many staff are on duty, while mounted. */
export function useStaffPresence() {
  const [presence, setPresence] = useState(() => readPresence({}));

  useEffect(() => {
    let isShown = true;
    let release = () => {};
    import('@/core/data/presence').then(
      ({ acquirePresenceChannel, releasePresenceChannel }) => {
        // Unmounted while loading: the cleanup has already run, so a channel acquired now would
        // never be released.
        if (!isShown) return;
        const room = acquirePresenceChannel();
        const onSync = () => setPresence(readPresence(room.presenceState()));
        room.on('presence', { event: 'sync' }, onSync);
        release = () => releasePresenceChannel(onSync);
      },
      (error) => console.warn('No presence of the staff:', error),
    );
    return () => {
      isShown = false;
      release();
    };
  }, []);

  return presence;
}
