// Runs before the first paint of the start page's document, and stands in its head.

import { isDesktopShell, isNativeApp } from '@/core/platform';
import { getCurrentUserId, NOBODY } from '@/core/session';

/** The application's own files, set by the build. */
declare const APP: { styles: string[]; script: string };

let isStarted = false;

globalThis.startApp = async () => {
  if (isStarted) return;
  isStarted = true;
  const preload = Object.assign(document.createElement('link'), {
    rel: 'modulepreload',
    href: APP.script,
  });
  document.head.append(preload);
  // Nothing may be drawn before its styles are there.
  await Promise.all(
    APP.styles.map(
      (href) =>
        new Promise((settled) => {
          const link = document.createElement('link');
          Object.assign(link, { rel: 'stylesheet', href, onload: settled, onerror: settled });
          document.head.append(link);
        }),
    ),
  );
  const script = document.createElement('script');
  Object.assign(script, { type: 'module', src: APP.script });
  document.head.append(script);
};

/** Links in mails bring a session, or an error, in the fragment. */
const bringsSession = /[#&](access_token|error)=/.test(location.hash);

// Hosts without rules of their own answer with this document for every unknown address.
const isForApp =
  location.pathname !== '/' ||
  bringsSession ||
  getCurrentUserId() !== NOBODY ||
  isNativeApp() ||
  isDesktopShell();

if (isForApp) {
  document.documentElement.classList.add('app-only');
  addEventListener('DOMContentLoaded', () => document.getElementById('ready-page')?.remove());
  startApp();
}
