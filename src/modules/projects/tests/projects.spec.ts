/*
 * Walks the projects screens in a real browser and checks both what the page shows and what the
 * database holds. Each test makes its own user and settles it before the first screen opens; where
 * rows are needed from the start, addProject writes them directly. Steps then go through roles,
 * labels and placeholders, as a person would. Stored rows are mostly polled, because the page may
 * show a change before the table has it.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { press } from '@tests/locators';
import { settle, storedRows } from '@tests/service';

// Each journey walks through many screens.
test.slow();

/**
 * Rows are asked for by title, so the expected lists below stand in alphabetical order and not in
 * the order of the board.
 */
const storedTasks = (user: TestUser, columns: string) =>
  storedRows(user, 'dev_project_tasks', columns, 'title');

/**
 * Seeds through the user's own client, without touching a screen. Call it before opening the page,
 * which then loads the rows like any others. A refused insert throws here, so a test can't go on
 * with half its data.
 */
async function addProject({ client, id }: TestUser, project: object, tasks: string[] = []) {
  const { data } = await client
    .from('dev_projects')
    .insert({ user_id: id, ...project })
    .select('id')
    .single()
    .throwOnError();
  // Positions count from 0 in the order given: ['Borrador', 'Citas'] becomes 0 and 1.
  const rows = tasks.map((title, position) => ({
    user_id: id,
    project_id: data.id,
    title,
    position,
  }));
  if (rows.length > 0) await client.from('dev_project_tasks').insert(rows).throwOnError();
}

/**
 * The match is exact because Playwright otherwise accepts any part of a placeholder in either
 * case, and 'Subtarea...' would also find 'Añadir subtarea...'. Filling focuses the field, so the
 * Enter that follows lands in it.
 */
async function type(page: Page, placeholder: string, text: string) {
  await page.getByPlaceholder(placeholder, { exact: true }).fill(text);
  await page.keyboard.press('Enter');
}

test('a project is made, edited, found, deleted and brought back', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await settle(ana);
  await openAs(ana, '/projects');
  await expect(page.getByText('Aún no tienes proyectos.')).toBeVisible();
  await page.getByRole('navigation').getByRole('button').click();
  await press(page, 'Crear Proyecto');
  // A locator is looked up again at each use, so this one serves the form now and the details
  // dialog later.
  const sheet = page.getByRole('dialog');
  await expect(sheet.getByRole('alert')).toHaveText('Por favor escribe el nombre del proyecto');
  await page.getByLabel('Nombre del Proyecto').fill('Tesis');
  await press(page, 'Nueva');
  await type(page, 'Nombre de categoría...', 'Máster');
  await expect(page.getByRole('radio', { name: 'Máster' })).toBeChecked();
  await press(page, 'Agregar descripción o tareas iniciales...');
  await type(page, 'Subtarea...', 'Borrador');
  // This text is left in the field without Enter. Saving has to take it along, which is why the
  // new card counts two tasks and not one.
  await page.getByPlaceholder('Subtarea...').fill('Citas');
  await expectAccessible(page);
  // Two quick clicks must make one project. A second card would break the next check, since a
  // locator for a single element fails when it finds two.
  await page.getByRole('button', { name: 'Crear Proyecto' }).dblclick();

  const card = page.getByRole('article');
  await expect(card).toContainText(/Máster.*0\/2 tareas/);
  await press(page, 'Planificar');
  await press(page, 'Delegar');
  await press(page, 'Subtareas (2)');
  await type(page, 'Añadir subtarea...', 'Defensa');
  await page.getByRole('checkbox', { name: 'Citas' }).click();
  // Borrador and Citas came with the form and Defensa from the card; only Citas is ticked, hence 1
  // of 3.
  await expect(card).toContainText('1/3 tareas');
  await expectAccessible(page);

  await press(page, '1 proyecto');
  await page.getByPlaceholder('Buscar proyecto').fill('nada');
  await expect(page.getByText('No se encontraron proyectos')).toBeVisible();
  // Capitals must still find 'Tesis', and the edit below relies on that card being back.
  await page.getByPlaceholder('Buscar proyecto').fill('TESIS');
  await press(page, 'Editar Proyecto');
  await page.getByLabel('Nombre del Proyecto').fill('Tesis final');
  // With Borrador gone, one ticked task out of two remains, which the details show as 1/2 (50%).
  await press(page, 'Eliminar tarea: Borrador');
  await press(page, 'Guardar Cambios');
  await expect(page.getByText('Proyecto actualizado')).toBeVisible();

  await press(page, 'Ver detalles completos →');
  await expect(sheet).toContainText('1/2 (50%)');
  await press(page, 'Eliminar Proyecto');
  await press(page, 'Eliminar');
  await expect(card).toHaveCount(0);
  await press(page, 'Deshacer');
  await expect(card).toContainText(/1\/2 tareas.*Tesis final/);
  // Undo has to restore the tick and the priority too. Both tasks carry the priority picked with
  // 'Delegar', including Defensa, which was added after that choice.
  await expect
    .poll(() => storedTasks(ana, 'title, completed, priority'))
    .toEqual([
      { title: 'Citas', completed: true, priority: 'urgent_not_important' },
      { title: 'Defensa', completed: false, priority: 'urgent_not_important' },
    ]);
});

