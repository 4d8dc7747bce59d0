import { createHmac } from 'node:crypto';
import type { Page } from '@playwright/test';
import type { TestUser } from '../services/testing.ts';
import { expect, expectAccessible, test, testPassword } from './fixtures.ts';

const dashboard = /\/dashboard$/;

/** Somebody who has been here before: no first run. */
async function settle({ client, id }: TestUser) {
  await client
    .from('app_user_preferences')
    .insert({ user_id: id, preferences: { hasCompletedOnboarding: true } })
    .throwOnError();
}

async function signIn(page: Page, identifier: string, password = testPassword) {
  await page.getByLabel('Correo o nombre de usuario').fill(identifier);
  await page.getByLabel('Contraseña', { exact: true }).fill(password);
  await page.keyboard.press('Enter');
}

/** As the account menu does it when somebody wants to change the account. */
async function leave(page: Page) {
  await page.evaluate(() => localStorage.removeItem('supabase.auth.token'));
  await page.goto('/login');
}

test('by address, by user name, and then with a tap', async ({ page, newUser }) => {
  const ana = await newUser({ name: 'Ana Ruiz' });
  const luis = await newUser({ name: 'Luis Gil' });
  await settle(ana);
  await settle(luis);

  await page.goto('/login');
  await expectAccessible(page);
  await signIn(page, ana.email, 'wrong password');
  await expect(page.getByRole('alert')).toHaveText('El correo o la contraseña son incorrectos.');
  await signIn(page, ana.email);
  await expect(page).toHaveURL(dashboard);

  await leave(page);
  await page.getByRole('button', { name: 'Agregar cuenta' }).click();
  await signIn(page, `@${luis.email.split('@')[0]}`);
  await expect(page).toHaveURL(dashboard);

  await leave(page);
  await expectAccessible(page);
  await expect(page.getByRole('listitem')).toContainText(['Luis Gil', 'Ana Ruiz', 'Agregar']);
  await page.getByRole('button', { name: ana.email }).first().click();
  await expect(page).toHaveURL(dashboard);
  const signedIn = await page.evaluate(() => localStorage.getItem('supabase.auth.token'));
  expect(JSON.parse(signedIn ?? '').user.id).toBe(ana.id);
});

const SECRET = Buffer.from('12345678901234567890');
const ENCODED_SECRET = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';

/** A code is taken once; the steps either side of the present one give two more. */
function codeAt(step: -1 | 0 | 1) {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(Date.now() / 30_000) + step));
  const digest = createHmac('sha1', SECRET).update(counter).digest();
  const number = digest.readUInt32BE((digest.at(-1) ?? 0) & 15) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, '0');
}

async function protect({ client }: TestUser) {
  await client.rpc('enable_totp', { p_secret: ENCODED_SECRET, p_code: codeAt(-1) }).throwOnError();
}

const codeField = (page: Page) => page.getByPlaceholder('000000');

async function enterCode(page: Page, code: string) {
  await codeField(page).fill(code);
  await page.getByRole('button', { name: 'Verificar' }).click();
}

test('the second factor, asked once on a trusted device', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  await protect(user);

  await page.goto('/login');
  await signIn(page, user.email);
  await expect(codeField(page)).toBeFocused();
  await expectAccessible(page);
  await enterCode(page, '000000');
  await expect(page.getByRole('alert')).toHaveText('Código incorrecto. Intentos restantes: 4.');
  await expect(codeField(page)).toHaveValue('000000');
  await page.getByLabel('Recordar este dispositivo por 30 días').check();
  await enterCode(page, codeAt(0));
  await expect(page).toHaveURL(dashboard);

  await leave(page);
  await page.evaluate(() => indexedDB.deleteDatabase('corvelle_values'));
  await page.reload();
  await signIn(page, user.email);
  await expect(page).toHaveURL(dashboard);
});

test('no way around the code, and a lock after too many', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  await protect(user);

  await page.goto('/login');
  await signIn(page, user.email);
  await expect(codeField(page)).toBeVisible();
  await page.goto('/dashboard');
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Verificación en Dos Pasos');

  for (const left of [4, 3, 2, 1]) {
    await enterCode(page, '000000');
    await expect(page.getByRole('alert')).toContainText(`restantes: ${left}.`);
    await expect(codeField(page)).toHaveValue('');
  }
  await enterCode(page, '000000');
  await expect(page.getByRole('alert')).toContainText('Intenta de nuevo en 15 minutos.');
  await expect(codeField(page)).toHaveValue('000000');
  await enterCode(page, codeAt(0));
  await expect(page.getByRole('alert')).toContainText('Intenta de nuevo en 15 minutos.');
});
