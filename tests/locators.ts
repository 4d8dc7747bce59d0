import type { Locator, Page } from '@playwright/test';
import { testPassword } from '../services/testing.ts';

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

export const press = (within: Page | Locator, name: string | RegExp) =>
  button(within, name).click();

/** Presses these buttons one after the other, each in the topmost sheet that has it. */
export async function pressEach(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click();
}

/** The central button of the bottom bar. */
export const pressAdd = (page: Page) => page.getByRole('navigation').getByRole('button').click();

/** Opens the search and returns its hits for this text. */
export async function search(page: Page, text: string) {
  await press(page, 'Buscar (Ctrl K)');
  const dialog = page.getByRole('dialog', { name: 'Buscar (Ctrl K)' });
  await dialog.getByRole('textbox').fill(text);
  return dialog.getByRole('region').getByRole('button');
}

export async function fillSignUp(page: Page, email: string, username: string) {
  await page.getByLabel('Nombre completo').fill('Ana Ruiz');
  await page.getByRole('textbox', { name: 'Nombre de usuario' }).fill(username);
  await page.getByLabel('Correo electrónico').fill(email);
  await page.getByLabel('Contraseña *', { exact: true }).fill(testPassword);
  await page.getByLabel('Confirmar Contraseña').fill(testPassword);
  await page.getByRole('switch', { name: 'Acepto los Términos' }).click();
  await page.getByRole('switch', { name: 'Acepto la Política' }).click();
}