test('quick ticks, a stale second device and offline edits leave every task once', async ({
  page,
  context,
  newUser,
  openAs,
  secondDevice,
}) => {
  const ana = await newUser();
  await settle(ana);
  const titles = [...'abcdefghij'];
  await addProject(ana, { title: 'Tesis' }, titles);
  await openAs(ana, '/projects');
  // The second device opens its form before anything is ticked, so its later save starts from ten
  // unticked tasks, a to j.
  const { page: other } = await secondDevice(ana, '/projects');
  await press(other, 'Ver detalles completos →');
  await press(other, 'Editar Proyecto');
  await type(other, 'Subtarea...', 'k');
  await press(other, 'Eliminar tarea: a');

  await press(page, 'Ver detalles completos →');
  await expect(page.getByRole('checkbox')).toHaveCount(10);
  // Clicking inside the page fires all ten in one go. Separate Playwright clicks would leave time
  // between them, and writes that overtake each other would go unnoticed.
  await page.getByRole('checkbox').evaluateAll((boxes: HTMLElement[]) => {
    for (const box of boxes) box.click();
  });
  const ticked = titles.map((title) => ({ title, completed: true }));
  await expect.poll(() => storedTasks(ana, 'title, completed')).toEqual(ticked);

  // The connection is cut only once a service worker controls the page, so the offline steps don't
  // run before it has taken over.
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await context.setOffline(true);
  await type(page, 'Escribir nueva subtarea...', 'l');
  await page.getByRole('checkbox', { name: 'l', exact: true }).click();
  // The new task l and its tick are two separate changes, both waiting.
  await expect(page.getByText('Sin conexión · 2 cambios pendientes')).toBeVisible();
  // This save knows nothing of the ticks or of l. It may only do what its user did: remove a and
  // add k.
  await press(other, 'Guardar Cambios');
  await expect(other.getByText('Proyecto actualizado')).toBeVisible();
  await context.setOffline(false);

  // Nine ticked tasks, b to j, stay from the first ten; k arrives unticked and l ticked. That
  // makes 11 tasks with 10 done, the 10/11 shown in the dialog.
  await expect
    .poll(() => storedTasks(ana, 'title, completed'))
    .toEqual([
      ...ticked.slice(1),
      { title: 'k', completed: false },
      { title: 'l', completed: true },
    ]);
  await expect(page.getByRole('dialog')).toContainText('10/11');
  // The next row moves under the second half of the press.
  await page.getByRole('button', { name: 'Eliminar tarea' }).first().dblclick();
  // One ticked task goes, so both numbers drop by one. Had the second click hit the row that moved
  // up, the dialog would show 8/9.
  await expect(page.getByRole('dialog')).toContainText('9/10');
  await expect.poll(() => storedTasks(ana, 'title')).toHaveLength(10);
});

