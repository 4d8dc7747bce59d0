/*
 * Drives the calendar in a browser and checks both what is shown and what is stored. Each test
 * creates its own user, prepares rows through `settle` and `storeRow`, acts through the page and
 * reads the tables back with `storedRows`. Device zone and clock are chosen so that a day taken
 * from UTC instead of the device would be the wrong one. Steps within a test build on each other,
 * so moving one changes the dates and rows that later ones expect.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '@tests/fixtures';
import { button, press, pressAdd, pressEach } from '@tests/locators';
import { settle, storedRows, storeRow } from '@tests/service';

// Bogotá stays at UTC-5 all year, so a shift in the times shown comes from the zone of the event.
test.use({ timezoneId: 'America/Bogota' });

/** A Wednesday, when it is already Thursday in UTC. */
const LATE_EVENING = '2025-03-19T23:00:00-05:00';

const choose = (page: Page, name: string) => page.getByRole('radio', { name }).check();
const day = (page: Page, key: string) => page.locator(`[data-day="${key}"]`);

/**
 * Waits until the dialog is gone. Where a save is meant to fail, the button is pressed directly
 * instead, because the dialog stays open.
 */
async function saveSheet(page: Page, name = 'Guardar') {
  await press(page, name);
  await expect(page.getByRole('dialog')).toBeHidden();
}

/**
 * The button counts down in its name and is disabled meanwhile. Five seconds pass on the installed
 * clock, so a test that calls this must have called `page.clock.install` before.
 */
async function confirmDelete(page: Page, scope: string) {
  await press(page, 'Eliminar');
  await expect(button(page, /^¿Borrar evento\? \(\ds\)$/)).toBeDisabled();
  await page.getByRole('radio', { name: scope }).check();
  await page.clock.fastForward(5000);
  await saveSheet(page, '¿Borrar evento?');
}

test('from the first run to a series of another zone that is edited, deleted and brought back', async ({
  page,
  newUser,
  openAs,
}) => {
  // Triples the time limit for this long chain of steps.
  test.slow();
  const ana = await newUser();
  await settle(ana);
  await page.clock.install({ time: LATE_EVENING });
  await openAs(ana, '/calendar');
  await pressEach(page, 'Siguiente', 'Siguiente', 'Continuar');
  // A second press while the first is being saved must not create a second calendar; the single
  // row below proves it.
  await button(page, 'Finalizar').dblclick();
  await expect(day(page, '2025-03-19')).toHaveAttribute('aria-pressed', 'true');
  expect(await storedRows(ana, 'calendars', 'name')).toEqual([{ name: 'Mi Calendario' }]);

  await pressAdd(page);
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Título del Evento').fill('Reunion');
  await sheet.getByLabel('Hora Inicio').fill('16:00');
  await sheet.getByLabel('Hora Fin').fill('17:30');
  const zone = sheet.getByRole('combobox', { name: 'Zona Horaria' });
  // Escape closes the list of zones but not the sheet around it, whose fields are filled in
  // further on.
  await zone.press('Escape');
  await expect(sheet.getByRole('listbox')).toBeHidden();
  await zone.fill('madr');
  await sheet.getByRole('option', { name: 'Europe/Madrid' }).click();
  await sheet.getByRole('switch', { name: '¿Es un evento recurrente?' }).click();
  // The series would end before its first day, 19 March, so the sheet refuses it.
  await sheet.getByLabel('Repetir hasta').fill('2025-03-01');
  await expect(sheet.getByRole('alert')).toContainText('La serie no puede empezar');
  await sheet.getByLabel('Repetir hasta').fill('2025-04-30');
  await expectAccessible(page);
  await saveSheet(page);
  // 16:00 in Madrid is 15:00 UTC in March, thus 10:00 in Bogotá.
  await expect(button(page, /^Reunion/)).toContainText('10:00 AM');
  // All the others would move along.
  await expect(button(page, /^Reunion/)).toHaveAttribute('draggable', 'false');

  // By then Madrid has changed its clocks.
  await press(page, 'Siguiente');
  await day(page, '2025-04-09').click();
  await press(page, /^Reunion/);
  // Madrid is now two hours ahead of UTC: 16:00 there is 14:00 UTC and 09:00 here.
  await expect(sheet).toContainText('09:00 AM – 10:30 AM');
  await press(page, 'Editar');
  // The editor shows the day of the appointment that was opened, not the first day of the series.
  await expect(sheet.getByLabel('Fecha', { exact: true })).toHaveValue('2025-04-09');
  await sheet.getByLabel('Título del Evento').fill('Reunión');
  // Renaming all from the appointment of 9 April must leave the start at 19 March, as the stored
  // rows show below.
  await choose(page, 'Todos');
  await saveSheet(page);
  await press(page, /^Reunión/);
  await confirmDelete(page, 'Solo este');
  await expect(button(page, /^Reunión/)).toBeHidden();

  await day(page, '2025-04-23').click();
  await press(page, /^Reunión/);
  await press(page, 'Editar');
  // A new date for one appointment takes 23 April out of the series and stores a separate event on
  // the 24th.
  await sheet.getByLabel('Fecha', { exact: true }).fill('2025-04-24');
  await expectAccessible(page);
  await saveSheet(page);
  await expect(button(page, /^Reunión/)).toBeHidden();
  await day(page, '2025-04-24').click();
  await expect(button(page, /^Reunión/)).toContainText('09:00 AM');
  const columns = 'id, title, start_time, recurrence_exceptions';
  const series = await storedRows(ana, 'calendar_events', columns);
  // The exceptions are days in the order they were made: the 9th by deleting, the 23rd by moving.
  // The separate event starts at 14:00 UTC, the hour its appointment had after the clock change.
  expect(series).toMatchObject([
    {
      title: 'Reunión',
      start_time: '2025-03-19T15:00:00+00:00',
      recurrence_exceptions: ['2025-04-09', '2025-04-23'],
    },
    { title: 'Reunión', start_time: '2025-04-24T14:00:00+00:00', recurrence_exceptions: [] },
  ]);

  await day(page, '2025-04-16').click();
  await press(page, /^Reunión/);
  await confirmDelete(page, 'Todos');
  await press(page, 'Deshacer');
  await expect(button(page, /^Reunión/)).toBeVisible();
  // The ids are compared too, so undoing must bring back the same rows and not copies, exceptions
  // included.
  expect(await storedRows(ana, 'calendar_events', columns)).toEqual(series);

  // The day to open is read from the state of the history entry, which survives the reload.
  await page.evaluate(() => history.replaceState({ usr: { openDate: '2025-03-26' } }, ''));
  await page.reload();
  await expect(button(page, 'Mié 26')).toHaveAttribute('aria-pressed', 'true');
  // On 26 March Madrid hasn't changed its clocks yet, so the hour is 10:00 again.
  await expect(button(page, /^Reunión/)).toContainText('10:00 AM – 11:30 AM');
});

