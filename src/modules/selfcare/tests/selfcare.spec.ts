/*
 * Drives the self-care page in a real browser against a real backend, and compares what the page
 * shows with the rows that end up stored. Each test makes its own user, lets settle prepare the
 * account and then opens the page; entries from another device are written through the user's
 * client, past the page. The connection fixture makes chosen requests fail or hang until restore
 * is called, so the order of fail, tap, reload and restore is what these tests are about. The
 * clock is fixed, and dates are checked against it.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { button, press } from '@tests/locators';
import { settle, storedRows } from '@tests/service';

// A Tuesday evening, which is Wednesday in UTC.
test.use({ timezoneId: 'America/Bogota' });
const TODAY = '2025-03-11';
// Only the date stands still; timers go on running. 23:30 at -05:00 is 04:30 on 12 March in UTC,
// so code that takes its day from UTC would miss TODAY.
test.beforeEach(({ page }) => page.clock.setFixedTime(`${TODAY}T23:30:00-05:00`));

const card = (page: Page, name: string) => page.getByRole('region', { name });
/**
 * Counts from 0 at the left. As the page opens, 2 is the day before today: 10 March at first, and
 * the 11th once the clock stands at the 12th.
 */
const stripDay = (page: Page, at: number) => page.getByRole('group').getByRole('button').nth(at);

/**
 * Inserts past the page, so it can prepare an account or stand for another device. It throws on a
 * database error, so a test does not go on without its row.
 */
async function store({ client, id }: TestUser, table: string, row: object) {
  const { data } = await client
    .from(table)
    .insert({ user_id: id, ...row })
    .select()
    .single()
    .throwOnError();
  return data;
}

// One long story in which each part builds on the rows of the part before, hence the longer time
// limit. No onboarding preference is set here, so the page starts with the introduction.
test('from the first run to a logged day, over midnight and back', async ({
  page,
  newUser,
  openAs,
}) => {
  test.slow();
  const ana = await newUser();
  await settle(ana);
  await openAs(ana, '/selfcare');
  for (const next of ['Siguiente', 'Siguiente', 'Continuar']) await press(page, next);
  await page.getByRole('radio', { name: 'Equilibrio Total' }).check();
  await press(page, 'Comenzar');

  // Quick clicks have to add up: five of them are five glasses.
  await button(page, '+1 Vaso (250ml)').click({ clickCount: 5 });
  await expect(card(page, 'Hidratación')).toContainText('5 / 8 vasos');
  await expect(page.getByText('¡Racha Bienestar de 1 días!')).toBeVisible();
  await button(page, '+1 Hora').click({ clickCount: 8 });
  await expect(page.getByText('¡Meta de Descanso Cumplida!')).toBeVisible();
  await press(page, 'Restar hora');

  await press(page, 'Registrar');
  await expect(page.getByText('martes, 11 de marzo')).toBeVisible();
  await page.getByTitle('Cambiar ánimo').click();
  await press(page, 'Normal');
  // Each press on a factor toggles it. Salud goes on, off and on again, so it comes after Trabajo
  // in the stored tags; 100% is stored as energy level 5.
  for (const name of ['100%', 'Salud', 'Trabajo', 'Salud', 'Salud']) await press(page, name);
  // A gratitude of blanks alone is stored as null, and the reflection without the blanks around
  // it.
  await page.getByLabel('agradecido').fill('  ');
  await page.getByLabel('Reflexión libre').fill(' Un buen día ');
  await expectAccessible(page);
  await press(page, 'Guardar Reflexión');
  await expect(page.getByText('Estado registrado: Normal')).toBeVisible();
  // With 5 of 8 glasses, 7 of 8 hours, a mood and no meal, (0.625 + 0.875 + 1 + 0) / 4 is 62.5%,
  // shown as 63.
  await expect(page.getByText('63% completado')).toBeVisible();
  const columns = 'date, mood, energy_level, gratitude_text, reflection_text, tags';
  expect(await storedRows(ana, 'selfcare_journal_entries', columns)).toEqual([
    {
      date: TODAY,
      mood: 'neutral',
      energy_level: 5,
      gratitude_text: null,
      reflection_text: 'Un buen día',
      tags: ['Trabajo', 'Salud'],
    },
  ]);

  await press(page, '+ Añadir tu primer hábito');
  await page.keyboard.type(' Leer ');
  await page.keyboard.press('Enter');
  await page.getByRole('checkbox', { name: 'Leer' }).click();
  await expect(page.getByText('1 de 1 completados (100%)')).toBeVisible();

  // Midnight passes while the page is open on the 11th. The glass added now still belongs to the
  // day on screen, so its 5 becomes 6 and the 12th gets no row.
  await page.clock.setFixedTime('2025-03-12T00:10:00-05:00');
  await page.getByRole('navigation').getByRole('button').click();
  await page.getByRole('button', { name: 'Registrar Agua' }).click();
  await expect(card(page, 'Hidratación')).toContainText('6 / 8 vasos');
  await press(page, 'Mes Completo');
  // Exact, since 2 alone would also match days such as 12 and 20.
  await page.getByRole('dialog').getByText('2', { exact: true }).click();
  await expect(page.getByText('0 de 1 completados (0%)')).toBeVisible();
  await press(page, '+1 Vaso (250ml)');
  await expect
    .poll(() => storedRows(ana, 'selfcare_water_logs', 'date, glasses', 'date'))
    .toEqual([
      { date: '2025-03-02', glasses: 1 },
      { date: TODAY, glasses: 6 },
    ]);

  // A fresh load takes the new date and opens on the 12th, where nothing is logged yet. One day
  // back are the 7 hours and the tick of the 11th.
  await page.reload();
  await expect(card(page, 'Hidratación')).toContainText('0 / 8 vasos');
  await stripDay(page, 2).click();
  await expect(card(page, 'Descanso / Sueño')).toContainText('7h / 8h');
  await expect(page.getByRole('checkbox', { name: 'Leer' })).toBeChecked();
  await expectAccessible(page);
  await press(page, 'Eliminar Leer');
  await expect(page.getByText('No tienes hábitos activos aún')).toBeVisible();
});

