/*
 * Walks through the fitness module as a user would, in a browser against a real service, and
 * checks both the screen and the stored rows. The journeys cover the first run, a week built by
 * hand, a workout shared by two tabs, one that crosses midnight, and one reloaded midway with and
 * without a connection. Each test creates its own user, so rows don't mix. Most steps depend on
 * the ones before them, so their order matters. Stored rows are mostly polled, because the screen
 * can be ahead of the service.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { press } from '@tests/locators';
import { settle, storedRows } from '@tests/service';

// Each journey walks through many screens.
test.slow();

/**
 * Sheets can lie on top of each other; the last dialog in the document is taken as the top one.
 */
const topSheet = (page: Page) => page.getByRole('dialog').last();
/**
 * How the Spanish page shows the exercise that is stored as "Barbell Bench Press".
 */
const BENCH = 'Press de banca con barra';

/** The same two exercises on every weekday, so that it doesn't matter which one today is. */
async function settleWithRoutine(user: TestUser) {
  await settle(user, { fitness_onboarding: true, weight_log_interval_days: 0 });
  // Two sets and one set make three in all, which the counters such as "2 / 3" in the workout
  // tests rely on.
  const exercises = [
    {
      exercise_id: 'barbell-bench-press',
      name: 'Barbell Bench Press',
      sets: 2,
      reps: 8,
      rest_seconds: 90,
    },
    { exercise_id: 'manual_1', name: 'Subir escaleras', sets: 1, reps: 20, rest_seconds: 30 },
  ];
  const p_days = [0, 1, 2, 3, 4, 5, 6].map((day_of_week) => ({
    day_of_week,
    is_rest: false,
    exercises,
  }));
  await user.client.rpc('replace_weekly_routine', { p_days }).throwOnError();
}

/**
 * One row for each training day, with the names of its exercises joined by commas.
 */
const trainingDays = (user: TestUser) =>
  storedRows(user, 'fitness_routines', 'day_of_week, name', 'day_of_week');

test('the first run with a generated week, then weight, targets and settings', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana);
  await openAs(ana, '/fitness');
  for (const next of ['Siguiente', 'Siguiente', 'Continuar']) await press(page, next);
  await page.getByLabel('Edad').fill('30');
  await page.getByLabel('Peso (kg)').fill('79,5');
  await page.getByLabel('Altura (cm)').fill('180');
  await page.getByRole('slider').fill('4');
  await press(page, 'Guardar y Continuar');
  await page.getByRole('button', { name: /^Generar automáticamente/ }).click();
  await page.getByRole('button', { name: /^Compuestos/ }).click();
  await expectAccessible(page);

  // Fails just the first save. The second press must then succeed from the same screen, without
  // the week being chosen again.
  await page.route('**/routines/me', (route) => route.fulfill({ status: 500, json: {} }), {
    times: 1,
  });
  await press(page, 'Comenzar a Entrenar');
  await expect(page.getByRole('alert').filter({ hasText: 'No se pudo guardar' })).toBeVisible();
  await press(page, 'Comenzar a Entrenar');
  const weight = page.getByLabel('Tu peso actual (kg)');
  await expect(weight).toHaveValue('79,5');
  // Four days, as set with the slider.
  await expect.poll(() => trainingDays(ana)).toHaveLength(4);

  await weight.fill('8');
  await press(page, 'Guardar Peso');
  await expect(page.getByText('Escribe un peso entre 30 y 300 kg.')).toBeVisible();
  await weight.fill('80');
  await press(page, 'Guardar Peso');
  await page.getByRole('button', { name: /^Mis Métricas/ }).click();
  // Both figures come from the new weight: 80 / 1.8² is 24.7, and 10 × 80 + 6.25 × 180 − 5 × 30 +
  // 5 is 1780. The 79.5 kg entered first would give 24.5 and 1775.
  await expect(page.getByText('24.7', { exact: true })).toBeVisible();
  await expect(page.getByText('1780 kcal')).toBeVisible();

  await page.getByRole('button', { name: 'Agregar Meta' }).first().click();
  await page.getByLabel('Nombre de la Meta').fill('  Caminar ');
  // The double click must create a single target, and the spaces around the name must be gone; the
  // exact comparison below checks both.
  await page.getByRole('button', { name: 'Crear Meta' }).dblclick();
  await page.getByRole('checkbox', { name: 'Caminar' }).click();
  await expect
    .poll(() => storedRows(ana, 'fitness_targets', 'title, completed'))
    .toEqual([{ title: 'Caminar', completed: true }]);

  await press(page, 'Ajustes de rutina');
  await page.getByLabel('Género').selectOption({ label: 'Femenino' });
  await press(page, 'Guardar Datos Físicos');
  await page.getByRole('button', { name: /^Restablecer Metas/ }).click();
  await press(page, 'Restablecer');
  await expect(page.getByText('Metas diarias restablecidas')).toBeVisible();
  // The gender was changed in the settings, while the weight and the available days come from
  // earlier screens. Finding all three shows that saving the form didn't drop the fields it
  // doesn't show.
  await expect
    .poll(() => storedRows(ana, 'app_user_preferences', 'preferences'))
    .toMatchObject([
      { preferences: { fitness_profile: { gender: 'female', weight: 80, availableDays: 4 } } },
    ]);

  // The wait starts before the click, so a request sent at once isn't missed.
  const generation = page.waitForRequest('**/routines/generate/multiple');
  await page.getByRole('button', { name: /^Generar Nuevas Rutinas/ }).click();
  expect((await generation).postDataJSON()).toMatchObject({ availableDays: 4, weightKg: 80 });
  await press(page, 'Saltar');
  await expect(
    page.getByRole('region', { name: 'Metas Diarias' }).getByRole('listitem'),
  ).toHaveText([/^Agua/, /^Proteína/, /^Sueño/]);

  const targets = page.getByRole('region', { name: 'Metas Diarias' });
  // Deleting removes the focused button from the page. Focus must move to something visible, or
  // keyboard users would lose their place; this is checked for the button in the list and again
  // after deleting from the target's own sheet.
  await targets.getByRole('button', { name: 'Eliminar' }).first().press('Enter');
  await expect(targets.getByRole('heading')).toBeFocused();
  await targets.getByRole('button', { name: /^Sueño/ }).press('Enter');
  await press(page, 'Eliminar Meta');
  await expect(targets.getByRole('listitem')).toHaveText([/^Proteína/]);
  await expect(targets.locator(':focus')).toBeVisible();
});

