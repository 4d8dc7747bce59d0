/*
 * Drives the admin console in a browser and checks that what staff do there reaches users' open
 * pages, the mail and the database. The tests make their own accounts and often keep a second
 * device open, to see changes arrive there. Settings, modules and announcements are shared by
 * everyone, so they are put back after each test. Texts are matched in Spanish, as the pages show
 * them.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '@tests/fixtures';
import { button } from '@tests/locators';
import { settle, storeSetting } from '@tests/service';
import { grantRole } from '../../../services/roles.ts';
import { answerTranslations, enterPin, expectText, field, tab, withPin } from './console.ts';

// Two minutes per test, because each one walks through a long story, often with several pages
// open.
test.describe.configure({ timeout: 120_000 });

// Runs after a failed test too, so one that stops halfway doesn't leave the app locked or a module
// off for the next.
test.afterEach(async ({ services }) => {
  // These settings belong to the whole app and not to a test's account, so new users alone
  // wouldn't separate the tests.
  for (const key of ['maintenance_mode', 'legal_docs', 'dynamic_links', 'app_versions']) {
    await storeSetting(services, key);
  }
  await services.database.asPlatform(async (sql) => {
    await sql("update app_modules set is_active = true where id = 'finance'");
    await sql('delete from app_announcements');
    await sql('delete from app_changelogs');
    await sql('delete from app_legal_documents');
    await sql('delete from recipe_publications');
  });
});

// One story whose steps build on each other: the change of PIN begun in the settings stays pending
// through the lockout and the recovery, and is completed at the end with the mailed PIN.
test('the first owner sets a PIN, is locked out, recovers it by mail and changes it', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  // Without a role, the console sends the user to the dashboard.
  const owner = await newUser();
  await settle(owner);
  await openAs(owner, '/admin');
  await expect(page).toHaveURL(/dashboard/);

  await grantRole(services.database, owner.email, 'owner');
  await page.goto('/admin?tab=settings');
  // The first entry chooses the PIN and the second confirms it. After a mismatch both steps start
  // over, hence the four entries.
  await enterPin(page);
  await expectText(page, 'Confirma tu nuevo PIN');
  await enterPin(page, '111111');
  await expectText(page, 'Los PIN no coinciden');
  await enterPin(page);
  await expectText(page, 'Confirma tu nuevo PIN');
  await enterPin(page);

  await tab(page, 'Legal & Seguridad').click();
  // The letter must be dropped, which leaves 007007; the zeros in front show whether the PIN is
  // treated as text all the way.
  await page.getByLabel('PIN de Seguridad (Personal)').fill('00a7007');
  await button(page, 'Actualizar PIN').click();
  // Each wrong PIN must use up one attempt, so the answers come in this order and the fifth one
  // locks.
  for (const answer of [
    'restantes: 4',
    'restantes: 3',
    'restantes: 2',
    'restantes: 1',
    'bloqueado',
  ]) {
    await enterPin(page, '999999');
    await expectText(page, answer);
  }
  await button(page, /Olvidaste tu PIN/).click();
  await expectText(page, 'Se ha enviado un nuevo PIN');
  const mail = (await services.mails()).find(({ to }) => to === owner.email);
  // Clicking the recovery button took the focus away, so the field needs it back before the PIN is
  // typed.
  await page.getByRole('dialog').getByLabel('PIN de 6 dígitos').focus();
  // Holds the check of the PIN until a click outside the dialog has happened. That click must not
  // lose the change that is waiting for the answer.
  await page.context().route('**/pin/verify', async (route) => {
    // Beside the dialog, while the PIN is checked.
    await page.mouse.click(5, 5);
    await route.continue();
  });
  await enterPin(page, mail?.text.match(/PIN: (\d{6})/)?.[1]);
  await expectText(page, 'PIN actualizado correctamente');
  // Asks the database itself, with the owner's own client, so the success message isn't the only
  // proof.
  const { data } = await owner.client.rpc('verify_admin_pin', { p_pin: '007007' });
  expect(data).toMatchObject({ valid: true });
});

