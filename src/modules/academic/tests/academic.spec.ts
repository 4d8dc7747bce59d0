/*
 * Drives the academic page in a browser as a student would, and checks the outcome both on the
 * page and in the stored rows. Each test makes its own users, so no test needs what another has
 * left behind. The helpers find things by role and by the Spanish texts, so a change of wording
 * breaks them. Besides the usual paths, the tests refuse requests, lose answers, cut the
 * connection and change rows from outside the page.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { settle, storedRows } from '@tests/service';

// Two minutes for each test, as one goes through many screens.
test.describe.configure({ timeout: 120_000 });

/**
 * Sheets can lie on top of each other; the last in the document is taken as the one in front.
 */
const sheet = (page: Page) => page.getByRole('dialog').last();
/**
 * Matches the whole name, so Guardar does not hit Guardar Semestre. Of several buttons with the
 * name it takes the last in the document.
 */
const press = (scope: Pick<Page, 'getByRole'>, name: string) =>
  scope.getByRole('button', { name, exact: true }).last().click();
/**
 * Matches the start of the name, which tells the card Ensayo from Examen: Ensayo. The name is used
 * as a pattern, so signs such as brackets or a question mark in it would not be taken literally.
 */
const card = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) }).first();
const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/**
 * Relies on the navigation having one button, since a click on a locator that matches several
 * fails.
 */
const addButton = (page: Page) => page.getByRole('navigation').getByRole('button').click();
/**
 * Waits until no dialog is left, so the next step does not press something behind a sheet that is
 * still closing.
 */
const closed = (page: Page) => expect(page.getByRole('dialog')).toHaveCount(0);

/**
 * Writes with the user's own client, so the row is stored under that user's rights and not those
 * of an administrator. An error is thrown at once, or the test would go on without the row and
 * fail somewhere else.
 */
async function insert({ client, id }: TestUser, table: string, row: object) {
  const { data } = await client
    .from(`academic_${table}`)
    .insert({ user_id: id, ...row })
    .select('id')
    .single()
    .throwOnError();
  return String(data.id);
}

/** A student past the first run, with one semester and one subject. */
async function enrol(user: TestUser) {
  // Has to be done before the page is opened, or the first run would be shown in place of the
  // tabs.
  await settle(user, { academic_onboarding: true });
  const semester_id = await insert(user, 'semesters', { name: 'Primero' });
  return insert(user, 'subjects', { semester_id, name: 'Álgebra', color: 'bg-teal-500' });
}

