// Runs before the first paint of the start page's document, and stands in its head.

import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { isDesktopShell, isNativeApp } from '@/core/platform';
import { loadScript } from '@/core/platform/loadPart';
import { reloadWhenLate } from '@/core/platform/reload';
import { mailedPath } from '@/shell/incomingLinks';
import { afterPaint } from '../../prerender/afterPaint';
import { type AppFiles, loadApp } from '../../prerender/loadApp';

/** Set by the build: the application, and the start page's own script. */
declare const APP: AppFiles;
declare const START: string;

globalThis.startApp = () => void loadApp(APP);

// Hosts without rules of their own answer with this document for every unknown address.
const isForApp =
  location.pathname !== '/' ||
  mailedPath(location) !== undefined ||
  getCurrentUserId() !== NOBODY ||
  isNativeApp() ||
  isDesktopShell();

if (isForApp) {
  document.documentElement.classList.add('app-only');
  addEventListener('DOMContentLoaded', () => document.getElementById('prerendered-page')?.remove());
  reloadWhenLate();
  startApp();
} else afterPaint(() => void loadScript(START));
