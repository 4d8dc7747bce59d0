/*
 * Follows a password reset from the request through the mailed link to the new password, and tries
 * the ways in which a link may fail or reach the wrong account. Links come from the service's
 * mails through `mailedLink`, which doesn't wait, so the request must have been answered before it
 * is called. Accounts are made outside the page, and their own clients later tell which password
 * counts on the server. Where a request has to fail, the test intercepts it in the browser, so the
 * service itself keeps running as usual.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test, testPassword } from './fixtures.ts';
import { mailedLink, settle } from './service.ts';

/**
 * Expects the request form to be open. Returns only after the page has confirmed the mail, since
 * `mailedLink` throws when it finds none.
 */
async function askForLink(page: Page, email: string) {
  await page.getByLabel('Correo electrónico').fill(email);
  await page.getByRole('button', { name: 'Enviar enlace' }).click();
  await expect(page.getByText('Revisa tu correo para restablecer la contraseña.')).toBeVisible();
  await expect(page.getByRole('link', { name: '/mailbox' })).toBeVisible();
}

/**
 * Shown wherever the form for a new password is refused, so the tests look for its presence and
 * its absence alike.
 */
const expiredPanel = (page: Page) =>
  page.getByRole('dialog', { name: 'Enlace expirado o ya utilizado' });

test('a new password by mail; its link works once', async ({ page, newUser, services }) => {
  test.slow();
  const { email, client } = await newUser();
  await page.goto('/login');
  await page.getByRole('link', { name: '¿Olvidaste tu contraseña?' }).click();
  // The domain has no dot, so the address is refused, and the same form then takes the real one.
  await page.getByLabel('Correo electrónico').fill('nobody@example');
  await page.getByRole('button', { name: 'Enviar enlace' }).click();
  await expect(page.getByRole('alert')).toHaveText('Ingresa un correo válido.');
  await expectAccessible(page);
  await askForLink(page, email);

  // Kept for the end of the test, where the same link is opened a second time.
  const link = await mailedLink(services, email);
  await page.goto(link);
  // The address has to end without any token in it.
  await expect(page).toHaveURL(/\/reset-password$/);
  // Waits for the network to go quiet, because a panel that hasn't appeared yet would pass as
  // hidden too.
  await page.reload({ waitUntil: 'networkidle' });
  await expect(expiredPanel(page)).toBeHidden();
  const password = page.getByLabel('Nueva contraseña', { exact: true });
  const repeated = page.getByLabel('Confirmar nueva contraseña');
  const submit = page.getByRole('button', { name: 'Actualizar contraseña' });
  // Three tries in order: two different entries, the password the account already has, and a new
  // one. The refused ones must leave the link usable for the next.
  await password.fill('brand new');
  await repeated.fill('brand old');
  await submit.click();
  await expect(page.getByRole('alert')).toHaveText('Las contraseñas no coinciden.');
  await password.fill(testPassword);
  await repeated.fill(testPassword);
  await submit.click();
  await expect(page.getByRole('alert')).toHaveText(
    'La nueva contraseña debe ser distinta de la anterior.',
  );
  await password.fill('brand new');
  await repeated.fill('brand new');
  await submit.click();
  await expect(page.getByText('Contraseña actualizada. Redirigiendo...')).toBeVisible();
  // This account was never settled, so it goes on to the first run and not to the dashboard.
  await expect(page).toHaveURL(/\/onboarding$/);
  // Going back skips the form and the link, which must not stay in the history.
  await page.goBack();
  await expect(page).toHaveURL(/\/forgot-password$/);

  const { data } = await client.auth.signInWithPassword({ email, password: 'brand new' });
  expect(data.session).not.toBeNull();

  // Without the stored session, only the link could open the form, and it has been used.
  await page.evaluate(() => localStorage.clear());
  await page.goto(link);
  await expect(expiredPanel(page)).toBeVisible();
});

