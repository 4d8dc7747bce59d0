/*
 * Tests signing in and what surrounds it: saved accounts, the second factor, the maintenance
 * screen, and pages that are open while something changes elsewhere. Most steps go through a few
 * helpers that fill in the form, pick from the account menu or enter a code. These act on whatever
 * page is open, so a test has to bring it to the right place first. Accounts with a second factor
 * share one fixed secret and spend their codes in order, beginning with the one before the
 * current.
 */
import type { Page } from '@playwright/test';
import { grantRole } from '../services/roles.ts';
import type { TestUser } from '../services/testing.ts';
import { expect, expectAccessible, test, testPassword } from './fixtures.ts';
import { settle, storeSetting } from './service.ts';
import { type Step, totpCode } from './totp.ts';

const dashboard = /\/dashboard$/;

/**
 * Submits without waiting for an outcome, because some callers expect an error and others the
 * dashboard or a code prompt.
 */
async function signIn(page: Page, identifier: string, password = testPassword) {
  await page.getByLabel('Correo o nombre de usuario').fill(identifier);
  await page.getByLabel('Contraseña', { exact: true }).fill(password);
  await page.keyboard.press('Enter');
}

/**
 * Needs a signed-in page in Spanish. The wait for the load starts before the click and is awaited
 * after it, so the next step can't act on the page that is about to go.
 */
async function chooseInMenu(page: Page, entry: string) {
  await expect(page).toHaveURL(dashboard);
  await page.getByRole('button', { name: 'Menú de la cuenta' }).click();
  // Either way the application starts again.
  const start = page.waitForEvent('load');
  await page.getByRole('button', { name: entry }).click();
  await start;
  await expect(page).toHaveURL(/\/login$/);
}

test('with the password, and from then on with a tap', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);

  await page.goto('/login');
  await expectAccessible(page);
  await signIn(page, user.email, 'wrong password');
  await expect(page.getByRole('alert')).toHaveText('El correo o la contraseña son incorrectos.');
  await signIn(page, user.email);
  await chooseInMenu(page, 'Cambiar cuenta');
  // The tap alone has to be enough: neither the password nor a code is entered again.
  await page.getByRole('button', { name: user.email }).first().click();
  await expect(page).toHaveURL(dashboard);
});

test('what is typed before the application runs', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  // The promise runs its function at once, so `start` is already the real one when the route is
  // set up.
  let start = () => {};
  const started = new Promise<void>((resolve) => {
    start = resolve;
  });
  // Holds back every script of the application until `start` is called. Until then there is only
  // the HTML that the server sent.
  await page.route(/\/assets\/.*\.js$/, (route) => started.then(() => route.continue()));

  // Has to come before the page opens, so that its timers run on the controlled clock.
  await page.clock.install();
  // Waiting for the load event would never end here, as the scripts it depends on are held back.
  await page.goto('/login', { waitUntil: 'commit' });
  await signIn(page, user.email);
  await expect(page.getByRole('button', { name: 'Iniciar sesión' })).toBeDisabled();
  // The application begins with saying that it takes long.
  await page.clock.fastForward(13_000);
  start();
  // What was entered before the scripts ran must not be lost: nobody types it again.
  await expect(page).toHaveURL(dashboard);
});

test('the first tap on a link after an empty field', async ({ page }) => {
  await page.goto('/login');
  const password = page.getByLabel('Contraseña', { exact: true });
  // The form says so only once the application runs.
  await expect(async () => {
    // Leaving the empty field brings up its message, but not before the application runs, so both
    // steps are repeated until it shows.
    await page.getByLabel('Correo o nombre de usuario').focus();
    await password.focus();
    await expect(page.getByText('Ingresa tu correo')).toBeVisible({ timeout: 500 });
  }).toPass();
  // Like Safari, which doesn't focus a link that is pressed.
  await page.evaluate(() =>
    addEventListener('mousedown', (event) => {
      // Keeps the press from moving the focus, and the next line takes it from the field by hand.
      // The field is thus left between press and release, which is when a new message could shift
      // the link.
      event.preventDefault();
      (document.activeElement as HTMLElement).blur();
    }),
  );
  // Near its upper edge, from where a new message would push it away.
  await page
    .getByRole('link', { name: 'Regístrate' })
    .click({ delay: 100, position: { x: 20, y: 8 } });
  // The press and its release have to land on the same link, or the page wouldn't change.
  await expect(page).toHaveURL(/\/signup$/);
});

