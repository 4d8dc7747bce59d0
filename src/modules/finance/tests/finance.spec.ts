/*
 * Follows a user through the finance page: accounts, expenses, transfers, search, receipts,
 * conversions, and what happens when the connection or another device gets in the way. Tests
 * prepare their user with settle and mostly openAccount, act through the page, and compare the
 * account card or the stored rows with sums that can be worked out by hand. Other devices are
 * played by direct calls to the database client, by secondDevice or by a second tab. The card can
 * show an expense before the service has stored it, so several tests read the database as well.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { press } from '@tests/locators';
import { PICTURE } from '@tests/picture';
import { settle, storedRows, storeRow } from '@tests/service';

/**
 * Returns the id as a string, for tests that refer to the account in later rows or calls. Fields
 * left out of account get the defaults of the database.
 */
async function openAccount({ client, id }: TestUser, account: object) {
  const { data } = await client
    .from('finance_accounts')
    .insert({ user_id: id, ...account })
    .select('id')
    .single()
    .throwOnError();
  return String(data.id);
}

/**
 * Matches from the start of the name, since the button for an account's options carries the same
 * word at its end. The name goes into the pattern unescaped, so it must be free of regular
 * expression signs. The expectations on a card need a single match, so a doubled account fails
 * them.
 */
const card = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) });

test('from the first account to an expense that is corrected and deleted', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  // Without finance_onboarding the page opens with its introduction, which this test goes through.
  await settle(ana);
  await openAs(ana, '/finance');
  for (const next of ['Siguiente', 'Siguiente', 'Continuar']) await press(page, next);
  const finish = page.getByRole('button', { name: 'Comenzar a ahorrar' });
  await expect(finish).toBeDisabled();
  await page.getByLabel('Nombre de la Billetera').fill('Efectivo');
  await page.getByLabel('Saldo Inicial').fill('100,50');
  await page.getByLabel('Presupuesto Mensual').fill('50');
  // The second press must not make a second account: card would then match two buttons, and the
  // next expectation would fail.
  await finish.dblclick();
  await expect(card(page, 'Efectivo')).toContainText('100,50');
  await expect(page.getByText('Sin transacciones').or(page.getByText('No hay'))).toBeVisible();

  // The central button of the bottom bar.
  await page.getByRole('navigation').getByRole('button').click();
  const sheet = page.getByRole('dialog');
  await press(page, 'Guardar');
  await expect(sheet.getByRole('alert')).toHaveText('Ingresa un monto válido mayor a 0');
  await sheet.getByLabel('Cantidad').fill('12,5');
  await sheet.getByLabel('Concepto').fill('Almuerzo');
  await sheet.getByRole('radio', { name: 'Transporte' }).check();
  await sheet.getByRole('switch', { name: 'Transacción recurrente' }).click();
  await sheet
    .locator('input[type=file]')
    .setInputFiles({ name: 'menú.png', mimeType: 'image/png', buffer: PICTURE });
  await expectAccessible(page);
  await press(page, 'Guardar');
  await expect(sheet).toBeHidden();
  await expect(page.getByText('Transacción registrada')).toBeVisible();
  // 100.50 - 12.50 = 88.00, and 12.50 of the monthly budget of 50 is 25%.
  await expect(card(page, 'Efectivo')).toContainText('88,00');
  await expect(page.getByText('Presupuesto gastado: 25%')).toBeVisible();

  await page.getByRole('button', { name: /Almuerzo/ }).click();
  await expect(sheet.getByRole('link').getByRole('img', { name: 'menú.png' })).toBeVisible();
  await expectAccessible(page);
  await press(page, 'Editar');
  await expect(sheet.getByLabel('Cantidad')).toHaveValue('12,50');
  await expect(sheet.getByRole('radio', { name: 'Transporte' })).toBeChecked();
  // Turning the expense into income moves the balance by twice its amount: from 88.00 to 100.50 +
  // 12.50 = 113.00.
  await sheet.getByRole('radio', { name: 'Ingreso' }).check();
  await press(page, 'Guardar');
  await expect(card(page, 'Efectivo')).toContainText('113,00');

  const { data: rules } = await ana.client
    .from('finance_recurring_transactions')
    .select('title, amount, frequency');
  // There is one rule although the transaction was saved twice: the edit mustn't add another.
  expect(rules).toEqual([{ title: 'Almuerzo', amount: 12.5, frequency: 'monthly' }]);

  await page.getByRole('button', { name: /Almuerzo/ }).click();
  await press(page, 'Eliminar');
  // The sheet asks before it deletes, and a double press on the answer must take the income away
  // once: 113.00 goes back to 100.50.
  await sheet.getByRole('button', { name: 'Eliminar' }).dblclick();
  await expect(sheet).toBeHidden();
  await expect(card(page, 'Efectivo')).toContainText('100,50');
});

