/*
 * Exercises what surrounds the pages: announcements, invitations, search, switching accounts,
 * signing out and the layout of the bars. Each test makes its own accounts, passes them through
 * `settle`, and stores what it needs before or while the page is open. The rest is done as a user
 * would, often by keyboard, with checks of where the focus lands once a dialog closes or a card
 * vanishes.
 */
import type { Page } from '@playwright/test';
import type { TestServices } from '../services/testing.ts';
import { expect, expectAccessible, test } from './fixtures.ts';
import { settle } from './service.ts';

const announce = ({ database }: TestServices, title: string) =>
  database.asPlatform((sql) =>
    sql(
      `insert into public.app_announcements (title, message, display_type, target_url)
       values ($1, 'Para todos', 'persistent', '/error/404')`,
      [title],
    ),
  );

/**
 * The unread count is in the button's description, not its name, so this finds the bell whatever
 * the count.
 */
const bell = (page: Page) => page.getByRole('button', { name: 'Notificaciones' });

test('an announcement arrives while the page is open, and is seen once', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const ana = await newUser();
  await settle(ana);
  await announce(services, 'Nueva versión');
  await openAs(ana, '/dashboard');
  await expect(page.getByText('Nuevo', { exact: true })).toBeVisible();
  await expect(bell(page)).toHaveAccessibleDescription('1 sin leer');
  await expectAccessible(page);

  await bell(page).press('Enter');
  await expect(page.getByRole('dialog')).toContainText('Nueva versión');
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(bell(page)).toBeFocused();
  // Opening the list was enough to mark the announcement as seen; nothing in it was pressed.
  await expect(bell(page)).not.toHaveAccessibleDescription(/sin leer/);

  await announce(services, 'Otra más');
  await expect(bell(page)).toHaveAccessibleDescription(/sin leer/);
  await expect(page.getByRole('status').filter({ hasText: 'Otra más' })).toBeAttached();
  await bell(page).press('Enter');
  // A list of patterns demands exactly these items in this order: newest first, with the seen one
  // kept.
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText([
    /Otra más/,
    /Nueva versión/,
  ]);
  await page.getByRole('button', { name: 'Nueva versión' }).click();
  await expect(page).toHaveURL(/\/error\/404$/);
});

test('an invitation is accepted from any page', async ({ page, newUser, openAs }) => {
  const [ana, ben] = [await newUser({ name: 'Ana Ruiz' }), await newUser()];
  await settle(ben);
  const { data: essay } = await ana.client
    .from('academic_projects')
    .insert({ user_id: ana.id, title: 'Ensayo', type: 'project' })
    .select('id')
    .single()
    .throwOnError();
  const invitation = { sender_id: ana.id, receiver_id: ben.id, title: 'Ensayo' };
  // Both invitations carry the essay's id and title, so only the type tells their cards apart. The
  // routine one is merely declined, so its target needn't be a routine.
  await ana.client
    .from('app_collaboration_invites')
    .insert([
      { ...invitation, type: 'academic_project', target_id: essay.id },
      { ...invitation, type: 'routine', target_id: essay.id },
    ])
    .throwOnError();

  await openAs(ben, '/dashboard');
  await page.getByRole('button', { name: 'Invitaciones Recibidas' }).click();
  const cards = page.getByRole('dialog').getByRole('listitem');
  await expect(cards).toHaveCount(2);
  await expect(cards.first()).toContainText('Ana Ruiz');
  await expectAccessible(page);
  await cards
    .filter({ hasText: 'Trabajo académico' })
    .getByRole('button', { name: 'Aceptar' })
    .click();
  await expect(cards).toHaveCount(1);
  // The card took the pressed button with it; the focus goes to the dialog instead of being lost.
  await expect(page.getByRole('dialog')).toBeFocused();
  await cards.getByRole('button', { name: 'Rechazar' }).click();
  await expect(page.getByText('¡Estás al día!')).toBeVisible();
  // The query has no filter, so a second membership that Ben can read would show up here.
  const { data: members } = await ben.client.from('app_project_members').select('project_id');
  expect(members).toEqual([{ project_id: essay.id }]);
});