test('two accounts on one device, one of them signed out, with a new address', async ({
  page,
  newUser,
  services,
}) => {
  // The names are what the cards of saved accounts are recognised by further down.
  const ana = await newUser({ name: 'Ana Ruiz' });
  const luis = await newUser({ name: 'Luis Gil' });
  await settle(ana);
  await settle(luis);

  await page.goto('/login');
  await signIn(page, ana.email);
  await chooseInMenu(page, 'Cambiar cuenta');
  await page.getByRole('button', { name: 'Agregar cuenta' }).click();
  await signIn(page, `@${luis.email.split('@')[0]}`);
  await expect(page).toHaveURL(dashboard);
  // The address changes on the server while he is signed in. The saved card has to follow,
  // although he typed his old user name.
  const address = `new.${luis.email}`;
  await services.database.asPlatform((sql) =>
    sql('update auth.users set email = $1 where id = $2', [address, luis.id]),
  );
  await chooseInMenu(page, 'Cerrar sesión');

  const cards = page.getByRole('listitem');
  // A list of texts is matched in order and in number: the signed-out account first, then Ana's,
  // then the button to add one.
  await expect(cards).toContainText(['Sesión cerrada', 'Ana Ruiz', 'Agregar cuenta']);
  // His session on another device goes on.
  expect((await luis.client.auth.getUser()).error).toBeNull();
  await expectAccessible(page);
  // A signed-out card can't open the account. It leads to the form, with the new address filled in
  // and the password next.
  await cards.first().getByRole('button').first().click();
  await expect(page.getByLabel('Correo o nombre de usuario')).toHaveValue(address);
  await expect(page.getByLabel('Contraseña', { exact: true })).toBeFocused();
});

/**
 * Fixed, so that the tests can work out codes without reading a secret from the page.
 */
const SECRET = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';
const codeAt = (step: Step) => totpCode(SECRET, step);

/**
 * Switches the factor on from the account's own client. It spends the code of the step before, as
 * each is taken once, and leaves those of steps 0 and 1 for the test.
 */
async function protect({ client }: TestUser) {
  await client.rpc('enable_totp', { p_secret: SECRET, p_code: codeAt(-1) }).throwOnError();
}

const codeField = (page: Page) => page.getByPlaceholder('000000');

/**
 * Filling replaces what the field holds, so it needn't be emptied first.
 */
async function enterCode(page: Page, code: string) {
  await codeField(page).fill(code);
  await page.getByRole('button', { name: 'Verificar' }).click();
}

test('the second factor, asked once on a trusted device', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  await protect(user);

  await page.goto('/login');
  await signIn(page, user.email);
  await expect(codeField(page)).toBeFocused();
  await expectAccessible(page);
  await enterCode(page, '000000');
  // One wrong code leaves 4, so there are five tries in all.
  await expect(page.getByRole('alert')).toHaveText('Código incorrecto. Intentos restantes: 4.');
  await expect(codeField(page)).toHaveValue('000000');
  // Ticked after the failed try, so it goes along with the code that succeeds.
  await page.getByLabel('Recordar este dispositivo por 30 días').check();
  await enterCode(page, codeAt(0));
  await expect(page).toHaveURL(dashboard);

  // Signing out must not make the device forgotten: the password alone then leads to the
  // dashboard.
  await chooseInMenu(page, 'Cerrar sesión');
  await page.getByRole('button', { name: 'Agregar cuenta' }).click();
  await signIn(page, user.email);
  await expect(page).toHaveURL(dashboard);
});

test('no way around the code, and a lock after too many', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  await protect(user);

  await page.goto('/login');
  await signIn(page, user.email);
  await expect(codeField(page)).toBeVisible();
  // Opening the dashboard's address directly must show the prompt and not the page.
  await page.goto('/dashboard');
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Verificación en Dos Pasos');

  // Waiting for the field to be emptied matters: a code entered too early could be wiped by the
  // answer to the one before.
  for (const left of [4, 3, 2, 1]) {
    await enterCode(page, '000000');
    await expect(page.getByRole('alert')).toContainText(`restantes: ${left}.`);
    await expect(codeField(page)).toHaveValue('');
  }
  // The fifth wrong code brings the lock, and this time the field keeps what was typed.
  await enterCode(page, '000000');
  await expect(page.getByRole('alert')).toContainText('Intenta de nuevo más tarde.');
  await expect(codeField(page)).toHaveValue('000000');
  // Even the right code is refused while the lock holds.
  await enterCode(page, codeAt(0));
  await expect(page.getByRole('alert')).toContainText('Intenta de nuevo más tarde.');

  await page.getByRole('button', { name: 'Volver al inicio de sesión' }).click();
  await expect(page.getByRole('heading', { name: 'Tus cuentas guardadas' })).toBeVisible();
});

