/**
 * Reloads the page once the server has it: otherwise the browser, or a proxy, would show an error page of its own.
 * Something may have come up by the time of the answer, which `isDue` tells.
 */
export const reloadFromServer = (isDue: () => boolean = () => true) =>
  fetch(location.href, { method: 'HEAD' }).then(
    ({ ok }) => {
      if (ok && isDue()) location.reload();
    },
    () => {},
  );
