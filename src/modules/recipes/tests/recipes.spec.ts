/*
 * Drives the recipe module in a real browser, through its Spanish interface, and checks the stored
 * rows wherever the screen alone proves too little. Each test makes its own users; cook writes
 * recipes straight to the database, so only the first test goes through onboarding. The short
 * helpers find cards, fields and buttons by accessible name, which means that a changed text or
 * label breaks the journeys. Steps build on each other within a test, so their order matters.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { button } from '@tests/locators';
import { PICTURE } from '@tests/picture';
import { settle, storedRows } from '@tests/service';

// Each journey opens a dozen sheets.
test.describe.configure({ timeout: 120_000 });

/**
 * The title goes into a pattern unescaped and is matched from the start. That permits
 * '(Arepas|Bollos)', but a title with special characters would need escaping.
 */
const card = (page: Page, title: string) =>
  page.getByRole('main').getByRole('button', { name: new RegExp(`^${title}`) });
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name });
const said = (page: Page, text: string) => expect(page.getByText(text).first()).toBeVisible();

/**
 * Takes the last match, since a button in an open sheet can share its name with one on the page
 * behind it. The clicks run one after another because each may open what the next one needs.
 */
async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click();
}

/**
 * Opens the recipe and picks an entry from its options menu. With several cards of that title it
 * takes the first.
 */
async function choose(page: Page, title: string, entry: string) {
  await card(page, title).first().click();
  await press(page, 'Opciones');
  await page.getByRole('menuitem', { name: entry }).click();
}

/**
 * Sets the file on the input directly, without the system's file dialog. The extension is in
 * capitals on purpose of the check: the upload has to cope with 'PNG'.
 */
const choosePhoto = (page: Page) =>
  page
    .locator('input[type=file]')
    .setInputFiles({ name: 'foto.PNG', mimeType: 'image/png', buffer: PICTURE });

/**
 * Each recipe is title, category and one ingredient with its amount, at 300 kcal. Without recipes
 * it just marks the onboarding as done, which gives an empty book.
 */
async function cook(user: TestUser, ...recipes: [string, string, string, string][]) {
  await settle(user, { recipes_onboarding: true });
  for (const [title, category, name, amount] of recipes) {
    const id = crypto.randomUUID();
    const row = { id, user_id: user.id, title, category, calories_kcal: 300 };
    await user.client.from('recipes').insert(row).throwOnError();
    await user.client.from('recipe_ingredients').insert({ recipe_id: id, name, amount });
  }
  return user;
}