test('meals from the plan, from the book and by hand', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  const oats = { title: 'Avena', category: 'breakfast', calories_kcal: 350, protein_g: 20 };
  const { id } = await store(ana, 'recipes', oats);
  // 10 March 2025 is a Monday, so day 0 of that week is the day before TODAY, which stripDay opens
  // at 2.
  const monday = { week_start: '2025-03-10', day_of_week: 0 };
  await store(ana, 'recipe_meal_plans', { ...monday, meal_type: 'dinner', recipe_id: id });
  await openAs(ana, '/selfcare');
  const tile = (name: string) => page.getByRole('listitem').filter({ hasText: name });

  await stripDay(page, 2).click();
  await expect(tile('Cena')).toContainText('Plan: Avena');
  // The double click has to log the planned meal once; the last check of this test finds a single
  // dinner.
  await button(page, 'Comí la receta').dblclick();
  await expect(tile('Cena')).toContainText('Avena (Plan de comidas)');
  await expect
    .poll(() => storedRows(ana, 'recipe_meal_plans', 'is_completed'))
    .toEqual([{ is_completed: true }]);

  await press(page, 'Hoy');
  await tile('Desayuno').getByRole('button').click();
  await press(page, 'Guardar');
  await expect(page.getByRole('alert')).toHaveText('El título es obligatorio.');
  // Picking the recipe fills in its name, calories and protein. It has no carbs, so the stored
  // text leaves them out, and the fat keeps its decimal comma.
  await page.getByRole('button', { name: '350 kcal Avena' }).click();
  await page.getByLabel('Grasas').pressSequentially('8,5');
  await expectAccessible(page);
  await press(page, 'Guardar');
  await expect(tile('Desayuno')).toContainText('Avena • 350 kcal (20g P / 8,5g G)');

  // Changing the type moves the meal instead of adding a second one: once the snack is deleted, no
  // breakfast is left in the table either.
  await press(page, 'Editar comida');
  await page.getByRole('radio', { name: 'Snack' }).check();
  await page.getByLabel('Escríbelo').fill('Nueces');
  await press(page, 'Guardar');
  await expect(tile('Snack')).toContainText('Nueces');
  await press(page, 'Editar comida');
  await press(page, 'Eliminar');
  // The title of the dialog contains the word as well, so the last match is the one to click.
  await page.getByRole('dialog', { name: 'Eliminar Comida' }).getByText('Eliminar').last().click();
  await expect(tile('Snack')).toContainText('Sin registrar');
  expect(await storedRows(ana, 'selfcare_meals', 'meal_date, type')).toEqual([
    { meal_date: '2025-03-10', type: 'dinner' },
  ]);
});