test('at the code prompt there is no search and no badge, and the terms wait', async ({
  page,
  newUser,
  services,
}) => {
  const user = await newUser();
  await settle(user);
  await protect(user);
  // With this role the account gets past maintenance, so that the notice can show up once the code
  // is entered.
  await grantRole(services.database, user.email, 'owner');
  await storeSetting(services, 'maintenance_mode', true);
  await storeSetting(services, 'legal_docs', { version: 2 });
  // These settings hold for the whole service. They have to go even if a check fails, or other
  // tests would meet them.
  try {
    await page.goto('/login');
    await signIn(page, user.email);
    await expect(codeField(page)).toBeVisible();
    await page.goto('/dashboard');
    await expect(codeField(page)).toBeVisible();
    // Elsewhere this opens the search. The wrong code that follows gives a dialog time to appear,
    // so the count of none isn't taken too early.
    await page.keyboard.press('Control+k');
    await enterCode(page, '000000');
    await expect(page.getByRole('alert')).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    // Exactly these two buttons, in this order, so any other would fail the check.
    await expect(page.getByRole('button')).toHaveText([/Verificar/, /Volver/]);

    await enterCode(page, codeAt(0));
    await expect(codeField(page)).toBeHidden();
    // Both were due all along and come only after the code, which shows that the prompt held them
    // back.
    await expect(page.getByRole('region', { name: 'Aviso de modo mantenimiento' })).toBeVisible();
    await expect(page.getByText('Términos y Condiciones Actualizados')).toBeVisible();
  } finally {
    await storeSetting(services, 'maintenance_mode');
    await storeSetting(services, 'legal_docs');
  }
});

test('the maintenance screen lets a user switch to another account or sign out', async ({
  page,
  newUser,
  newStaff,
  openAs,
  services,
}) => {
  // Only the admin is settled, as the user never gets past the maintenance screen.
  const [user, admin] = [await newUser(), await newStaff('admin')];
  await settle(admin);
  await storeSetting(services, 'maintenance_mode', true);
  try {
    await openAs(user, '/dashboard');
    await page.getByRole('button', { name: 'Cambiar Cuenta' }).click();
    await expect(page).toHaveURL(/\/login$/);

    // Opened afresh, since the switch before has left this account's page.
    await openAs(user, '/dashboard');
    await page.getByRole('button', { name: 'Cerrar Sesión' }).click();
    await expect(page).toHaveURL(/\/login$/);
    await page.getByRole('button', { name: /otra cuenta/i }).click();
    await signIn(page, admin.email);
    // Staff get the application with a notice on it, where the user got a screen in its place.
    await expect(page.getByRole('region', { name: 'Aviso de modo mantenimiento' })).toBeVisible();
  } finally {
    await storeSetting(services, 'maintenance_mode');
  }
});

test('a saved account asks for its code, after a reload too', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  await protect(user);

  await page.goto('/login');
  await signIn(page, user.email);
  await enterCode(page, codeAt(0));
  await chooseInMenu(page, 'Cambiar cuenta');
  // The code is asked for even if the request that locks the session fails.
  await page.route('**/rpc/lock_my_session', (route) => route.abort(), { times: 1 });
  // A saved account spares the password but not the code.
  await page.getByRole('button', { name: user.email }).first().click();
  await expect(codeField(page)).toBeVisible();
  // A new load must not drop the demand for the code either.
  await page.goto('/dashboard');
  // Step 0 was spent at the first sign-in, so this takes the code of step 1.
  await enterCode(page, codeAt(1));
  await expect(page.getByRole('button', { name: 'Menú de la cuenta' })).toBeVisible();
  await expect(page).toHaveURL(dashboard);
});

test('an open page follows what another device decides', async ({ page, newUser }) => {
  const user = await newUser();
  await settle(user);
  // Lets the test skip the half minute further down instead of waiting for it.
  await page.clock.install();
  await page.goto('/login');
  await signIn(page, user.email);
  const menu = page.getByRole('button', { name: 'Menú de la cuenta' });
  await expect(menu).toBeVisible();

  // The factor is switched on from the other session while this page is open and knows nothing of
  // it.
  await protect(user);
  // Any refused request brings the prompt: a search, unless another was quicker.
  await page.keyboard.press('Control+k');
  await expect(page.locator('input:focus')).toBeVisible();
  await page.keyboard.type('anything');
  await enterCode(page, codeAt(0));
  await expect(menu).toBeVisible();

  // Called from `user.client`, so the page's session is among the others that are closed.
  await user.client.rpc('revoke_other_sessions').throwOnError();
  // Thirty seconds pass on the page's clock, enough for it to notice without anybody touching it.
  await page.clock.fastForward(30_000);
  await expect(menu).toBeHidden();
  // Hiding the menu isn't enough: the session has to leave the browser's storage too.
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem('supabase.auth.token')))
    .toBeNull();
});