test('from the first run to a recipe that is cooked, edited, copied and brought back', async ({
  page,
  newUser,
  openAs,
}) => {
  const ana = await newUser();
  // No recipes_onboarding preference is set here, so the page starts with the introduction.
  await settle(ana);
  await openAs(ana, '/recipes');
  await press(page, 'Siguiente', 'Siguiente', 'Continuar');
  await page.getByRole('radio', { name: /^Vegana/ }).check();
  await press(page, 'Finalizar', 'Nueva receta');

  await field(page, 'Título').fill('Arepas');
  await field(page, 'Tiempo de Prep.').fill('45');
  await press(page, 'Siguiente');
  await field(page, 'Cantidad 1').fill('1 1/2');
  await page.getByRole('combobox', { name: 'Unidad 1' }).selectOption({ label: 'Taza(s)' });
  await field(page, 'Ingrediente 1').fill('Harina');
  await press(page, 'Siguiente');
  await field(page, 'Paso 1').fill('Amasar');
  await press(page, 'Añadir Paso');
  await page.keyboard.type('Asar');
  await press(page, 'Siguiente', 'Vegana');
  await choosePhoto(page);
  await field(page, 'Kcal').fill('350');
  await expectAccessible(page);
  // A double click must save one recipe: with two cards, the next expectation would fail for
  // matching more than one element.
  await button(page, 'Guardar').dblclick();
  await expect(card(page, 'Arepas')).toContainText('Desayuno • 45 mins');
  // A broken image has a natural width of 0, so 1 shows that the photo was stored, loaded and
  // decoded.
  await expect(card(page, 'Arepas').locator('img')).toHaveJSProperty('naturalWidth', 1);

  await press(page, /^Sugerencia de hoy Arepas/, 'Más porciones');
  // One more portion doubles the recipe: 1 1/2 cups become 3, and 350 kcal become 700.
  await expect(dialog(page, 'Arepas')).toContainText(/Harina3 taza\(s\).*700/);
  await expectAccessible(page);
  await press(page, 'Iniciar Modo Cocina Paso a Paso');
  const start = Date.now();
  // Fixes what the page reads as the current time while its timers go on running, so the countdown
  // can be checked to the second.
  await page.clock.setFixedTime(start);
  await press(page, '20 min', 'Siguiente Paso');
  await expect(page.getByRole('timer')).toHaveText('20:00');
  // As after a locked screen: the time has passed without a tick.
  await page.clock.setFixedTime(start + 5 * 60_000);
  // Five of the twenty minutes are gone by the clock alone. A countdown that subtracted one second
  // per tick would still show about 20:00.
  await expect(page.getByRole('timer')).toHaveText('15:00');
  await said(page, 'Paso 2 de 2');
  // The favourite mark set here is what the filter at the end of the test looks for.
  await press(page, 'Finalizar Receta', 'Volver al Recetario', 'Favorita', 'Cerrar');

  await choose(page, 'Arepas', 'Duplicar Receta');
  await button(page, 'Duplicar').dblclick();
  await said(page, 'Receta duplicada');
  // Two cards are called Arepas now, and the first is edited. The end of the test relies on that
  // being the copy, which is not a favourite.
  await choose(page, 'Arepas', 'Editar Receta');
  await field(page, 'Título').fill('Bollos');
  await press(page, 'Siguiente', 'Siguiente', 'Siguiente', 'Guardar');
  await choose(page, 'Bollos', 'Eliminar Receta');
  await press(page, 'Eliminar');
  await expect(card(page, 'Bollos')).toHaveCount(0);
  await press(page, 'Deshacer');
  // Undoing the deletion has to bring back the photo as well as the row.
  await expect(card(page, 'Bollos').locator('img')).toHaveJSProperty('naturalWidth', 1);
  // Both recipes must have the same time and steps: neither copying, renaming nor deleting and
  // restoring may lose a part. The double click on duplicate must not leave a third row either.
  const parts = { prep_time: '45 mins', recipe_steps: [{ text: 'Amasar' }, { text: 'Asar' }] };
  expect(await storedRows(ana, 'recipes', 'title, prep_time, recipe_steps(text)')).toEqual([
    { title: 'Arepas', ...parts },
    { title: 'Bollos', ...parts },
  ]);

  // 'harina' is in no title, so the search has to look at ingredients. Both recipes contain it,
  // and the favourites filter then leaves Arepas alone.
  await page.getByRole('textbox').fill('harina');
  await press(page, 'Filtros', 'Solo favoritas', 'Listo');
  await expect(card(page, '(Arepas|Bollos)')).toHaveText([/^Arepas/]);
});