/** Every text in localStorage and IndexedDB. */
async function deviceStorage(page: Page) {
  // IndexedDB has to be asked for, as Playwright leaves it out of the storage state by default.
  return JSON.stringify(await page.context().storageState({ indexedDB: true }));
}

// Follows one account through a change of details, a suspension and a reactivation, with its
// owner's page open. The audit log at the end depends on exactly these actions having been taken,
// in this order.
test('changes to an account reach its open page and the audit log', async ({
  page,
  newUser,
  newStaff,
  openAs,
  secondDevice,
}) => {
  const user = await newUser();
  await settle(user);
  // Signed in under the old address, to see below what the change of email does to that session.
  const former = (await secondDevice(user, '/settings')).page;
  // The address asks for a tab that an admin may not see; the console must open the users instead
  // and not offer the tab.
  await openAs(await withPin(await newStaff('admin')), '/admin?tab=owner-metrics');
  await expect(page).toHaveURL(/tab=users/);
  await expect(tab(page, 'Dirección')).toHaveCount(0);

  // Upper case, to check that the search ignores it.
  await field(page, 'Buscar correo...').fill(user.email.toUpperCase());
  await button(page, /^Gestionar a/).click();
  await expectText(page, 'Confirmado');
  await expect(page.getByRole('checkbox')).toHaveCount(3);
  await field(page, 'Nombre Completo').fill('Marta Ríos');
  await field(page, /Correo Electrónico/).fill(`new.${user.email}`);
  await page.getByRole('checkbox', { name: 'Soporte' }).check();
  await expectAccessible(page);
  await button(page, 'Guardar Cambios').click();
  await enterPin(page);
  await expectText(page, `new.${user.email}`);
  // The change of email has ended the old session, so the next load leads to the login.
  await former.goto('/settings');
  await expect(former).toHaveURL(/\/login/);
  // Signing in again needs the new address; the rest of the account's data is unchanged.
  const corrected = { ...user, email: `new.${user.email}` };
  const theirs = (await secondDevice(corrected, '/settings')).page;
  await expectText(theirs, 'Marta Ríos');

  await button(page, 'Gestionar a Marta Ríos').click();
  await button(page, 'Suspender').click();
  await page
    .getByRole('dialog', { name: '¿Suspender usuario?' })
    .getByRole('button', { name: 'Suspender' })
    .click();
  await enterPin(page);
  // This page isn't reloaded: the suspension must reach it while it is open.
  await expectText(theirs, 'Cuenta Suspendida');
  // Anchored at both ends, so that longer texts containing the word don't count.
  await expectText(page, /^Suspendido$/);

  await button(page, 'Gestionar a Marta Ríos').click();
  await button(page, 'Reactivar').click();
  await page
    .getByRole('dialog', { name: '¿Reactivar usuario?' })
    .getByRole('button', { name: 'Reactivar' })
    .click();
  await enterPin(page);
  await expectText(page, 'Cuenta reactivada');

  await tab(page, 'Sistema').click();
  await tab(page, 'Logs de Auditoría').click();
  await field(page, 'Buscar por acción o ID...').fill(user.id);
  // Newest first. The last three rows come from the single save above: read from the bottom, it
  // changed the email, then the roles, then the name.
  await expect(page.getByRole('row').filter({ hasText: 'Target ID' })).toContainText([
    'reactivate_user',
    'suspend_user',
    'update_user_info',
    'add_user_role',
    'update_user_email',
  ]);
  // Staff see other people's data, which must not stay on the device. The first check proves that
  // the cache was captured, since otherwise the second would pass on empty storage. The new
  // address contains the old one, so one search covers both.
  const stored = await deviceStorage(page);
  expect(stored, 'the cache is among what is searched').toContain('system_settings');
  expect(stored).not.toContain(user.email);

  // The user now has the support role: the settings are out of reach, and exactly these three tabs
  // remain.
  await theirs.goto('/admin?tab=settings');
  await expect(theirs).toHaveURL(/tab=support/);
  await expect(theirs.getByRole('navigation').getByRole('tab')).toHaveText([
    'Gestión',
    'Comunicación',
    'Chat en vivo',
  ]);
  await tab(theirs, 'Gestión').click();
  await button(theirs, 'Gestionar a Marta Ríos').click();
  // Support staff may open an account but can't hand out the admin role, not even to themselves.
  await expect(theirs.getByRole('checkbox', { name: 'admin' })).toBeDisabled();
});