test('a week built by hand, and a day edited with the library in both languages', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, { weight_log_interval_days: 0 });
  // A Wednesday.
  await page.clock.setFixedTime(new Date(2026, 0, 14, 12));
  await openAs(ana, '/fitness');
  for (const next of ['Siguiente', 'Siguiente', 'Continuar', 'Guardar y Continuar'])
    await press(page, next);
  await page.getByRole('button', { name: /^Personalizar manualmente/ }).click();
  // A week without exercises can't be started.
  await expect(page.getByRole('button', { name: 'Comenzar a Entrenar' })).toBeDisabled();
  await press(page, 'Añadir Ejercicio');
  await press(page, 'Explorar Biblioteca de Ejercicios');
  await press(page, `Añadir ${BENCH}`);
  await press(topSheet(page), 'Cerrar');
  await press(page, 'Confirmar');
  await press(page, 'Series: más');
  // The page behind shows today's plan, so the day has to be moved to Wednesday for the exercise
  // to appear there.
  await press(page, 'Mover todo el día');
  await page.getByRole('menuitem', { name: 'Miércoles' }).click();
  await press(page, 'Comenzar a Entrenar');
  await expect(page.getByRole('main').getByRole('button', { name: BENCH })).toContainText(
    '4 Series',
  );

  await press(page, 'Editar');
  await press(page, 'Añadir Ejercicio desde Biblioteca');
  await press(page, 'Filtros');
  await press(page, 'Bíceps');
  await press(page, 'Mancuerna');
  const rows = topSheet(page).getByRole('listitem');
  await expect(rows.filter({ hasNotText: /Bíceps.*Mancuerna/ })).toHaveCount(0);
  await expectAccessible(page);
  // The two words aren't adjacent in "Press de banca con mancuernas", so the search has to match
  // them separately.
  await page.getByLabel('Buscar ejercicio...').fill('banca mancuernas');
  await press(page, 'Añadir Press de banca con mancuernas');
  await press(topSheet(page), 'Cerrar');
  await page.getByLabel('O escribir nombre personalizado...').fill('Subir escaleras');
  await page.keyboard.press('Enter');
  // The exact name keeps "Subir escaleras" from matching, and the last button belongs to the entry
  // just added. Moving it up one place puts it between the two bench presses, the order expected
  // in the stored row.
  await page.getByRole('button', { name: 'Subir', exact: true }).last().click();
  await expectAccessible(page);
  await press(page, 'Guardar');
  await expect
    .poll(() => trainingDays(ana))
    .toEqual([
      { day_of_week: 3, name: 'Barbell Bench Press, Subir escaleras, Dumbbell Bench Press' },
    ]);

  await page.getByRole('main').getByRole('button', { name: BENCH }).click();
  await expect(topSheet(page)).toContainText('Empújala hasta dejarla sobre los hombros.');
  // The update replaces the whole column, so the onboarding flags are repeated here; without them
  // the reload could lead back to the first run.
  const preferences = {
    hasCompletedOnboarding: true,
    fitness_onboarding: true,
    weight_log_interval_days: 0,
    language: 'en',
  };
  await ana.client
    .from('app_user_preferences')
    .update({ preferences })
    .eq('user_id', ana.id)
    .throwOnError();
  await page.reload();
  await page.getByRole('button', { name: 'Barbell Bench Press' }).click();
  await expect(topSheet(page)).toContainText('Press it back up over your shoulders.');
  await expect(topSheet(page)).not.toContainText(BENCH);
});

