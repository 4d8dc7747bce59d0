/*
 * Follows one new account through a Monday: it signs up, adds an entry in each of five modules,
 * adds more without a connection, then goes online and expects each entry once, both in the
 * database and on the page. The steps share one page and build on each other, so their order can't
 * change. Titles ending in `uno` are made online and those in `dos` offline, which the searches
 * and final checks rely on.
 */
import type { Page } from '@playwright/test';
import { expect, test, testPassword } from './fixtures.ts';
import { fillSignUp, press, pressAdd, pressEach, search } from './locators.ts';
import { mailedLink, storedRows } from './service.ts';

// Agrees with the -05:00 in the start time, so the page's day is that Monday at six.
test.use({ timezoneId: 'America/Bogota' });

/** The weekday of a first class and a first routine. It is past, so no session has expired by it. */
const MONDAY_MORNING = '2025-03-17T06:00:00-05:00';
/**
 * Buttons of the introduction that a module shows on first opening; later visits go without.
 */
const SLIDES = ['Siguiente', 'Siguiente', 'Continuar'];

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const shown = (page: Page, text: string) =>
  page.getByRole('main').getByRole('button').filter({ hasText: text });
const agenda = (page: Page) =>
  page.getByRole('region', { name: 'Agenda del Día' }).getByRole('link');

const goHome = (page: Page) => page.getByRole('navigation').getByRole('link').first().click();

/**
 * Starts from home, so it works from any page. The heading belongs to home, and its absence shows
 * that the module has taken over before the next step acts.
 */
async function openModule(page: Page, name: string) {
  await goHome(page);
  await page.getByRole('main').getByRole('link', { name }).last().click();
  await expect(page.getByRole('heading', { name: 'Mis Módulos' })).toBeHidden();
}

/**
 * Done only when no dialog is left, so the next press can't land in the old one.
 */
