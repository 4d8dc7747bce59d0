import { isDesktopShell, isNativeApp } from '.';

/** The service worker has the page on the device, and so have the phone and desktop applications. */
const isStored = () => navigator.serviceWorker?.controller || isNativeApp() || isDesktopShell();

const ask = (file: string) => fetch(file, { method: 'HEAD' }).catch(() => undefined);

/** Whether the next page can be expected: otherwise the browser, or a proxy, would show an error page of its own. */
export const isServerUp = async () =>
  Boolean(isStored() || ((await ask(location.href))?.status ?? 500) < 500);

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