test('what is unread is not overwritten, and what is not saved says so', async ({
  page,
  context,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  await store(ana, 'selfcare_water_logs', { date: TODAY, glasses: 7 });
  await store(ana, 'selfcare_habits', { title: 'Leer' });
  await store(ana, 'selfcare_journal_entries', { date: TODAY, mood: 'odd', gratitude_text: 'Sol' });
  // Without live changes, which would read the journal again before the button is pressed.
  await page.routeWebSocket(/realtime/, () => {});
  // Neither the 7 glasses nor the journal entry can be read from here on, and the page must not
  // take either of them for empty.
  await connection.fail('hang', { url: 'selfcare_water_logs' });
  await connection.fail('gateway', { url: 'selfcare_journal_entries?select=*' });
  await openAs(ana, '/selfcare');

  await press(page, '+1 Vaso (250ml)');
  await press(page, 'Registrar');
  await expect(button(page, 'Reintentar')).toBeVisible({ timeout: 15_000 });
  // Saving stays blocked until the entry has been read, as a form that only looks empty could wipe
  // out the stored gratitude.
  await expect(button(page, 'Guardar Reflexión')).toBeDisabled();
  connection.restore();
  await press(page, 'Reintentar');
  await expect(page.getByLabel('agradecido')).toHaveValue('Sol');
  // The glass was tapped before the count was known and is added to the stored 7, not to 0.
  await expect(page.getByText('8 / 8 vasos')).toBeVisible();

  await page.getByLabel('Reflexión libre').fill('No se pierde');
  await context.setOffline(true);
  await press(page, 'Guardar Reflexión');
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('Sin conexión');
  // This client runs in the test process, so the browser being offline does not hold it back.
  await ana.client
    .from('selfcare_journal_entries')
    .update({ gratitude_text: 'Lluvia' })
    .eq('date', TODAY)
    .throwOnError();
  await context.setOffline(false);
  // Only the reflection was edited in this form. The gratitude that changed elsewhere in the
  // meantime survives, and so does the mood that journalMoods does not offer.
  await press(page, 'Guardar Reflexión');
  await expect(page.getByText('Nota: No se pierde')).toBeVisible();
  expect(await storedRows(ana, 'selfcare_journal_entries', 'mood, gratitude_text')).toEqual([
    { mood: 'odd', gratitude_text: 'Lluvia' },
  ]);

  // Unlike a glass of water, a tick is not kept for later: without a connection it is taken back
  // and the failure is shown.
  await context.setOffline(true);
  await page.getByRole('checkbox').click();
  await expect(page.getByText('Sin conexión: no se pudo guardar')).toBeVisible();
  await expect(page.getByRole('checkbox')).not.toBeChecked();
});

test('the journal replaces nothing that its user has not seen', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  await openAs(ana, '/selfcare');
  // Listens before the reload, as the response could otherwise arrive unnoticed. Once it is there,
  // the page has read the day as one without an entry.
  const read = page.waitForResponse(/selfcare_journal_entries\?select=\*/);
  await page.reload();
  await read;

  // Just the reading fails, so the entry stored next stays unknown to the page, which goes on
  // showing an empty day.
  await connection.fail('gateway', { url: 'selfcare_journal_entries?select=*' });
  await store(ana, 'selfcare_journal_entries', {
    date: TODAY,
    mood: 'sad',
    energy_level: 1,
    gratitude_text: 'Sol',
    reflection_text: 'Del portátil',
  });
  await press(page, 'Registrar');
  await page.getByLabel('Reflexión libre').fill('Del móvil');
  await press(page, 'Guardar Reflexión');
  // Writing was not blocked, yet the save fails: it does not go ahead while it cannot read what
  // the day holds.
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('Sin conexión');
  connection.restore();

  await press(page, 'Guardar Reflexión');
  await expect(page.getByText('Otro dispositivo escribió en este día')).toBeVisible();
  const question = page.getByRole('dialog').filter({ hasText: 'Otro dispositivo' });
  // The question shows what would be lost. The reflection is about to be replaced, but the
  // gratitude was left alone here and stays.
  await expect(question).toContainText('Del portátil');
  await expect(question).not.toContainText('Sol');
  // Cancelling keeps the typed reflection and fills the untouched gratitude with the other
  // device's text, so the next save is made with both in sight.
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await expect(page.getByLabel('Reflexión libre')).toHaveValue('Del móvil');
  await expect(page.getByLabel('agradecido')).toHaveValue('Sol');
  await press(page, 'Guardar Reflexión');
  await press(page, 'Reemplazar');
  await expect(page.getByText('Nota: Del móvil')).toBeVisible();
  const columns = 'mood, energy_level, gratitude_text, reflection_text';
  expect(await storedRows(ana, 'selfcare_journal_entries', columns)).toEqual([
    { mood: 'sad', energy_level: 1, gratitude_text: 'Sol', reflection_text: 'Del móvil' },
  ]);
});

