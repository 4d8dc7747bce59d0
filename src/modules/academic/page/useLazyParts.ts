import { useEffect, useState } from 'react';
import { whenPageIdle } from '@/core/platform/idle';
import { openLazily } from '@/ui/openLazily';

export type LazyParts = typeof import('./lazyParts');

let loaded: LazyParts | undefined;

async function load() {
  loaded = await import('./lazyParts');
}

/**
 * The sheets and the other tabs, fetched once the page is idle or as soon as one is needed. React's
 * `lazy` would hold each first opening back behind a fallback even when the code is already there.
 */
export function useLazyParts(isNeeded: boolean) {
  const [parts, setParts] = useState(loaded);
  useEffect(() => {
    if (parts) return;
    const show = () => setParts(loaded);
    if (isNeeded) void openLazily(load, show);
    else
      void whenPageIdle()
        .then(load)
        .then(show, () => {});
  }, [parts, isNeeded]);
  return parts;
}