// Covers the life of a semester: the first run with a refused save, a second semester with a
// subject, archiving and restoring, a change made elsewhere, and the final deletion.
test('from the first run to a second semester that is archived, restored and deleted', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  // No preferences are given, unlike in enrol, so the page starts with the first run.
  await settle(ana);
  await openAs(ana, '/academic');
  for (const next of ['Siguiente', 'Siguiente', 'Continuar']) await press(page, next);
  await page.getByLabel('Nombre', { exact: true }).fill('Primer');
  await page.getByLabel('Nombre de la asignatura').fill('Álgebra');
  const finish = page.getByRole('button', { name: 'Comenzar a Estudiar' });
  // Both names are filled in at this point, but finishing also waits for a class block.
  await expect(finish).toBeDisabled();
  await press(page, 'Añadir bloque');

  const subjects = '**/rest/v1/academic_subjects*';
  // Refuses the requests for subjects alone, so the one for the semester can still get through and
  // the next try meets a semester that may be stored already.
  await page.route(subjects, (route) =>
    route.fulfill({ status: 403, json: { code: '42501', message: 'Refused' } }),
  );
  await finish.click();
  await expect(page.getByText('No se pudo guardar. Intenta de nuevo.')).toBeVisible();
  await page.unroute(subjects);
  // Changes the name between the two tries. The stored rows must then hold one semester with the
  // new name, which rules out both a second row and a kept old name.
  await page.getByLabel('Nombre', { exact: true }).fill('Primero');
  // The second click arrives while the first may still be saving, and must not store anything
  // twice.
  await finish.dblclick();
  // The credits were never typed, so this is the number offered by the form.
  await expect(card(page, 'Álgebra')).toContainText('3 Créditos');
  expect(await storedRows(ana, 'academic_semesters', 'name')).toEqual([{ name: 'Primero' }]);
  await expectAccessible(page);

  await press(page, 'Añadir Semestre');
  await sheet(page).getByLabel('Nombre').fill('Segundo');
  // The 4th to the 17th is 14 days, so each day of the week occurs exactly twice. The count of
  // class sessions further down rests on this.
  await sheet(page).getByLabel('Inicio').fill('2097-03-04');
  await sheet(page).getByLabel('Fin').fill('2097-03-17');
  await press(page, 'Guardar Semestre');
  await closed(page);
  await addButton(page);
  await page.getByLabel('Nombre de la asignatura').fill('Física');
  // Nothing in the schedule fields has been touched, so this lists the suggested slot as it
  // stands.
  await press(page, 'Añadir bloque');
  // Typing a place lists a second slot, on the next suggested day. The spaces around it must be
  // gone from the stored rows.
  await page.getByLabel('Lugar / Aula').fill(' B2 ');
  // Ends the second slot without saving the form; the following steps still work in the same
  // sheet.
  await page.getByLabel('Lugar / Aula').press('Enter');
  // Gives the place to the first slot too, which was added without one.
  await press(page, 'Aplicar este lugar a todos los días');
  await page.getByRole('radio', { name: '15 min antes' }).check();
  // One cut of 30 and four of 20 make 110, which the alert must name.
  await page.getByLabel('Porcentaje 1').fill('30');
  await expect(sheet(page).getByRole('alert')).toContainText('(110%)');
  // Brings the total down to 90, which may be saved although it is below 100.
  await press(page, 'Quitar Corte 5');
  await expectAccessible(page);
  await press(page, 'Guardar Asignatura');
  await closed(page);
  // Two class days in each of two weeks make four sessions, all with the trimmed place and the
  // reminder.
  expect(
    await storedRows(ana, 'academic_class_sessions', 'location, notification_minutes'),
  ).toEqual(Array(4).fill({ location: 'B2', notification_minutes: 15 }));
  expect(await storedRows(ana, 'academic_grades', 'weight')).toEqual(
    [30, 20, 20, 20].map((weight) => ({ weight })),
  );
  await card(page, 'Física').click();
  // The second slot took the next day and kept the suggested hours.
  await expect(sheet(page)).toContainText('Martes • 08:00 - 10:00');
  // Going back closes the sheet and stays on the page, where the next steps continue.
  await page.goBack();

  // Archives the second semester and checks that the page falls back to the first. It leaves the
  // list of archived semesters open, and both callers go on from there.
  const archive = async () => {
    await press(page, 'Archivar Segundo');
    await expect(sheet(page)).toContainText('se eliminarán automáticamente después de 30 días');
    await press(sheet(page), 'Archivar');
    await expect(card(page, 'Álgebra')).toBeVisible();
    await press(page, 'Archivados');
    await expect(sheet(page)).toContainText('Se eliminará en 30 días');
  };
  await archive();
  await press(page, 'Restaurar');
  // Closes the list of archived semesters, so that the next button is pressed on the page itself.
  await press(page, 'Cerrar');

  // The older one comes back beside the one that is open, which nobody has chosen since the page was loaded.
  await press(page, 'Archivar Primero');
  await press(sheet(page), 'Archivar');
  await closed(page);
  await page.reload();
  await press(page, 'Archivados');
  await press(page, 'Restaurar');
  // The list has to be empty before it is closed, which shows that the restoring is done.
  await expect(page.getByText('No hay semestres archivados.')).toBeVisible();
  await press(page, 'Cerrar');
  await expect(card(page, 'Física')).toBeVisible();

  // Changes the row past the page, as another device would. The page must follow without being
  // loaded again.
  const archiveElsewhere = (is_archived: boolean) =>
    ana.client
      .from('academic_semesters')
      .update({ is_archived })
      .eq('name', 'Segundo')
      .throwOnError();
  await archiveElsewhere(true);
  await expect(card(page, 'Álgebra')).toBeVisible();
  // Brings the semester back, since archive presses its button on the page.
  await archiveElsewhere(false);
  await archive();
  await press(page, 'Eliminar permanentemente');
  await press(page, 'Eliminar');
  await expect(page.getByText('No hay semestres archivados.')).toBeVisible();
  // Deleting the semester for good takes its subject along, and the subject of the other semester
  // stays.
  expect(await storedRows(ana, 'academic_subjects', 'name')).toEqual([{ name: 'Álgebra' }]);
});

