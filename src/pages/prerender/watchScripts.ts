// An inline script in the head of all documents without a prerendered page. Fetches lost files again.

import { loadScript, watchStyles } from '@/core/platform/loadPart';
import { reloadWhenLate } from '@/core/platform/reload';

/** The application also starts without its main stylesheet. The class `unstyled` hides it until that has loaded. */
const isMainSheet = (target: EventTarget | null): target is HTMLLinkElement =>
  target instanceof HTMLLinkElement &&
  target.rel === 'stylesheet' &&
  target.href.includes('/assets/index-');

const { classList } = document.documentElement;

reloadWhenLate();
watchStyles();
// On the document, because the window isn't told when a stylesheet has loaded.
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
    void loadScript(target.src, 1);
  },
  true,
);
