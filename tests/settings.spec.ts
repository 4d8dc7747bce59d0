/*
 * Works through the settings that touch an account's security: its open sessions and its second
 * factor, with language and theme on the way. The codes come from `totpCode`, fed with the secret
 * that the page itself shows, just as an authenticator app would have it. The client from
 * `newUser` is a second device beside the browser, which lets the tests see what a change does to
 * other sessions. Some steps change rows in the database to stand in for time that has passed.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test, testPassword } from './fixtures.ts';
import { settle } from './service.ts';
import { totpCode } from './totp.ts';

/**
 * A plain string matches any part of a name, so expressions with ^ are used where a button's text
 * goes on after its title.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

test('a second factor, another language and theme, and one session less', async ({
  page,
  services,
  newUser,
}) => {
  test.slow();
  const user = await newUser();
  await settle(user);

  await page.goto('/login');
  // Signs in through the form, which opens a second session beside that of `user.client`. The list
  // below therefore has two entries.
  await page.getByLabel('Correo o nombre de usuario').fill(user.email);
  await page.getByLabel('Contraseña', { exact: true }).fill(testPassword);
  await page.keyboard.press('Enter');
  await press(page, 'Menú de la cuenta');
  await page.getByText('Configuración', { exact: true }).click();

  await press(page, /^Mis Dispositivos/);
  const sessions = page.getByRole('dialog').getByRole('listitem');
  await expect(sessions).toHaveCount(2);
  await expectAccessible(page);
  // A click needs exactly one match, so this also shows that one session alone can be closed here.
  await press(page, /^Cerrar: /);
  await expect(page.getByText('Sesión cerrada')).toBeVisible();
  await expect(sessions).toHaveText([/Este dispositivo/]);
  // The closed session must be dead on the server too, and not merely gone from the list.
  expect((await user.client.auth.refreshSession()).error).not.toBeNull();
  await page.keyboard.press('Escape');

  await press(page, /^Verificación en Dos Pasos/);
  await press(page, 'Activar 2FA');
  await expect(page.getByText('Abre tu app de autenticación')).toBeFocused();
  const secret = await page.getByRole('code').innerText();
  await page.keyboard.press('Escape');
  await press(page, /^Verificación en Dos Pasos/);
  // Closing the dialog keeps the secret, so an app that has already read it still fits after
  // reopening.
  await expect(page.getByRole('code')).toHaveText(secret);
  await expectAccessible(page);
  await page.getByPlaceholder('000000').fill('000000');
  await press(page, 'Confirmar y Activar');
  await expect(page.getByText('Código incorrecto. Intenta de nuevo.')).toBeVisible();
  await page.getByPlaceholder('000000').fill(totpCode(secret, 0));
  await press(page, 'Confirmar y Activar');
  await expect(page.getByRole('button', { name: /^Verificación en Dos Pasos/ })).toContainText(
    'Activado',
  );
  await expect(page.locator('.dialog-layer'), 'nothing is left of the secret').toHaveCount(0);

  // From here on the buttons are looked up by their English names.
  await page.getByRole('radio', { name: 'EN' }).check();
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Settings.');
  await press(page, /^Visual Theme/);
  await press(page, /^Ocean/);
  await expect(page.locator('html')).toHaveClass(/theme-ocean/);

  // Counts from this point, so earlier loads don't matter. Signing out has to load the page
  // exactly once, and the message has to be there after it.
  let loads = 0;
  page.on('load', () => {
    loads += 1;
  });
  await press(page, 'Logout');
  await expect(page.getByText('Signed out successfully')).toBeVisible();
  expect(loads).toBe(1);

  await press(page, /Add account/);
  await page.getByLabel('Email or username').fill(user.email);
  await page.getByLabel('Password', { exact: true }).fill(testPassword);
  await page.keyboard.press('Enter');
  // The code of step 0 was used up when the factor was set up, so signing in takes the next one.
  await page.getByPlaceholder('000000').fill(totpCode(secret, 1));
  await press(page, 'Verify');
  await expect(page).toHaveURL(/\/dashboard$/);
  // The theme outlasts signing out and in again.
  await expect(page.locator('html')).toHaveClass(/theme-ocean/);

  await page.goto('/settings');
  await press(page, /^Two-Step Verification/);
  // A code is taken once, and the next unused one may be half a minute away.
  await services.database.asPlatform((sql) =>
    sql('update public.app_user_totp set last_step = 0 where user_id = $1', [user.id]),
  );
  await page.getByPlaceholder('000000').fill(totpCode(secret, 0));
  await press(page, 'Disable 2FA');
  await expect(page.getByRole('button', { name: /^Two-Step Verification/ })).toContainText(
    'Disabled',
  );
});

test('a second factor asks for the password, where that was given a while ago', async ({
  page,
  services,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user);
  // Makes the sign-in look eleven minutes old, which is too long ago to set up a factor without
  // the password.
  await services.database.asPlatform((sql) =>
    sql(`update auth.sessions set created_at = now() - interval '11 minutes' where user_id = $1`, [
      user.id,
    ]),
  );
  // Gets new tokens after the change, before the page is opened as this account.
  await user.client.auth.refreshSession();
  await openAs(user, '/settings');

  await press(page, /^Verificación en Dos Pasos/);
  await press(page, 'Activar 2FA');
  await expect(page.getByText('escribe tu contraseña')).toBeVisible();
  await expectAccessible(page);
  const password = page.getByLabel('Contraseña', { exact: true });
  await password.fill('a guess');
  await press(page, 'Continuar');
  await expect(page.getByText('la contraseña son incorrectos')).toBeVisible();
  await password.fill(testPassword);
  await page.keyboard.press('Enter');
  // The secret appears only after the right password, so reading it here also waits for that.
  const secret = await page.getByRole('code').innerText();
  await page.getByPlaceholder('000000').fill(totpCode(secret, 0));
  await press(page, 'Confirmar y Activar');
  await expect(page.getByRole('button', { name: /^Verificación en Dos Pasos/ })).toContainText(
    'Activado',
  );
  await press(page, /^Mis Dispositivos/);
  // Checking the password must not leave a further session behind: the list has one entry, this
  // device.
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText([/Este dispositivo/]);
});
