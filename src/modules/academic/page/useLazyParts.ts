import { useEffect, useState } from 'react';
import { loadAhead } from '@/core/platform/idle';
import { openLazily } from '@/ui/openLazily';

export type LazyParts = typeof import('./lazyParts');

const SIGNS_OF_USE = ['pointermove', 'pointerdown', 'keydown'];

let loaded: LazyParts | undefined;

async function load() {
  loaded = await import('./lazyParts');
}
loadAhead(load);

/**
 * The sheets and the other tabs, fetched when one is needed or a hand first moves over the page. React's
 * `lazy` would hold each first opening back behind a fallback even when the code is already there.
 * `wanted` is the sheet or tab that needs them: after a failed fetch, the next one tries again.
 */
export function useLazyParts(wanted: unknown) {
  const [parts, setParts] = useState(loaded);
  useEffect(() => {
    if (parts) return undefined;
    const show = () => setParts(loaded);
    if (wanted) return void openLazily(load, show);

    const preload = () => void load().then(show, () => {});
    for (const sign of SIGNS_OF_USE) addEventListener(sign, preload, { once: true });
    return () => {
      for (const sign of SIGNS_OF_USE) removeEventListener(sign, preload);
    };
  }, [parts, wanted]);
  return parts;
}
