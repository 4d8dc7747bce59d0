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

/** Whether the page can be had, or another file without which it is no use. */
export async function isOnServer(file = location.href): Promise<boolean> {
  return Boolean((file === location.href && isStored()) || (await ask(file))?.ok);
}

/** Something may have come up by the time of the answer, which `isDue` tells. Gives whether the page reloads. */
export async function reloadFromServer(isDue = () => true): Promise<boolean> {
  if (!(await isOnServer()) || !isDue()) return false;
  location.reload();
  return true;
}
