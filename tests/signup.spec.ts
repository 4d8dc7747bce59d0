/*
 * Drives registration through a real browser and then checks the database, since a screen can look
 * right while the stored row is wrong. One long test walks from the form through the mailed link
 * and the wizard to the dashboard. The others take single risks: a link opened on another device
 * or in someone else's session, preferences changed in two places at once, and refusals by the
 * form. Pages of one context share a session, while `browser.newPage()` starts an empty one, and
 * the tests use that difference to stand for separate devices.
 */
import type { Page } from '@playwright/test';
import { moduleCards } from '@/pages/auth/onboarding/modules';
import { expect, expectAccessible, type TestUser, test, testPassword } from './fixtures.ts';
import { button, fillSignUp, press } from './locators.ts';
import { mailedLink, settle, storedRows, storeSetting } from './service.ts';

const submit = (page: Page) => page.getByRole('button', { name: 'Registrarme' });

test('from the form to the dashboard', async ({ page, context, connection, services }) => {
  // Triples the time limit, because this one test covers the form, the mail, the wizard and the
  // stored result.
  test.slow();
  const email = 'ana.ruiz@example.org';
  // The final check expects every module card except one, so all modules have to be active before
  // the wizard offers them.
  await services.database.asPlatform((sql) =>
    sql('update public.app_modules set is_active = true'),
  );
  await page.goto(`/signup?email=${email}`);
  await expect(page.getByLabel('Correo electrónico')).toHaveValue(email);
  await expectAccessible(page);
  await fillSignUp(page, email, '@ana.ruiz');
  await expect(page.getByRole('img', { name: 'Nombre de usuario disponible' })).toBeVisible();
  await submit(page).click();

  await expect(page).toHaveURL(/\/verify-email$/);
  await expect(page.getByText(email)).toBeVisible();
  await expect(page.getByRole('button', { name: /^Espera \d+s para reenviar$/ })).toBeDisabled();
  await expect(page.getByRole('link', { name: '/mailbox' })).toHaveAttribute(
    'href',
    `${services.url}/mailbox`,
  );
  await expectAccessible(page);

  const mailApp = await context.newPage();
  // What is read of the account can take its time.
  await connection.fail('hang', { url: '/rest/v1/' });
  await mailApp.goto(await mailedLink(services, email));
  await expect(mailApp.getByRole('heading', { name: 'Correo verificado.' })).toBeVisible();
  // Restored only after the heading was seen, which proves that the confirmation shows while
  // account reads still hang.
  connection.restore();
  await mailApp.getByRole('link', { name: 'Continuar a Inicio de Sesión' }).click();
  await expect(mailApp).toHaveURL(/\/onboarding$/);
  // The link's tokens still work, so they must not be in the history.
  await mailApp.goBack();
  // The `$` matters: the address must end at the path, with no query or hash left behind it.
  await expect(mailApp).toHaveURL(/\/email-confirmed$/);
  await mailApp.goto(await mailedLink(services, email));
  await expect(mailApp.getByText('Si ya confirmaste tu correo')).toBeVisible();
  await mailApp.close();

  // The page that waited for the mail has moved on by itself.
  await expect(page).toHaveURL(/\/onboarding$/);
  await page.getByRole('button', { name: 'Continuar' }).click();
  await page.getByRole('button', { name: 'Continuar' }).click();
  await page.getByRole('button', { name: 'Siguiente' }).click();
  await page.getByRole('button', { name: 'Oscuro' }).click();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Siguiente' }).click();
  // The cards start out chosen, so this press takes Projects away, and `projects` is the one id
  // missing from the stored list below.
  await page.getByRole('button', { name: 'Proyectos' }).click();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Siguiente' }).click();
  await page.getByRole('button', { name: 'En otro momento' }).click();
  await page.getByRole('button', { name: 'Empezar a disfrutar' }).click();
  await expect(page).toHaveURL(/\/dashboard$/);
  // A finished wizard can't be entered again by its address.
  await page.goto('/onboarding');
  await expect(page).toHaveURL(/\/dashboard$/);

  const [account] = await services.database.asPlatform((sql) =>
    sql(
      `select username, full_name, accepted_terms_at is not null as accepted, preferences
       from app_users join app_user_preferences on user_id = app_users.id where email = $1`,
      [email],
    ),
  );
  // `toMatchObject` overlooks additional keys, but compares arrays whole: `dashboard_modules` must
  // have the same ids in the same order as `moduleCards`.
  expect(account).toMatchObject({
    username: 'anaruiz',
    full_name: 'Ana Ruiz',
    accepted: true,
    preferences: {
      hasCompletedOnboarding: true,
      theme: 'dark',
      dashboard_modules: moduleCards.map(({ id }) => id).filter((id) => id !== 'projects'),
    },
  });
});

