/** A page that was just drawn is idle before it can be seen. */
const PAINT_MS = 200;

let loadingScreens = 0;

/** A page that shows nothing yet isn't at rest, however idle it is. Returns what ends the loading. */
export function beginLoading(): () => void {
  loadingScreens += 1;
  return () => {
    loadingScreens -= 1;
  };
}

/** Resolves once the page is there and has nothing to do, so that what follows slows no first screen. */
export async function whenPageIdle(): Promise<void> {
  if (document.readyState !== 'complete') {
    await new Promise((resolve) => addEventListener('load', resolve, { once: true }));
  }
  do {
    await new Promise((resolve) => setTimeout(resolve, PAINT_MS));
    await idleMoment();
  } while (loadingScreens > 0);
}

// Safari has no idle callbacks.
const idleMoment = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in globalThis
      ? requestIdleCallback(resolve, { timeout: 5000 })
      : setTimeout(resolve, 1000),
  );
