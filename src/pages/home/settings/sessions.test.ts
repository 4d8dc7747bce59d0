// @vitest-environment jsdom
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { loadTexts, translate } from '@/core/texts';
import { formatLastActive } from './sessionTimes';
import { describeInFull, describeUserAgent, deviceIconFor } from './userAgent';

// The expected names and times are Spanish words, so the texts have to be loaded before a test
// translates anything.
beforeAll(() => loadTexts('es', 'settings'));
afterEach(() => void vi.useRealTimers());

/**
 * Holds both Chrome/ and Safari/, so the rows built on it also test the order of the markers: with
 * Edg/140.0 added, Edge has to win over the other two.
 */
const chrome = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Safari/537.36';

test.each([
  [`(Windows NT 10.0) ${chrome}`, 'Chrome · Windows', 'Google Chrome', 'desktop_windows'],
  [`(Windows NT 10.0) ${chrome} Edg/140.0`, 'Edge · Windows', 'Microsoft Edge', 'desktop_windows'],
  [`(Linux; Android 15; wv) ${chrome}`, 'App (Android)', 'Google Chrome', 'phone_android'],
  [`(X11; Linux x86_64) ${chrome}`, 'Chrome · Linux', 'Google Chrome', 'computer'],
  [
    '(iPhone; CPU iPhone OS 18_0 like Mac OS X) Version/18.0 Safari/604.1',
    'Safari · iOS',
    'Apple Safari',
    'smartphone',
  ],
  ['okhttp/4.12', 'App (Móvil)', 'Aplicación Nativa (Corvelle)', 'devices'],
  ['curl/8.5.0', 'API/CLI', 'Navegador Web', 'devices'],
  [null, '—', 'Navegador', 'devices'],
])('%s is called "%s"', (userAgent, name, browser, icon) => {
  expect(describeUserAgent(userAgent, translate)).toBe(name);
  expect(describeInFull(userAgent, translate).browser).toBe(browser);
  expect(deviceIconFor(userAgent)).toBe(icon);
});

// The rows stand on both sides of each limit: 119 seconds are still "now" and 120 become 2
// minutes. The negative row is a time one minute ahead of the clock.
test.each([
  [-60, 'Activo ahora'],
  [119, 'Activo ahora'],
  [120, 'Hace 2 min'],
  [3599, 'Hace 59 min'],
  [3600, 'Hace 1 h'],
  [86_399, 'Hace 23 h'],
  [86_400, /^30 may/],
])('%i seconds ago reads %s', (seconds, text) => {
  // Month 4 is May, so now is noon on 31 May, local time, and 86,400 seconds earlier falls on 30
  // May.
  vi.useFakeTimers({ now: new Date(2026, 4, 31, 12) });
  const time = new Date(Date.now() - seconds * 1000).toISOString();
  expect(formatLastActive(time, translate)).toMatch(text);
});