// Changes made on the admin's page must show on the user's, which stays open at the finance module
// and is never reloaded.
test('switches, announcements, releases and legal documents reach a user', async ({
  page,
  newUser,
  newStaff,
  openAs,
  secondDevice,
}) => {
  const user = await newUser();
  await settle(user, { finance_onboarding: true });
  const theirs = (await secondDevice(user, '/finance')).page;
  await openAs(await withPin(await newStaff('admin')), '/admin?tab=announcements');

  await button(page, 'Nuevo Anuncio').click();
  await field(page, 'Título').fill('Corte de luz');
  await field(page, 'Mensaje').fill('Esta noche');
  await button(page, 'Guardar').click();
  await enterPin(page);
  // The announcement is saved although translation and push both fail, and the message has to say
  // all three. Translations get their answers only further down, after this check.
  await expectText(
    page,
    /Anuncio guardado.*No se pudo traducir.*No se pudo enviar la notificación push/,
  );
  await expectText(theirs, 'Corte de luz');
  await button(page, 'Eliminar').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Eliminar' }).click();
  await enterPin(page);
  await expectText(page, 'No hay anuncios creados');

  await tab(page, 'Sistema').click();
  // The switch is on while the module is closed, so the first click closes it and the second opens
  // it again.
  const finance = page.getByRole('switch', { name: 'Toggle Maintenance for Finanzas' });
  await finance.click();
  await enterPin(page);
  await expectText(theirs, /mantenimiento/i);
  await finance.click();
  await enterPin(page);
  await expect(theirs.getByText(/mantenimiento/i)).toHaveCount(0);

  await answerTranslations(page);
  await tab(page, 'Enlaces & Descargas').click();
  // Typed but not saved. It must survive the change of tab and the save of another setting in
  // between.
  await field(page, /Windows/).fill('https://example.org/setup.exe');
  await tab(page, 'Versión & Changelog').click();
  await button(page, /Usar versión actual/).click();
  await button(page, /Bug Fix/).click();
  await button(page, 'Publicar Changelog').click();
  await enterPin(page);
  await expectText(page, 'Changelog guardado exitosamente.');
  await expectText(theirs, 'Novedades de la App');
  await tab(page, 'Enlaces & Descargas').click();
  await button(page, 'Guardar Enlaces').click();
  await enterPin(page);
  await expectText(page, 'Enlaces actualizados');
  // A successful save clears the typed text, so the value seen here is the stored one.
  await expect(field(page, /Windows/)).toHaveValue('https://example.org/setup.exe');

  await tab(page, 'Legal & Seguridad').click();
  // Nothing differs from the published texts yet, so there is nothing to publish.
  await expect(button(page, 'Publicar Nueva Versión Legal')).toBeDisabled();
  await field(page, 'Términos de Servicio (ES)').fill('Reglas nuevas');
  await button(page, 'Publicar Nueva Versión Legal').click();
  // The first button only opens the confirmation; this one, inside it, leads on to the PIN.
  await button(page, 'Publicar').click();
  await enterPin(page);
  await expectText(theirs, 'Términos y Condiciones Actualizados');
  await button(page, 'Historial').click();
  // Three headings although only one text was edited: the documents are published together, and
  // each gets its own row under the new version.
  await expect(page.getByRole('heading', { name: 'Versión 2' })).toHaveCount(3);
  await page.keyboard.press('Escape');

  // The notice about the new terms is accepted first, to clear the user's screen for the
  // maintenance message.
  await button(theirs, 'Aceptar y Continuar').click();
  await tab(page, 'Módulos del Sistema').click();
  await page.getByRole('switch', { name: 'Toggle Global Maintenance' }).click();
  await enterPin(page);
  await expectText(theirs, '¡Estamos mejorando!');
});

