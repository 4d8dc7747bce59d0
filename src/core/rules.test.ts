// @vitest-environment jsdom
import { readFileSync } from 'node:fs';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { addMonths, parseClock, parseDay, startOfWeek, toDayKey, toTwelveHours } from './dates';
import { formatCurrency } from './formats';
import { isAndroidApp, isDesktopShell, isMobileDevice, isWebBrowser } from './platform';
import { compressedName, fitInto } from './platform/images';
import { applyTheme, themeIds } from './preferences/theme';
import { inAppPath, isSafeHttpUrl, openTarget, sanitizeNumber, sanitizeText } from './security';

// Without this, a stubbed global such as `corvelleDesktopLinks` would stay and change what later
// tests see.
afterEach(() => vi.unstubAllGlobals());

describe('addresses from outside', () => {
  // Relative addresses resolve against the page's own origin and so count as http. The URL parser
  // ignores case, outer spaces and line breaks, so both disguised spellings are read as
  // `javascript:`.
  test.each([
    ['https://example.com', true],
    ['/terms', true],
    ['#top', true],
    [' JavaScript:alert(1)', false],
    ['java\nscript:alert(1)', false],
    ['data:text/html,x', false],
    ['mailto:a@b.c', false],
    ['', false],
    [undefined, false],
  ])('%j is safe: %s', (address, safe) => {
    expect(isSafeHttpUrl(address)).toBe(safe);
  });

  // `/.//evil.example` stays on this origin, but its path normalises to `//evil.example`, which
  // the check for two leading slashes turns down. The backslash in the row above counts as a
  // slash, so that address names another host.
  test.each([
    ['/calendar?eventId=1#x', '/calendar?eventId=1#x'],
    ['//evil.example/login', undefined],
    ['/\\evil.example', undefined],
    ['/.//evil.example', undefined],
    ['https://example.com', undefined],
  ])('%j leads in the app to %j', (address, path) => {
    expect(inAppPath(address)).toBe(path);
  });

  test('openTarget stays, opens a tab without an opener, or does nothing', () => {
    const open = vi.fn();
    const navigate = vi.fn();
    vi.stubGlobal('open', open);
    const opened = ['/finance', 'https://example.com', 'javascript:alert(1)', null].map((address) =>
      openTarget(address, navigate),
    );
    // `null` fails both checks just as the script address does. Of the four addresses one reaches
    // `navigate` and one reaches `open`, so each mock has exactly one call.
    expect(opened).toEqual([true, true, false, false]);
    expect(navigate.mock.calls).toEqual([['/finance']]);
    expect(open.mock.calls).toEqual([['https://example.com', '_blank', 'noopener,noreferrer']]);
  });
});

test('typed texts and numbers', () => {
  expect(sanitizeText(' a\0b ')).toBe('ab');
  expect(sanitizeText('x'.repeat(1200), 120)).toHaveLength(120);
  expect(sanitizeText(5)).toBe('');
  // The fallback is returned as it is, without being raised to the minimum: an empty text gives 0
  // although `min` is 0.01.
  expect(sanitizeNumber('', 0.01)).toBe(0);
  expect(sanitizeNumber('12abc')).toBe(12);
  expect(sanitizeNumber('1,250.50')).toBe(1250.5);
  expect(sanitizeNumber(5000, 0, 350)).toBe(350);
  // Infinity is not clamped to the maximum of 9; it isn't finite, so the fallback 1 is returned.
  expect(sanitizeNumber(Number.POSITIVE_INFINITY, 0, 9, 1)).toBe(1);
});

// The longer side sets the scale for both. Going from 1000 to 800 is a factor of 0.8, so 999
// becomes 799.2 and 799 is expected. A picture already within the limit keeps its size.
test.each([
  [4000, 3000, 1200, '1200x900'],
  [3000, 4000, 1200, '900x1200'],
  [2000, 2000, 1200, '1200x1200'],
  [1000, 700, 1200, '1000x700'],
  [1000, 999, 800, '800x799'],
])('a picture of %ix%i within %i', (width, height, limit, result) => {
  const fitted = fitInto({ width, height }, limit, limit);
  expect(`${fitted.width}x${fitted.height}`).toBe(result);
});

// Only the last dot ends the name, so `photo.final` stays whole. `.png` has nothing before its dot
// and `noname` has no dot, and both are expected to become `upload`.
test.each([
  ['photo.final.png', 'image/webp', 'photo.final_compressed.webp'],
  ['.png', 'image/webp', 'upload_compressed.webp'],
  ['noname', 'image/png', 'upload_compressed.jpg'],
])('%s becomes as %s %s', (name, format, result) => {
  expect(compressedName(name, format)).toBe(result);
});