test('a plan by hand and generated, today’s meals and the shopping list', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  // One recipe for each main meal makes the generated plan predictable. 'Pollo' and 'pollo' differ
  // in their capital to check that the shopping list adds them up.
  const ana = await cook(
    await newUser(),
    ['Avena', 'breakfast', 'Leche', '1/2 taza'],
    ['Guiso', 'lunch', 'Pollo', '200 g'],
    ['Caldo', 'dinner', 'pollo', '100 g'],
  );
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openAs(ana, '/recipes');
  await press(page, 'Plan Semanal');
  await expect(button(page, 'Ver lista de compras')).toBeDisabled();
  // Fills a snack by hand and takes it out again, so the generated plan starts from an empty week.
  await press(page, 'Snack Añadir...', 'Guiso', 'Snack Guiso', 'Quitar de este día');
  await expect(button(page, 'Snack Añadir...')).toBeVisible();
  await press(page, 'Auto-generar Plan', 'Sin Filtros');
  await expect(button(page, 'Cena Caldo')).toBeVisible();
  await expectAccessible(page);

  await press(page, 'Ver lista de compras');
  // Seven lunches of 200 g and seven dinners of 100 g make 14 uses and 2100 g. Milk is the other
  // line, hence 1 of 2 once this is ticked.
  await page.getByRole('checkbox', { name: /^pollo \(14x en el plan\) 2100 g/i }).check();
  await said(page, 'Progreso de Compras (1/2)');
  await press(page, 'Copiar');
  await said(page, 'Lista de compras copiada');
  // Seven breakfasts of 1/2 cup make 3.5.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('Leche (3.5 taza)');
  // Answers the share page locally, so the test doesn't depend on an outside service.
  await context.route('https://wa.me/**', (route) => route.fulfill({ body: '' }));
  // The wait for the new page has to start before the click, or a quickly opened page could be
  // missed.
  const [shared] = await Promise.all([context.waitForEvent('page'), press(page, 'WhatsApp')]);
  await expect(shared).toHaveURL(/text=Lista%20de%20Compras%20\(3%20recetas\)/);
  await shared.close();

  await press(page, 'Cerrar', 'Cerrar', 'Plan Semanal', 'Auto-generar Plan', 'Generar Plan');
  // Seven days of three meals are already planned, and the app must say how many it would replace.
  await said(page, 'que se reemplazan: 21');
  // After cancelling, the tick in the shopping list must still be there.
  await press(page, 'Cancelar', 'Ver lista de compras');
  await said(page, 'Progreso de Compras (1/2)');
  await press(page, 'Marcar todos', 'Listo');

  await page.getByRole('radio', { name: /^Plan Mensual/ }).check();
  await press(page, 'Siguiente', 'Siguiente', 'Auto-generar Plan', 'Generar Plan');
  await said(page, 'Plan mensual (4 semanas) generado con éxito');
  // Four weeks of 21 meals are 84. They are added to the first 21, because the test moved on from
  // the current week before generating.
  expect(await storedRows(ana, 'recipe_meal_plans', 'id')).toHaveLength(21 + 84);
  await press(page, 'Cerrar', 'Marcar como consumida');
  // The 900 kcal are the whole day's three meals of 300, not just the one that was ticked.
  await said(page, '1 de 3 completadas • 900 kcal');
  await expectAccessible(page);
  await press(page, 'Limpiar', 'Eliminar');
  await said(page, 'Sugerencia de hoy');
  // Clearing removes today's three meals: 21 - 3 = 18, and the later four weeks stay untouched.
  expect(await storedRows(ana, 'recipe_meal_plans', 'id')).toHaveLength(18 + 84);
});