test('links and drags lead to the right day, and offline the calendar stays full', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { calendar_onboarding: true, calendar_view: 'weekly' });
  const calendar_id = await storeRow(ana, 'calendars', { name: 'Casa' });
  const dentist = await storeRow(ana, 'calendar_events', {
    calendar_id,
    title: 'Dentista',
    start_time: '2025-03-18T09:00:00-05:00',
  });
  await storeRow(ana, 'academic_projects', {
    title: 'Parcial',
    type: 'exam',
    due_date: '2025-03-20',
  });
  await page.setViewportSize({ width: 1280, height: 1000 });
  await openAs(ana, `/calendar?eventId=${dentist}`);
  await expect(page.getByRole('dialog')).toContainText('Dentista');
  // The parameter is taken out of the address once the event is open, so that a reload doesn't
  // open it again.
  await expect(page).toHaveURL('/calendar');
  await saveSheet(page, 'Cerrar');
  await expectAccessible(page);

  const toMorning = { targetPosition: { x: 20, y: 600 } };
  await button(page, '[Examen] Parcial').dragTo(day(page, '2025-03-21'), toMorning);
  // The drop returns before the new date is stored, so the table is asked until it has it.
  await expect
    .poll(() => storedRows(ana, 'academic_projects', 'due_date'))
    .toEqual([{ due_date: '2025-03-21' }]);

  // The page has to be reloaded once with an active service worker, or the reload without a
  // network further down would find nothing to load.
  await page.evaluate(async () => {
    await navigator.serviceWorker.ready;
  });
  await page.reload();
  await expect(button(page, 'Casa')).toBeVisible();
  // Imitates the message that the page gets from its service worker when a notification is
  // clicked, without a real notification.
  const clickNotification = () =>
    page.evaluate((eventId) => {
      const data = { type: 'NOTIFICATION_CLICK', data: { eventId } };
      navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }));
    }, dentist);
  // Changed behind the page's back: the new place in the dialog shows that the click fetches the
  // event again.
  await ana.client.from('calendar_events').update({ location: 'Sala 2' }).eq('id', dentist);
  await clickNotification();
  await expect(page.getByRole('dialog')).toContainText('Sala 2');
  await context.setOffline(true);
  await saveSheet(page, 'Cerrar');
  // Only the day changes by the drop. The event keeps 09:00, which is stored as 14:00 UTC on the
  // 22nd.
  await button(page, /Dentista/).dragTo(day(page, '2025-03-22'), toMorning);
  await expect(day(page, '2025-03-22')).toContainText('Dentista');
  await pressAdd(page);
  await page.getByLabel('Título del Evento').fill('Viaje');
  await page.getByLabel('Fecha Fin').fill('2025-03-20');
  await page.getByRole('switch', { name: 'Todo el día' }).click();
  await saveSheet(page);
  // One block a day from 18 to 20 March.
  await expect(button(page, 'Viaje')).toHaveCount(3);

  // Still offline: both the moved event and the new one must come back from what the device has
  // kept.
  await page.reload();
  await expect(button(page, 'Casa')).toBeVisible();
  await clickNotification();
  await saveSheet(page, 'Cerrar');
  await expect(day(page, '2025-03-22')).toContainText('Dentista');
  await expect(button(page, 'Viaje')).toHaveCount(3);
  await context.setOffline(false);
  // Once online, the waiting changes are sent. The trip runs from midnight on the 18th to the last
  // second of the 20th, which in UTC is 04:59:59 on the 21st.
  await expect
    .poll(() => storedRows(ana, 'calendar_events', 'start_time, end_time'))
    .toEqual([
      { start_time: '2025-03-22T14:00:00+00:00', end_time: null },
      { start_time: '2025-03-18T05:00:00+00:00', end_time: '2025-03-21T04:59:59+00:00' },
    ]);

  await press(page, '[Examen] Parcial');
  await expect(page).toHaveURL('/academic');
});

