/*
 * Keeps several browsers open on one account and checks that what one of them writes shows up in
 * the others without a reload. The balance of a single account, "Efectivo", serves as the gauge:
 * each expense lowers it by a known amount, and another device has to show the result. The first
 * test also cuts the line of two devices for a while; the second starts with an account that
 * hasn't been set up.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { button, press, pressAdd, pressEach } from './locators';
import { PAST_FIRST_RUNS, settle, storeRow } from './service';

const account = (page: Page) => page.getByRole('button', { name: /^Efectivo/ });

async function addExpense(page: Page, amount: string) {
  await pressAdd(page);
  await page.getByLabel('Cantidad').fill(amount);
  await page.getByLabel('Concepto', { exact: true }).fill('Almuerzo');
  await press(page, 'Guardar');
  await expect(page.getByRole('dialog')).toBeHidden();
}

test('open pages follow the other devices, also after a lost line, and read nothing again for their own writes', async ({
  page,
  newUser,
  openAs,
  secondDevice,
}) => {
  test.slow();
  const ana = await newUser();
  await settle(ana, PAST_FIRST_RUNS);
  await storeRow(ana, 'finance_accounts', { name: 'Efectivo', type: 'wallet', balance: 100 });
  const calendar_id = await storeRow(ana, 'calendars', { name: 'Casa' });
  // Reads today, which is declared further down, so calling this before that line has run would
  // throw.
  const planEvent = (title: string) =>
    storeRow(ana, 'calendar_events', { calendar_id, title, date: today, is_all_day: true });

  await openAs(ana, '/finance');
  const phone = await secondDevice(ana, '/finance');
  const tablet = await secondDevice(ana, '/dashboard');
  // The Swedish locale writes dates as 2024-03-09, the form the row needs, and the browser's own
  // time zone decides which day it is.
  const today = await page.evaluate(() => new Date().toLocaleDateString('sv'));
  await expect(account(phone.page)).toContainText('100,00');
  await planEvent('Dentista');
  await expect(tablet.page.getByText('Dentista').first()).toBeVisible();

  // Listening starts only now, so the reads of the first load don't count.
  const reads: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'GET') reads.push(request.url());
  });
  await addExpense(page, '30');
  await expect(account(phone.page)).toContainText('70,00');
  // Checked once the phone shows 100 − 30 = 70, when the write has already travelled to another
  // device.
  expect(reads.filter((url) => url.includes('finance_transactions'))).toEqual([]);

  // Both changes happen while these two can't hear of them. After reconnecting they have to catch
  // up by themselves: 70 − 20 = 50.
  await Promise.all([phone, tablet].map(({ context }) => context.setOffline(true)));
  await planEvent('Cena');
  await addExpense(page, '20');
  await Promise.all([phone, tablet].map(({ context }) => context.setOffline(false)));
  await expect(account(phone.page)).toContainText('50,00');
  await expect(tablet.page.getByText('Cena').first()).toBeVisible();
});

test('on the first day, the second device goes on with what the first one has set up', async ({
  page,
  newUser,
  openAs,
  secondDevice,
}) => {
  const ana = await newUser();
  await settle(ana);
  await openAs(ana, '/finance');
  const { page: phone } = await secondDevice(ana, '/finance');
  // The phone must be showing the introduction before the first device completes it; otherwise its
  // disappearance below would prove nothing.
  await expect(button(phone, 'Saltar')).toBeVisible();
  await pressEach(page, 'Siguiente', 'Siguiente', 'Continuar');
  await page.getByLabel('Nombre de la Billetera').fill('Efectivo');
  await page.getByLabel('Saldo Inicial').fill('100');
  await press(page, 'Comenzar a ahorrar');

  await expect(button(phone, 'Saltar')).toBeHidden();
  await addExpense(phone, '30');
  await expect(account(page)).toContainText('70,00');
});