test('cards move by dragging and by pickers, and stay there', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana, { projects_default_view: 'kanban' });
  await addProject(ana, { title: 'Huerto' });
  await addProject(ana, { title: 'Tesis' }, ['Borrador']);
  // The wide screen comes first because dragging needs the source and the target columns in view
  // together.
  await page.setViewportSize({ width: 1280, height: 900 });
  await openAs(ana, '/projects');
  const place = (name: string) => page.getByRole('region', { name });
  const card = (text: string) => page.getByRole('listitem').filter({ hasText: text });
  // Takes hold of a card 8 pixels in from its top left corner, instead of at the centre, which is
  // Playwright's default.
  const grip = { sourcePosition: { x: 8, y: 8 } };
  await card('Borrador').dragTo(place('Revisión'), grip);
  await card('Huerto').dragTo(place('Backlog'), grip);
  // Only the dragged project changes status. Moving the task Borrador leaves its project Tesis at
  // Active.
  await expect
    .poll(() => storedRows(ana, 'dev_projects', 'status'))
    .toEqual([{ status: 'Backlog' }, { status: 'Active' }]);
  // A reload drops what the page held in memory, so the places seen afterwards come from what was
  // saved.
  await page.reload();
  await expect(place('Revisión')).toContainText('Borrador');
  await expect(place('Backlog')).toContainText('Huerto');
  await expectAccessible(page);

  // At phone width the phases become tabs with one shown at a time. Moving its only card to 'En
  // Progreso' therefore leaves the 'Revisión' tab empty.
  await page.setViewportSize({ width: 390, height: 800 });
  await page.getByRole('tab', { name: 'Revisión' }).click();
  await press(page, 'Fase');
  await press(page, 'En Progreso');
  await expect(page.getByText('Sin elementos')).toBeVisible();

  await press(page, 'Ajustes de Proyectos');
  await page.getByRole('radio', { name: 'Matriz Eisenhower' }).check();
  await press(page, 'Atrás');
  await card('Borrador').getByRole('button', { name: 'Prioridad' }).click();
  await press(page, 'Eliminar / Reducir');
  await expect(place('Eliminar / Reducir')).toContainText('Borrador');
  await page.setViewportSize({ width: 1280, height: 900 });
  // The text of a project card runs its label and its count together, hence 'PROYECTO1 tarea'.
  // Dropping the project here also moves its task Borrador out of 'Eliminar / Reducir'.
  await card('PROYECTO1 tarea').dragTo(place('Hacer Primero'), grip);
  await place('Delegar').getByRole('button', { name: 'Agregar tarea' }).click();
  await type(page, 'Nueva tarea en Delegar / Agilizar...', 'Citas');
  await page.getByRole('checkbox', { name: 'Citas' }).click();
  // Borrador keeps the stage picked on the phone and takes the priority of its project. Citas
  // takes the priority of the quadrant it was typed into, and its tick sets the stage to done.
  await expect
    .poll(() => storedTasks(ana, 'stage, priority'))
    .toEqual([
      { stage: 'in_progress', priority: 'urgent_important' },
      { stage: 'done', priority: 'urgent_not_important' },
    ]);
  await page.reload();
  await expect(place('Hacer Primero')).toContainText('Borrador');
  await expect(place('Delegar')).toContainText('Completadas (1)');
  await expectAccessible(page);
});

test('the keyboard keeps its place when a card moves', async ({ page, newUser, openAs }) => {
  const ana = await newUser();
  await settle(ana, { projects_default_view: 'kanban' });
  await addProject(ana, { title: 'Tesis' }, ['Borrador', 'Citas']);
  await openAs(ana, '/projects');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Finds the picker by the task's text and not by its column, so the same call still works after
  // the card has moved.
  const picker = (task: string) =>
    page.getByRole('listitem').filter({ hasText: task }).getByRole('button', { name: 'Fase' });

  // On a phone the card leaves the screen, and its neighbour takes over.
  await picker('Borrador').press('Enter');
  await button('Revisión').press('Enter');
  await expect(picker('Citas')).toBeFocused();

  await page.setViewportSize({ width: 1280, height: 900 });
  await expect(page.getByRole('region', { name: 'Revisión' })).toContainText('Borrador');
  // On the wide screen the card stays visible in its new column, so the focus has to follow it
  // there instead of passing to a neighbour.
  await picker('Borrador').press('Enter');
  await button('Backlog').press('Enter');
  await expect(page.getByRole('region', { name: 'Backlog' })).toContainText('Borrador');
  await expect(picker('Borrador')).toBeFocused();
});