test('a tap counts once, whether its answer is lost or it hangs over a reload', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  await openAs(ana, '/selfcare');
  const water = card(page, 'Hidratación');
  const glasses = () => storedRows(ana, 'selfcare_water_logs', 'glasses');

  // The step reaches the server but the answer does not come back, so the page cannot know that it
  // was stored and keeps it queued.
  await connection.fail('lose-answer', { url: 'selfcare_steps', method: 'POST' });
  await press(page, '+1 Vaso (250ml)');
  // The streak grows once the tap is safe.
  await expect(page.getByText('¡Racha Bienestar de 1 días!')).toBeVisible();
  expect(await glasses()).toEqual([{ glasses: 1 }]);
  // Stored, and still queued.
  const read = page.waitForResponse(/selfcare_water_logs/);
  // Waits for the stored count of 1 to be read again; a page that added the queued step on top of
  // it would show 2.
  await page.reload();
  await read;
  await expect(water).toContainText('1 / 8 vasos');

  connection.restore();
  // This time the requests do not finish at all, and the reload comes while the eight steps are
  // still unconfirmed. They have to survive on the device and arrive after restore.
  await connection.fail('hang', { url: 'selfcare_steps', method: 'POST' });
  await button(page, '+1 Hora').click({ clickCount: 8 });
  await expect(page.getByText('¡Meta de Descanso Cumplida!')).toBeVisible({ timeout: 20_000 });
  await page.reload();
  await expect(card(page, 'Descanso / Sueño')).toContainText('8h / 8h');
  connection.restore();
  await expect
    .poll(() => storedRows(ana, 'selfcare_daily_entries', 'sleep_hours'), { timeout: 30_000 })
    .toEqual([{ sleep_hours: 8 }]);
  // Checked after the queued hours have arrived, so a water step that counted a second time would
  // show up here.
  expect(await glasses()).toEqual([{ glasses: 1 }]);
  await expect(water).toContainText('1 / 8 vasos');
});