test('without a link nobody gets the form, signed in or not', async ({ page, newUser, openAs }) => {
  await page.goto('/reset-password');
  await expect(expiredPanel(page)).toBeVisible();
  // This session is real, but it comes from no mail. Adding `type=recovery` to its tokens by hand
  // must not be enough to set a password.
  const stranger = await newUser();
  const { session } = (await stranger.client.auth.getSession()).data;
  const tokens = `access_token=${session?.access_token}&refresh_token=${session?.refresh_token}`;
  await page.goto(`/#${tokens}&type=recovery`);
  await page.getByRole('button', { name: 'Volver al inicio de sesión' }).click();
  await expect(page.getByLabel('Correo o nombre de usuario')).toBeVisible();
  // The same holds for somebody who is properly signed in and just opens the address.
  await openAs(await newUser(), '/reset-password');
  await expect(expiredPanel(page)).toBeVisible();
});

test('a link that lands on the start page leads to the form, also on a slow phone', async ({
  page,
  newUser,
  services,
}) => {
  test.slow();
  const user = await newUser();
  await settle(user);
  await user.client.auth.resetPasswordForEmail(user.email);
  // The hosted service leads there when a mail was asked for without a page, as the console does.
  const answer = await fetch(await mailedLink(services, user.email), { redirect: 'manual' });
  // The redirect wasn't followed, so its target is read from the header. Only the part after # is
  // taken over, as that carries the session, and it is put on this application's start page.
  const { hash } = new URL(answer.headers.get('location') ?? '');
  const phone = await page.context().newCDPSession(page);
  // Makes the processor six times slower. This goes through the DevTools protocol, which Chromium
  // browsers offer.
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await page.goto(`/${hash}`);
  await expect(page.getByLabel('Nueva contraseña', { exact: true })).toBeVisible({
    timeout: 30_000,
  });
  await expect(page).toHaveURL(/\/reset-password$/);

  await phone.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  // The request does reach the server, and only its answer is lost. The page sees a network error
  // although the password is stored. With `times: 1` the second try goes through.
  await page.route(
    '**/auth/v1/user',
    async (route) => {
      await route.fetch();
      await route.abort('connectionreset');
    },
    { times: 1 },
  );
  await page.getByLabel('Nueva contraseña', { exact: true }).fill('brand new');
  await page.getByLabel('Confirmar nueva contraseña').fill('brand new');
  const save = page.getByRole('button', { name: 'Actualizar contraseña' });
  await save.click();
  await expect(page.getByText(/^Problema de red/)).toBeVisible();
  // It is stored, and the link lets its session store no other.
  await save.click();
  await expect(page).toHaveURL(/\/dashboard$/);
});

test('a link changes its own account’s password, although opening it failed at first', async ({
  page,
  newUser,
  services,
}) => {
  test.slow();
  const [ana, bea] = [await newUser(), await newUser()];
  // Both mails are sent before a page opens, so Bea's link is ready while Ana's session is the
  // open one.
  for (const { client, email } of [ana, bea]) await client.auth.resetPasswordForEmail(email);
  // This session may set a password, too.
  await page.goto(await mailedLink(services, ana.email));
  await expect(page.getByLabel('Nueva contraseña', { exact: true })).toBeVisible();
  await expect(page).toHaveURL(/\/reset-password$/);
  // Stays in force until `unroute`, so repeated tries fail as well and the page has to report the
  // error.
  await page.route('**/auth/v1/user', (route) =>
    route.fulfill({ status: 429, json: { code: 429, msg: 'Too many requests' } }),
  );
  await page.goto(await mailedLink(services, bea.email));
  // Ana's session is open, so the page asks before it goes on with Bea's link.
  await page.getByRole('button', { name: 'Continuar' }).click();
  await expect(page.getByRole('heading', { name: 'Error de conexión' })).toBeVisible({
    timeout: 25_000,
  });
  // From here the form has to work without the link being opened again.
  await page.unroute('**/auth/v1/user');
  await page.getByLabel('Nueva contraseña', { exact: true }).fill('brand new');
  await page.getByLabel('Confirmar nueva contraseña').fill('brand new');
  await page.getByRole('button', { name: 'Actualizar contraseña' }).click();
  await expect(page).toHaveURL(/\/onboarding$/);
  // Ana's old password must still count and Bea's must be the new one. Had the form used the
  // session that was open before, it would be the other way round.
  for (const [{ client, email }, password] of [
    [ana, testPassword],
    [bea, 'brand new'],
  ] as const) {
    expect((await client.auth.signInWithPassword({ email, password })).error).toBeNull();
  }
});