test('search finds and opens by keyboard alone', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana);
  // `%` stands for any text in an SQL pattern. Taken as such, `casa 50%` would match Casa 500 too;
  // the later count of one shows that it is matched literally.
  const titles = ['Casa 50%', 'Casa 500', 'Mercado'];
  await ana.client
    .from('dev_projects')
    .insert(titles.map((title) => ({ user_id: ana.id, title })))
    .throwOnError();
  await openAs(ana, '/settings');

  // It has the focus back before the key that chooses a hit is through.
  await page.getByRole('button', { name: 'Centro de Ayuda' }).focus();
  await page.keyboard.press('Control+k');
  const field = page.getByRole('textbox');
  await expect(field).toBeFocused();
  await page.keyboard.type('casa');
  const hits = page.getByRole('dialog').getByRole('button', { name: /^Casa/ });
  await expect(hits).toHaveCount(2);
  await expectAccessible(page);
  await page.keyboard.type(' 50%');
  await expect(hits).toHaveCount(1);

  await page.keyboard.press('Control+k');
  await expect(field).toBeHidden();
  await page.keyboard.press('Control+k');
  await expect(field).toHaveValue('casa 50%');
  // The single hit is awaited before Enter, so that the key can't act on an older or empty list.
  await expect(hits).toHaveCount(1);
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/projects$/);
  await expect(page.getByRole('dialog', { name: 'Casa 50%' })).toBeVisible();
});

test('whoever switches accounts comes back without a password', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser({ name: 'Ana Ruiz' });
  await settle(ana);
  await openAs(ana, '/dashboard');
  await page.getByRole('button', { name: 'Menú de la cuenta' }).press('Enter');
  await page.getByRole('button', { name: 'Cambiar Cuenta' }).press('Enter');
  await expect(page).toHaveURL(/\/login$/);
  // AR are the initials of Ana Ruiz. The login page remembers the account, and no password is
  // typed.
  await page.getByRole('button', { name: /^AR Ana Ruiz/ }).click();
  await expect(page).toHaveURL(/\/dashboard$/);
});

test('signing out asks first while a change waits for the connection', async ({
  context,
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana);
  await openAs(ana, '/dashboard');
  await expect(page.getByRole('navigation')).toBeVisible();
  // The later load of /dashboard happens offline, so a service worker has to be active before the
  // connection is cut.
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready;
  });
  await page.goto('/error/404', { waitUntil: 'networkidle' });
  await context.setOffline(true);
  // The choice of language is the change that waits. From here on the labels are English.
  await page.getByRole('button', { name: 'EN', exact: true }).click();
  await expect(page.getByText('Offline · 1 pending change')).toBeVisible();

  await page.goto('/dashboard');
  const signOut = async () => {
    await page.getByRole('button', { name: 'Account menu' }).click();
    await page.getByRole('button', { name: 'Logout' }).click();
  };
  await signOut();
  await expect(page.getByRole('dialog')).toContainText('You have 1 unsynced change');
  await page.getByRole('button', { name: 'Cancel' }).press('Enter');
  await expect(page.getByRole('button', { name: 'Account menu' })).toBeFocused();
  await expect(page.getByText('Offline · 1 pending change')).toBeVisible();

  await page.keyboard.press('Escape');
  await signOut();
  await page.getByRole('button', { name: 'Log out anyway' }).click();
  await expect(page).toHaveURL(/\/login$/);
  // Signing out works without a connection too: the stored session is gone from the device.
  expect(await page.evaluate(() => localStorage.getItem('supabase.auth.token'))).toBeNull();
});

test('with text at 200 % the bars and the date strip keep their words apart', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  const doubleText = () =>
    page.evaluate(() => document.documentElement.style.setProperty('font-size', '200%'));
  // Returns the texts that are wider than their box, so a failure names them. One pixel is allowed
  // for rounding: at a width of 100, 101 passes and 102 is reported. A selector without matches
  // also gives an empty list, which is why the test first waits for the date strip or the bar to
  // show.
  const tooWide = (selector: string) =>
    page
      .locator(selector)
      .evaluateAll((all) =>
        all.filter((one) => one.scrollWidth > one.clientWidth + 1).map((one) => one.textContent),
      );

  await openAs(ana, '/dashboard');
  await expect(page.locator('[aria-current=date]')).toBeVisible();
  await doubleText();
  await expect
    .poll(() => tooWide('.nav-bar, [role=group]:has(> [aria-current=date]) > button'))
    .toEqual([]);

  // The link keeps the document, and with it the doubled font size; a fresh load would drop it.
  await page.getByRole('navigation').getByRole('link', { name: 'Finanzas' }).click();
  await expect(page.getByRole('banner').getByRole('heading', { name: 'Finanzas' })).toBeVisible();
  await expect.poll(() => tooWide('html, .top-bar, .top-bar h1')).toEqual([]);
});
