/*
 * Checks where the keyboard focus lands after a control has done its work. One account is filled
 * with just enough rows for each journey; then every journey opens its path, presses its controls
 * with Enter and compares the name of the focused element with the expected one. A second test
 * covers Tab and Shift+Tab after a click on plain text in a dialog.
 */
import { expect, type TestUser, test } from './fixtures.ts';
import { button } from './locators.ts';
import { PAST_FIRST_RUNS, settle, storeRow } from './service.ts';

test.slow();

async function fillLists(user: TestUser) {
  // Two exercises, so that removing one leaves a list whose heading reads "Ejercicios (1)".
  const exercises = ['Remo', 'Zancadas'].map((name, at) => ({
    exercise_id: `manual_${at}`,
    name,
    sets: 2,
    reps: 20,
    rest_seconds: 30,
  }));
  // All seven days get the same exercises, so the journeys find them on whatever weekday the test
  // runs.
  const p_days = [0, 1, 2, 3, 4, 5, 6].map((day_of_week) => ({
    day_of_week,
    is_rest: false,
    exercises,
  }));
  await user.client.rpc('replace_weekly_routine', { p_days }).throwOnError();
  const recipe_id = await storeRow(user, 'recipes', { title: 'Arepas' });
  const ingredients = ['Harina', 'Agua'].map((name, position) => ({ recipe_id, name, position }));
  await user.client.from('recipe_ingredients').insert(ingredients).throwOnError();
  const semester_id = await storeRow(user, 'academic_semesters', { name: 'Primero' });
  await storeRow(user, 'academic_subjects', { name: 'Cálculo', semester_id });
  const project_id = await storeRow(user, 'dev_projects', { title: 'Tesis' });
  await storeRow(user, 'dev_project_tasks', { project_id, title: 'Citas' });
}

/**
 * A string in presses must equal the whole accessible name, while a string in focused needs only
 * to occur in the name found. Paths may repeat, as each entry opens its page anew.
 */
const JOURNEYS: [path: string, presses: (string | RegExp)[], focused: string | RegExp][] = [
  [
    '/academic',
    ['Calificaciones', /Cálculo/, 'Crear 5 cortes predeterminados (20% c/u)'],
    /^Notas registradas/i,
  ],
  ['/fitness', ['Editar', 'Subir'], 'Subir'],
  ['/fitness', ['Editar', 'Series: menos'], 'Series: menos'],
  ['/fitness', ['Editar', 'Eliminar'], 'Ejercicios (1)'],
  [
    '/recipes',
    [/^Arepas/, 'Opciones', 'Editar Receta', 'Siguiente', 'Quitar ingrediente 1'],
    'Agregar Ingrediente',
  ],
  ['/projects', [/^Tesis/, 'Editar Proyecto', 'Eliminar tarea: Citas'], 'Tareas Iniciales (0)'],
  ['/projects', [/^Tesis/, 'Eliminar Proyecto', 'Eliminar', 'Deshacer'], /Tesis/],
  ['/settings', ['Centro Académico'], /^Ajustes académicos/],
];

test('the focus stays nearby when a press disables or removes its button, or leaves its page', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana, PAST_FIRST_RUNS);
  await fillLists(ana);
  const focused = () =>
    page.evaluate(async () => {
      // The browser drops the focus of a disabled button with the next frame.
      await new Promise((next) => requestAnimationFrame(() => requestAnimationFrame(next)));
      const { activeElement } = document;
      // Focus that has been lost falls back to the body, whose text would contain nearly any
      // expected word. Naming that case "nothing" keeps it from matching.
      return activeElement === document.body
        ? 'nothing'
        : activeElement?.ariaLabel || activeElement?.textContent;
    });

  for (const [path, presses, expected] of JOURNEYS) {
    await openAs(ana, path);
    for (const name of presses) {
      const item = page.getByRole('menuitem', { name, exact: true });
      const tab = page.getByRole('tab', { name, exact: true });
      // The control may be a button, a menu item or a tab. The last match is taken because an open
      // sheet comes later in the document than the page beneath it. Unlike a click, press focuses
      // the element first, as a keyboard user would have done.
      await button(page, name).or(item).or(tab).last().press('Enter');
    }
    await expect.poll(focused, presses.join(', ')).toMatch(expected);
  }
});

test('in a dialog, Tab goes on from a text that was pressed', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana, PAST_FIRST_RUNS);
  await openAs(ana, '/finance');
  await button(page, 'Añadir Nueva Cuenta').click();
  for (const [key, next] of [
    ['Tab', 'Neutro'],
    ['Shift+Tab', 'Nombre de la meta (opcional)'],
  ] as const) {
    // The text is clicked again in each round, so both keys start from the same spot and not from
    // the field that the round before had reached.
    await page.getByText('Color de la Tarjeta').click();
    await page.keyboard.press(key);
    await expect(page.getByLabel(next)).toBeFocused();
  }
});