test('a new account becomes the active one, and holds what its editor says', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Diario', balance: 100 });
  await openAs(ana, '/finance');
  await press(page, 'Añadir Nueva Cuenta');
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Nombre de la Cuenta').fill('Ahorro');
  await press(page, 'Crear Cuenta');
  await expect(sheet).toBeHidden();
  const isActive = (name: string) =>
    expect(card(page, name)).toHaveAttribute('aria-pressed', 'true');
  await isActive('Ahorro');
  await expect(card(page, 'Ahorro')).toBeInViewport({ ratio: 1 });

  await page.getByRole('navigation').getByRole('button').click();
  // No account is picked in the form; the expense must land in the new, active one, whose balance
  // then reads -12.
  await sheet.getByLabel('Cantidad').fill('12');
  await sheet.getByLabel('Concepto').fill('Almuerzo');
  await press(page, 'Guardar');
  await expect(card(page, 'Ahorro')).toContainText('12,00');
  await page.reload();
  await isActive('Ahorro');

  await press(page, 'Opciones de Ahorro');
  await press(page, 'Editar Cuenta');
  await expect(sheet.getByLabel('Saldo Actual')).toHaveValue('-12');
  // The typed balance is the one after transactions: the card shows 30,00 and not 30 - 12 = 18,00.
  await sheet.getByLabel('Saldo Actual').fill('30');
  await press(page, 'Editar Cuenta');
  await expect(card(page, 'Ahorro')).toContainText('30,00');
});

test('a transfer between currencies arrives at the rate of the day, or stays in its form', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Pesos', currency: 'COP' });
  await openAccount(ana, { name: 'Dólares', currency: 'USD', balance: 100 });
  // A fixed rate keeps the sum known: 10 × 4100.5 = 41005, written 41.005 in Spanish.
  await page.route('**/v1/currencies/usd.json', (route) =>
    route.fulfill({ json: { usd: { cop: 4100.5 } } }),
  );
  await openAs(ana, '/finance');
  await press(page, 'Transfer');
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Monto a retirar').fill('10');
  await expect(sheet.getByLabel('Monto estimado a acreditar en Pesos')).toHaveValue('41.005');
  await sheet.getByLabel('Nota').fill('Viaje');

  // Refuses the transfer until the route is removed. The form must survive the refusal, since the
  // second press sends it without anything being typed again.
  await page.route('**/rest/v1/finance_transfers*', (route) =>
    route.fulfill({ status: 400, json: { code: '23514', message: 'Refused' } }),
  );
  await press(page, 'Transferir');
  await expect(page.getByText('No se pudo hacer la transferencia')).toBeVisible();
  await page.unroute('**/rest/v1/finance_transfers*');
  await press(page, 'Transferir');
  await expect(page.getByText('Transferencia realizada')).toBeVisible();
  await expect(card(page, 'Dólares')).toContainText('90,00');
  await card(page, 'Pesos').click();
  await expect(card(page, 'Pesos')).toContainText('41.005');
  await expect(
    page.getByRole('button', { name: 'Transferencia ← Transferencia de Dólares' }),
  ).toBeVisible();

  await page.reload();
  await expect(card(page, 'Pesos')).toHaveAttribute('aria-pressed', 'true');
});

