/**
 * Reloads the page if the server has it: otherwise the browser, or a proxy, would show an error page of its own.
 * Something may have come up by the time of the answer, which `isDue` tells. Gives whether it reloads. Asks for another
 * file where the page is no use without it.
 */
export const reloadFromServer = (isDue = () => true, file = location.href): Promise<boolean> =>
  fetch(file, { method: 'HEAD' }).then(
    ({ ok }) => {
      const reloads = ok && isDue();
      if (reloads) location.reload();
      return reloads;
    },
    () => false,
  );
