/*
 * Plays the moments in which an account is kept from the page it asked for: by newer terms,
 * maintenance, a module switched off, a suspension or an old desktop app, or by a start that is
 * slow or lacks its script, styles or connection. Most tests change the service's state or spoil a
 * request, wait for what the page then shows, undo the cause and expect the page back. Settings
 * and module rows are shared by all accounts, so the tests that change them restore them in
 * `finally`.
 */
import { expect, expectAccessible, test } from './fixtures.ts';
import { press, pressAdd } from './locators.ts';
import { PAST_FIRST_RUNS, settle, storeRow, storeSetting } from './service.ts';

/** What changed before the page listened is read again after half a minute. */
const reread = { timeout: 35_000 };
const heading = { level: 1 } as const;

test('newer terms stay until they are accepted', async ({ page, newUser, openAs, services }) => {
  test.slow();
  const user = await newUser({ accepted_terms: true });
  await storeSetting(services, 'legal_docs', {
    version: 7,
    terms_es: '# Siete\n\n[Aquí](https://example.org) y [allí](javascript:alert(1)).',
    privacy_es: '',
  });
  try {
    await openAs(user, '/dashboard');
    await expect(page.getByRole('heading', { name: 'Siete' })).toBeVisible();
    // Both links come from the same Markdown. The `javascript:` one is still a link but has an
    // empty address, so a click on it doesn't run the script.
    await expect(page.getByRole('link', { name: 'Aquí' })).toHaveAttribute('target', '_blank');
    await expect(page.getByRole('link', { name: 'allí' })).toHaveAttribute('href', '');
    await expectAccessible(page);
    await page.getByRole('radio', { name: 'Política de Privacidad' }).check();
    await expect(page.getByRole('heading', { name: 'Siete' })).toBeHidden();

    await page.getByRole('button', { name: 'Aceptar y Continuar' }).click();
    // This account hasn't been through `settle`, so consent leads to /onboarding and not to the
    // /dashboard it asked for.
    await expect(page).toHaveURL(/\/onboarding$/);
    const { data } = await user.client.from('app_users').select('accepted_terms_version').single();
    expect(data).toEqual({ accepted_terms_version: 7 });

    // The setting is now JSON text with a quoted number, and still has to count as newer than the
    // accepted 7. The click waits for the gate to appear over the open page.
    await storeSetting(services, 'legal_docs', '{"version":"8"}');
    await page.getByRole('button', { name: 'Rechazar y Salir' }).click();
    await expect(page).toHaveURL(/\/login$/);
    await page.goto('/dashboard');
    await expect(page).toHaveURL(/\/login$/);
  } finally {
    await storeSetting(services, 'legal_docs');
  }
});

test('a page that a gate shuts while it is open comes back with what was typed in it', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  test.slow();
  const user = await newUser();
  await settle(user, PAST_FIRST_RUNS);
  await storeRow(user, 'finance_accounts', { name: 'Efectivo', type: 'cash', balance: 100 });
  // The row is found by module alone, so this shuts finance for every account.
  const switchFinance = (isOn: boolean) =>
    services.database.asPlatform((sql) =>
      sql("update public.app_modules set is_active = $1 where id = 'finance'", [isOn]),
    );
  await openAs(user, '/finance');
  await pressAdd(page);
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Cantidad').fill('12,5');
  const title = sheet.getByLabel('Concepto');
  await title.fill('Almuerzo');

  // Heading, way to shut, way to open. The first two open from the service's side, the last by the
  // user's own consent. `as const` keeps each entry a tuple; otherwise its parts would have one
  // mixed type and couldn't be called.
  const gates = [
    ['¡Estamos mejorando!', () => switchFinance(false), () => switchFinance(true)],
    [
      '¡Estamos mejorando!',
      () => storeSetting(services, 'maintenance_mode', true),
      () => storeSetting(services, 'maintenance_mode'),
    ],
    [
      'Términos y Condiciones Actualizados',
      () => storeSetting(services, 'legal_docs', { version: 7 }),
      () => press(page, 'Aceptar y Continuar'),
    ],
  ] as const;
  try {
    // Each gate opens before the next shuts. The first two share a heading, so one left shut would
    // make the next seem to work.
    for (const [name, shut, open] of gates) {
      await shut();
      await expect(page.getByRole('heading', { name })).toBeVisible(reread);
      await expect(sheet).toBeHidden();
      await open();
      // The text was never saved, so only the page itself can have kept it. The focus has to
      // return to the field too, even after the press on the consent button.
      await expect(title).toHaveValue('Almuerzo', reread);
      await expect(title).toBeFocused();
    }
    // The open sheet takes the step back: it asks about the draft, and the address stays at
    // /finance.
    await page.goBack();
    await press(page, 'Descartar');
    await expect(sheet).toBeHidden();
    await expect(page).toHaveURL(/\/finance$/);
  } finally {
    await switchFinance(true);
    await storeSetting(services, 'maintenance_mode');
    // In the loop, consent opens the terms gate but leaves the setting in place; it goes only
    // here.
    await storeSetting(services, 'legal_docs');
  }
});

test('a suspension ends as it began, without a reload', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const user = await newUser();
  test.slow();
  const suspend = (is: boolean) =>
    services.database.asPlatform((sql) =>
      sql('update public.app_users set is_suspended = $2 where id = $1', [user.id, is]),
    );
  await openAs(user, '/onboarding');
  await expect(page.getByRole('heading', heading)).toHaveText('Bienvenido a Corvelle');
  await suspend(true);
  await expect(page.getByRole('heading', heading)).toHaveText('Cuenta Suspendida', reread);
  await expectAccessible(page);
  await suspend(false);
  await expect(page.getByRole('heading', heading)).toHaveText('Bienvenido a Corvelle', reread);

  await suspend(true);
  await page.getByRole('button', { name: 'Cerrar Sesión' }).click();
  await expect(page).toHaveURL(/\/login$/);
});