test.describe(() => {
  // The zone is set for this group alone. Bogotá is five hours behind UTC, so late evening there
  // is already the next day in UTC.
  test.use({ timezoneId: 'America/Bogota' });

  test('the timer goes by the clock, and the due check by the local day', async ({
    page,
    newUser,
    openAs,
  }) => {
    const ana = await newUser();
    await settle(ana);
    await addProject(ana, { title: 'Huerto', due_date: '2020-03-11' });
    await addProject(ana, { title: 'Tesis', due_date: '2020-03-10' }, ['Borrador']);
    // 22:00 on the 10th here is 03:00 UTC on the 11th. A check by the UTC day would also report
    // Huerto, due on the 11th; by the local day only Tesis is due.
    let now = Date.parse('2020-03-10T22:00:00-05:00');
    await page.clock.setFixedTime(now);
    // Moves the clock without firing the timers in between, as a sleeping tab does.
    async function pass(seconds: number, shown: string) {
      now += seconds * 1000;
      // Date stands still at the new time while timers keep running, so the display catches up at
      // its next tick and the check below waits for it.
      await page.clock.setFixedTime(now);
      await expect(page.getByRole('timer')).toHaveText(shown);
    }
    await openAs(ana, '/settings/projects');
    await page.getByRole('radio', { name: '20 Minutos' }).check();
    await press(page, 'Revisar Entregas Pendientes Ahora');
    await expect(
      page.getByText('Tienes 1 proyecto con fecha límite hoy o atrasado: Tesis.', { exact: true }),
    ).toBeVisible();
    await expectAccessible(page);

    await page.goto('/projects');
    const focus = page
      .getByRole('article', { name: 'Tesis' })
      .getByRole('button', { name: 'Focus' });
    await focus.click();
    await press(page, 'Comenzar');
    await pass(20 * 60, '00:00');
    await expect(page.getByText('¡Sesión de enfoque completada!')).toBeVisible();
    // Starting at 00:00 only repeats the chime; a second whole period counts.
    await press(page, 'Comenzar');
    await press(page, 'Reiniciar');
    await press(page, 'Comenzar');
    await pass(20 * 60, '00:00');
    // Two whole periods of 20 minutes give 40. The start at 00:00 in between adds nothing.
    await expect.poll(() => storedTasks(ana, 'spent_minutes')).toEqual([{ spent_minutes: 40 }]);
    await page.keyboard.press('Escape');

    await focus.click();
    await press(page, 'Comenzar');
    await pass(60, '19:00');
    // Switching to the break ends a focus period after one minute, and that minute must not be
    // lost.
    await press(page, 'Descanso (5m)');
    await press(page, 'Comenzar');
    await pass(300, '00:00');
    await expect(page.getByText('¡Descanso terminado!')).toBeVisible();
    await press(page, 'Enfoque (20m)');
    await press(page, 'Comenzar');
    await pass(30, '19:30');
    await page.keyboard.press('Escape');
    // The 60 and 30 seconds of focus raise the total from 40 to 42, so the half minute counts as a
    // whole one. The five minutes of break add nothing.
    await expect.poll(() => storedTasks(ana, 'spent_minutes')).toEqual([{ spent_minutes: 42 }]);

    await press(page, 'Ajustes de Proyectos');
    await page.getByRole('button', { name: 'Eliminar Todos los Proyectos' }).click();
    // The word is accepted with a capital letter and with spaces around it.
    await type(page, 'confirmar', ' Confirmar ');
    await expect(page.getByText('Todos los proyectos fueron eliminados')).toBeVisible();
    // Read once, without polling: the notice may appear only after the rows are gone.
    expect(await storedRows(ana, 'dev_projects', 'id')).toEqual([]);
  });
});