// Follows two grades through a change of scale, a backup and a restore, and a save that is refused
// halfway. The GPA has to stay the same wherever just the scale changes.
test('grades mean the same after a change of scale, and leave in a backup', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  const subjectId = await enrol(ana);
  await openAs(ana, '/academic');
  await tab(page, 'Calificaciones');
  await card(page, 'Álgebra').click();
  await expect(sheet(page)).toContainText('Sin evaluar');
  await press(page, 'Añadir calificación');
  await page.getByLabel('Evaluación').fill('Parcial');
  await page.getByLabel('Porcentaje (%)').fill('40');
  // Just above the top of the scale, and written with a comma: the message shows that it was read
  // as a number and refused for its size.
  await page.getByLabel('Nota (0.0 - 5.0)').fill('5,1');
  await press(page, 'Guardar');
  await expect(page.getByText('La nota debe estar entre 0.0 y 5')).toBeVisible();
  await page.getByLabel('Nota (0.0 - 5.0)').fill('4,0');
  // A second press must not store the grade twice. The backup checked later holds exactly two
  // grades, this one and the next.
  await page.getByRole('button', { name: 'Guardar' }).dblclick();
  await expect(page.getByText('Evaluado: 40%')).toBeVisible();

  await press(page, 'Editar');
  await page.getByLabel('Evaluación', { exact: true }).fill('Talleres');
  // Adds two items of 10% each with the grades 2 and 4, which give one grade of 3 worth 20%. The
  // labels count from 1 and the entries from 0.
  for (const [at, grade] of ['2', '4'].entries()) {
    await press(page, 'Añadir item');
    await page.getByLabel(`Evaluación ${at + 1}`).fill('Taller');
    await page.getByLabel(`Porcentaje ${at + 1}`).fill('10');
    await page.getByLabel(`Nota ${at + 1}`).fill(grade);
  }
  // The second character is the letter o, so this is no number and saving has to be blocked.
  await page.getByLabel('Porcentaje 2').fill('1o');
  await expect(page.getByRole('button', { name: 'Guardar Calificación' })).toBeDisabled();
  await page.getByLabel('Porcentaje 2').fill('10');
  await press(page, 'Guardar Calificación');
  // (4.0 × 40 + 3.0 × 20) / 60 is 3.67, shown as 3.7. The 40% not yet graded does not pull the
  // average down.
  await expect(card(page, 'Álgebra')).toContainText('3.7');
  await card(page, 'Álgebra').click();
  // The same average on a scale of four: 3.67 / 5 × 4 is 2.93. It uses the unrounded average, as
  // 3.7 would give 2.96.
  await expect(sheet(page)).toContainText('GPA 2.93');
  await expectAccessible(page);
  await press(page, 'Simular Nota Necesaria');
  // A pass needs 3.0 × 100 = 300 points and 220 are earned, so 80 are left for 40%, or 2.00 on
  // average.
  await expect(sheet(page)).toContainText(
    'Debes promediar 2.00 en el 40% restante para sacar 3.0.',
  );

  await page.goto('/settings/academic');
  // Grades are multiplied by 20 in this change: 4.0 becomes 80, 3.0 becomes 60, and the items 2
  // and 4 become 40 and 80.
  await page.getByLabel('Escala de Calificaciones').selectOption({ label: '0 - 100' });
  await press(page, 'Convertir notas');
  await expect(page.getByText('Calificaciones convertidas')).toBeVisible();
  await press(page, 'Exportar');
  // The wait starts before the click, or a quick download could be missed.
  const download = page.waitForEvent('download');
  await card(page, 'Descargar archivo JSON').click();
  const backup = await (await download).path();
  // Lists of different length do not match, so this also proves that there are two grades and that
  // the second has two items.
  expect(JSON.parse(readFileSync(backup, 'utf8')).grades).toMatchObject([
    { average: 80 },
    { average: 60, items: [{ score: 40 }, { score: 80 }] },
  ]);
  await press(page, 'Importar / Restaurar Respaldo');
  await expect(sheet(page)).toContainText('no se restauran');
  await sheet(page).locator('[type=file]').setInputFiles(backup);
  await press(page, 'Restaurar');
  // One semester is the original and one comes from the restore; neither has dates.
  await expect(page.getByText('Sin fecha - Sin fecha')).toHaveCount(2);

  // Opens the subject through its address, which needs a fresh load of the page.
  await page.goto(`/academic?openSubjectId=${subjectId}`);
  // The pass mark has moved with the scale, from 3.0 of 5 to 60 of 100.
  await expect(sheet(page)).toContainText('(mínimo 60.0)');
  // The earlier 2.00 times 20: 6000 points are needed, 80 × 40 + 60 × 20 = 4400 are earned, and
  // 1600 are left for 40%.
  await expect(sheet(page)).toContainText('Necesitas obtener 40.0 en el 40% restante.');
  // The parameter is taken out of the address once it has been used, so a reload does not open the
  // sheet again.
  await expect(page).toHaveURL(/academic$/);
  await press(page, 'Cerrar');
  // The restore added a second semester of this name, without grades.
  await expect(page.getByRole('button', { name: /^Primero/, pressed: true })).toContainText(
    'GPA 2.93',
  );

  await tab(page, 'Calificaciones');
  await card(page, 'Álgebra').click();
  await press(page, 'Modo Edición');
  // One grade is removed and another added before a single save, so that save has to both delete
  // and insert.
  await press(page, 'Quitar Talleres');
  await press(page, 'Añadir calificación');
  await page.getByLabel('Evaluación 2').fill('Final');
  await page.getByLabel('Porcentaje 2').fill('50');
  await page.getByLabel('Nota 2').fill('90');
  // Refuses just the inserts; reading and deleting go on to the real service.
  await page.route('**/rest/v1/academic_grades*', (route) =>
    route.request().method() === 'POST'
      ? route.fulfill({ status: 403, json: { code: '42501', message: 'Refused' } })
      : route.fallback(),
  );
  await press(page, 'Guardar');
  await expect(page.getByText('No se pudo guardar.')).toBeVisible();
  // Still both old grades. The removed one must not be gone from the store while the one that
  // replaces it could not be saved.
  expect(await storedRows(ana, 'academic_grades', 'title')).toHaveLength(2);
  await page.unroute('**/rest/v1/academic_grades*');
  await press(page, 'Guardar');
  // (80 × 40 + 90 × 50) / 90 is 85.56, and 85.56 / 100 × 4 is 3.42.
  await expect(sheet(page)).toContainText('GPA 3.42');
  await press(page, 'Eliminar');
  await expect(sheet(page)).toContainText('Eliminar Calificaciones');
  await press(page, 'Eliminar');
  await closed(page);
  expect(await storedRows(ana, 'academic_grades', 'id')).toEqual([]);
});

