/**
 * Whether the page can be had: otherwise the browser, or a proxy, would show an error page of its own. Asks for another
 * file where the page is no use without it.
 */
export async function isOnServer(file = location.href): Promise<boolean> {
  // The service worker has the page on the device.
  if (file === location.href && navigator.serviceWorker?.controller) return true;
  return Boolean((await fetch(file, { method: 'HEAD' }).catch(() => undefined))?.ok);
}

/** Something may have come up by the time of the answer, which `isDue` tells. Gives whether the page reloads. */
export async function reloadFromServer(isDue = () => true): Promise<boolean> {
  if (!(await isOnServer()) || !isDue()) return false;
  location.reload();
  return true;
}
