import { useEffect, useEffectEvent } from 'react';
import { useOfflineStore } from '.';

/**
 * Runs `check` with a connection: when the component mounts, when the connection is back, and whenever the
 * number of queued writes changes, since one of them may have arrived.
 */
export function useWhenSent(check: (pending: number) => void, isEnabled = true) {
  const online = useOfflineStore((state) => state.online);
  const pending = useOfflineStore((state) => state.pending);
  const run = useEffectEvent(check);
  useEffect(() => {
    if (online && isEnabled) run(pending);
  }, [online, pending, isEnabled]);
}