test('no link puts another account in the place of the open one unasked', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  test.slow();
  const [ana, eve] = [await newUser(), await newUser()];
  await settle(ana);
  await openAs(ana, '/dashboard');
  await expect(page).toHaveURL(/\/dashboard$/);
  const { session } = (await eve.client.auth.getSession()).data;
  const tokens = `#access_token=${session?.access_token}&refresh_token=${session?.refresh_token}`;
  await eve.client.auth.resetPasswordForEmail(eve.email);
  // Only the token is read from the mail. The link itself isn't opened, so the token is still
  // unused further down.
  const token = new URL(await mailedLink(services, eve.email)).searchParams.get('token');
  // Going by way of an empty page forces a full load, as a change after the # alone wouldn't start
  // the application again. The quiet network gives it time to act on the tokens before the account
  // is read.
  const open = async (path: string) => {
    await page.goto('about:blank');
    await page.goto(path, { waitUntil: 'networkidle' });
  };
  // Tells the account from the stored session. Without one the parsing throws, so losing the
  // session fails the test as well.
  const signedIn = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('supabase.auth.token') ?? '').user.id);

  for (const path of ['/settings', '/', '/email-confirmed']) {
    await open(path + tokens);
    expect(await signedIn(), path).toBe(ana.id);
  }
  await open(`/${tokens}&type=recovery`);
  await page.getByRole('button', { name: 'Volver al inicio de sesión' }).click();
  await expect(page).toHaveURL(/\/dashboard$/);
  expect(await signedIn()).toBe(ana.id);
  // A genuine token does get a question, which names the account that is open now. Cancelling must
  // not use the token up, since the next visit needs it again.
  await open(`/reset-password?token_hash=${token}`);
  await expect(page.getByText(`la cuenta de ${ana.email}`)).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await expect(page).toHaveURL(/\/dashboard$/);
  expect(await signedIn()).toBe(ana.id);
  await open(`/reset-password?token_hash=${token}`);
  await page.getByRole('button', { name: 'Continuar' }).click();
  await expect(page.getByLabel('Nueva contraseña', { exact: true })).toBeVisible();
  // Only after the explicit yes does Eve's session take the place of Ana's.
  await expect.poll(signedIn).toBe(eve.id);
});

test('a link that couldn’t be opened is void once somebody else has signed in', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const [ana, bea] = [await newUser(), await newUser()];
  await ana.client.auth.resetPasswordForEmail(ana.email);
  // Decided anew for each request: it fails while the address still carries the link's tokens, and
  // later ones pass.
  await page.route('**/auth/v1/user', (route) =>
    page.url().includes('access_token') ? route.abort() : route.fallback(),
  );
  // Registered before the link opens and awaited after, so that the failure has surely happened
  // when Bea signs in.
  const failure = page.waitForEvent('requestfailed');
  await page.goto(await mailedLink(services, ana.email));
  await failure;
  await openAs(bea, '/dashboard');
  // The number of history entries in between isn't fixed, so it goes back until the form's address
  // returns.
  while (!page.url().includes('/reset-password')) await page.goBack();
  await expect(expiredPanel(page)).toBeVisible();
});

test('an old link leads to a new one', async ({ page, newUser, services }) => {
  const { id, email } = await newUser();
  await page.goto('/forgot-password');
  await askForLink(page, email);
  // Ages the token in the database by two days instead of waiting for it to expire.
  await services.database.asPlatform((sql) =>
    sql(
      `update auth.one_time_tokens set created_at = now() - interval '2 days' where user_id = $1`,
      [id],
    ),
  );

  await page.goto(await mailedLink(services, email));
  await expect(expiredPanel(page)).toBeVisible();
  // Closes the panel to reach the page beneath it, which has its own button for a new link.
  await page.keyboard.press('Escape');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Solicitar nuevo enlace' }).click();
  await askForLink(page, email);
  // Two mails have gone to this address by now, and `mailedLink` has to pick the newer one.
  await page.goto(await mailedLink(services, email));
  await expect(page.getByLabel('Nueva contraseña', { exact: true })).toBeVisible();
  await expect(expiredPanel(page)).toBeHidden();
});