test('a habit and the cycle, from the settings to their metrics; refusals are reported', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await newUser({ gender: 'female' });
  await settle(ana, { calendar_onboarding: true });
  await storeRow(ana, 'app_menstrual_logs', { date: '2025-03-18', flow_level: 'heavy' });
  // Answers the first write to the table with a refusal and lets the later ones through. Reading
  // is never refused, so the page still fills. Each call adds its own route with its own flag, so
  // it has to come right before the write that should fail.
  const refuseOnce = (table: string) => {
    let isDue = true;
    return context.route(`**/rest/v1/${table}?*`, (route) => {
      if (!isDue || route.request().method() === 'GET') return route.fallback();
      isDue = false;
      return route.fulfill({ status: 403, json: { message: 'Refused', code: '42501' } });
    });
  };
  await page.clock.install({ time: LATE_EVENING });
  await openAs(ana, '/settings/calendar');
  await expect(page.getByText('No tienes calendarios creados')).toBeVisible();
  await press(page, 'Crear un calendario');
  await page.getByLabel('Nombre del Calendario').fill('Gimnasio');
  await choose(page, 'Tracking (Continuo)');
  await refuseOnce('calendars');
  await press(page, 'Guardar');
  await expect(page.getByText('No se pudo guardar')).toBeVisible();
  // The same sheet is saved again without filling it in anew: a refusal must not lose the input.
  await saveSheet(page);
  await press(page, 'Eliminar Calendario: Gimnasio');
  await refuseOnce('calendars');
  await press(page, 'Eliminar');
  await expect(page.getByText('No se pudo eliminar')).toBeVisible();
  // The habit is kept, since the steps below need it.
  await saveSheet(page, 'Cancelar');

  await page.goto('/calendar');
  // Pressed by keyboard, because the button gives way to another one and the focus has to move
  // there instead of getting lost.
  await button(page, 'Marcar completado').press('Enter');
  await expect(button(page, 'Editar registro')).toBeFocused();
  await press(page, 'Editar registro');
  await page.getByLabel('Descripción').fill('Piernas');
  await refuseOnce('calendar_tracking_logs');
  await press(page, 'Guardar');
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('No se pudo guardar');
  await saveSheet(page);
  expect(await storedRows(ana, 'calendar_tracking_logs', 'date, value, notes')).toEqual([
    { date: '2025-03-19', value: 1, notes: 'Piernas' },
  ]);
  await press(page, 'Seguimientos');
  // 1 of 31 is 3.2%, rounded to 3.
  await expect(page.getByText('1 de 31 días cumplidos (3%)')).toBeVisible();

  await press(page, 'Ciclo');
  await press(page, 'Registrar Hoy');
  await press(page, 'Cólicos');
  await saveSheet(page, 'Guardar Registro');
  await expect(button(page, 'Editar Registro de Hoy')).toBeVisible();
  await press(page, 'Ajustes');
  // 50 is more than the cycle may have: the phase below counts 45 days. Day 2 follows from the
  // heavy flow logged on 18 March.
  await page.getByLabel('Duración ciclo').fill('50');
  await press(page, 'Guardar Ajustes');
  await expect(page.getByText('Día 2 de 45 · Fase Menstrual')).toBeVisible();
  await press(page, 'Métricas');
  await expect(page.getByText('1 día de racha')).toBeVisible();
  // Cramps are in one of two logs, that of the 19th and not that of the 18th.
  await expect(page.getByText('1 día (50%)')).toBeVisible();
  await expectAccessible(page);

  await press(page, 'Ajustes de calendario');
  await page.getByRole('switch').click();
  await expect(page.getByText('Seguimiento de ciclo desactivado')).toBeVisible();
  await press(page, 'Eliminar Calendario: Gimnasio');
  await saveSheet(page, 'Eliminar');
  // Deleting the habit must take its marks with it.
  expect(await storedRows(ana, 'calendar_tracking_logs', 'id')).toEqual([]);
});