async function save(page: Page, name = 'Guardar') {
  await pressEach(page, name);
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

async function addEvent(page: Page, title: string, hour: number) {
  await pressAdd(page);
  await page.getByLabel('Título del Evento').fill(title);
  await page.getByLabel('Hora Inicio').fill(`${hour}:00`);
  await page.getByLabel('Hora Fin').fill(`${hour}:30`);
  await save(page);
}

async function addRecipe(page: Page, title: string) {
  await pressAdd(page);
  await field(page, 'Título').fill(title);
  await pressEach(page, 'Siguiente');
  await field(page, 'Ingrediente 1').fill('Sal');
  await pressEach(page, 'Siguiente', 'Siguiente');
  await save(page);
}

async function addExercise(page: Page, name: string) {
  await pressAdd(page);
  await page.getByLabel('O escribir nombre personalizado...').fill(name);
  await page.keyboard.press('Enter');
  await save(page);
}

async function addExpense(page: Page, title: string, amount: string) {
  await pressAdd(page);
  await page.getByLabel('Cantidad').fill(amount);
  await field(page, 'Concepto').fill(title);
  await save(page);
}

/**
 * `toContainText` with a list checks the order but lets further hits pass; the result count rules
 * those out.
 */
async function expectHits(page: Page, text: string, titles: string[]) {
  await expect(await search(page, text)).toContainText(titles);
  await expect(page.getByText(`${titles.length} resultados`)).toBeVisible();
  await page.keyboard.press('Escape');
}

test('a first day through the modules, half of it without a connection', async ({
  page,
  context,
  services,
}) => {
  test.setTimeout(300_000);
  const name = `ana${crypto.randomUUID().slice(0, 8)}`;
  const email = `${name}@example.org`;
  await page.clock.install({ time: MONDAY_MORNING });

  await test.step('sign up', async () => {
    await page.goto('/');
    await page.getByRole('link', { name: 'Empezar ahora' }).click();
    await fillSignUp(page, email, name);
    await pressEach(page, 'Registrarme');
    await expect(page).toHaveURL('/verify-email');
    await page.goto(await mailedLink(services, email));
    await page.getByRole('link', { name: 'Continuar a Inicio de Sesión' }).click();
    await pressEach(page, 'Continuar', 'Continuar', 'Siguiente', 'Siguiente', 'Siguiente');
    await pressEach(page, 'En otro momento', 'Empezar a disfrutar');
  });

  await test.step('one of each', async () => {
    await openModule(page, 'Académico');
    await pressEach(page, ...SLIDES);
    await page.getByLabel('Nombre', { exact: true }).fill('Primero');
    await page.getByLabel('Nombre de la asignatura').fill('Álgebra uno');
    await pressEach(page, 'Añadir bloque');
    await save(page, 'Comenzar a Estudiar');

    await openModule(page, 'Calendario');
    await pressEach(page, ...SLIDES);
    await save(page, 'Finalizar');
    await addEvent(page, 'Dentista uno', 16);

    await openModule(page, 'Recetario');
    await pressEach(page, ...SLIDES);
    await save(page, 'Finalizar');
    await addRecipe(page, 'Lentejas uno');
    await pressEach(page, 'Plan Semanal', 'Almuerzo Añadir...', 'Lentejas uno');
    await expect(page.getByRole('button', { name: 'Almuerzo Lentejas uno' })).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(1);
    // The choice of a recipe was stored at once, so `save` merely closes the plan here.
    await save(page, 'Cerrar');

    await openModule(page, 'Mi Rutina');
    await pressEach(page, ...SLIDES, 'Guardar y Continuar', /^Personalizar manualmente/);
    await pressEach(page, 'Añadir Ejercicio', 'Explorar Biblioteca de Ejercicios');
    await pressEach(page, 'Añadir Press de banca con barra');
    // The library lies over the routine's own dialog, so the last one is the one to close.
    await press(page.getByRole('dialog').last(), 'Cerrar');
    await pressEach(page, 'Confirmar', 'Comenzar a Entrenar');
    await page.getByLabel('Tu peso actual (kg)').fill('60');
    await save(page, 'Guardar Peso');
    await addExercise(page, 'Escaleras uno');

    await openModule(page, 'Finanzas');
    await pressEach(page, ...SLIDES);
    await page.getByLabel('Nombre de la Billetera').fill('Efectivo');
    await page.getByLabel('Saldo Inicial').fill('100');
    await save(page, 'Comenzar a ahorrar');
    await addExpense(page, 'Taxi uno', '12,5');

    await goHome(page);
    await expect(agenda(page)).toHaveText([
      'Álgebra uno',
      'Entrenamiento Fitness',
      'Lentejas uno',
      'Dentista uno',
    ]);
    await expectHits(page, 'uno', ['Taxi', 'Dentista', 'Lentejas', 'Escaleras', 'Álgebra']);
  });

  // Física at 14:00 falls before the dentist at 16:00, and Cine at 20:00 comes last. Sopa is
  // absent since its meal is refused offline, Comba since it goes to Tuesday.
  const wholeDay = [
    'Álgebra uno',
    'Entrenamiento Fitness',
    'Lentejas uno',
    'Física dos',
    'Dentista uno',
    'Cine dos',
  ];

  await test.step('without a connection, one more of each', async () => {
    // The reload below happens offline, which needs a service worker in control of the page.
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    await context.setOffline(true);

    await openModule(page, 'Académico');
    await pressAdd(page);
    await page.getByLabel('Nombre de la asignatura').fill('Física dos');
    // The end goes in first, so the 14:00 start never meets an earlier end.
    await page.getByLabel('Fin').fill('15:00');
    await page.getByLabel('Inicio').fill('14:00');
    await pressEach(page, 'Añadir bloque');
    await save(page, 'Guardar Asignatura');

    await openModule(page, 'Calendario');
    await addEvent(page, 'Cine dos', 20);

    await openModule(page, 'Recetario');
    await addRecipe(page, 'Sopa dos');
    // A recipe can wait for the connection, a meal in the plan can't. After the refusal two
    // dialogs are open: the first press closes the choice of recipes, the second the plan.
    await pressEach(page, 'Plan Semanal', 'Cena Añadir...', 'Sopa dos');
    await expect(
      page.getByText('No se pudo guardar el cambio. Esto necesita conexión.'),
    ).toBeVisible();
    await pressEach(page, 'Cerrar');
    await expect(page.getByRole('dialog')).toHaveCount(1);
    await expect(page.getByRole('button', { name: 'Cena Añadir...' })).toBeVisible();
    await save(page, 'Cerrar');

    await openModule(page, 'Mi Rutina');
    await pressEach(page, 'Mar 18');
    await addExercise(page, 'Comba dos');

    await openModule(page, 'Finanzas');
    await addExpense(page, 'Pan dos', '2,25');
    // 100 − 12.5 − 2.25 = 85.25, worked out without the server.
    await expect(shown(page, 'Efectivo').first()).toContainText('85,25');

    await goHome(page);
    await expect(agenda(page)).toHaveText(wholeDay);
    await page.reload();
    await expect(agenda(page)).toHaveText(wholeDay);
    await search(page, 'dos');
    await expect(page.getByRole('alert')).toContainText('La búsqueda necesita conexión');
    await page.keyboard.press('Escape');
  });

  await test.step('back online, everything is there once', async () => {
    // Matches several wordings of the sync notice. It has to be seen first, or the wait for its
    // absence could pass before syncing began.
    const waiting = page.getByText(/cambios? pendientes?|Sincronizando|Intentando conectar/);
    await expect(waiting).toBeVisible();
    await context.setOffline(false);
    await expect(waiting).toBeHidden({ timeout: 30_000 });

    const client = services.createClient();
    await client.auth.signInWithPassword({ email, password: testPassword });
    // Table, columns, then the expected rows with their values joined by spaces. Monday is 0 in
    // the meal plans, which count from the week's start, but 1 in the routines. The one meal plan
    // shows that the refused dinner left nothing behind, and Monday's routine is one row that
    // names both exercises.
    for (const [table, columns, ...rows] of [
      ['academic_subjects', 'name', 'Álgebra uno', 'Física dos'],
      ['calendar_events', 'title', 'Dentista uno', 'Cine dos'],
      ['recipes', 'title', 'Lentejas uno', 'Sopa dos'],
      ['recipe_ingredients', 'name', 'Sal', 'Sal'],
      ['recipe_meal_plans', 'week_start, day_of_week, meal_type', '2025-03-17 0 lunch'],
      [
        'fitness_routines',
        'day_of_week, name',
        '1 Barbell Bench Press, Escaleras uno',
        '2 Comba dos',
      ],
      ['finance_transactions', 'title, amount', 'Taxi uno 12.5', 'Pan dos 2.25'],
    ] as const) {
      const stored = await storedRows({ client }, table, columns, 'id');
      // Sorting makes the order irrelevant, while a row sent twice would still fail, as the lists
      // would differ in length.
      expect(stored.map((row) => Object.values(row).join(' ')).sort(), table).toEqual(rows.sort());
    }

    await expect(agenda(page)).toHaveText(wholeDay);
    await expectHits(page, 'dos', ['Pan', 'Cine', 'Sopa', 'Comba', 'Física']);
    for (const [module, ...titles] of [
      ['Académico', 'Álgebra uno', 'Física dos'],
      ['Calendario', 'Álgebra uno', 'Física dos', 'Dentista uno', 'Cine dos'],
      ['Recetario', 'Sopa dos'],
      ['Mi Rutina', 'Escaleras uno'],
      ['Finanzas', 'Taxi uno', 'Pan dos'],
    ] as const) {
      await openModule(page, module);
      // Exactly one, so an entry shown both as a local and as a synced copy would fail. Calendario
      // lists the classes too.
      for (const title of titles) await expect(shown(page, title)).toHaveCount(1);
    }
    // The same balance as offline: neither expense is deducted twice after syncing.
    await expect(shown(page, 'Efectivo').first()).toContainText('85,25');
  });
});