test('a link from a mail speaks the account’s language on another device, and leaves it so', async ({
  newUser,
  services,
  browser,
}) => {
  const email = 'ann.lee@example.org';
  const { client } = await newUser();
  await client.auth.signUp({
    email,
    password: testPassword,
    options: { emailRedirectTo: `${services.url}/email-confirmed`, data: { language: 'en' } },
  });
  // Kept for the whole test: the phone uses the link up, and the tablet then needs that same spent
  // link.
  const link = await mailedLink(services, email);
  const phone = await browser.newPage();
  // It has shown the site in Spanish, its first language, before.
  await phone.goto(`${services.url}/forgot-password`, { waitUntil: 'networkidle' });
  await phone.goto(link);
  await expect(phone.getByRole('heading', { name: 'Email verified.' })).toBeVisible();
  // A function rather than a result, so that each round of the poll queries again; the language
  // may be stored after the heading shows.
  const languages = () =>
    services.database.asPlatform((sql) =>
      sql(
        `select preferences ->> 'language' as language from app_user_preferences
         join app_users on app_users.id = user_id where email = $1`,
        [email],
      ),
    );
  await expect.poll(languages).toEqual([{ language: 'en' }]);
  await phone.close();

  const tablet = await browser.newPage();
  await tablet.goto(`${services.url}/login`, { waitUntil: 'networkidle' });
  await tablet.goto(link);
  await expect(tablet.getByRole('heading', { name: 'Link expired or already used' })).toBeVisible();
  // Nobody has chosen English there, either.
  await tablet.goto(link.replace('language=en', 'language=es'));
  await expect(tablet.getByRole('heading', { name: /^Enlace expirado/ })).toBeVisible();
  await tablet.close();
});

test('a confirmation leads its owner past whoever is signed in there', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const bea = await newUser();
  await settle(bea);
  const email = 'eva.link@example.org';
  const emailRedirectTo = `${services.url}/email-confirmed`;
  // A client of its own signs up, so the session that belongs to `bea` is not touched.
  await services
    .createClient()
    .auth.signUp({ email, password: testPassword, options: { emailRedirectTo } });
  await openAs(bea, '/dashboard');
  await page.goto(await mailedLink(services, email));
  await expect(page.getByText(`la cuenta de ${bea.email}`)).toBeVisible();
  await page.getByRole('link', { name: 'Continuar a Inicio de Sesión' }).click();
  await expect(page.getByLabel('Correo o nombre de usuario')).toHaveValue(email);
  await page.goBack();
  // `[^&]+$` allows a single parameter in the hash, so the address keeps the email for the login
  // form and no tokens beside it.
  await expect(page).toHaveURL(/\/email-confirmed#email=[^&]+$/);
});

/** As another device does: the database merges the changes. */
const chooseElsewhere = async ({ client, id }: TestUser, chosen: object) =>
  client
    .from('app_user_preferences')
    .update({ changes: Object.entries(chosen).map(([key, value]) => ({ path: [key], value })) })
    .eq('user_id', id)
    .throwOnError();

