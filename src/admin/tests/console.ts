import type { Page } from '@playwright/test';
import { expect, type TestUser } from '@tests/fixtures';
import { settle } from '@tests/service';

const PIN = '042915';

/** Somebody of the staff who has been in the console before. */
export async function withPin(staff: TestUser, preferences?: object) {
  await settle(staff, preferences);
  await staff.client.rpc('set_admin_pin', { p_pin: PIN }).throwOnError();
  return staff;
}

export const tab = (page: Page, name: string | RegExp) =>
  page.getByRole('tab', { name, exact: true });
export const field = (page: Page, name: string | RegExp) =>
  page.getByRole('textbox', { name, exact: true });

export const expectText = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

/** Types where the focus is: the dialog must have put it into its field. */
export async function enterPin(page: Page, pin = PIN) {
  await expect(page.getByRole('dialog').getByLabel('PIN de 6 dígitos').last()).toBeFocused();
  await page.keyboard.type(pin);
  await page.keyboard.press('Enter');
}

/** Stands in for the translation service, which puts "EN " before every text. */
export const answerTranslations = (page: Page) =>
  page
    .context()
    .route(/translate_a/, (route) =>
      route.fulfill({ json: [[[`EN ${new URL(route.request().url()).searchParams.get('q')}`]]] }),
    );
