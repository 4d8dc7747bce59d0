// Stands in the head of the documents that start the application at once.

import { importApp, pause, reloadWhenLate } from './restart';

reloadWhenLate();
addEventListener(
  'error',
  async ({ target }) => {
    if (target instanceof HTMLScriptElement) await importApp(target.src);
    if (!(target instanceof HTMLLinkElement) || target.rel !== 'stylesheet') return;
    await pause();
    target.replaceWith(target.cloneNode());
  },
  // These errors don't bubble.
  true,
);