// Checks that a repeated request adds no second row, that an edit leaves other columns alone, and
// that the GPA of a semester that is not open is kept up to date.
test('edits and retries change only what was meant, and every semester’s GPA stays current', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  const subject_id = await enrol(ana);
  await insert(ana, 'semesters', { name: 'Segundo' });
  await insert(ana, 'grades', { subject_id, weight: 50, average: 4 });
  // Has a colour other than its subject's, so that an edit which resets the colour is noticed.
  const exam = { subject_id, title: 'Parcial', due_date: '2097-03-05', color: 'bg-error' };
  // The project is stored first, as its id is part of the address that is opened.
  await openAs(ana, `/academic?openProjectId=${await insert(ana, 'projects', exam)}`);

  const subtask = page.getByLabel('Añadir nueva subtarea...');
  // The page gets no answer, so it cannot know whether the subtask was stored. It must report a
  // failure and let the user try again.
  await connection.fail('lose-answer', { url: 'academic_project_subtasks', method: 'POST' });
  await subtask.fill('Repasar');
  await subtask.press('Enter');
  await expect(page.getByText('No se pudo guardar la subtarea.')).toBeVisible();
  connection.restore();
  // Set up before the key is pressed, so the answer to the second try cannot slip by.
  const retried = page.waitForResponse(/academic_project_subtasks\?/);
  await subtask.press('Enter');
  // The second try has to succeed, and yet one row must be the result, not two.
  expect((await retried).ok()).toBe(true);
  expect(await storedRows(ana, 'academic_project_subtasks', 'title')).toHaveLength(1);

  await press(page, 'Editar');
  await page.getByLabel('Título del Proyecto').fill('Final');
  await press(page, 'Guardar Proyecto');
  await closed(page);
  // Only the title was edited, so the project's own colour must still be there.
  expect(await storedRows(ana, 'academic_projects', 'title, color')).toEqual([
    { title: 'Final', color: 'bg-error' },
  ]);

  await card(page, 'Segundo').click();
  // One grade of 4 on a scale to 5 is 4 / 5 × 4 = 3.20. The other semester is the open one here.
  await expect(card(page, 'Primero')).toContainText('GPA 3.20');
  // As another device would.
  await insert(ana, 'grades', { subject_id, weight: 50, average: 5 });
  // Grades of 4 and 5 with equal weight average 4.5, which makes 3.60. It has to appear without a
  // reload.
  await expect(card(page, 'Primero')).toContainText('GPA 3.60');
});