describe('platforms', () => {
  const tell = () => ({
    android: isAndroidApp(),
    desktop: isDesktopShell(),
    web: isWebBrowser(),
    mobile: isMobileDevice(),
  });

  // For the Macintosh user agent the touch points decide: 5 make it mobile, as on an iPad that
  // presents itself as a Mac, and 0 do not.
  test.each([
    ['Mozilla (iPhone)', 0, true],
    ['Mozilla (Macintosh)', 5, true],
    ['Mozilla (Macintosh)', 0, false],
  ])('%s with %i touch points', (userAgent, maxTouchPoints, mobile) => {
    vi.stubGlobal('navigator', { userAgent, maxTouchPoints });
    expect(tell()).toEqual({ android: false, desktop: false, web: true, mobile });
  });

  test('the shells', () => {
    vi.stubGlobal('corvellePhone', { platform: 'android' });
    expect(tell()).toEqual({ android: true, desktop: false, web: false, mobile: true });
    // The phone has to go before the desktop stub comes, or both shells would be present at once.
    vi.unstubAllGlobals();
    vi.stubGlobal('corvelleDesktopLinks', {});
    expect(tell()).toEqual({ android: false, desktop: true, web: false, mobile: false });
  });
});

// The start script repeats the work of `applyTheme` on its own, so the two must agree for every
// theme id, and also for one that doesn't exist.
test.each([...themeIds, 'unknown'])('the page starts in the theme that %s applies', (theme) => {
  const root = document.documentElement;
  // Classes are sorted because their order may differ between the two without changing the look.
  const look = () => [[...root.classList].sort(), root.dataset.theme];
  applyTheme(theme);
  const applied = look();

  // What `applyTheme` left on the root is wiped first; otherwise the second look would match even
  // if the script did nothing.
  root.className = '';
  delete root.dataset.theme;
  localStorage.setItem('theme', theme);
  new Function(readFileSync('public/theme.js', 'utf8'))();
  expect(look()).toEqual(applied);
});

describe('days', () => {
  // A day that the target month lacks becomes that month's last day: 13 months before 31 March
  // 2026 is February 2025, which ends on the 28th. The 2028 row covers a leap year.
  test.each([
    ['2026-01-31', 1, '2026-02-28'],
    ['2028-01-31', 1, '2028-02-29'],
    ['2026-01-15', -1, '2025-12-15'],
    ['2026-03-31', -13, '2025-02-28'],
  ])('%s and %i months', (day, months, result) => {
    const date = parseDay(day);
    expect(date && toDayKey(addMonths(date, months))).toBe(result);
  });

  test('a day is read on the local calendar, and a wrong one not at all', () => {
    // Only the date part counts. As a moment, 23:00 UTC would already be 1 February in zones
    // further east.
    expect(parseDay('2026-01-31T23:00:00Z')).toEqual(new Date(2026, 0, 31));
    expect([parseDay('2026-02-30'), parseDay('soon'), parseDay(null)]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
  });

  test('a week begins on Monday or Sunday', () => {
    // 4 January 2026 is a Sunday, so a week that begins on Monday started six days earlier, in the
    // old year. With 0 it starts on the same day, at midnight instead of 15:00.
    const sunday = new Date(2026, 0, 4, 15);
    expect(toDayKey(startOfWeek(sunday))).toBe('2025-12-29');
    expect(startOfWeek(sunday, 0)).toEqual(new Date(2026, 0, 4));
  });

  // Hour 0 is written as 12 AM and hour 12 as 12 PM; seconds are accepted but not shown.
  test.each([
    ['00:05', '12:05 AM'],
    ['12:00', '12:00 PM'],
    ['18:30:00', '6:30 PM'],
  ])('%s is %s', (text, shown) => {
    const clock = parseClock(text);
    const { time, marker } = toTwelveHours(clock ?? { hours: -1, minutes: 0 });
    expect(`${time} ${marker}`).toBe(shown);
  });
});

test('each language writes money its own way', () => {
  expect(formatCurrency(1234.5, 'USD', 'en')).toBe('$1,234.50');
  // A missing amount counts as zero. Only the digits are matched, which leaves the currency and
  // the place of its sign open.
  expect(formatCurrency(undefined, undefined, 'es')).toMatch(/0,00/);
});
