/*
 * Drives the finance settings and the account editor through a browser, then reads the stored rows
 * to see what was kept. Each test makes its own user and fills it with openBooks, whose account,
 * payment and rule are the numbers behind the expectations. Calls through the user's client change
 * data without the page taking part. The texts are Spanish unless openBooks gets 'en', and number
 * formats follow the language too.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { settle, storedRows } from '@tests/service';

/**
 * The comma and the quotes in the title put the quoting of the CSV to the test. The backup test
 * compares the restored row with this same object.
 */
const row = { type: 'expense', title: 'Cena, "La Plaza"', date: '2026-03-05' };

/** One account with a payment and a rule, all in dollars. */
async function openBooks(user: TestUser, language = 'es') {
  const { client, id } = user;
  await settle(user, { finance_onboarding: true, language });
  // The client reports a refused insert in its result; throwOnError turns that into an exception,
  // so a test can't go on with half its data.
  const { data: account } = await client
    .from('finance_accounts')
    .insert({ user_id: id, name: 'Personal', balance: 972.35, savings_goal: 3000 })
    .select()
    .single()
    .throwOnError();
  const common = { user_id: id, account_id: account.id };
  await client
    .from('finance_transactions')
    .insert({ ...common, ...row, amount: 1500.5 })
    .throwOnError();
  await client
    .from('finance_recurring_transactions')
    .insert({
      ...{ ...common, type: 'expense', title: 'Arriendo', amount: 850, frequency: 'monthly' },
      ...{ start_date: '2099-01-31', next_run_date: '2099-01-31' },
    })
    .throwOnError();
}

async function download(page: Page, option: string) {
  // The wait starts before the click and is awaited after it; started later, it could miss a fast
  // download.
  const arrives = page.waitForEvent('download');
  await page.getByRole('button', { name: option }).click();
  const file = await arrives;
  return { name: file.suggestedFilename(), text: readFileSync(await file.path(), 'utf8') };
}

test('an account changes its currency with all that is measured in it', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await openBooks(ana);
  await page.route('**/v1/currencies/usd.json', (route) =>
    route.fulfill({ json: { usd: { cop: 4000.5 } } }),
  );
  await openAs(ana, '/finance');
  await page.getByRole('button', { name: 'Opciones de Personal' }).click();
  await page.getByRole('button', { name: 'Editar Cuenta' }).click();
  const sheet = page.getByRole('dialog');
  // The stored balance of 972.35 minus the payment of 1500.50 gives -528.15: the sheet shows what
  // is left after payments.
  await expect(sheet.getByLabel('Saldo Actual')).toHaveValue('-528,15');
  await sheet.getByLabel('Divisa').selectOption({ label: '🇨🇴 COP - Peso Colombiano' });
  await expect(sheet.getByRole('status')).toContainText('(1 USD = 4000.5 COP)');
  await expect(sheet.getByLabel('Meta de Ahorro')).toHaveValue('12.001.500');
  // Typed after the change of currency, so it is stored as 900000, while the goal was converted:
  // 3000 × 4000.5 = 12001500.
  await sheet.getByLabel('Límite Mensual').fill('900.000');
  await expectAccessible(page);
  await sheet.getByRole('button', { name: 'Editar Cuenta' }).click();
  await expect(sheet).toBeHidden();

  // The stored balance is converted, not the one shown: 972.35 × 4000.5 = 3889886.175, kept as
  // 3889886.18. The payment becomes 1500.5 × 4000.5 = 6002750.25 and the rule 850 × 4000.5 =
  // 3400425.
  expect(
    await storedRows(ana, 'finance_accounts', 'currency, balance, savings_goal, budget_limit'),
  ).toEqual([
    { currency: 'COP', balance: 3889886.18, savings_goal: 12001500, budget_limit: 900000 },
  ]);
  expect(await storedRows(ana, 'finance_transactions', 'amount')).toEqual([{ amount: 6002750.25 }]);
  expect(await storedRows(ana, 'finance_recurring_transactions', 'amount')).toEqual([
    { amount: 3400425 },
  ]);
});