test('a recipe is published, reviewed, liked, reported, copied and withdrawn', async ({
  page,
  newUser,
  newStaff,
  openAs,
  secondDevice,
}) => {
  const ana = await cook(
    await newUser(),
    ['Ajiaco', 'lunch', 'Papa', '1 kg'],
    ['Engrudo', 'dinner', 'Harina', '1 kg'],
  );
  // The reader has an empty book and skips the introduction; the staff member decides on the
  // requests.
  const [beto, staff] = [await cook(await newUser()), await newStaff('admin')];
  // The path starts with the owner's id, like the paths the app itself uploads to.
  const image_path = `${ana.id}/foto.png`;
  await ana.client.storage
    .from('recipe-images')
    .upload(image_path, PICTURE, { contentType: 'image/png' });
  await ana.client.from('recipes').update({ image_path }).eq('title', 'Ajiaco');
  await openAs(ana, '/recipes');
  // Ajiaco comes a second time to provoke the refusal of a repeated title, so only two requests
  // are pending afterwards.
  for (const title of ['Ajiaco', 'Engrudo', 'Ajiaco']) {
    await choose(page, title, 'Publicar en Comunidad');
    await press(page, 'Publicar');
  }
  await said(page, 'Ya publicaste una receta con este título');
  await page.getByRole('link', { name: 'Comunidad' }).click();
  await said(page, '2 pendientes');
  await said(page, 'Todavía no hay recetas públicas');

  const { data } = await ana.client.from('recipe_publications').select('id, title');
  // One request is approved and the other is rejected with a message, which the author later has
  // to find in the history.
  for (const { id, title } of data ?? []) {
    const [p_action, p_feedback] = title === 'Ajiaco' ? ['approve', ''] : ['reject', 'No se come'];
    await staff.client.rpc('moderate_public_recipe', { p_public_id: id, p_action, p_feedback });
  }

  const { page: reader } = await secondDevice(beto, '/recipes/explore');
  // The search text is from the middle of the title and in lower case.
  await reader.getByRole('textbox').fill('jiac');
  await card(reader, 'Ajiaco').click();
  await press(reader, 'Me Gusta 0');
  // The double click may add the recipe once; after that the button only states that it is in the
  // book.
  await button(reader, 'Añadir a mi recetario').dblclick();
  await expect(button(reader, 'En tu recetario')).toBeDisabled();
  // The first report is thanked for, the second from the same reader is answered as a repeat.
  for (const answer of ['Gracias, revisaremos esta receta', 'Ya reportaste esta receta']) {
    await press(reader, 'Reportar', 'Reportar');
    await said(reader, answer);
  }
  await expectAccessible(reader);

  // The decisions and the like were made elsewhere, and reloading fetches them. The dd elements of
  // Figures have the role definition.
  await page.reload();
  await expect(page.getByRole('main').getByRole('definition')).toHaveText(['1', '1', '50%']);
  await press(page, /^Mis Solicitudes/, 'Retirar Solicitud', 'Retirar Publicación');
  await said(page, 'Todavía no hay recetas públicas');
  // The history holds both requests, the withdrawn one and the rejected one.
  await page.getByRole('tab', { name: 'Historial (2)' }).click();
  await said(page, '"No se come"');
  await press(page, 'Limpiar todo', 'Limpiar Historial');
  await expect(button(page, /^Mis Solicitudes/)).toHaveCount(0);

  await reader.goto('/recipes');
  // The reader's copy and its photo have to outlive the withdrawn publication.
  await expect(card(reader, 'Ajiaco').locator('img')).toHaveJSProperty('naturalWidth', 1);
});

test('settings filter the book, and its file fills an empty account', async ({
  page,
  newUser,
  openAs,
  secondDevice,
}) => {
  const ana = await cook(await newUser(), ['Avena', 'breakfast', 'Leche', '1 l']);
  const beto = await cook(await newUser());
  await openAs(ana, '/recipes');
  await press(page, 'Ajustes');
  await page.getByRole('switch', { name: 'Vegetariano' }).click();
  // The recipes here have no tags, so with this filter on the book looks empty at the end,
  // although both are still stored.
  await page.getByRole('switch', { name: /^Filtrar recetas/ }).click();
  await press(page, '12:00 PM');
  await said(page, 'Recordatorio guardado (12:00)');
  // Written behind the page's back: the export has to include a recipe that the open page has not
  // loaded.
  await ana.client.from('recipes').insert({ user_id: ana.id, title: 'De otro teléfono' });
  // Started before the click and awaited after it, so the download event cannot slip past.
  const download = page.waitForEvent('download');
  await press(page, 'Exportar Recetas (JSON)');
  const buffer = await readFile(await (await download).path());
  await press(page, 'Atrás');
  await said(page, 'Sin recetas');

  const { page: other } = await secondDevice(beto, '/settings/recipes');
  const importFile = (content: Buffer) =>
    other
      .locator('input[type=file]')
      .setInputFiles({ name: 'recetario.json', mimeType: 'application/json', buffer: content });
  // Cutting off the last 20 bytes leaves invalid JSON, which must be refused before the whole file
  // is tried.
  await importFile(buffer.subarray(0, -20));
  await said(other, 'Archivo inválido: no se pudo importar');
  await importFile(buffer);
  // Two recipes arrive, so the export neither applied the vegetarian filter nor missed the other
  // phone's recipe.
  await said(other, '2 recetas importadas');
  // Ids and owners differ between the accounts, so the comparison covers content only.
  const columns = 'title, category, calories_kcal, recipe_ingredients(name, amount)';
  expect(await storedRows(beto, 'recipes', columns)).toEqual(
    await storedRows(ana, 'recipes', columns),
  );

  await press(other, 'Eliminar Todas las Recetas');
  await other.getByPlaceholder('confirmar').fill('confirmar');
  await press(other, 'Eliminar');
  await said(other, 'Todas las recetas fueron eliminadas');
  expect(await storedRows(beto, 'recipes', 'id')).toEqual([]);
});

