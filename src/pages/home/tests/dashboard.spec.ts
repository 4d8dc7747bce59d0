/*
 * Checks the dashboard in a browser: the day's agenda with its checklist, the cards and the pinned
 * modules. The first test plans one entry in each of five modules for a fixed day, follows their
 * links, and then repeats the agenda and the checklist offline. The second edits cards while a
 * request hangs, then switches a module off for everyone and looks at the result on a second
 * device.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { settle, storedRows } from '@tests/service';
import type { TestServices } from '../../../../services/testing.ts';

// The event is stored in UTC and the day is compared as a date, so a browser in another zone could
// show other hours or even another day.
test.use({ timezoneId: 'UTC' });

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();
const agendaOf = (page: Page) => page.getByRole('region', { name: 'Agenda del Día' });

/** A Monday. It lies in the past, so that the session has not expired by the page's clock. */
const DAY = '2026-03-02';

/**
 * Puts one entry from each module on DAY. The rows refer to one another, so the order is fixed:
 * the semester before the subject, the subject before its project, and the recipe before the meal
 * plan.
 */
async function planDay({ client, id: user_id }: TestUser, { database }: TestServices) {
  const own = async (table: string, row: object): Promise<string> =>
    (
      await client
        .from(table)
        .insert({ user_id, ...row })
        .select('id')
        .single()
        .throwOnError()
    ).data.id;

  const semester_id = await own('academic_semesters', {
    name: 'Primero',
    start_date: '2026-02-01',
    end_date: '2026-06-01',
  });
  // Day 1 is Monday here and in the fitness routine below, which matches DAY.
  const schedule = [{ day: 1, startTime: '08:00', endTime: '09:30', classroom: 'B12' }];
  const subject_id = await own('academic_subjects', { name: 'Álgebra', semester_id, schedule });
  await own('academic_projects', { title: 'Ensayo', subject_id, due_date: DAY });
  // The calendar is inserted while the argument is being built, so its id exists before the event
  // is sent.
  await own('calendar_events', {
    calendar_id: await own('calendars', { name: 'Casa', color: 'teal' }),
    title: 'Dentista',
    timezone: 'UTC',
    start_time: `${DAY}T16:00Z`,
    end_time: `${DAY}T17:00Z`,
  });
  // The exercise needs the id of the new routine, so both are inserted in a single statement.
  await database.asPlatform((sql) =>
    sql(
      `with day as (
         insert into public.fitness_weekly_routines (user_id, day_of_week) values ($1, 1) returning id
       )
       insert into public.fitness_routine_exercises (routine_id, position, name)
       select id, 0, 'Remo' from day`,
      [user_id],
    ),
  );
  const recipe_id = await own('recipes', { title: 'Lentejas' });
  // This table counts from the start of its week: day 0 of the week that starts on DAY is DAY
  // itself.
  await own('recipe_meal_plans', {
    week_start: DAY,
    day_of_week: 0,
    meal_type: 'lunch',
    recipe_id,
  });
}

