// Decides when the page is loaded anew.

import { isDesktopShell, isNativeApp } from '.';

/** The service worker has the page on the device, and so have the phone and desktop applications. */
const isStored = () => navigator.serviceWorker?.controller || isNativeApp() || isDesktopShell();

const ANSWER_MS = 7500;

/**
 * Past the browser's cache, which lets requests for one address wait for each other. One that hangs is given up: the
 * browser has few connections to one host.
 */
const ask = (file: string) =>
  fetch(file, {
    method: 'HEAD',
    cache: 'no-store',
    signal: AbortSignal.timeout(ANSWER_MS),
  }).catch(() => undefined);

const ASK_AGAIN_MS = 4000;

/**
 * Resolves once the next page can be expected: otherwise the browser, or a proxy, would show an error page of its own.
 * A request may hang for ever, also after the line is back.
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
 * Reloads if the server has the page, and gives whether it does. Something may have come up by the time of the answer,
 * which `isDue` tells.
 */
export async function reloadFromServer(isDue = () => true): Promise<boolean> {
  if (!(isStored() || (await ask(location.href))?.ok) || !isDue()) return false;
  location.reload();
  return true;
}

const RELOADED_KEY = 'last-chunk-error-refresh';
const RELOAD_PAUSE_MS = 5000;

/** For a page whose code can't be fetched. A page that comes from such a reload isn't reloaded by itself again. */
export async function reloadOnce(): Promise<boolean> {
  const last = Number(sessionStorage.getItem(RELOADED_KEY));
  const comesFromReload = Math.abs(performance.timeOrigin - last) < RELOAD_PAUSE_MS;
  if (comesFromReload || Date.now() - last < RELOAD_PAUSE_MS) return false;
  sessionStorage.setItem(RELOADED_KEY, String(Date.now()));
  return reloadFromServer();
}

/** Longer than the slowest line needs for one file. */
const START_MS = 60_000;

const hasNotStarted = () => document.querySelector('#root:empty') !== null;

/** Another start would be of no use while the server lacks a file that the document names. */
async function areFilesThere() {
  const links = document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]');
  const answers = await Promise.all([...links].map(({ href }) => ask(href)));
  return answers.every((answer) => answer?.ok);
}

/** For a start that hangs. `isDue` tells that nobody has typed anything yet. */
export const reloadWhenLate = (isDue = () => true) =>
  setInterval(async () => {
    if (!hasNotStarted() || !(await areFilesThere())) return;
    await reloadFromServer(() => hasNotStarted() && isDue());
  }, START_MS);
