import { type Audience, listPages } from '../scripts/listPages.ts';
import { grantRole } from '../services/roles.ts';
import { expect, expectAccessible, test } from './fixtures.ts';
import { settle } from './service.ts';

const pages = await listPages();
const folders = [...new Set(pages.map(({ folder }) => folder))];

const variants = [
  { theme: 'light', language: 'es', width: 390 },
  { theme: 'dark', language: 'en', width: 1280 },
];

const runs = folders.flatMap((folder) => variants.map((variant) => ({ folder, ...variant })));

for (const { folder, theme, language, width } of runs) {
  test(`every page of ${folder} can be used: ${theme}, ${language}, ${width} px`, async ({
    page,
    newUser,
    openAs,
    services,
  }) => {
    test.setTimeout(180_000);
    await page.setViewportSize({ width, height: 844 });
    await page.addInitScript(
      (values) => {
        for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
      },
      { theme, app_language: language },
    );

    async function inspect() {
      await expect(page.getByRole('heading').first()).toBeVisible();
      await page.waitForLoadState('networkidle');
      await expectAccessible(page);
      const hidden = await page.evaluate(
        () => document.documentElement.scrollWidth - document.documentElement.clientWidth,
      );
      expect(hidden, 'pixels beyond the right edge').toBeLessThanOrEqual(0);
    }

    async function openAll(audience: Audience, open: (address: string) => Promise<unknown>) {
      for (const { address, ...listed } of pages) {
        if (listed.folder !== folder || listed.audience !== audience) continue;
        await test.step(address, () => open(address).then(inspect));
      }
    }

    await openAll('visitor', (address) => page.goto(address));
    for (const audience of ['user', 'staff'] as const) {
      const user = await newUser({ language });
      await settle(user, { theme, language });
      if (audience === 'staff') await grantRole(services.database, user.email, 'owner');
      await openAll(audience, (address) => openAs(user, address));
    }
  });
}