test('offline, the book is written and edited, and what needs a connection says so', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const ana = await cook(await newUser());
  await openAs(ana, '/recipes');
  await press(page, 'Nueva receta');
  await field(page, 'Título').fill('Pan');
  // The service worker has to be active before the connection goes. The empty then keeps evaluate
  // from returning the registration, which can't be passed out of the page.
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  await context.setOffline(true);
  await press(page, 'Siguiente', 'Siguiente', 'Siguiente');
  await choosePhoto(page);
  await press(page, 'Guardar');
  await said(page, 'Sin conexión no se puede subir la foto');
  // The failed upload must leave the form usable: once the photo is discarded, the same recipe is
  // saved offline.
  await press(page, 'Descartar la foto elegida', 'Guardar');

  // The second edit starts from a recipe whose first edit is still unsent, so it has to build on
  // the local state. Its new field is number 2 because n counts from 0.
  for (const [n, name] of ['Harina', 'Agua'].entries()) {
    await choose(page, 'Pan', 'Editar Receta');
    await press(page, 'Siguiente', 'Agregar Ingrediente');
    await field(page, `Ingrediente ${n + 1}`).fill(name);
    await press(page, 'Siguiente', 'Siguiente', 'Guardar');
  }
  await choose(page, 'Pan', 'Publicar en Comunidad');
  await press(page, 'Publicar');
  await said(page, 'No se pudo publicar la receta. Esto necesita conexión');

  await context.setOffline(false);
  // The queued writes are sent in the background, hence the polling. Both ingredients must arrive,
  // in order, in one recipe.
  await expect
    .poll(() => storedRows(ana, 'recipes', 'title, recipe_ingredients(name)'))
    .toEqual([{ title: 'Pan', recipe_ingredients: [{ name: 'Harina' }, { name: 'Agua' }] }]);
});

test('a page that is left in the middle of a slow edit leaves no recipe empty', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const ana = await cook(await newUser(), ['Pan', 'general', 'Harina', '1 kg']);
  await openAs(ana, '/recipes');
  await choose(page, 'Pan', 'Editar Receta');
  await press(page, 'Siguiente');
  await field(page, 'Ingrediente 1').fill('Centeno');
  // The request for the edit never gets an answer, so the page is left while the save is under
  // way.
  await connection.fail('hang', { url: '/recipes?', method: 'PATCH' });
  await press(page, 'Siguiente', 'Siguiente', 'Guardar');
  await said(page, 'Sincronizando');
  // A plain image from the same site ends the running app but keeps the browser's storage for it.
  await page.goto('/icons/logo.svg');
  connection.restore();
  await page.goto('/recipes');
  // The edit must be completed after the return. An empty list would mean that the old ingredients
  // went without the new ones arriving.
  await expect
    .poll(() => storedRows(ana, 'recipe_ingredients', 'name'))
    .toEqual([{ name: 'Centeno' }]);
});