// Both settings are cut off in the middle of their JSON, so neither can be parsed. The legal
// history is intact, and the editor has to take the texts and the version from there.
test('settings that can’t be read are replaced only on request, and legal versions go on', async ({
  page,
  newStaff,
  openAs,
  services,
}) => {
  const admin = await withPin(await newStaff('admin'));
  // Version 2 goes into the history the regular way, before the setting is damaged.
  const p_value = JSON.stringify({ version: 2, terms_es: 'Reglas de ayer' });
  await admin.client.rpc('publish_legal_documents', { p_value }).throwOnError();
  await storeSetting(services, 'legal_docs', '{"version": 2, "ter');
  await storeSetting(services, 'dynamic_links', '{"mac": "https://exa');
  await answerTranslations(page);
  await openAs(admin, '/admin?tab=settings');

  await tab(page, 'Enlaces & Descargas').click();
  // The raw text is shown as stored, and there is no save button until someone asks to replace it.
  await expect(field(page, 'Valor guardado')).toHaveValue('{"mac": "https://exa');
  await expect(button(page, 'Guardar Enlaces')).toHaveCount(0);
  await button(page, 'Editar para reemplazarlo').click();
  await field(page, /macOS/).fill('https://example.org/app.dmg');
  await button(page, 'Guardar Enlaces').click();
  await enterPin(page);
  await expectText(page, 'Enlaces actualizados');

  await tab(page, 'Legal & Seguridad').click();
  await button(page, 'Editar para reemplazarlo').click();
  // This text can only come from the history, because the damaged setting ends before it.
  await expect(field(page, 'Términos de Servicio (ES)')).toHaveValue('Reglas de ayer');
  // Enabled without any typing, since publishing the same texts again is what repairs the setting.
  await button(page, 'Publicar Nueva Versión Legal').click();
  await button(page, 'Publicar').click();
  await enterPin(page);
  await expectText(page, 'Documentos legales actualizados');

  await page.reload();
  await tab(page, 'Legal & Seguridad').click();
  // The card shows the next number: the history stood at 2, the repair published 3, so 4 comes
  // next. Starting again from nothing would have shown a lower one.
  await expectText(page, '(v4)');
  await tab(page, 'Enlaces & Descargas').click();
  await expect(field(page, /macOS/)).toHaveValue('https://example.org/app.dmg');
});

