// An inline script after the prerendered top bar of the dashboard. It fills in the greeting, which depends on the
// time of day, and starts the application.

import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { reloadWhenLate } from '@/core/platform/reload';
import { greetingAt } from '@/ui/chrome/greeting';
import * as english from '../../../locales/en/common.json';
import * as spanish from '../../../locales/es/common.json';
import { afterPaint } from './afterPaint';
import { type AppFiles, loadApp } from './loadApp';
import { takeOver } from './takeOver';

/** Set by the build. */
declare const APP: AppFiles;

const greetings = {
  es: {
    goodMorning: spanish.goodMorning,
    goodAfternoon: spanish.goodAfternoon,
    goodEvening: spanish.goodEvening,
  },
  en: {
    goodMorning: english.goodMorning,
    goodAfternoon: english.goodAfternoon,
    goodEvening: english.goodEvening,
  },
};

const prerendered = document.getElementById('prerendered-page');
const greeting = prerendered?.querySelector('p');
const root = document.getElementById('root');
const start = (isBehindPage?: boolean) => void loadApp(APP, isBehindPage);

reloadWhenLate();

if (getCurrentUserId() === NOBODY || !prerendered || !greeting || !root) {
  prerendered?.remove();
  start();
} else {
  const language = document.documentElement.lang === 'en' ? 'en' : 'es';
  greeting.textContent = greetings[language][greetingAt(new Date().getHours())];
  takeOver(prerendered, root);
  afterPaint(() => start(true));
}
