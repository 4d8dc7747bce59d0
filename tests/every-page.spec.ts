import { expect, expectAccessible, test } from './fixtures.ts';
import { settle } from './service.ts';

const open = [
  '/',
  '/login',
  '/signup',
  '/verify-email',
  '/email-confirmed',
  '/forgot-password',
  '/reset-password',
  '/terms',
  '/privacy',
  '/cookies',
  '/no-such-page',
];
const own = ['/onboarding', '/dashboard', '/finance', '/settings', '/settings/finance'];

const looks = [
  { theme: 'light', language: 'es', width: 390 },
  { theme: 'dark', language: 'en', width: 1280 },
];

for (const { theme, language, width } of looks) {
  test(`every page can be used: ${theme}, ${language}, ${width} px`, async ({
    page,
    newUser,
    openAs,
  }) => {
    test.setTimeout(180_000);
    await page.setViewportSize({ width, height: 844 });
    await page.addInitScript(
      (values) => {
        for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
      },
      { theme, app_language: language },
    );

    async function look() {
      await expect(page.getByRole('heading').first()).toBeVisible();
      await page.waitForLoadState('networkidle');
      await expectAccessible(page);
      const hidden = await page.evaluate(
        () => document.documentElement.scrollWidth - document.documentElement.clientWidth,
      );
      expect(hidden, 'pixels beyond the right edge').toBeLessThanOrEqual(0);
    }

    for (const path of open) await test.step(path, () => page.goto(path).then(look));
    const user = await newUser({ language });
    await settle(user, { theme, language });
    for (const path of own) await test.step(path, () => openAs(user, path).then(look));
  });
}