test('one day from every module: its order, its links, its checklist, and without a connection', async ({
  page,
  context,
  services,
  newUser,
  openAs,
}) => {
  // Triples the time limit, for the many page loads below.
  test.slow();
  const user = await newUser();
  const firstRuns = ['academic', 'calendar', 'finance', 'fitness', 'recipes'];
  await settle(user, Object.fromEntries(firstRuns.map((name) => [`${name}_onboarding`, true])));
  await planDay(user, services);
  // Installed before the page opens, so that its first reading of the clock already falls on DAY.
  // Seven o'clock lies before the class at 08:00 and the appointment at 16:00.
  await page.clock.install({ time: `${DAY}T07:00Z` });
  await openAs(user, '/dashboard');

  // A list given to toHaveText fixes both the number and the order: the project due that day comes
  // first, the class at 08:00 second and the appointment at 16:00 last.
  const titles = [/Ensayo/, 'Álgebra', 'Entrenamiento Fitness', 'Lentejas', 'Dentista'];
  const entries = agendaOf(page).getByRole('link');
  await expect(entries).toHaveText(titles);
  await expectAccessible(page);

  await press(page, 'Iniciar Día');
  // One of the five entries is ticked, which reads as 20% on the page and is stored as 0.2.
  await page.getByRole('button', { name: 'Marcar completado' }).first().click();
  await expect(page.getByText('1 / 5 (20%)')).toBeVisible();
  await expectAccessible(page);
  await expect
    .poll(() => storedRows(user, 'fitness_day_statuses', 'date, progress'))
    .toEqual([{ date: DAY, progress: 0.2 }]);
  await page.getByRole('dialog').getByRole('link', { name: 'Entrenamiento Fitness' }).click();
  await expect(page).toHaveURL(/\/fitness$/);

  // Each row names a link, the path it leads to and a text its dialog must hold. The last two
  // create something new, so a pattern is enough. The dashboard is loaded again each time because
  // the link has left it.
  for (const [link, path, shown] of [
    ['Ensayo', '/academic', 'Ensayo'],
    ['Álgebra', '/academic', 'Álgebra'],
    ['Lentejas', '/recipes', 'Lentejas'],
    ['Dentista', '/calendar', 'Dentista'],
    ['Nuevo evento', '/calendar', /evento/i],
    ['Nueva receta', '/recipes', /receta/i],
  ] as const) {
    await page.goto('/dashboard');
    await page.getByRole('link', { name: link }).click();
    await expect(page).toHaveURL(path);
    await expect(page.getByRole('dialog')).toContainText(shown);
  }

  await page.goto('/settings');
  // The offline steps depend on the service worker, so the test waits until one is active before
  // it cuts the connection.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  const clearCache = () => press(page, /^Limpiar Caché/);
  // The match looks through all caches, so it comes back undefined only when the entry is gone
  // from both of those filled below.
  const earlier = () => page.evaluate(() => caches.match('/earlier'));
  await page.evaluate(async () => {
    for (const name of ['files', 'pictures'])
      await (await caches.open(name)).put('/earlier', new Response('x'));
  });
  // Without a connection the clearing has to be refused and the entry has to survive, since
  // nothing could be fetched to replace what was dropped. The same button then works online.
  await context.setOffline(true);
  await clearCache();
  await expect(page.getByText('No se pudo liberar la caché. ')).toContainText('conexión');
  expect(await earlier()).toBeDefined();
  await context.setOffline(false);
  await clearCache();
  await expect(page.getByText('Caché local liberada con éxito')).toBeVisible();
  expect(await earlier()).toBeUndefined();
  // Offline again, right after the clearing: the page, the agenda and the tick from before must
  // still appear.
  await context.setOffline(true);
  await page.goto('/dashboard');
  await expect(entries).toHaveText(titles);
  await press(page, 'Iniciar Día');
  await expect(page.getByText('1 / 5 (20%)')).toBeVisible();

  // The new tab shares the context and is therefore offline too. Its tick has to reach the first
  // tab without the server, taking the count there from 1 to 2.
  const tab = await context.newPage();
  await tab.goto('/dashboard');
  await press(tab, 'Iniciar Día');
  await tab.getByRole('button', { name: 'Marcar completado' }).first().click();
  await expect(page.getByText('2 / 5 (40%)')).toBeVisible();
});

test('cards and pinned modules are kept; a module that fails or is off takes only its own', async ({
  page,
  services,
  connection,
  newUser,
  openAs,
  secondDevice,
}) => {
  const run = (text: string) => services.database.asPlatform((sql) => sql(text));
  const user = await newUser();
  await settle(user, { dashboard_modules: ['finance', 'calendar'] });
  // The events request stays open while the cards are edited, so the edits must not wait for the
  // agenda. Once the connection is restored, the agenda has to finish loading and say that the day
  // is empty.
  await connection.fail('hang', { url: 'calendar_events' });
  await openAs(user, '/dashboard');

  await press(page, 'Quitar módulo: Finanzas');
  await press(page, 'Eliminar');
  await press(page, /^Agregar\sMódulo/);
  await press(page, /^Recetario/);
  await connection.restore();
  await expect(agendaOf(page)).toContainText('No tienes eventos planificados para hoy.');

  await press(page, 'Elegir los módulos de la barra');
  // A plain click, because the fourth pin is refused and check would fail on a box that stays
  // empty. Taking Finanzas off leaves two, which makes room for Recetario.
  await page.getByRole('checkbox', { name: 'Recetario' }).click();
  await expect(page.getByText('Solo puedes fijar hasta 3 módulos')).toBeVisible();
  await page.getByRole('checkbox', { name: 'Finanzas' }).uncheck();
  await page.getByRole('checkbox', { name: 'Recetario' }).check();
  await press(page, 'Guardar (3/3)');
  // Both edits end up in one row: the cards lose finance and gain recipes, and the pins hold the
  // three modules chosen last.
  await expect
    .poll(() => storedRows(user, 'app_user_preferences', 'preferences', 'user_id'))
    .toMatchObject([
      {
        preferences: {
          dashboard_modules: ['calendar', 'recipes'],
          bottom_nav_modules: ['calendar', 'academic', 'recipes'],
        },
      },
    ]);

  // The module's switch and the announcement apply to every user of this database, so they are put
  // back in the finally block even when an expectation fails.
  try {
    await run(`update public.app_modules set is_active = false where id = 'recipes'`);
    await run(`insert into public.app_announcements (title, message, display_type, target_url)
      values ('Novedades', 'Mira', 'persistent', '/settings/info')`);
    const other = (await secondDevice(user, '/dashboard')).page;
    // The recipes card and its shortcut are missing although the preferences still name the
    // module, and the other links stay.
    await expect(other.getByRole('main').getByRole('link')).toHaveText([
      'Nuevo gasto',
      'Nuevo evento',
      'Calendario y Tareas',
    ]);
    // The button belongs to the announcement and has to lead to its target, the page that shows
    // the version.
    await press(other, 'Ir a la página');
    await expect(other.getByText('Versión 1.0.0')).toBeVisible();
  } finally {
    await run(`update public.app_modules set is_active = true where id = 'recipes'`);
    await run(`delete from public.app_announcements where title = 'Novedades'`);
  }
});
