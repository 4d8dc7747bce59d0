// Stands right behind the ready-made sign-in page, which shows the form before the application runs.

import { readLocal } from '@/core/localValues';
import { getCurrentUserId, NOBODY } from '@/core/session';
import { afterPaint } from './afterPaint';
import { type AppFiles, loadApp } from './loadApp';

/** Set by the build. */
declare const APP: AppFiles;

/** The real page fades in below. */
const FADE_MS = 200;

const startApp = () => void loadApp(APP);

const ready = document.getElementById('ready-page');
const root = document.getElementById('root');

/** Where somebody has signed in before, the page offers accounts or a remembered name instead. */
const isKnown = readLocal('preferences_owner') !== null || getCurrentUserId() !== NOBODY;

if (isKnown || location.search || !ready || !root) {
  ready?.remove();
  startApp();
} else {
  const observer = new MutationObserver(() => {
    if (!root.querySelector('h1, h2')) return;
    observer.disconnect();
    setTimeout(() => ready.remove(), FADE_MS);
  });
  observer.observe(root, { childList: true, subtree: true });
  afterPaint(startApp);
}
