/**
 * Reloads the page if it can be had: otherwise the browser, or a proxy, would show an error page of its own. Something may
 * have come up by the time of the answer, which `isDue` tells. Asks for another file where the page is no use without it.
 * Gives whether it reloads.
 */
export async function reloadFromServer(isDue = () => true, file = location.href): Promise<boolean> {
  // The service worker has the page on the device.
  const isStored = file === location.href && navigator.serviceWorker?.controller;
  const isThere = isStored || (await fetch(file, { method: 'HEAD' }).catch(() => undefined))?.ok;
  if (!isThere || !isDue()) return false;
  location.reload();
  return true;
}
