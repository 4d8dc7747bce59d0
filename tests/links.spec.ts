/*
 * Follows search hits and dashboard shortcuts to the row or form they promise. In the first test
 * the page visits every module while the account is empty, then the rows are written through the
 * account's own client, outside the page, so a hit proves that the page has learned of them. The
 * second test fills the account first and opens the three quick actions. Titles in fillEveryModule
 * and HITS have to stay in step.
 */
import { expect, type TestUser, test } from './fixtures.ts';
import { press, search } from './locators.ts';
import { PAST_FIRST_RUNS, settle, storeRow } from './service.ts';

test.slow();

async function fillEveryModule(user: TestUser) {
  const store = (table: string, row: object) => storeRow(user, table, row);
  const account_id = await store('finance_accounts', { name: 'Efectivo' });
  // The dates lie years back, so these rows don't belong to the month in which the test runs.
  const expense = { account_id, type: 'expense', amount: 9, date: '2019-05-06' };
  await store('finance_transactions', { ...expense, title: 'Taxi' });
  await store('dev_projects', { title: 'Mudanza' });
  // The calendar is stored first: its id is awaited while the event's row is being put together.
  await store('calendar_events', {
    calendar_id: await store('calendars', { name: 'Casa' }),
    title: 'Dentista',
    start_time: '2019-05-06T12:00Z',
  });
  await store('recipes', { title: 'Lentejas', category: 'high_protein' });
  const exercises = [
    { exercise_id: 'manual_1', name: 'Escaleras', sets: 1, reps: 20, rest_seconds: 30 },
  ];
  // Stored under its English name but searched for as "Press de banca con barra", so the hit
  // depends on the translated name.
  const bench = {
    ...exercises[0],
    exercise_id: 'barbell-bench-press',
    name: 'Barbell Bench Press',
  };
  // Two fixed weekdays, so at least one of the exercises belongs to a day other than today.
  const p_days = [
    { day_of_week: 3, is_rest: false, exercises },
    { day_of_week: 4, is_rest: false, exercises: [bench] },
  ];
  await user.client.rpc('replace_weekly_routine', { p_days }).throwOnError();
  const semester_id = await store('academic_semesters', { name: 'Primero' });
  const subject_id = await store('academic_subjects', { semester_id, name: 'Álgebra' });
  const link = { type: 'link', url: 'https://example.org' };
  await store('academic_resources', { ...link, subject_id, title: 'Apuntes' });
  await store('selfcare_habits', { title: 'Meditar' });
}

/** With what stands under the title, where that is the word for a stored code. */
const HITS = [
  ['Taxi', '/finance'],
  ['Mudanza', '/projects', 'Estado: Activo'],
  ['Dentista', '/calendar'],
  ['Lentejas', '/recipes', 'Alta Proteína'],
  ['Escaleras', '/fitness'],
  ['Press de banca con barra', '/fitness'],
  ['Álgebra', '/academic'],
  ['Apuntes', '/academic'],
] as const;

test('every kind of search hit opens its row, also one that another device has just added', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, PAST_FIRST_RUNS);
  await openAs(ana, '/dashboard');
  // This device reads every module while it is still empty.
  for (const [name, path] of [
    ['Finanzas', '/finance'],
    ['Proyectos', '/projects'],
    ['Calendario', '/calendar'],
    ['Recetas', '/recipes'],
    ['Fitness', '/fitness'],
    ['Académico', '/academic'],
    ['Autocuidado', '/selfcare'],
  ] as const) {
    await press(page, 'Buscar (Ctrl K)');
    // The pattern asks for a space and one more character after the name, so a button named only
    // "Finanzas" doesn't match.
    await press(page.getByRole('dialog'), new RegExp(`^${name} .`));
    await expect(page).toHaveURL(path);
  }
  // The last module must have shown its empty state before the rows are written; otherwise its
  // first read might already contain them.
  await expect(page.getByText('No tienes hábitos activos aún')).toBeVisible();
  await fillEveryModule(ana);

  for (const [title, path, word = ''] of HITS) {
    await test.step(title, async () => {
      // The locator covers all hits, and both the check and the click below insist on a single
      // match, so each title must find exactly one.
      const hit = await search(page, title);
      await expect(hit).toContainText(word);
      await hit.click();
      await expect(page).toHaveURL(path);
      // The search dialog also contains the title. Unless it is gone first, the next check could
      // pass on the search itself rather than on the opened sheet.
      await expect(page.getByRole('dialog', { name: 'Buscar' })).toBeHidden();
      await expect(page.getByRole('dialog')).toContainText(title);
      // Going back must close the sheet, which leaves no dialog in the way of the next search.
      await page.goBack();
      await expect(page.getByRole('dialog')).toHaveCount(0);
    });
  }
  // A habit has no sheet: it stands on the page.
  await (await search(page, 'Meditar')).click();
  await expect(page.getByRole('main').getByText('Meditar')).toBeVisible();
});

test('every quick action of the dashboard opens its form', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana, PAST_FIRST_RUNS);
  await fillEveryModule(ana);
  for (const [name, field] of [
    ['Nuevo gasto', 'Cantidad'],
    ['Nuevo evento', 'Título del Evento'],
    ['Nueva receta', 'Título'],
  ] as const) {
    // Loading the dashboard anew drops the form of the round before.
    await openAs(ana, '/dashboard');
    await page.getByRole('link', { name }).click();
    await expect(page.getByRole('dialog').getByLabel(field).first()).toBeVisible();
  }
});