test('thousands of transactions count, are found, and are rendered as far as they are seen', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  const account = await openAccount(ana, { name: 'Diario', currency: 'EUR' });
  // One statement with generate_series spares 2500 separate inserts. Each row brings 1 euro, so
  // the balance equals their count, and row n lies n days back, which puts Venta 1 first and Venta
  // 2500 last.
  await services.database.asPlatform((sql) =>
    sql(
      `insert into public.finance_transactions (user_id, account_id, type, amount, title, date)
       select $1, $2, 'income', 1, 'Venta ' || n, current_date - n from generate_series(1, 2500) n`,
      [ana.id, account],
    ),
  );
  await openAs(ana, '/finance');
  await expect(card(page, 'Diario')).toContainText('2.500,00');
  const rows = page.getByRole('button', { name: /^Venta/ });
  await expect(rows.first()).toContainText('Venta 1');
  // The balance counts all 2500 rows while the page holds fewer than 60 of their buttons; the same
  // limit must hold at the other end of the list.
  expect(await rows.count()).toBeLessThan(60);

  await page.keyboard.press('End');
  await expect(page.getByText('Venta 2500')).toBeVisible();
  expect(await rows.count()).toBeLessThan(60);
  // Case doesn't matter, and the text matches 249 and 2490 to 2499, which makes 11.
  await page.getByRole('textbox').fill('VENTA 249');
  await expect(rows).toHaveCount(11);
  await expect(rows.last()).toBeInViewport();
  // All rows are income, so the filter for expenses leaves none.
  await press(page, 'Gastos');
  await expect(rows).toHaveCount(0);

  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').getByRole('textbox').fill('Venta 1234');
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Venta 1234/ })
    .click();
  const details = page.getByRole('dialog', { name: 'Detalles' });
  await expect(details).toContainText('Venta 1234');
  // A reload brings back the page but must not reopen the details that the search had opened.
  await page.reload();
  await expect(card(page, 'Diario')).toBeVisible();
  await expect(details).toBeHidden();
});

for (const fault of ['hang', 'lose-answer', 'gateway'] as const) {
  test(`an expense reaches the other device once, whatever the connection does: ${fault}`, async ({
    page,
    newUser,
    openAs,
    connection,
    secondDevice,
  }) => {
    const ana = await newUser();
    await settle(ana, { finance_onboarding: true });
    await openAccount(ana, { name: 'Diario', balance: 100 });
    await openAs(ana, '/finance');
    await expect(card(page, 'Diario')).toBeVisible();
    await page.getByRole('navigation').getByRole('button').click();
    await page.getByLabel('Cantidad').fill('12');
    await page.getByRole('dialog').getByLabel('Concepto').fill('Almuerzo');

    // Waiting for a hit proves that the fault met the request before the connection is restored;
    // otherwise the test could pass without a failure.
    const { hits } = await connection.fail(fault, { url: 'finance_transactions', method: 'POST' });
    await press(page, 'Guardar');
    await expect.poll(hits).toBeGreaterThan(0);
    connection.restore();
    await expect(page.getByRole('dialog')).toBeHidden();
    // The expense has to outlive the reload, whether it is stored by then or still waiting to be
    // sent. The poll then wants one stored row, so a repeated request mustn't leave two.
    await page.reload();
    await expect(card(page, 'Diario')).toContainText('88,00');
    await expect
      .poll(() => storedRows(ana, 'finance_transactions', 'amount'))
      .toEqual([{ amount: 12 }]);
    // Asked again once the row is stored: an expense counted both as waiting and as stored would
    // show 76,00.
    await expect(card(page, 'Diario')).toContainText('88,00');

    const other = await secondDevice(ana, '/finance');
    await expect(card(other.page, 'Diario')).toContainText('88,00');
  });
}

