const PATIENCE_MS = 2000;

/** Calls `run` once the page has been painted, so that what `run` loads doesn't delay what can be read. */
export function afterPaint(run: () => void) {
  let isDue = true;
  const once = () => {
    if (isDue) run();
    isDue = false;
  };
  // A tab in the background isn't painted.
  if (document.hidden) return once();
  const observer = new PerformanceObserver(() => {
    observer.disconnect();
    once();
  });
  observer.observe({ type: 'paint', buffered: true });
  setTimeout(once, PATIENCE_MS);
}