test('a backup brings back what was there, and a file that is none changes nothing', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await openBooks(ana);
  await openAs(ana, '/settings/finance');
  await page.getByRole('button', { name: 'Exportar' }).click();
  const backup = await download(page, 'Descargar Archivo JSON');
  expect(backup.name).toMatch(/^finanzas_backup_\d{4}-\d\d-\d\d\.json$/);

  // After the export the payment goes and the account gets other values, so the checks at the end
  // can tell a restored state from an unchanged one. The rule stays, and must still be one at the
  // end, not two.
  await ana.client.from('finance_transactions').delete().eq('user_id', ana.id).throwOnError();
  await ana.client
    .from('finance_accounts')
    .update({ name: 'Vacía', balance: 1 })
    .eq('user_id', ana.id)
    .throwOnError();

  const question = page.getByRole('dialog', { name: '¿Restaurar respaldo?' });
  // Stops before the confirmation, which is a dialog of its own. The button needs exact, because
  // the name of the one that opens the sheet contains Restaurar too.
  const restore = async (text: string) => {
    await page.getByRole('button', { name: 'Importar / Restaurar Respaldo' }).click();
    await page.getByRole('textbox').fill(text);
    await page.getByRole('button', { name: 'Restaurar', exact: true }).click();
  };
  // Unfinished JSON is turned down by the sheet, which stays open; hence Escape. The next text
  // parses, gets as far as the confirmation and fails in the restore, with the account left as it
  // was.
  await restore('{"version": 1');
  await expect(page.getByText('JSON inválido')).toBeVisible();
  await page.keyboard.press('Escape');
  await restore('{"version": 1}');
  await question.getByRole('button', { name: 'Restaurar' }).click();
  await expect(page.getByText('Error al restaurar respaldo.')).toBeVisible();
  expect(await storedRows(ana, 'finance_accounts', 'name')).toEqual([{ name: 'Vacía' }]);

  // Answers one restore with 413 and then steps aside, so the last attempt, from a file, reaches
  // the service.
  await page.route('**/restore_finance_backup', (route) => route.fulfill({ status: 413 }), {
    times: 1,
  });
  await restore(backup.text);
  await question.getByRole('button', { name: 'Restaurar' }).click();
  await expect(page.getByText('El archivo es demasiado grande')).toBeVisible();

  await page.getByRole('button', { name: 'Importar / Restaurar Respaldo' }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('dialog').getByRole('button', { name: 'Seleccionar Archivo .json' }).click();
  await (await chooser).setFiles({
    name: 'respaldo.json',
    mimeType: 'application/json',
    buffer: Buffer.from(backup.text),
  });
  await question.getByRole('button', { name: 'Restaurar' }).click();
  await expect(page.getByText('Respaldo restaurado con éxito.')).toBeVisible();
  expect(await storedRows(ana, 'finance_accounts', 'name, balance')).toEqual([
    { name: 'Personal', balance: 972.35 },
  ]);
  expect(await storedRows(ana, 'finance_transactions', 'type, title, date')).toEqual([row]);
  expect(await storedRows(ana, 'finance_recurring_transactions', 'title')).toHaveLength(1);
});

test('a category of one’s own and a rule for it, in English', async ({
  page,
  newUser,
  openAs,
  connection,
}) => {
  const ana = await newUser();
  await openBooks(ana, 'en');
  // A list that couldn't be loaded must offer a retry and not claim to be empty.
  await connection.fail('gateway', { url: 'finance_recurring_transactions' });
  await openAs(ana, '/settings/finance');
  await expect(page.getByRole('button', { name: 'Retry' }).last()).toBeVisible();
  await expect(page.getByText('You have no active automated transactions.')).toBeHidden();
  connection.restore();
  await page.reload();
  await expect(page.getByText('Monthly • Next: Jan 31, 2099')).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Add Expense' }).click();
  await page.getByLabel('Category Name').fill(' Climbing ');
  await page.getByRole('radio', { name: 'Gym / Sport' }).click();
  await expectAccessible(page);
  // The first Save ends in an alert, and the user saves again. The check at the end wants one row:
  // the repeated save mustn't add a second, and the spaces around the name must be gone.
  await connection.fail('lose-answer', { url: 'finance_categories', method: 'POST', times: 1 });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('connection');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('button', { name: 'Delete: Climbing' })).toBeVisible();

  await page.getByRole('button', { name: 'Add', exact: true }).click();
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Transaction Amount').fill('12.5');
  await sheet.getByLabel('Concept or Name').fill('Wall pass');
  await sheet.getByRole('button', { name: 'Climbing' }).click();
  await sheet.getByRole('radio', { name: 'Custom' }).click();
  // 45 is beyond the limit: the rule is stored with reminder_days 30.
  await sheet.getByRole('spinbutton').fill('45');
  await sheet.getByRole('radio', { name: 'Weekly' }).click();
  await sheet.getByLabel('Start Date').fill('2099-02-01');
  // This end lies before the start, which blocks Save; emptied, the field is stored as null.
  await sheet.getByLabel('End Date (Optional)').fill('2099-01-01');
  await expect(sheet.getByRole('button', { name: 'Save' })).toBeDisabled();
  await sheet.getByLabel('End Date (Optional)').fill('');
  await expectAccessible(page);
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Weekly • Next: Feb 1, 2099')).toBeVisible();
  const columns = 'title, amount, reminder_days, next_run_date, end_date, category_id';
  const rules = await storedRows(ana, 'finance_recurring_transactions', columns);
  const added = { title: 'Wall pass', amount: 12.5, reminder_days: 30, end_date: null };
  // Index 0 is the rule from openBooks.
  expect(rules?.[1]).toMatchObject({ ...added, next_run_date: '2099-02-01' });
  const categories = await ana.client
    .from('finance_categories')
    .select('name, icon')
    .eq('is_default', false)
    .throwOnError();
  expect(categories.data).toEqual([{ name: 'Climbing', icon: 'fitness_center' }]);
});

test('the spreadsheet and the end of everything, in English', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await openBooks(ana, 'en');
  await openAs(ana, '/settings/finance');
  await page.getByRole('button', { name: 'Export' }).click();
  const { text } = await download(page, 'Download CSV File');
  const [header, line] = text.split('\n');
  expect(header).toBe('Date,Type,Amount,Account,Category,Concept,Note,ID');
  // The amount is quoted for its thousands comma, the title for its comma and its quotes, which
  // are doubled. Category and note are empty. The id isn't known beforehand, so the line is
  // checked up to it.
  expect(line).toContain('3/5/2026,expense,"1,500.50",Personal,,"Cena, ""La Plaza""",,');

  await page.getByRole('button', { name: 'Delete All Finance Data' }).click();
  const erase = page.getByRole('button', { name: 'Delete All', exact: true });
  await expect(erase).toBeDisabled();
  // The word counts despite the spaces around it.
  await page.getByRole('dialog').getByRole('textbox').fill(' Confirm ');
  await erase.click();
  await expect(page.getByText('You have no active automated transactions.')).toBeVisible();
  expect(await storedRows(ana, 'finance_accounts', 'id')).toEqual([]);
});