test('skipping the wizard that was finished on another device keeps the choices made there', async ({
  page,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user, { hasCompletedOnboarding: false });
  // The page hears of the other device only when it asks.
  await page.routeWebSocket(/realtime/, () => {});
  await openAs(user, '/onboarding');
  await expect(button(page, 'Saltar')).toBeVisible();
  // The page must have read the old preferences before the other device writes, or there would be
  // no stale copy to test.
  await page.waitForLoadState('networkidle');
  const chosen = { hasCompletedOnboarding: true, theme: 'dark', dashboard_modules: ['finance'] };
  await chooseElsewhere(user, chosen);

  await press(page, 'Saltar');
  await expect(button(page, 'Saltar')).toBeHidden();
  await page.reload({ waitUntil: 'networkidle' });
  // Exactly one row may exist, and its `dashboard_modules` must still be just `finance`, not the
  // wizard's own selection.
  expect(await storedRows(user, 'app_user_preferences', 'preferences', 'id')).toMatchObject([
    { preferences: chosen },
  ]);
});

test('a first run skipped without a connection keeps the choices made on another device', async ({
  page,
  context,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user);
  for (const [path, chosen] of [
    ['/finance', { finance_onboarding: true, finance_currency: 'EUR' }],
    ['/calendar', { calendar_onboarding: true, calendar_view: 'weekly' }],
    ['/recipes', { recipes_onboarding: true, recipes_diet: 'vegan' }],
    ['/selfcare', { selfcare_onboarding: true, selfcare_goal: 'body' }],
  ] as const) {
    await openAs(user, path);
    await expect(button(page, 'Saltar')).toBeVisible();
    await page.waitForLoadState('networkidle');
    // Cuts off the browser only. `chooseElsewhere` writes through the test's own client, so its
    // change arrives while the page knows nothing of it.
    await context.setOffline(true);
    await chooseElsewhere(user, chosen);
    await press(page, 'Saltar');
    await expect(button(page, 'Saltar')).toBeHidden();

    // Listening starts before the connection returns, since the queued PATCH may go out at once.
    // Awaiting here would block, as nothing is sent while offline.
    const sent = page.waitForResponse(
      (response) =>
        response.url().includes('app_user_preferences') && response.request().method() === 'PATCH',
    );
    await context.setOffline(false);
    expect((await sent).ok()).toBe(true);
    expect(await storedRows(user, 'app_user_preferences', 'preferences', 'id')).toMatchObject([
      { preferences: chosen },
    ]);
  }
});

test('what stands against an account is said, and what was typed stays', async ({
  page,
  newUser,
  services,
}) => {
  // Stored with capitals and typed without them below: names that differ only in case count as the
  // same.
  const known = await newUser({ username: 'Taken_Name' });
  await page.goto('/signup');
  await fillSignUp(page, known.email, 'taken_name');
  await expect(page.getByRole('alert')).toHaveText('El nombre de usuario ya está en uso.');
  await expect(submit(page)).toBeDisabled();
  const username = page.getByRole('textbox', { name: 'Nombre de usuario' });
  // Unlike a taken name, a reserved one leaves the button enabled and is refused only on
  // submitting.
  await username.fill('admin');
  await submit(page).click();
  await expect(page.getByRole('alert')).toHaveText(
    'Este nombre de usuario está reservado por el sistema.',
  );
  await username.fill('free_name');

  const password = page.getByLabel('Contraseña *', { exact: true });
  await password.fill('short');
  await expect(submit(page)).toBeDisabled();
  // Long enough to enable the button, but different from the confirmation that `fillSignUp` typed.
  await password.fill('another password');
  await submit(page).click();
  await expect(page.getByRole('alert')).toHaveText('Las contraseñas no coinciden.');
  await expect(page.getByRole('alert')).toBeInViewport();

  await password.fill(testPassword);
  await submit(page).click();
  await expect(page.getByRole('alert')).toHaveText('Este correo ya está registrado.');

  const closed = 'Los registros están temporalmente suspendidos. Por favor intenta más tarde.';
  await storeSetting(services, 'registration_enabled', 'false');
  try {
    // A fresh address, so that the refusal can come only from closed registration and not from the
    // email already in use.
    await page.getByLabel('Correo electrónico').fill('new.person@example.org');
    await submit(page).click();
    await expect(page.getByRole('alert')).toHaveText(closed);
    await expect(page.getByLabel('Nombre completo')).toHaveValue('Ana Ruiz');
  } finally {
    // Runs even when an expectation fails; otherwise registration would stay closed for later
    // tests on the same database.
    await storeSetting(services, 'registration_enabled');
  }
});
