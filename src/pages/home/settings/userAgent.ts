/*
 * Derives from a session's user agent text the names and the icon shown for its device. The
 * lookups share find, which takes the first marker that matches, so the order within each list
 * decides the result. The short name looks for app shells before browsers, while the full
 * description looks for a browser first.
 */
import type { Translate } from '@/core/texts';

type Names = readonly (readonly [marker: string, name: string])[];

/** What the shells add to the words of the web view they are built on. */
const DESKTOP_SHELL = 'CorvelleDesktop';
const PHONE_SHELL = 'CorvellePhone';

/** In each list the first marker that the text holds decides. */
const find = (userAgent: string, names: Names) =>
  names.find(([marker]) => userAgent.includes(marker))?.[1];

/**
 * Android's text also says Linux, and an iPhone's says "like Mac OS X", so the narrower markers
 * have to stand above the broader ones.
 */
const systems: Names = [
  ['Windows', 'Windows'],
  ['Android', 'Android'],
  ['iPhone', 'iOS'],
  ['iPad', 'iOS'],
  ['Mac OS', 'macOS'],
  ['Linux', 'Linux'],
];

/**
 * Edge's text also holds Chrome/ and Safari/, and Chrome's holds Safari/. Were Safari/ first, all
 * three would be called Safari.
 */
const browsers: Names = [
  ['Edg/', 'Edge'],
  ['Chrome/', 'Chrome'],
  ['Firefox/', 'Firefox'],
  ['Safari/', 'Safari'],
  ['OPR/', 'Opera'],
  ['curl/', 'API/CLI'],
];

const phoneViews = [PHONE_SHELL, 'wv', 'okhttp'];

/** A device's name in the list of sessions. */
export function describeUserAgent(userAgent: string | null, t: Translate): string {
  if (!userAgent) return '—';
  const system = find(userAgent, systems);
  const inApp = (name: string) => t('settings.sessions.app', { system: name });
  if (userAgent.includes('WebView2')) return inApp('Windows');
  if (userAgent.includes(DESKTOP_SHELL)) return inApp('Desktop');
  // Comes before the browsers because a web view's text holds Chrome/ too. With okhttp/4.12 no
  // system is found, so the translated word for a mobile stands in.
  if (phoneViews.some((marker) => userAgent.includes(marker))) {
    return inApp(system ?? t('settings.sessions.mobile'));
  }
  const browser = find(userAgent, browsers) ?? t('settings.sessions.browser');
  return system ? `${browser} · ${system}` : browser;
}

const icons: Names = [
  ['Android', 'phone_android'],
  ['iPhone', 'smartphone'],
  ['iPad', 'smartphone'],
  ['Mac OS', 'laptop_mac'],
  ['Windows', 'desktop_windows'],
  ['Linux', 'computer'],
];

/**
 * A missing text is searched as an empty one, which holds none of the markers and so gets the
 * general icon.
 */
export const deviceIconFor = (userAgent: string | null): string =>
  find(userAgent ?? '', icons) ?? 'devices';

const longSystems: Names = [
  ['Windows', 'Windows 11 / 10'],
  ['Android', 'Android OS'],
  ['iPhone', 'iOS (Apple)'],
  ['iPad', 'iOS (Apple)'],
  ['Mac OS', 'macOS (Apple)'],
  ['Linux', 'Linux OS'],
];

const longBrowsers: Names = [
  ['Edg/', 'Microsoft Edge'],
  ['Chrome/', 'Google Chrome'],
  ['Firefox/', 'Mozilla Firefox'],
  ['Safari/', 'Apple Safari'],
];

const nativeViews = ['WebView2', DESKTOP_SHELL, ...phoneViews];

/** Browser and system in full, for a session's details. */
export function describeInFull(userAgent: string | null, t: Translate) {
  if (!userAgent) {
    return { browser: t('settings.sessions.browser'), system: t('settings.sessions.unknown') };
  }
  // Matters only when no browser marker is found: a web view with Chrome/ is still Google Chrome,
  // while okhttp/4.12 becomes the native app.
  const isNative = nativeViews.some((marker) => userAgent.includes(marker));
  return {
    browser:
      find(userAgent, longBrowsers) ??
      t(isNative ? 'settings.sessions.nativeApp' : 'settings.sessions.webBrowser'),
    system: find(userAgent, longSystems) ?? t('settings.sessions.system'),
  };
}