// Three people take part: the user, the agent whose desk is `page`, and a colleague who watches
// the same conversations. Much of it is done with the keyboard, because where the focus lands
// after each step is part of what is checked.
test('two of the staff answer a chat and a visitor’s ticket', async ({
  page,
  newUser,
  newStaff,
  openAs,
  secondDevice,
  services,
}) => {
  const [user, me, colleague] = [
    await newUser(),
    await newStaff('support'),
    await newStaff('support'),
  ];
  for (const account of [user, me, colleague]) await settle(account);
  const theirs = (await secondDevice(user, '/support/select')).page;
  const other = (await secondDevice(colleague, '/admin')).page;
  // On this desk the agent goes from one conversation to the next without going back; the
  // colleague's page uses its back button.
  await page.setViewportSize({ width: 1280, height: 800 });
  await openAs(me, '/admin');
  await page.getByRole('switch', { name: 'En línea' }).click();
  await expectText(theirs, /^En Línea$/);

  // The id makes the subject unique, so the desks can find this chat among others.
  const subject = `Ayuda ${user.id}`;
  const { data: chat } = await user.client
    .from('support_chats')
    .insert({ user_id: user.id, subject, description: 'No puedo entrar' })
    .select('id')
    .single();
  const address = `guest.${user.email}`;
  // A new client rather than the user's own, as the ticket comes from someone without an account.
  await services
    .createClient()
    .rpc('create_guest_ticket', {
      p_subject: 'Factura doble',
      p_category: 'Facturacion',
      p_contact_email: address,
      p_contact_name: 'Visitante',
      p_description: 'Me cobraron dos veces',
      p_guest_pin: 'ABC123',
    })
    .throwOnError();
  await theirs.goto(`/support-chat/${chat?.id}`);

  for (const desk of [page, other]) await button(desk, new RegExp(subject)).press('Enter');
  // Opening a conversation moves the focus into it, and taking it over moves the focus on to the
  // message field.
  await expect(other.getByRole('region', { name: subject })).toBeFocused();
  await button(page, 'Asignármelo').press('Enter');
  await expect(field(page, 'Escribe un mensaje...')).toBeFocused();
  await expectText(other, 'Asignado a otro agente');
  // The agent appears under the part of the address before the @.
  await expectText(theirs, `Serás atendido por: ${me.email.split('@')[0]}`);
  await field(page, 'Escribe un mensaje...').fill('Hola, te ayudo');
  await page.keyboard.press('Enter');
  await expectText(theirs, 'Hola, te ayudo');
  await expect(theirs.getByText(me.email.split('@')[0] ?? '', { exact: true })).toBeVisible();
  await theirs.getByRole('textbox').fill('Gracias');
  await theirs.keyboard.press('Enter');
  await expectText(page, 'Gracias');
  // Left unsent on purpose: it must not turn up in the ticket opened next, and must still be here
  // on the way back.
  await field(page, 'Escribe un mensaje...').fill('Solo para ti');

  await field(page, 'Buscar por ID, asunto o correo...').fill(address);
  await button(page, /Factura doble/).click();
  await button(page, 'Asignármelo').click();
  const reply = field(page, 'Escribe tu respuesta aquí...');
  await expect(reply).toHaveValue('');
  await reply.fill('Ya está devuelto');
  // The second click arrives while the first may still be sending. The reply field must have the
  // focus again afterwards.
  await button(page, 'Responder').dblclick();
  await expect(reply).toBeFocused();
  await expectText(page, `Email enviado a ${address}`);
  // The visitor has no page open, so the mail is where the answer has to arrive.
  expect((await services.mails()).find(({ to }) => to === address)?.text).toContain(
    'Ya está devuelto',
  );
  await expectText(page, 'Solo por App');
  await expectAccessible(page);

  await button(other, 'Atrás').press('Enter');
  // Going back must put the focus in the inbox, or a keyboard user would lose their place.
  await expect(other.locator(':focus')).toContainText('Bandeja');
  await field(other, 'Buscar por ID, asunto o correo...').fill(address);
  await button(other, /Factura doble/).click();
  await expect(other.getByRole('log')).toContainText('Equipo de Soporte');
  await button(page, 'Cerrar').press('Enter');
  await expect(page.getByRole('dialog')).toContainText('¿Cerrar esta conversación?');
  await button(page, 'Cerrar Ticket').press('Enter');
  // The reply field is of no use once the ticket is closed, so the focus goes to the notice that
  // says so.
  await expect(page.getByText('Este ticket ha sido cerrado.')).toBeFocused();
  await expectText(other, 'Este ticket ha sido cerrado.');

  await field(page, 'Buscar por ID, asunto o correo...').fill(subject);
  await button(page, new RegExp(subject)).click();
  // The draft from before is back with its own chat.
  await expect(field(page, 'Escribe un mensaje...')).toHaveValue('Solo para ti');
  await button(page, 'Cerrar').click();
  await button(page, 'Finalizar Chat').click();
  await expectText(theirs, 'Esta conversación ha sido cerrada');
});

