const PAUSE_MS = 3000;
/** Longer than the slowest line needs for one file. */
const PATIENCE_MS = 60_000;
/** After this time a file that the server doesn't have is taken for one of an older release. */
const RELEASE_MS = 15_000;

const isEmpty = () => document.querySelector('#root:empty') !== null;

/** Whether a reload would help, and not end at an error page of the browser or of a proxy. */
async function isServerBack() {
  const links = document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]');
  const files = [location.href, ...[...links].map(({ href }) => href)];
  const [page, ...rest] = await Promise.all(files.map((file) => fetch(file)));
  return page?.ok && (rest.every(({ ok }) => ok) || performance.now() > RELEASE_MS);
}

/**
 * Reloads while the application hasn't rendered anything, unless something `isHeld` back on the page: a browser doesn't
 * fetch a lost module again in the same page.
 */
export function restart(isHeld = () => false, delay = PAUSE_MS) {
  setTimeout(async () => {
    if (!isEmpty()) return;
    const isBack = await isServerBack().catch(() => false);
    if (isBack && isEmpty() && !isHeld()) location.reload();
    else restart(isHeld);
  }, delay);
}

/** For an application that is neither lost nor there. */
export const restartWhenLate = (isHeld?: () => boolean) => restart(isHeld, PATIENCE_MS);
