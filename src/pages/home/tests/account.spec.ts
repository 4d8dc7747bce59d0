/*
 * Drives the profile, the settings and the deletion of an account in a browser, and checks the
 * outcome on the page and, where it matters, in the stored rows. The tests work on users made for
 * them, so they don't depend on each other's data. Where a request is made to fail, the order is
 * to break it, act, check the message and restore the connection before the next attempt.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test } from '@tests/fixtures';
import { mailedLink, settle, storedRows } from '@tests/service';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

test('the profile, the notification switches and the release notes', async ({
  page,
  services,
  newUser,
  openAs,
}) => {
  const [user, other] = [await newUser(), await newUser()];
  await settle(user);
  // Part of the other user's id goes into the name, so that a row left by another run is unlikely
  // to hold it already.
  const taken = `taken_${other.id.slice(0, 8)}`;
  await services.database.asPlatform(async (sql) => {
    await sql('update public.app_users set username = $1 where id = $2', [taken, other.id]);
    // One statement writes the release and its translation, because the second needs the id that
    // the first returns. The text is English only, and the Spanish page is still expected to show
    // it, with the starred word as a strong element.
    await sql(`with release as (insert into public.app_changelogs (version) values ('0.9.1') returning id)
      insert into public.app_changelog_translations select id, 'en', '**Faster** lists' from release`);
  });
  await openAs(user, '/settings');

  await press(page, 'Editar');
  const username = page.getByLabel('Nombre de usuario (@usuario)');
  await username.fill(taken);
  await expect(page.getByText('El nombre de usuario ya está en uso.')).toBeVisible();
  const free = `ana_${user.id.slice(0, 8)}`;
  // The @ is typed on purpose: after the reload the field has to hold the name without it.
  await username.fill(`@${free}`);
  await page.getByLabel('Nombre Completo').fill('Ana Ruiz');
  await page.getByLabel('Género').selectOption('Femenino');
  await press(page, 'Guardar Cambios');
  await expect(page.getByText('Cambios guardados.')).toBeVisible();
  await page.locator('[type=file]').setInputFiles('public/icons/icon-192.png');
  // AR are the initials of the name just saved. The natural width shows that the uploaded picture
  // itself was loaded, which the mere presence of an image element would not.
  await expect(page.getByRole('img', { name: 'AR' })).toHaveJSProperty('naturalWidth', 192);
  await expectAccessible(page);

  // The reload drops what the page held in memory, so the values seen next come from storage. A
  // username that has been changed is expected to be locked.
  await page.reload();
  await expect(username).toHaveValue(free);
  await expect(username).toBeDisabled();
  await expect(page.getByLabel('Género').locator(':checked')).toHaveText('Femenino');
  await press(page, 'Cambiar Contraseña');
  await press(page, 'Sí, enviar');
  await expect(page.getByText(/Correo de recuperación enviado.*\/mailbox/)).toBeVisible();
  await press(page, 'Cambiar Correo Electrónico');
  const newEmail = page.getByLabel('Nuevo correo electrónico');
  // An address in use has to be refused with the form still open, so that the free one can be
  // typed into the same field.
  await newEmail.fill(other.email);
  await press(page, /^Enviar/);
  await expect(page.getByText('Este correo ya está registrado.')).toBeVisible();
  await newEmail.fill(`${free}@example.com`);
  await press(page, /^Enviar/);
  await expect(page.getByText('Revisa ambos correos')).toBeVisible();
  // The links open in a tab of their own, so the settings page stays where it is for the steps
  // that follow.
  const mailApp = await page.context().newPage();
  // The change needs both mailboxes. The link sent to the new address is opened first and may only
  // report that the other one is outstanding; the link sent to the old address then completes it.
  for (const [address, title] of [
    [`${free}@example.com`, 'Falta tu otro correo.'],
    [user.email, 'Correo verificado.'],
  ] as const) {
    await mailApp.goto(await mailedLink(services, address));
    await expect(mailApp.getByRole('heading', { name: title })).toBeVisible();
  }
  await mailApp.close();

  await press(page, 'Atrás');
  await expect(page.getByRole('heading', { name: 'Ana Ruiz' })).toBeVisible();
  await press(page, /^Notificaciones/);
  await page.getByRole('switch', { name: 'Soporte Técnico' }).click();
  // Polled, because the click returns before the write has to be stored.
  await expect
    .poll(() => storedRows(user, 'app_user_preferences', 'preferences', 'user_id'))
    .toMatchObject([{ preferences: { notif_support: false } }]);
  await press(page, 'Atrás');
  await press(page, 'Info de la App');
  await expect(page.getByRole('strong')).toHaveText('Faster');
  // The wait starts before the click, since a popup opened in between would be missed. The loop
  // awaits the same promise each time and so gets the same page.
  const opened = page.waitForEvent('popup');
  await page.getByRole('link', { name: 'Licencias Open Source' }).click();
  for (const name of ['react-dom', 'workbox-core', '@material-symbols', 'react-native']) {
    await expect((await opened).locator('pre')).toContainText(name);
  }
});

test('a save whose answer was lost can be taken back', async ({
  page,
  connection,
  newUser,
  openAs,
}) => {
  const user = await newUser({ name: 'Ana' });
  await settle(user);
  await openAs(user, '/edit-profile');
  const name = page.getByLabel('Nombre Completo');
  await name.fill('Eva');
  // The write goes through but its answer doesn't, so the database may hold Eva while the page has
  // only seen an error.
  await connection.fail('lose-answer', { url: 'app_users', method: 'PATCH' });
  await press(page, 'Guardar Cambios');
  await expect(page.getByText('No pudimos conectar')).toBeVisible();

  connection.restore();
  // Ana is the name the page started with. A form that compared it with its old copy would find
  // nothing to save and leave Eva stored, so the last line reads the row itself.
  await name.fill('Ana');
  await press(page, 'Guardar Cambios');
  await expect(page.getByText('Cambios guardados.')).toBeVisible();
  expect(await storedRows(user, 'app_users', 'full_name')).toEqual([{ full_name: 'Ana' }]);
});

test('an open profile shows the name that another device has given, and keeps what was typed', async ({
  page,
  newUser,
  openAs,
}) => {
  const user = await newUser({ name: 'Ana' });
  await settle(user);
  await openAs(user, '/edit-profile');
  const username = page.getByLabel('Nombre de usuario (@usuario)');
  await username.fill('typed_here');
  // The builder sends nothing until it is awaited on the next line, when the username has already
  // been typed.
  const renamed = user.client.from('app_users').update({ full_name: 'Iris' }).eq('id', user.id);
  await renamed.throwOnError();
  // The untouched field follows the other device, while the edited one keeps its text.
  await expect(page.getByLabel('Nombre Completo')).toHaveValue('Iris');
  await expect(username).toHaveValue('typed_here');
});

/**
 * Stores one recipe and one file in each of four buckets, the numbers that leftOf is compared with
 * later. The path starts with the user's id because the files are counted by that prefix.
 */