test('in the month, more than a thousand marks count, only entries can be dropped, and a class leads to its subject', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, {
    calendar_onboarding: true,
    academic_onboarding: true,
    calendar_view: 'monthly',
  });
  const calendar_id = await storeRow(ana, 'calendars', { name: 'Casa' });
  const habit = await storeRow(ana, 'calendars', { name: 'Leer', type: 'tracking' });
  // `Date.UTC` rolls days below 1 back into earlier months, so the marks cover 1,200 days in a row
  // up to 19 March.
  const marks = Array.from({ length: 1200 }, (_, daysAgo) => ({
    user_id: ana.id,
    calendar_id: habit,
    date: new Date(Date.UTC(2025, 2, 19 - daysAgo)).toISOString().slice(0, 10),
    value: 1,
  }));
  await ana.client.from('calendar_tracking_logs').insert(marks).throwOnError();
  // In UTC this is already 20 March, 02:00.
  const start_time = '2025-03-19T21:00:00-05:00';
  const id = await storeRow(ana, 'calendar_events', { calendar_id, title: 'Cena', start_time });
  const semester = { name: '2025-1', start_date: '2025-02-03', end_date: '2025-05-30' };
  await storeRow(ana, 'academic_subjects', {
    name: 'Cálculo',
    semester_id: await storeRow(ana, 'academic_semesters', semester),
    schedule: [{ day: 3, startTime: '07:00', endTime: '09:00' }],
  });
  await page.setViewportSize({ width: 1280, height: 1000 });
  await page.clock.install({ time: LATE_EVENING });
  await openAs(ana, '/calendar');
  await press(page, 'Métricas');
  // One missing mark would shorten the streak, so this number shows that all of them were loaded
  // and not just a first portion.
  await expect(page.getByText('1200 días de racha')).toBeVisible();

  // With one calendar chosen the class is hidden, but the habit stays in its list.
  await press(page, 'Casa');
  await expect(button(page, /^Cálculo/)).toBeHidden();
  await expect(page.getByRole('listitem').filter({ hasText: 'Leer' })).toContainText('Completado');
  await press(page, 'Todos');

  await button(page, /^Cena/).dragTo(day(page, '2025-03-21'));
  // Text that can be dropped from elsewhere: JSON that is no object, an id that is no JSON, and an
  // object that has an entry's id and type but not the rest.
  for (const text of ['null', id, JSON.stringify({ id, original_type: 'event' })]) {
    // `DataTransfer` exists only in the browser, so it is made there and handed to the event as a
    // handle.
    const dataTransfer = await page.evaluateHandle((dragged) => {
      const data = new DataTransfer();
      data.setData('text/plain', dragged);
      return data;
    }, text);
    await day(page, '2025-03-25').dispatchEvent('drop', { dataTransfer });
  }
  await expect(button(page, /^Cena/)).toBeHidden();

  await press(page, /^Cálculo/);
  await expect(page).toHaveURL('/academic');
  await expect(page.getByRole('dialog')).toContainText('Cálculo');
  // 21:00 on the 21st, from the real drag. Had one of the made-up drops counted, the event would
  // be on the 25th.
  expect(await storedRows(ana, 'calendar_events', 'start_time')).toEqual([
    { start_time: '2025-03-22T02:00:00+00:00' },
  ]);
});
