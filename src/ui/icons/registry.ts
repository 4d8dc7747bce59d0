import { useSyncExternalStore } from 'react';

/** Icon name to its SVG path, on the 960-unit grid of Material Symbols. */
export type IconPaths = Record<string, string>;

const paths: IconPaths = {};
const listeners = new Set<() => void>();
let catalogue: 'unasked' | 'loading' | 'settled' = 'unasked';

const notifyAll = () => {
  for (const notify of listeners) notify();
};

/** The build calls this in every module that names icons, so that a page brings its own paths. */
export function registerIcons(more: IconPaths) {
  Object.assign(paths, more);
}

/** Icons whose names come from stored rows may belong to modules that aren't loaded. */
async function loadCatalogue() {
  if (catalogue !== 'unasked') return;
  catalogue = 'loading';
  try {
    const { default: all } = await import('virtual:icon-catalogue');
    registerIcons(all);
  } catch {
    window.addEventListener('online', askAgain, { once: true });
  }
  catalogue = 'settled';
  notifyAll();
}

function askAgain() {
  catalogue = 'unasked';
  notifyAll();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The SVG path of an icon; `undefined` while it may still come, `null` when there is no such icon. */
export function useIconPath(name: string, filled: boolean): string | null | undefined {
  const read = () => {
    const found = (filled && paths[`${name}-fill`]) || paths[name];
    if (found) return found;
    if (catalogue === 'settled') return null;
    void loadCatalogue();
    return undefined;
  };
  return useSyncExternalStore(subscribe, read, read);
}