test('two tabs share a workout, and finishing it in one ends it in the other', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settleWithRoutine(ana);
  // Set on the context, not on the page, so that the second tab gets the same date.
  await context.clock.setFixedTime(new Date(2026, 0, 14, 12));
  await openAs(ana, '/fitness');
  await press(page, 'Comenzar');
  await page.getByRole('checkbox', { name: 'Serie 1' }).press('Space');
  // The button leaves with the rest timer, and Tab goes on from where it was.
  await page.getByRole('button', { name: 'Saltar' }).press('Enter');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Siguiente' })).toBeFocused();

  // A page of the same context shares its storage and sign-in with the first one, as two tabs of
  // one browser do.
  const other = await context.newPage();
  await other.goto('/fitness');
  await press(other, 'Comenzar');
  await other.getByRole('checkbox', { name: 'Serie 2' }).check();
  await expect(page.getByText('2 / 3 Series')).toBeVisible();
  await press(page, 'Finalizar');
  // The workout behind has a "Finalizar" button too, so the press is limited to the confirmation.
  await press(page.getByRole('dialog', { name: '¿Finalizar entrenamiento?' }), 'Finalizar');

  await expect(other.getByRole('dialog')).toHaveCount(0);
  await expect(other.getByText('Completada', { exact: true })).toBeVisible();
  await expect(other.getByText('Entrenamiento en curso')).toBeHidden();
});

test('a workout goes on after midnight, and "Completar" stores its ticked sets', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settleWithRoutine(ana);
  await page.clock.setFixedTime(new Date(2026, 0, 14, 23, 50));
  await openAs(ana, '/fitness');
  await press(page, 'Comenzar');
  await page.getByLabel('Serie 1, kg').fill('60');
  await page.getByRole('checkbox', { name: 'Serie 1' }).check();
  await press(page, 'Cerrar');

  // Twenty minutes later, but on the next date. The session is well within the three hours for
  // which it can be resumed, and its sets must be stored under the 14th, the day it began.
  await page.clock.setFixedTime(new Date(2026, 0, 15, 0, 10));
  await page.reload();
  await expect(page.getByText('Entrenamiento en curso: 1 / 3')).toBeVisible();
  await press(page, 'Completar');
  await expect(page.getByText('Completada', { exact: true })).toBeVisible();
  await expect(page.getByText('Entrenamiento en curso')).toBeHidden();
  // No reps were typed, so the log takes the 8 of the plan. The array must match in length, which
  // rules out a second row for the 15th.
  await expect
    .poll(() => storedRows(ana, 'fitness_day_statuses', 'date, status, workout_logs', 'date'))
    .toMatchObject([
      { date: '2026-01-14', status: 'done', workout_logs: [{ weight: 60, reps: 8 }] },
    ]);
});

