// Stands in the head of the documents that start the application at once.

import { loadPart, watchStyles } from '@/core/platform/loadPart';
import { reloadWhenLate } from '@/core/platform/reload';

/** The application renders without it, which nobody should see. */
const isMainSheet = (target: EventTarget | null): target is HTMLLinkElement =>
  target instanceof HTMLLinkElement &&
  target.rel === 'stylesheet' &&
  target.href.includes('/assets/index-');

const { classList } = document.documentElement;

reloadWhenLate();
watchStyles();
// The window hears of its own load only.
document.addEventListener(
  'load',
  ({ target }) => isMainSheet(target) && classList.remove('unstyled'),
  true,
);
document.addEventListener(
  'error',
  ({ target }) => {
    if (isMainSheet(target)) classList.add('unstyled');
    if (!(target instanceof HTMLScriptElement)) return;
    void loadPart(() => import(/* @vite-ignore */ target.src));
  },
  true,
);