test('a receipt whose upload hangs holds nothing up, and is missed after a reload', async ({
  context,
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Diario', balance: 100 });
  await openAs(ana, '/finance');
  await expect(card(page, 'Diario')).toBeVisible();
  await page.getByRole('navigation').getByRole('button').click();
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Cantidad').fill('12');
  await sheet.getByLabel('Concepto').fill('Almuerzo');
  await sheet.getByRole('switch', { name: 'Transacción recurrente' }).click();
  // Cameras give every photo the same name.
  const photo = { name: 'image.png', mimeType: 'image/png', buffer: PICTURE };
  await sheet.locator('input[type=file]').setInputFiles([photo, photo]);
  let uploads = 0;
  await context.route('**/storage/v1/object/**', async (route) => {
    // Requests other than POST pass uncounted, since the first half of the condition settles them.
    // The first upload makes uploads 1 and passes; the second makes it 2 and gets no answer, so it
    // hangs.
    if (route.request().method() !== 'POST' || ++uploads < 2) await route.fallback();
  });
  await press(page, 'Guardar');
  // The hanging photo holds up neither the sheet nor the expense. The reload cuts its upload off,
  // and the notice has to say so; the recurring rule must be there once.
  await expect(sheet).toBeHidden();
  await expect.poll(() => uploads).toBe(2);
  await page.reload();
  await expect(page.getByText('Sin comprobante: Almuerzo').first()).toBeVisible();
  expect(await storedRows(ana, 'finance_recurring_transactions', 'title')).toHaveLength(1);
});

test('a queued expense that arrives after a conversion is summed in the new currency', async ({
  page,
  newUser,
  openAs,
  connection,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  const id = await openAccount(ana, { name: 'Diario', currency: 'COP', balance: 4_000_000 });
  await openAs(ana, '/finance');
  await expect(card(page, 'Diario')).toBeVisible();
  await page.getByRole('navigation').getByRole('button').click();
  await page.getByLabel('Cantidad').fill('40.000');
  await page.getByRole('dialog').getByLabel('Concepto').fill('Almuerzo');
  // The account changes to dollars in the database while the open form still holds 40.000 pesos.
  // The balance becomes 4,000,000 × 0.00025 = 1000 and the expense 10, which leaves 990;
  // unconverted, it would give -39000.
  await ana.client
    .rpc('convert_account_currency', { p_account_id: id, p_new_currency: 'USD', p_rate: 0.00025 })
    .throwOnError();
  // One failed attempt makes the expense wait and be sent again.
  await connection.fail('gateway', { url: 'finance_transactions', method: 'POST', times: 1 });
  await press(page, 'Guardar');
  await expect(card(page, 'Diario')).toContainText('990,00');
  await expect(page.getByText('Monto convertido: Almuerzo').first()).toBeVisible();
});

test('an amount that two devices have changed is shown in both currencies, and the user’s own can be forced', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  const account_id = await openAccount(ana, { name: 'Diario', currency: 'COP' });
  // The Swedish locale writes dates as YYYY-MM-DD, and in local time, where toISOString would give
  // the day in UTC.
  const date = new Date().toLocaleDateString('sv');
  const expense = { account_id, title: 'Almuerzo', amount: 40_000, type: 'expense', date };
  await storeRow(ana, 'finance_transactions', expense);
  await openAs(ana, '/finance');
  await page.getByRole('button', { name: /Almuerzo/ }).click();
  await press(page, 'Editar');
  await page.getByLabel('Cantidad').fill('45.000');
  // Runs while the editor is open, so its 45.000 is still in pesos, while the stored 40,000 has
  // become 10 dollars. The question has to show both amounts, each in its own currency.
  await ana.client
    .rpc('convert_account_currency', {
      p_account_id: account_id,
      p_new_currency: 'USD',
      p_rate: 0.00025,
    })
    .throwOnError();
  await press(page, 'Guardar');
  const question = page.getByRole('dialog', { name: 'Conflicto de Sincronización' });
  await expect(question).toContainText(/Cantidad *US\$\s10,00 *\$\s45\.000/);
  await expectAccessible(page);
  // Forcing converts the local amount at the same rate: 45,000 × 0.00025 = 11.25.
  await press(question, 'Forzar versión local');
  await expect
    .poll(() => storedRows(ana, 'finance_transactions', 'amount'))
    .toEqual([{ amount: 11.25 }]);
});

test.describe('a queued expense that the database can’t take', () => {
  // Shared by the route and the tests: the handler reads it at each request, so a test changes the
  // service's behaviour by assigning it, even after the expense is queued.
  let answer: { status: number; json: object };

  test.beforeEach(async ({ context, page, newUser, openAs }) => {
    const ana = await newUser();
    await settle(ana, { finance_onboarding: true });
    await openAccount(ana, { name: 'Diario', balance: 1000 });
    await openAs(ana, '/finance');
    await expect(card(page, 'Diario')).toBeVisible();
    // Begins with 502, so that the expense is already waiting when a test starts; the card shows
    // 1000 - 10 = 990 without a stored row.
    answer = { status: 502, json: {} };
    await context.route('**/rest/v1/finance_transactions*', (route) =>
      route.request().method() === 'POST' ? route.fulfill(answer) : route.fallback(),
    );
    await page.getByRole('navigation').getByRole('button').click();
    await page.getByRole('dialog').getByLabel('Cantidad').fill('10');
    await page.getByRole('dialog').getByLabel('Concepto').fill('Almuerzo');
    await press(page, 'Guardar');
    await expect(card(page, 'Diario')).toContainText('990,00');
  });

  /** Spares the wait for the next attempts. */
  const tryUntil = (shown: Locator) =>
    expect
      .poll(
        async () => {
          // Sent again at each poll, since one attempt may not be enough to bring up what is
          // awaited.
          await shown.page().evaluate(() => dispatchEvent(new Event('online')));
          return shown.isVisible();
        },
        { timeout: 30_000 },
      )
      .toBe(true);

  // An expense that keeps timing out isn't dropped unasked: the page puts the question, and
  // discarding takes the expense out of the balance again.
  test('can be discarded when it keeps timing out', async ({ page }) => {
    answer = { status: 500, json: { code: '57014', message: 'statement timeout' } };
    const question = page.getByRole('dialog', { name: 'Un cambio no se puede sincronizar' });
    await tryUntil(question);
    await expect(question).toContainText('Finanzas (Transacciones): "Almuerzo"');
    await expectAccessible(page);
    await press(page, 'Descartar cambio');
    await expect(card(page, 'Diario')).not.toContainText('990,00');
  });

  // A refusal undoes the change, and the message must name it with its amount. The pattern leaves
  // the currency open, as the account was made without one.
  test('is named when it is refused', async ({ page }) => {
    answer = { status: 400, json: { code: '23514', message: 'check constraint' } };
    const named = /en Finanzas \(Transacciones\): "Almuerzo" 10 [A-Z]{3} \(cambios revertidos\)/;
    await tryUntil(page.getByText(named));
  });
});

test('a form says that its expense or account was deleted on another device', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Diario' });
  const account_id = await openAccount(ana, { name: 'Viaje' });
  const expense = { type: 'expense', title: 'Almuerzo', amount: 40, date: '2026-03-05' };
  await ana.client
    .from('finance_transactions')
    .insert({ ...expense, user_id: ana.id, account_id })
    .throwOnError();
  await openAs(ana, '/finance');
  await card(page, 'Viaje').click();
  const row = page.getByRole('button', { name: /Almuerzo/ });
  await row.click();
  await press(page, 'Editar');
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Concepto').fill('Cena');
  // Deleted while the editor is open, so there is no row left to update; the form says so and
  // stays. Its unsaved title makes Escape ask first, hence Descartar.
  await ana.client.from('finance_transactions').delete().eq('user_id', ana.id).throwOnError();
  await press(page, 'Guardar');
  await expect(sheet.getByRole('alert')).toContainText('Ya no existe');
  await page.keyboard.press('Escape');
  await press(page, 'Descartar');
  await expect(sheet).toBeHidden();
  await expect(row).toBeHidden();

  await page.getByRole('navigation').getByRole('button').click();
  await sheet.getByLabel('Cantidad').fill('12');
  await sheet.getByLabel('Concepto').fill('Cena');
  const accounts = ana.client.from('finance_accounts');
  // A deleted account keeps its row, with is_active false. The form must keep what was typed, so
  // that picking another account is enough to save.
  await accounts.update({ is_active: false }).eq('id', account_id).throwOnError();
  await press(page, 'Guardar');
  await expect(sheet.getByRole('alert')).toContainText('La cuenta se eliminó en otro dispositivo');
  await sheet.getByRole('radio', { name: /Diario/ }).check();
  await press(page, 'Guardar');
  await expect(sheet).toBeHidden();
  await expect(card(page, 'Diario')).toContainText('12,00 EGR');
});