test('an old desktop app has to be renewed', async ({ page, newUser, openAs, services }) => {
  // Set before any script of the page runs. The object carries no version, and the expectations
  // place such an app below 1.0.1 but not below 1.0.
  await page.addInitScript(() => Object.assign(window, { corvelleDesktop: {} }));
  await storeSetting(services, 'app_versions', { min_version: '1.0.1' });
  await storeSetting(services, 'dynamic_links', { pc: '/mailbox' });
  try {
    await openAs(await newUser(), '/onboarding');
    await expect(page.getByRole('heading', heading)).toHaveText('Actualización Requerida');
    await expect(page.getByText('1.0.1')).toBeVisible();
    await expectAccessible(page);
    const download = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'Descargar Actualización' }).click();
    await expect(await download).toHaveURL(/\/mailbox$/);

    await page.getByRole('combobox').selectOption('en');
    await expect(page.getByRole('heading', heading)).toHaveText('Update Required');
    await storeSetting(services, 'app_versions', { min_version: '1.0' });
    await expect(page.getByRole('heading', heading)).toHaveText('Welcome to Corvelle');
  } finally {
    await storeSetting(services, 'app_versions');
    await storeSetting(services, 'dynamic_links');
  }
});

test('a slow first start shows a spinner, then says that it takes long, and opens', async ({
  page,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user);
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Holds each matching request until `answer()` is called; those that come later pass at once, as
  // the promise stays resolved.
  await page.route('**/rest/v1/app_user*', async (route) => {
    await answered;
    await route.continue();
  });
  // Has to come before the page loads, so that its timers run on this clock and twelve seconds can
  // be skipped.
  await page.clock.install();
  await openAs(user, '/dashboard');
  const greeting = page.locator('#prerendered-page');
  await expect(greeting.locator('[role=status]').locator('..')).toHaveCSS('opacity', '1');
  await expect(page.locator('#root [aria-label=Cargando]')).toBeAttached();
  await page.clock.fastForward(12_000);
  await expect(page.getByRole('heading', heading)).toHaveText('Está tardando más de lo normal');
  await expect(greeting).toBeHidden();
  await expectAccessible(page);
  answer();
  await expect(page.getByRole('heading', { name: 'Resumen' })).toBeVisible();
});

test('a start whose script is missing waits for it in place', async ({ page, newUser, openAs }) => {
  const user = await newUser();
  await settle(user);
  await page.clock.install();
  await page.route('**/assets/libraries-*.js', (route) => route.fulfill({ status: 404 }));
  await openAs(user, '/settings');
  // Counts documents loaded after the first. Zero at the end shows that the page went on without a
  // reload.
  let documents = 0;
  page.on('domcontentloaded', () => documents++);
  const askedAgain = page.waitForResponse(
    (answer) => answer.request().method() === 'HEAD' && answer.status() === 404,
  );
  // A minute's jump makes the page ask for the script with a HEAD request, which the route still
  // answers with 404. Once the route is gone, three more seconds suffice.
  await page.clock.fastForward(60_000);
  await askedAgain;
  await page.unroute('**/assets/libraries-*.js');
  await page.clock.fastForward(3000);
  await expect(page.locator('main')).toBeVisible();
  expect(documents).toBe(0);
});

test('a page without its styles stays hidden until they come', async ({ page }) => {
  await page.route('**/assets/index-*.css', (route) => route.fulfill({ status: 404 }));
  await page.goto('/signup');
  const heading = page.getByRole('heading', { name: 'Crear cuenta' });
  // Attached but hidden shows that the page has rendered and is held back; hidden alone would also
  // hold for an empty page.
  await expect(page.locator('#root h1')).toBeAttached();
  await expect(heading).toBeHidden();
  await page.unroute('**/assets/index-*.css');
  await expect(heading).toBeVisible();
});

test('a start whose script was lost begins anew', async ({ page, newUser, openAs }) => {
  const user = await newUser();
  await settle(user);
  for (const path of ['/dashboard', '/settings']) {
    // An aborted request raises `requestfailed`, which a 404 answer wouldn't.
    await page.route('**/assets/libraries-*.js', (route) => route.abort());
    const loss = page.waitForEvent('requestfailed');
    await openAs(user, path);
    await loss;
    await page.unroute('**/assets/libraries-*.js');
    await expect(page.locator('main')).toBeVisible();
  }
});

// The group confines `test.use` to this test. A service worker could answer from its cache while
// offline, and the failure wouldn't occur.
test.describe(() => {
  test.use({ serviceWorkers: 'block' });

  test('a page that can’t be fetched says so, and comes by itself with the connection', async ({
    context,
    page,
    newUser,
    openAs,
  }) => {
    const user = await newUser();
    await settle(user, PAST_FIRST_RUNS);
    await openAs(user, '/dashboard');
    await expect(page.getByRole('heading', { name: 'Resumen' })).toBeVisible();
    let documents = 0;
    page.on('domcontentloaded', () => documents++);
    await context.setOffline(true);
    await page
      .getByRole('link', { name: /Finanzas/ })
      .first()
      .click();
    await expect(page.getByRole('heading', heading)).toHaveText('Sin conexión');
    await context.setOffline(false);
    await expect(page.locator('main')).toBeVisible();
    expect(documents).toBe(0);
  });
});