for (const isOffline of [false, true]) {
  test(`a workout with a reload in the middle, ${isOffline ? 'without a connection' : 'online'}`, async ({
    page,
    context,
    newUser,
    openAs,
  }) => {
    const ana = await newUser();
    await settleWithRoutine(ana);
    // Installed, not fixed as in the other tests, because the rest timer has to run and be moved
    // forward.
    await page.clock.install({ time: new Date(2026, 0, 14, 12) });
    await openAs(ana, '/fitness');
    await expect(page.getByText(BENCH)).toBeVisible();
    if (isOffline) {
      // Once offline, the reloads below depend on the service worker, so it must control the page
      // before the connection is cut.
      await page.waitForFunction(() => navigator.serviceWorker.controller);
      await context.setOffline(true);
    }

    await press(page, 'Comenzar');
    await expect(page.getByText(/se guardan las series de los dos/)).toBeVisible({
      visible: isOffline,
    });
    await page.getByLabel('Serie 1, kg').fill('82,5');
    await page.getByRole('checkbox', { name: 'Serie 1' }).check();
    const rest = page.getByRole('timer', { name: 'Descanso en progreso' });
    await expect(rest).toBeVisible();
    await expectAccessible(page);
    // As behind a locked screen: time passes, and the timers fire once.
    await page.clock.fastForward('10:00');
    await expect(rest).toBeHidden();
    await page.getByLabel('Serie 2, kg').fill('100');
    await page.getByLabel('Serie 2, reps').fill('10');
    await page.getByRole('checkbox', { name: 'Serie 2' }).check();

    await page.reload();
    await expect(page.getByText('Entrenamiento en curso: 2 / 3')).toBeVisible();
    await press(page, 'Comenzar');
    await expect(page.getByLabel('Serie 1, kg')).toHaveValue('82,5');
    // The ten minutes skipped above must survive the reload, so the total time reads between 10
    // and 19 minutes.
    await expect(page.getByRole('timer', { name: 'Tiempo Total' })).toHaveText(/^1\d:/);
    await press(page, 'Finalizar');
    await expect(topSheet(page)).toContainText('Tienes 1 series pendientes');
    await press(topSheet(page), 'Finalizar');
    await press(page, 'Volver a Mi Rutina');
    await expect(page.getByRole('main').locator(':focus')).toBeVisible();
    await page.reload();
    await expect(page.getByText('Completada', { exact: true })).toBeVisible();
    await expect(page.getByRole('img', { name: 'Racha: 1' })).toBeVisible();

    const unsent = page.getByText('Guardado en este dispositivo');
    if (isOffline) {
      await expect(unsent).toBeVisible();
      // Any page counts the workout, warns before a sign-out, and sends it.
      await page.goto('/settings');
      const pill = page.getByText('Sin conexión · 1 cambio pendiente');
      await expect(pill).toBeVisible();
      await page.getByRole('button', { name: /^Cerrar sesión/i }).click();
      await expect(topSheet(page)).toContainText('esperarán en este dispositivo');
      await press(topSheet(page), 'Cancelar');
      // The page is still the settings page, so the stored row proves that the workout is sent
      // without opening the fitness page.
      await context.setOffline(false);
      await expect
        .poll(() => storedRows(ana, 'fitness_day_statuses', 'date', 'date'))
        .toHaveLength(1);
      await page.goto('/fitness');
      await expect(page.getByText('Completada', { exact: true })).toBeVisible();
    }
    await expect(unsent).toBeHidden();
    // Two of three sets give 0.67 after rounding to hundredths. The first set has no typed reps
    // and takes the planned 8, and "82,5" is stored as the number 82.5. The result must be the
    // same on both paths, online and offline.
    expect(
      await storedRows(ana, 'fitness_day_statuses', 'date, status, progress, workout_logs'),
    ).toMatchObject([
      {
        date: '2026-01-14',
        status: 'done',
        progress: 0.67,
        workout_logs: [
          { name: 'Barbell Bench Press', setIndex: 0, weight: 82.5, reps: 8 },
          { name: 'Barbell Bench Press', setIndex: 1, weight: 100, reps: 10 },
        ],
      },
    ]);

    await press(page, 'Progresión 1RM');
    // The second set gives the best estimate: 100 × (1 + 10 / 30) is 133.3, against 104.5 for 82.5
    // kg with 8 reps. The list rounds it to whole kilograms, while the chart keeps one decimal.
    await expect(topSheet(page)).toContainText('Máx: 100 kg · 1RM Est: 133 kg');
    await press(page, 'Ver Gráfico');
    await expect(page.getByRole('figure')).toContainText('133.3 kg');
  });
}
