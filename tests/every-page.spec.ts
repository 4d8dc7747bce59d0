/*
 * Opens the pages that listPages finds, plus two chats and the console's tabs, in two variants of
 * theme, language and width, and holds each to the same checks. The tests are declared while the
 * module loads, one per folder and variant. Every path ends in inspect, which checks accessibility
 * and sideways overflow; the listed pages reach it through inspectPageAt, which first waits until
 * the page has come to rest. The theme and language go both into the browser's storage and into
 * the preferences of the accounts.
 */
import type { Page } from '@playwright/test';
import { type Audience, listPages } from '../scripts/listPages.ts';
import type { TabId } from '../src/admin/rules/tabs.ts';
import { expectText, withPin } from '../src/admin/tests/console.ts';
import { expect, expectAccessible, test } from './fixtures.ts';
import { PAST_FIRST_RUNS, settle, storeRow } from './service.ts';

/**
 * Awaited at the top level because the titles of the tests below are built from this list, so it
 * has to be complete before any test is declared.
 */
const pages = await listPages();
const folders = [...new Set(pages.map(({ folder }) => folder))];

const NARROWEST = 320;

/** Each tab of the console, with a text that it shows once it has loaded. */
const TABS: Record<TabId, string | RegExp> = {
  'owner-metrics': /— satisfacción · 0 reseñas|% satisfacción/,
  users: '@example.org',
  moderation: /Recetas reportadas|Reported recipes/,
  support: /Bandeja|Inbox/,
  announcements: 'Corte de luz',
  settings: 'Finanzas',
  audit: 'toggle_module',
  status: 'FAIL',
  debug: 'Panel de Debug',
};

/** Nothing keeps anybody from using the page, and it fits both the narrowest screen and its own. */
async function inspect(page: Page) {
  await expectAccessible(page);
  const { width, height } = page.viewportSize() ?? { width: 0, height: 0 };
  // The difference is 0 when the content fits. Content 334 px wide on a 320 px screen gives 14,
  // the number that a failure reports.
  const beyond = () =>
    page.evaluate(
      () => document.documentElement.scrollWidth - document.documentElement.clientWidth,
    );
  // The page's own width comes last, so the page is left at the size it had before: 320 and then
  // 390 in the light variant, 320 and then 1280 in the dark one.
  for (const tried of [NARROWEST, width]) {
    await page.setViewportSize({ width: tried, height });
    await expect.poll(beyond, `pixels beyond the right edge at ${tried} px`).toBe(0);
  }
}

async function inspectPageAt(page: Page, address: string) {
  // The address is compared only after the heading has appeared and the network has gone quiet, so
  // a redirect that comes late fails here instead of passing another page off as this one.
  await expect(page.getByRole('heading').first()).toBeVisible();
  await page.waitForLoadState('networkidle');
  await expect(page).toHaveURL(address);
  await inspect(page);
}

const variants = [
  { theme: 'light', language: 'es', width: 390, isFirstRun: false },
  { theme: 'dark', language: 'en', width: 1280, isFirstRun: true },
];

for (const { theme, language, width, isFirstRun } of variants) {
  test.describe(`${theme}, ${language}, ${width} px`, () => {
    // Spreading false adds nothing, so a first run keeps just the theme and the language, while
    // the other variant also gets what PAST_FIRST_RUNS holds.
    const preferences = { theme, language, ...(!isFirstRun && PAST_FIRST_RUNS) };

    test.describe.configure({ timeout: 180_000 });
    test.use({ viewport: { width, height: 844 } });
    // An init script runs before the page's own scripts at each navigation, so the values are
    // already stored when the app first reads them.
    test.beforeEach(({ page }) =>
      page.addInitScript(
        (values) => {
          for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
        },
        { theme, app_language: language },
      ),
    );

    // The console has a test of its own, below.
    for (const folder of folders.filter((name) => name !== 'admin')) {
      test(`every page of ${folder} can be used`, async ({ page, newUser, openAs }) => {
        async function openAll(audience: Audience, open: (address: string) => Promise<unknown>) {
          for (const { address, ...listed } of pages) {
            if (listed.folder !== folder || listed.audience !== audience) continue;
            await test.step(address, () => open(address).then(() => inspectPageAt(page, address)));
          }
        }

        // Visitors' pages come first, while this browser has no session yet; openAs gives it one
        // afterwards.
        await openAll('visitor', (address) => page.goto(address));
        const user = await newUser({ language });
        await settle(user, preferences);
        // The onboarding page gets a fresh account that settle has not touched. The other
        // addresses share one settled user.
        await openAll('user', async (address) =>
          openAs(address === '/onboarding' ? await newUser({ language }) : user, address),
        );
      });
    }

    test('a visitor’s ticket and a user’s chat can be used', async ({
      page,
      services,
      newUser,
      openAs,
    }) => {
      // The id is made here rather than read from an answer, since it forms both the address of
      // the chat and the contact e-mail.
      const [subject, id, pin] = ['No puedo entrar', crypto.randomUUID(), 'A1B2C3'];
      await services
        .createClient()
        .rpc('create_guest_ticket', {
          p_ticket_id: id,
          p_guest_pin: pin,
          p_subject: subject,
          p_category: 'other',
          p_contact_email: `${id}@example.org`,
          p_contact_name: 'Ana',
          p_description: 'Desde ayer',
          p_language: language,
        })
        .throwOnError();
      // The pin must be the one passed to create_guest_ticket, and it has to be in sessionStorage
      // before the chat page loads.
      await page.addInitScript((kept) => sessionStorage.setItem('guest_ticket_pin', kept), pin);
      await page.goto(`/support/guest-chat/${id}`);
      await expectText(page, subject);
      await inspect(page);

      const user = await newUser({ language });
      await settle(user, preferences);
      const chat = await storeRow(user, 'support_chats', { type: 'chat', subject });
      await openAs(user, `/support-chat/${chat}`);
      await expectText(page, subject);
      await inspect(page);
    });

    test('every tab of the console can be used', async ({ page, services, newStaff, openAs }) => {
      const owner = await withPin(await newStaff('owner'), preferences);
      // This title and the audit action below are the texts that TABS expects on their tabs, so
      // they have to change together.
      await owner.client
        .from('app_announcements')
        .insert({ title: 'Corte de luz', message: 'Hoy', is_active: false });
      await owner.client.rpc('log_audit_action', {
        p_action: 'toggle_module',
        p_details: { module_id: 'finance' },
      });
      await page.emulateMedia({ reducedMotion: 'reduce' });
      await openAs(owner, '/admin');

      for (const [id, text] of Object.entries(TABS)) {
        await test.step(id, async () => {
          await page.goto(`/admin?tab=${id}`);
          await expectText(page, text);
          await inspect(page);
          // The list is taken once and without waiting, which is why the text of the tab has to be
          // visible first. The first section is left out, as the inspection above has already
          // looked at the tab as it opens.
          for (const section of (await page.getByRole('main').getByRole('tab').all()).slice(1)) {
            await section.click();
            await inspect(page);
          }
        });
      }
      // The services live as long as the worker, so the announcement would otherwise still be
      // there for the tests that follow.
      await services.database.asPlatform((sql) => sql('delete from app_announcements'));
    });
  });
}