// The note is typed for one recipe, then a second one is opened and approved without a note. The
// database must show the note on the first alone.
test('a moderator’s note goes only to the recipe it was written for', async ({
  page,
  newStaff,
  openAs,
  services,
}) => {
  const admin = await withPin(await newStaff('admin'));
  const query = (text: string, values?: unknown[]) =>
    services.database.asPlatform((sql) => sql(text, values));
  // The fixed dates give the two recipes a known order, with Arepas first. Its video is a
  // `javascript:` address, which must appear as text and never as a link.
  await query(
    `insert into recipe_publications (author_id, title, video_url, created_at)
     values ($1, 'Arepas', 'javascript:alert(1)', '2020-01-01'), ($1, 'Sancocho', null, '2020-01-02')`,
    [admin.id],
  );
  // The final query joins the notes to the publications, so each publication needs its row here.
  await query('insert into recipe_publication_notes (id) select id from recipe_publications');
  await openAs(admin, '/admin?tab=moderation');
  const sheet = page.getByRole('dialog');
  await button(page, 'Ver').first().click();
  await expect(sheet).toContainText('javascript:alert(1)');
  await expect(sheet.getByRole('link')).toHaveCount(0);
  await sheet.getByRole('textbox').fill('Faltan cantidades');
  await expectAccessible(page);
  await sheet.getByRole('button', { name: 'Rechazar' }).click();
  await expect(page.getByRole('heading', { name: 'Arepas' })).toHaveCount(0);
  // Only Sancocho is left now, so its buttons need no `first()`. Cancelling must leave it in the
  // list to be approved.
  await button(page, 'Eliminar').click();
  await expect(sheet).toContainText('¿Eliminar “Sancocho”?');
  await sheet.getByRole('button', { name: 'Cancelar' }).click();
  await button(page, 'Ver').click();
  await sheet.getByRole('button', { name: 'Aprobar' }).click();
  await expectText(page, 'No hay recetas pendientes');
  // Sorted by title, so that the rows compare in a fixed order: Arepas, then Sancocho.
  expect(
    await query(
      `select status, admin_feedback from recipe_publications
       join recipe_publication_notes using (id) order by title`,
    ),
  ).toEqual([
    { status: 'rejected', admin_feedback: 'Faltan cantidades' },
    { status: 'approved', admin_feedback: null },
  ]);
});

// Push has no configuration here, so the tool must pass on the server's 503 rather than report a
// success.
test('the debug tools say that push is out of reach, and reach the API', async ({
  page,
  newStaff,
  openAs,
}) => {
  await openAs(await withPin(await newStaff('admin')), '/admin?tab=debug');
  await button(page, 'Solo Push FCM a mi cuenta').click();
  await expectText(page, 'Error (503): Push notifications are not configured');

  // Planted before the storage tab is opened, so that the tab finds it when it lists the keys.
  await page.evaluate(() => localStorage.setItem('active_workout_session_2026-03-10', '{}'));
  await tab(page, 'Caché & Storage').click();
  await expectText(page, 'active_workout_session_2026-03-10');
  await button(page, 'Resetear').click();
  await expect(page.getByText('active_workout_session')).toHaveCount(0);

  await tab(page, 'Red & Sync').click();
  await button(page, 'Probar Conexión').click();
  await expectText(page, /Latencia: \d+ ms/);

  await tab(page, 'Onboarding & Módulos').click();
  await button(page, 'Reiniciar Todos').click();
  // Seven entries must change together, whatever state they were in before.
  await expect(page.getByText('Pendiente / Reseteado')).toHaveCount(7);
  await button(page, 'Completar Todos').click();
  // `exact` is needed because `getByText` otherwise ignores case and also matches parts of longer
  // texts.
  await expect(page.getByText('Completado', { exact: true })).toHaveCount(7);
});
