/** The browser reports idle between a render and its paint, so wait a little longer. */
const PAINT_MS = 200;

let loadingScreens = 0;

/** Holds `whenPageIdle` back while a page is loading. Returns the function that releases it. */
export function beginLoading(): () => void {
  loadingScreens += 1;
  return () => {
    loadingScreens -= 1;
  };
}

/** Resolves once the page has rendered and the browser is idle, for work that mustn't slow the first screen. */
export async function whenPageIdle(): Promise<void> {
  if (document.readyState !== 'complete') {
    await new Promise((resolve) => addEventListener('load', resolve, { once: true }));
  }
  do {
    await new Promise((resolve) => setTimeout(resolve, PAINT_MS));
    await idleMoment();
  } while (loadingScreens > 0);
}

/**
 * Loads code of the open page before it is needed, in browsers that offer no service worker, as at a plain http
 * address. Elsewhere the worker has every file, also without a connection.
 */
export function loadAhead(load: () => Promise<unknown>): void {
  if (!import.meta.env.PROD || 'serviceWorker' in navigator) return;
  // Whoever needs the code loads it again, and then says so if it fails.
  whenPageIdle()
    .then(load)
    .catch(() => {});
}

// Safari has no idle callbacks.
const idleMoment = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in globalThis
      ? requestIdleCallback(resolve, { timeout: 5000 })
      : setTimeout(resolve, 1000),
  );
