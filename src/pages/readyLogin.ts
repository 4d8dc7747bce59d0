// Stands right behind the ready-made sign-in page, which shows the form before the application runs.

import { readLocal } from '@/core/localValues';
import { getCurrentUserId, NOBODY } from '@/core/session';

/** The real page fades in below. */
const FADE_MS = 200;

const ready = document.getElementById('ready-page');
const root = document.getElementById('root');

/** Where somebody has signed in before, the page offers accounts or a remembered name instead. */
const isKnown = readLocal('preferences_owner') !== null || getCurrentUserId() !== NOBODY;

if (isKnown || location.search) ready?.remove();
else if (ready && root) {
  const observer = new MutationObserver(() => {
    if (!root.querySelector('h1, h2')) return;
    observer.disconnect();
    setTimeout(() => ready.remove(), FADE_MS);
  });
  observer.observe(root, { childList: true, subtree: true });
}