// Takes one project through most of what can hang on it: members, an exam, a file, subtasks and an
// invitation that another user accepts. Then the file is found by searching, downloaded and
// deleted.
test('a group project with its exam, a file and subtasks; the file is found and deleted', async ({
  page,
  newUser,
  openAs,
  secondDevice,
  services,
}) => {
  const ana = await newUser();
  // Part of the user's id keeps the handle from clashing with one of another run.
  const handle = `ben_${ana.id.slice(0, 8)}`;
  const ben = await newUser({ username: handle, full_name: 'Ben Ortiz' });
  await settle(ben, { academic_onboarding: true });
  await enrol(ana);
  await openAs(ana, '/academic');
  await tab(page, 'Trabajos');
  await press(page, 'Nuevo Trabajo');
  await page.getByLabel('Título del Proyecto').fill('Ensayo');
  await press(sheet(page), 'Álgebra');
  await page.getByLabel('Fecha de Entrega').fill('2097-03-05');
  // One plain name and one handle that belongs to nobody. The plain name must be kept, and the
  // unknown handle must not stop the project from being saved.
  await page.getByRole('textbox', { name: 'Integrantes' }).fill('Camilo, @nobody_here');
  await page.getByRole('switch', { name: 'Asociar Examen' }).click();
  await page.getByLabel('Fecha del Examen Asociado').fill('2097-03-09');
  await page.getByRole('switch', { name: 'Adjuntar' }).click();
  await page.getByRole('radio', { name: 'Documento' }).check();
  // Four bytes are enough content here, and the accent in the name tries out names that are not
  // plain ASCII.
  const file = { name: 'guía.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') };
  await sheet(page).locator('[type=file]').setInputFiles(file);
  await page.getByLabel('Nombre del Recurso').fill('Guía final');
  await press(page, 'Guardar Proyecto');
  await expect(
    page.getByText(/invitar a @nobody_here\. No se encontró ningún usuario/),
  ).toBeVisible();
  // The exam gets a card of its own beside the project's.
  await expect(card(page, 'Examen: Ensayo')).toBeVisible();

  await card(page, 'Ensayo').click();
  await expect(sheet(page)).toContainText('Camilo');
  for (const title of ['Leer', 'Escribir']) {
    await page.getByLabel('Añadir nueva subtarea...').fill(title);
    await page.keyboard.press('Enter');
  }
  await page.getByRole('checkbox', { name: 'Escribir' }).click();
  // Asks repeatedly, since the click does not wait for the row to be written.
  await expect
    .poll(() => storedRows(ana, 'academic_project_subtasks', 'is_completed'))
    .toEqual([{ is_completed: false }, { is_completed: true }]);
  await expectAccessible(page);
  await press(page, 'Invitar por @');
  // One character short of the handle, so the user has to come from the suggestions.
  await page.getByLabel('Nombre de Usuario').fill(handle.slice(0, -1));
  await page.getByRole('button', { name: `@${handle}` }).click();
  await press(page, 'Enviar Invitación');
  await expect(page.getByText(`Invitación enviada a @${handle}`)).toBeVisible();
  await press(page, 'Completar');
  await press(page, 'Cerrar');
  await press(page, 'Completados (1)');
  // Completing the project leaves its subtasks as they were: one of two is done.
  await expect(card(page, 'Ensayo')).toContainText('1/2');

  // The second user works in a page of his own while the first one stays open.
  const { page: bens } = await secondDevice(ben, '/academic');
  await bens.getByRole('button', { name: 'Invitaciones Recibidas' }).click();
  await bens.getByRole('button', { name: 'Aceptar' }).click();
  await expect.poll(() => storedRows(ben, 'app_project_members', 'role', 'role')).toHaveLength(1);

  // The shortcut opens the search, in which the resource is found by name and opened through its
  // subject.
  await page.keyboard.press('Control+k');
  await sheet(page).locator('input').fill('Guía final');
  await sheet(page).getByText('Álgebra').click();
  await expect(sheet(page)).toContainText('1 recursos');
  const download = page.waitForEvent('download');
  await sheet(page)
    .getByRole('button', { name: /^Guía final/ })
    .click();
  // The file is offered under the name of the resource with the ending of the uploaded file, not
  // under its old name guía.pdf.
  expect((await download).suggestedFilename()).toBe('Guía final.pdf');
  await press(page, 'Eliminar recurso');
  await press(page, 'Eliminar');
  await expect(page.getByText('No hay recursos añadidos aún.')).toBeVisible();
  // Looks with the platform's rights, so files that the user may not see would show up too. The
  // files of a user lie under the user's id, and deleting the resource must have removed the
  // stored file and not just its row.
  const files = await services.database.asPlatform((sql) =>
    sql('select from storage.objects where name like $1', [`${ana.id}/%`]),
  );
  expect(files).toEqual([]);
});

