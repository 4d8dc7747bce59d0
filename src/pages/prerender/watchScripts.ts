// Stands in the head of the documents that start the application at once.

import { importApp, pause, reloadWhenLate } from './restart';

/** The application renders without it, which nobody should see. */
const isMainSheet = (target: EventTarget | null): target is HTMLLinkElement =>
  target instanceof HTMLLinkElement &&
  target.rel === 'stylesheet' &&
  target.href.includes('/assets/index-');

const { classList } = document.documentElement;

reloadWhenLate();
// The window hears of its own load only.
document.addEventListener(
  'load',
  ({ target }) => isMainSheet(target) && classList.remove('unstyled'),
  true,
);
addEventListener(
  'error',
  async ({ target }) => {
    if (target instanceof HTMLScriptElement) await importApp(target.src);
    if (!(target instanceof HTMLLinkElement) || target.rel !== 'stylesheet') return;
    if (isMainSheet(target)) classList.add('unstyled');
    await pause();
    target.replaceWith(target.cloneNode());
  },
  // These errors don't bubble.
  true,
);
