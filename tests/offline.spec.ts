/*
 * Cuts the browser's connection and checks what survives. The first test changes the language
 * offline and compares what the page says with the row on the server, once with the page open and
 * once with it closed, when only the service worker can deliver. The others cover code files that
 * fail to arrive on a first visit and a page first opened without a connection. Where the service
 * worker matters, a test waits until it is ready before going offline.
 */
import type { BrowserContext, Page, Route } from '@playwright/test';
import type { TestUser } from '../services/testing.ts';
import { expect, test } from './fixtures.ts';
import { settle } from './service.ts';

/** Any page where the language can be changed; the choice is a row of the account. */
const PAGE = '/error/404';

/**
 * Asks the services through the account's own client, outside the browser, so it answers even
 * while the page is offline and shows only what has really arrived.
 */
async function storedLanguage({ client, id }: TestUser) {
  const { data } = await client
    .from('app_user_preferences')
    .select('preferences')
    .eq('user_id', id)
    .single()
    .throwOnError();
  return (data.preferences as { language?: string }).language;
}

const chooseLanguage = (page: Page, code: string) =>
  page.getByRole('button', { name: code, exact: true }).click();

/** Fires the sync event by hand: the browser doesn't notice that a test's connection is back. */
async function wakeWorker(context: BrowserContext, origin: string) {
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  // The listener has to be in place before ServiceWorker.enable, which makes the browser report
  // the registrations it already has. A report without one for this origin is passed over.
  const registered = new Promise<string>((resolve) =>
    devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      const own = registrations.find(({ scopeURL }) => scopeURL.startsWith(origin));
      if (own) resolve(own.registrationId);
    }),
  );
  await devTools.send('ServiceWorker.enable');
  await devTools.send('ServiceWorker.dispatchSyncEvent', {
    origin,
    registrationId: await registered,
    tag: 'supabase-offline-sync',
    lastChance: false,
  });
}

test('a change made without a connection outlives the page and arrives', async ({
  context,
  page,
  newUser,
  openAs,
  services,
}) => {
  const ana = await newUser({ name: 'Ana Ruiz' });
  await settle(ana);

  await openAs(ana, PAGE);
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready;
  });
  await context.setOffline(true);
  await chooseLanguage(page, 'EN');
  const pill = page.getByRole('status').filter({ hasText: 'Offline · 1 pending change' });
  await expect(pill).toBeVisible();

  // Without a connection the page itself has to come from the service worker, and the pending
  // change from storage that outlives the reload.
  await page.reload();
  await expect(pill).toBeVisible();
  // Still the old value: the change is waiting in the browser and hasn't slipped through.
  expect(await storedLanguage(ana)).toBe('es');
  // Kept from the first visit on, like every page.
  const licenses = await page.evaluate(async () => (await fetch('/licenses.txt')).text());
  expect(licenses).toContain('workbox-precaching');

  await context.setOffline(false);
  await expect(page.getByRole('status').filter({ hasText: 'Synced' })).toBeVisible();
  expect(await storedLanguage(ana)).toBe('en');

  await context.setOffline(true);
  await chooseLanguage(page, 'ES');
  await expect(page.getByText('Sin conexión · 1 cambio pendiente')).toBeVisible();
  // Closed before the connection returns, so no page is left that could send the change.
  await page.close();
  await context.setOffline(false);
  await wakeWorker(context, services.url);
  // The worker sends on its own time, so the row is asked for repeatedly until it has changed
  // back.
  await expect.poll(() => storedLanguage(ana)).toBe('es');
});

test.describe(() => {
  // Requests that a service worker handles can bypass page.route, and the test below has to catch
  // them.
  test.use({ serviceWorkers: 'block' });

  test('a first visit keeps its open form while the rest of the code is lost and fetched again', async ({
    page,
    newUser,
    openAs,
  }) => {
    const ana = await newUser();
    await settle(ana, { finance_onboarding: true });
    await ana.client
      .from('finance_accounts')
      .insert({ user_id: ana.id, name: 'Efectivo' })
      .throwOnError();
    const overlays = /\/(PushPrompt|ConflictDialog|AnnouncementBanners)-/;
    const held: Route[] = [];
    // A route that is neither continued nor aborted leaves its request hanging, so the form can be
    // opened while this code is still on its way.
    await page.route(overlays, (route) => void held.push(route));
    await openAs(ana, '/finance');
    await expect(page.getByRole('button', { name: /^Efectivo/ })).toBeVisible();
    await page.getByRole('navigation').getByRole('button').click();
    await page.getByRole('dialog').getByLabel('Concepto').fill('Almuerzo');
    await expect.poll(() => held.length).toBeGreaterThan(0);
    // The wait starts before the requests are aborted, as the second attempt could otherwise go
    // out unnoticed.
    const askedAgain = page.waitForRequest(overlays);
    for (const route of held) await route.abort();
    await askedAgain;
    // The typed text would be gone if the recovery had reloaded the page or built the form anew.
    await expect(page.getByRole('dialog').getByLabel('Concepto')).toHaveValue('Almuerzo');
  });
});

test('a page that was never loaded names the connection after an offline reload', async ({
  context,
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAs(ana, PAGE);
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready;
  });
  await context.setOffline(true);
  // Only PAGE has been open so far, so this is the first visit to the finance page, and the answer
  // has to come from what the worker keeps.
  await page.goto('/finance');
  await expect(page.getByRole('main')).toContainText(/sin conexión/i);
});