async function fill({ client, id }: TestUser) {
  await client.from('recipes').insert({ user_id: id, title: 'Lentejas' }).throwOnError();
  for (const bucket of ['avatars', 'recipe-images', 'finance-receipts', 'academic_resources']) {
    const { error } = await client.storage
      .from(bucket)
      .upload(`${id}/a/b.png`, new Blob(['x'], { type: 'image/png' }));
    // A refused upload comes back as an error value and doesn't throw, so it has to be checked
    // here.
    expect(error).toBeNull();
  }
}

test('a backup, and then the account goes with its files while another stays', async ({
  page,
  services,
  connection,
  newUser,
  openAs,
}) => {
  const [user, other] = [await newUser(), await newUser()];
  await Promise.all([settle(user), fill(user), fill(other)]);
  // Asks the database directly, which still works once the account is gone. The casts turn the
  // bigint counts into plain integers for the comparison.
  const leftOf = async ({ id }: TestUser) => {
    const [counts] = await services.database.asPlatform((sql) =>
      sql(
        `select (select count(*)::int from auth.users where id = $1) as accounts,
           (select count(*)::int from public.recipes where user_id = $1) as recipes,
           (select count(*)::int from storage.objects where name like $1::text || '/%') as files`,
        [id],
      ),
    );
    return counts;
  };
  await openAs(user, '/settings');

  const download = page.waitForEvent('download');
  await press(page, /^Copia de Seguridad/);
  const backup = JSON.parse(await readFile(await (await download).path(), 'utf8'));
  // The first recipes is the group in the file, the second the list inside it.
  expect(backup.data.recipes.recipes).toMatchObject([{ title: 'Lentejas', user_id: user.id }]);

  // The space after the word checks that the confirmation accepts it with blanks around it.
  const remove = async () => {
    await press(page, /^Eliminar mi cuenta/);
    await page.getByRole('dialog').getByRole('textbox').fill('eliminar ');
    await press(page, 'Eliminar definitivamente');
  };
  // Listing the files comes before any removal, so a failure here has to leave the account, the
  // recipe and all four files, and to show the plain message.
  await connection.fail('gateway', { url: 'list_my_files' });
  await remove();
  await expect(page.getByText('No se pudo eliminar la cuenta.')).toBeVisible();
  expect(await leftOf(user)).toEqual({ accounts: 1, recipes: 1, files: 4 });
  connection.restore();
  // Now the files are removed before the request for the account fails, hence the message about an
  // interruption.
  await connection.fail('gateway', { url: 'delete_my_account' });
  await remove();
  await expect(page.getByText('La eliminación se interrumpió')).toBeVisible();
  connection.restore();
  // The account does go this time, but the answer is lost. The page has to find out that the user
  // no longer exists and report success.
  await connection.fail('lose-answer', { url: 'delete_my_account' });
  await remove();
  await expect(page.getByText('Tu cuenta fue eliminada')).toBeVisible();
  await expect(page.getByText(user.email)).toBeHidden();
  expect(await leftOf(user)).toEqual({ accounts: 0, recipes: 0, files: 0 });
  expect(await leftOf(other)).toEqual({ accounts: 1, recipes: 1, files: 4 });
});