test('the search opens a deleted account’s expense in its own currency', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Diario' });
  const account_id = await openAccount(ana, { name: 'Vieja', currency: 'COP' });
  const expense = { type: 'expense', title: 'Almuerzo', amount: 40_000, date: '2026-03-05' };
  await ana.client
    .from('finance_transactions')
    .insert({ ...expense, user_id: ana.id, account_id })
    .throwOnError();
  await ana.client
    .from('finance_accounts')
    .update({ is_active: false })
    .eq('id', account_id)
    .throwOnError();
  await openAs(ana, '/finance');
  await expect(card(page, 'Diario')).toBeVisible();
  await page
    .getByRole('banner')
    .getByRole('button', { name: /Buscar/ })
    .click();
  await page.getByRole('dialog').getByRole('textbox').fill('Almuerzo');
  await page.getByRole('button', { name: /Almuerzo/ }).click();
  await expect(page.getByRole('dialog')).toContainText('Vieja (COP)');
  // US would appear if the amount were formatted in dollars and not in the pesos of its own
  // account.
  await expect(page.getByRole('dialog')).not.toContainText('US');
});

test('two tabs show each other’s expenses, with and without a connection', async ({
  context,
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { finance_onboarding: true });
  await openAccount(ana, { name: 'Diario', balance: 100 });
  await openAs(ana, '/finance');
  // A page of the same context shares storage and service worker with the first, as a second tab
  // does.
  const second = await context.newPage();
  await second.goto(page.url());
  const bothShow = async (balance: string) => {
    for (const tab of [page, second]) await expect(card(tab, 'Diario')).toContainText(balance);
  };
  const spend = async (tab: Page, amount: string) => {
    await tab.getByRole('navigation').getByRole('button').click();
    await tab.getByLabel('Cantidad').fill(amount);
    await tab.getByRole('dialog').getByLabel('Concepto').fill('Almuerzo');
    await press(tab, 'Guardar');
    await expect(tab.getByRole('dialog')).toBeHidden();
  };
  await bothShow('100,00');
  await spend(page, '10');
  await spend(second, '1');
  await bothShow('89,00');

  // The reload without a connection needs the service worker to deliver the page, so it must be
  // ready before the network goes. The empty then keeps the registration object from being sent
  // back to the test.
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  await context.setOffline(true);
  await spend(page, '20');
  await spend(second, '2');
  // 89 - 20 - 2 = 67: with no connection, each tab must still learn of the other's expense.
  await bothShow('67,00');

  // Two days later the token has run out as well.
  await page.close();
  // 48 × 3,600,000 milliseconds are two days. The context is still offline, so the reload has to
  // show the balance from what the device keeps.
  await second.clock.setSystemTime(Date.now() + 48 * 3_600_000);
  await second.reload();
  await expect(card(second, 'Diario')).toContainText('67,00');
});