// Separates what may wait for the connection, such as a project's status or a link, from subtasks,
// which are refused while offline. It also checks the filter by subject across a change of
// semester.
test('offline, links and statuses wait for the connection, and subtasks say that they need it', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  await enrol(ana);
  const semester_id = await insert(ana, 'semesters', { name: 'Segundo' });
  const subject_id = await insert(ana, 'subjects', { semester_id, name: 'Física' });
  // A project of another subject in the same semester, so that the filter has something to hide
  // and a wrongly changed status would be noticed.
  await insert(ana, 'projects', {
    subject_id: await insert(ana, 'subjects', { semester_id, name: 'Química' }),
    title: 'Práctica',
  });
  const projectId = await insert(ana, 'projects', { subject_id, title: 'Informe' });
  // Asks for two sheets at once; the project's has to be the one in front.
  await openAs(ana, `/academic?openSubjectId=${subject_id}&openProjectId=${projectId}`);
  await expect(sheet(page)).toHaveAccessibleName('Informe');
  await expect(page).toHaveURL(/academic$/);

  await context.setOffline(true);
  const subtask = page.getByLabel('Añadir nueva subtarea...');
  await subtask.fill('Medir');
  await subtask.press('Enter');
  await expect(page.getByText('Esto necesita conexión.')).toBeVisible();
  // The typed text stays in the field after the refusal, so it need not be typed again.
  await expect(subtask).toHaveValue('Medir');
  await page.getByRole('radio', { name: 'En progreso' }).click();
  await press(page, 'Cerrar');
  // The card already shows the new status while there is still no connection.
  await expect(card(page, 'Informe')).toContainText('50% completado');

  // Filters by the other subject, which must hide this project.
  await press(page, 'Química');
  await expect(card(page, 'Informe')).toBeHidden();
  // Leaving the semester and coming back drops the filter, or the project would still be hidden.
  await card(page, 'Primero').click();
  await card(page, 'Segundo').click();
  await expect(card(page, 'Informe')).toBeVisible();

  await tab(page, 'Recursos');
  await addButton(page);
  await page.getByLabel('Nombre del Recurso').fill('Tablas');
  await press(sheet(page), 'Física');
  // Typed without a scheme, and it must be stored just as typed.
  await page.getByLabel('URL del Enlace').fill('example.org/tablas');
  await page.getByLabel('Notas Rápidas').fill('Página 4');
  await press(page, 'Guardar Recurso');
  await expect(card(page, 'Física')).toContainText('1 Ítems');

  await context.setOffline(false);
  // Nothing is pressed after the connection is back, so the waiting link has to be sent by itself.
  await expect
    .poll(() => storedRows(ana, 'academic_resources', 'url, notes'))
    .toEqual([{ url: 'example.org/tablas', notes: 'Página 4' }]);
  // The status chosen offline has arrived as well, and the other project still has its first one.
  expect(await storedRows(ana, 'academic_projects', 'status')).toEqual([
    { status: 'pending' },
    { status: 'in_progress' },
  ]);
});