test('goals, cycle tracking and clearing the history', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  await store(ana, 'app_menstrual_settings', { avg_cycle_length: 30 });
  await store(ana, 'selfcare_journal_entries', { date: TODAY, reflection_text: 'Secreto' });
  // Keeps the cycle settings unread until restore, so the page does not know yet that a cycle
  // length of 30 is stored.
  await connection.fail('hang', { url: 'app_menstrual_settings' });
  await openAs(ana, '/selfcare');
  await expect(page.getByText('Nota: Secreto')).toBeVisible();
  await press(page, 'Ajustes de Autocuidado');
  await page.getByRole('radio', { name: '6 Vasos (1.5L)' }).check();
  await page.getByRole('switch', { name: 'Recordatorio de diario nocturno' }).click();
  await expect(page.getByLabel('Hora de notificación')).toBeHidden();

  const tracking = page.getByRole('switch', { name: 'Seguimiento de Ciclo Menstrual' });
  await tracking.click();
  await expect(page.getByText('Paso 1 de 2')).toBeVisible();
  // The first step cannot be left before the settings are read, or a default could replace the
  // stored 30.
  await expect(button(page, 'Siguiente')).toBeHidden();
  connection.restore();
  await expect(page.getByLabel('Duración media del ciclo')).toHaveValue('30');
  await page.getByLabel('Duración del sangrado').fill('4');
  await press(page, 'Siguiente');
  await page.getByRole('radio', { name: 'Irregular' }).check();
  await press(page, 'Comenzar Seguimiento');
  await expect(tracking).toBeChecked();
  await tracking.click();
  await expect(tracking).not.toBeChecked();
  // The cycle is set up by now, so turning it on again is stored directly, without the onboarding.
  await tracking.click();
  await expect(page.getByText('Salud femenina activada')).toBeVisible();
  expect(await storedRows(ana, 'app_menstrual_settings', '*', 'user_id')).toMatchObject([
    {
      avg_cycle_length: 30,
      avg_period_length: 4,
      last_period_date: TODAY,
      regularity: 'irregular',
    },
  ]);

  // A second page in the same browser context, which has to drop the entry without a reload.
  const otherTab = await page.context().newPage();
  await otherTab.goto('/selfcare');
  await expect(otherTab.getByText('Nota: Secreto')).toBeVisible();
  // Fails the first attempt only, in step with the two answers of the loop. The dialog closes
  // after either outcome, so each round opens it again.
  await connection.fail('gateway', { url: 'clear_selfcare_history', times: 1 });
  for (const answer of ['No se pudo borrar el historial', 'eliminado correctamente']) {
    await press(page, /^Borrar Historial de Bienestar/);
    // The word is accepted with blanks around it.
    await page.getByRole('dialog').getByRole('textbox').fill(' CONFIRMAR ');
    await press(page, 'Sí, borrar todo');
    await expect(page.getByText(answer)).toBeVisible();
  }
  await expect(otherTab.getByText('Secreto')).toBeHidden();
  await press(page, 'Atrás');
  // The goal of 6 glasses and the cycle tracking outlive the clearing, which takes just what was
  // logged.
  await expect(card(page, 'Hidratación')).toContainText('0 / 6 vasos');
  await expect(page.getByText('Secreto')).toBeHidden();
  await expect(button(page, 'Salud Femenina / Ciclo')).toBeVisible();
});

test('a history cleared elsewhere leaves a device that was offline, on any page', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { selfcare_onboarding: true });
  await store(ana, 'selfcare_journal_entries', { date: TODAY, reflection_text: 'Secreto' });
  await openAs(ana, '/selfcare');
  await expect(page.getByText('Nota: Secreto')).toBeVisible();
  // Everything the browser keeps for the context, IndexedDB included, as one text to search in.
  const kept = async () => JSON.stringify(await context.storageState({ indexedDB: true }));
  await expect.poll(kept).toContain('Secreto');
  await page.goto('/projects');
  // The device must hold its mark of the last clearing before it goes offline, as a later one can
  // only be noticed by comparison.
  await expect.poll(kept).toContain('selfcare_clearing');

  await context.setOffline(true);
  // Clears from outside the browser, which learns of it only when it is back online, and on a page
  // other than self-care.
  await ana.client.rpc('clear_selfcare_history').throwOnError();
  await context.setOffline(false);
  await expect.poll(kept, { timeout: 30_000 }).not.toContain('Secreto');
});
