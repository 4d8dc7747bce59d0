// Decides when the page is loaded anew.

import { isDesktopShell, isNativeApp } from '.';

/** Whether the device has the page itself: in the service worker, or in the phone or desktop application. */
const isStored = () => navigator.serviceWorker?.controller || isNativeApp() || isDesktopShell();

const ANSWER_MS = 7500;

/**
 * Asks whether the server has a file. The browser's cache is left out, because there a request waits for others to
 * the same address. A request that hangs is given up, since the browser opens only a few connections to a host.
 */
const ask = (file: string) =>
  fetch(file, {
    method: 'HEAD',
    cache: 'no-store',
    signal: AbortSignal.timeout(ANSWER_MS),
  }).catch(() => undefined);

const ASK_AGAIN_MS = 4000;

/**
 * Resolves once a page can be loaded. Before that, the browser or a proxy would show an error page of its own.
 * Doesn't wait for one answer before asking again: a request may hang although the connection is back.
 */
export const whenServerUp = () =>
  new Promise<void>((resolve) => {
    const look = async () => {
      if (!isStored() && ((await ask(location.href))?.status ?? 500) >= 500) return;
      clearInterval(timer);
      resolve();
    };
    const timer = setInterval(look, ASK_AGAIN_MS);
    void look();
  });

/**
 * Reloads the page if it can be loaded, and returns whether it does. `isDue` is called after the server's answer.
 * It returns false if the reload isn't wanted any more, for example because the page has rendered meanwhile.
 */
export async function reloadFromServer(isDue = () => true): Promise<boolean> {
  if (!(isStored() || (await ask(location.href))?.ok) || !isDue()) return false;
  location.reload();
  return true;
}

const RELOADED_KEY = 'last-chunk-error-refresh';
const RELOAD_PAUSE_MS = 5000;

/** Reloads a page whose code can't be fetched, unless it comes from such a reload itself. */
export async function reloadOnce(): Promise<boolean> {
  const last = Number(sessionStorage.getItem(RELOADED_KEY));
  const comesFromReload = Math.abs(performance.timeOrigin - last) < RELOAD_PAUSE_MS;
  if (comesFromReload || Date.now() - last < RELOAD_PAUSE_MS) return false;
  sessionStorage.setItem(RELOADED_KEY, String(Date.now()));
  return reloadFromServer();
}

/** Longer than the slowest connection needs for one file. */
const START_MS = 60_000;

const hasNotStarted = () => document.querySelector('#root:empty') !== null;

/** Whether the server has every file that the document names. If one is missing, another start would fail too. */
async function areFilesThere() {
  const links = document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]');
  const answers = await Promise.all([...links].map(({ href }) => ask(href)));
  return answers.every((answer) => answer?.ok);
}

/** Reloads the page for as long as its start hangs. `isDue` returns false once the user has typed something. */
export const reloadWhenLate = (isDue = () => true) =>
  setInterval(async () => {
    if (!hasNotStarted() || !(await areFilesThere())) return;
    await reloadFromServer(() => hasNotStarted() && isDue());
  }, START_MS);
