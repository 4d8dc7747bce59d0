/*
 * Drives two journeys through the application under a host name on plain HTTP, which a browser
 * doesn't regard as a secure context. The options set with `test.use` hold for both tests, so
 * pages opened by a path alone go to that host. What the screen shows is then compared with what
 * the server holds, read through the account's own client. Both accounts are settled before a page
 * opens, so that no first run covers the buttons that are pressed.
 */
import { grantRole } from '../services/roles.ts';
import { enterPin, expectText } from '../src/admin/tests/console.ts';
import { expect, test } from './fixtures.ts';
import { press, pressAdd } from './locators.ts';
import { PAST_FIRST_RUNS, settle, storedRows, storeRow } from './service.ts';
import { totpCode } from './totp.ts';

// A phone in the local network opens such an address, where browsers keep some of their functions back.
const HOST = 'corvelle.lan';

// The two options belong together: the base address carries the name, and the browser's resolver
// rule leads that name back to this machine without any DNS entry.
test.use({
  baseURL: ({ services }, use) => use(services.url.replace('127.0.0.1', HOST)),
  launchOptions: async ({ launchOptions }, use) =>
    use({
      ...launchOptions,
      args: [...(launchOptions.args ?? []), `--host-resolver-rules=MAP ${HOST} 127.0.0.1`],
    }),
});

test('an event, a copied name, a second factor and the PIN of the staff', async ({
  page,
  services,
  newUser,
  openAs,
}) => {
  test.slow();
  const user = await newUser();
  await settle(user, PAST_FIRST_RUNS);
  await storeRow(user, 'calendars', { name: 'Casa' });
  await openAs(user, '/calendar');
  expect(await page.evaluate(() => isSecureContext)).toBe(false);
  await pressAdd(page);
  await page.getByLabel('Título del Evento').fill('Reunión');
  await press(page, 'Guardar');
  await expectText(page, 'Reunión');
  expect(await storedRows(user, 'calendar_events', 'title')).toEqual([{ title: 'Reunión' }]);

  await page.goto('/edit-profile');
  await press(page, /Copiar/);
  // Pasting is how the test learns what was copied, since `navigator.clipboard` doesn't exist in
  // an insecure context.
  await page
    .getByLabel(/Nombre/)
    .first()
    .focus();
  await page.keyboard.press('ControlOrMeta+V');
  await expect(page.getByLabel(/Nombre/).first()).toHaveValue(/@user_/);

  await page.goto('/settings');
  await press(page, /^Verificación en Dos Pasos/);
  await press(page, 'Activar 2FA');
  const secret = await page.getByRole('code').innerText();
  // The wrong code goes first, as the right one ends the setup.
  for (const code of ['000000', totpCode(secret, 0)]) {
    await page.getByPlaceholder('000000').fill(code);
    await press(page, 'Confirmar y Activar');
    if (code === '000000') await expectText(page, 'Código incorrecto');
  }
  await expect(page.getByRole('button', { name: /^Verificación en Dos Pasos/ })).toContainText(
    'Activado',
  );

  await grantRole(services.database, user.email, 'owner');
  await page.goto('/admin?tab=settings');
  await enterPin(page);
  await expectText(page, 'Confirma tu nuevo PIN');
  await enterPin(page);
  // The console behind the dialog is visible before the PIN is stored.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expectText(page, 'Finanzas');
  const { data } = await user.client.rpc('verify_admin_pin', { p_pin: '042915' });
  expect(data).toMatchObject({ valid: true });
});

test('an expense is entered away from home in a form that was never opened before', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user, PAST_FIRST_RUNS);
  await storeRow(user, 'finance_accounts', { name: 'Efectivo' });
  // Starts listening before the page opens, because the response may arrive while it loads.
  const form = page.waitForResponse(/TransactionEditor/);
  await openAs(user, '/finance');
  // Resolves once the page has everything that the form needs.
  await page.evaluate(async (file) => void (await import(file)), (await form).url());
  await context.setOffline(true);
  await pressAdd(page);
  const sheet = page.getByRole('dialog');
  // The comma is a decimal one: "12,5" has to arrive in the row as 12.5.
  await sheet.getByLabel('Cantidad').fill('12,5');
  await sheet.getByLabel('Concepto').fill('Almuerzo');
  await press(sheet, 'Guardar');
  await expectText(page, 'Sin conexión · 1 cambio pendiente');
  await context.setOffline(false);
  // Polled, as the waiting change is sent some time after the connection is back.
  await expect
    .poll(() => storedRows(user, 'finance_transactions', 'title, amount'))
    .toEqual([{ title: 'Almuerzo', amount: 12.5 }]);
});
