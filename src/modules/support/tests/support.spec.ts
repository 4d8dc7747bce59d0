/*
 * Drives the support pages in a browser while a second, signed-in staff client writes to the same
 * conversation, so what the page shows is checked against changes it didn't make itself. The
 * scenarios cover a live chat, tickets, a mailed link, a visitor with a PIN, a suspended account
 * and the help centre. `desk` makes the staff's moves, and `fileTicket` and `createdKey` handle
 * the ticket form and the key shown after it. Conversation ids are mostly read from the page's
 * address, so a test waits for the conversation to show before it builds a desk.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type TestUser, test, testPassword } from '@tests/fixtures';
import { button } from '@tests/locators';
import { settle, storedRows, storeRow } from '@tests/service';

/**
 * Looks only inside the message log and for the whole text, so the same words in the reply box or
 * a list preview don't count.
 */
const lines = (page: Page, text: string) => page.getByRole('log').getByText(text, { exact: true });

/** The staff's side of one conversation. */
function desk({ client, id }: TestUser, chatId: string) {
  // Without `throwOnError` a refused write would resolve with an error object, and the test would
  // fail later at some unrelated expectation.
  const say = (message: string) =>
    client
      .from('support_messages')
      .insert({ chat_id: chatId, sender_id: id, message })
      .throwOnError();
  const change = (changes: object) =>
    client.from('support_chats').update(changes).eq('id', chatId).throwOnError();
  return {
    say,
    // The notice goes out only after the claim is stored. Calling `then` is also what sends the
    // update, as a query builder does nothing until it is awaited or chained.
    claim: () => change({ claimed_by: id }).then(() => say('SYSTEM_MSG::Serás atendido por: Sol')),
    close: () => change({ status: 'closed' }),
  };
}

/**
 * Expects the form to be open already, and doesn't wait for the outcome, because some callers
 * expect a refusal.
 */
async function fileTicket(page: Page, subject: string, email?: string) {
  const sheet = page.getByRole('dialog');
  await sheet.getByLabel('Asunto del ticket').fill(subject);
  await sheet.getByLabel('Descripción del caso').fill('No veo mis datos');
  await sheet.getByLabel('Nombre Completo').fill('Ana Ruiz');
  await sheet.getByLabel('Categoría').selectOption({ label: 'Reportar un Error' });
  if (email) await sheet.getByLabel('Correo para recibir respuesta').fill(email);
  await sheet.getByRole('button', { name: 'Enviar Ticket' }).click();
}

async function createdKey(page: Page) {
  // Reading all the texts doesn't wait for elements, so the count is awaited first; otherwise the
  // id or the PIN could come back as an empty string.
  const values = page.getByRole('dialog', { name: '¡Ticket Creado!' }).getByRole('definition');
  await expect(values).toHaveCount(2);
  const [id = '', pin = ''] = await values.allTextContents();
  return { id, pin };
}

test('a live chat, from its first line to its rating', async ({
  page,
  newUser,
  newStaff,
  openAs,
  connection,
}) => {
  const [user, staff] = [await newUser(), await newStaff('support')];
  await settle(user);
  await openAs(user, '/support/select');
  await expect(page.getByText('Desconectado')).toBeVisible();
  const room = staff.client.channel('support_presence_room');
  // Presence can be tracked only once the channel is joined. The page must then turn from offline
  // to online by itself, without a reload.
  room.subscribe((status) => status === 'SUBSCRIBED' && void room.track({ is_admin: true }));
  await expect(page.getByText('En Línea')).toBeVisible();

  await button(page, /Chat en Vivo/).click();
  await button(page, 'Nuevo Chat de Ayuda').click();
  await page.getByLabel('Asunto de la duda').fill('Mi rutina');
  await page.getByLabel('Nombre Completo').fill('Ana Ruiz');
  await page.getByLabel('Descripción de tu caso').fill('No carga');
  await button(page, 'Iniciar Chat').click();
  await expect(page.getByText('Soporte en línea (1)')).toBeVisible();
  // The chat's id is the last part of the address. The status line awaited above shows that the
  // page has already moved there.
  const support = desk(staff, page.url().split('/').at(-1) ?? '');

  const field = page.getByRole('textbox', { name: 'Escribe un mensaje...' });
  await field.fill('Hola');
  await field.press('Enter');
  await expect(field).toHaveValue('');
  // Sending must leave the cursor in the field, so the next line can be typed at once.
  await expect(field).toBeFocused();
  await support.claim();
  await support.say('¿En qué te ayudo?');
  // The exact match proves that the notice is shown without its prefix.
  await expect(lines(page, 'Serás atendido por: Sol')).toBeVisible();
  await expect(lines(page, '¿En qué te ayudo?')).toBeVisible();

  // A customer can't forge a staff notice: the line is refused, and the text returns to the field
  // instead of being lost.
  await field.fill('SYSTEM_MSG::Reembolso aprobado');
  await button(page, 'Enviar').click();
  await expect(page.getByText('Error al enviar mensaje.')).toBeVisible();
  await expect(field).toHaveValue('SYSTEM_MSG::Reembolso aprobado');

  // The line gets through although its sender sees a failure. It therefore shows in the log while
  // its text is still in the field, ready to be sent again.
  await connection.fail('lose-answer');
  await field.fill('Sigo aquí');
  await button(page, 'Enviar').click();
  await expect(lines(page, 'Sigo aquí')).toBeVisible();
  await expect(button(page, 'Enviar')).toBeEnabled();
  await connection.restore();
  // The second sending of the same text must be recognised as the first one: the field empties and
  // the log still holds a single copy.
  await button(page, 'Enviar').click();
  await expect(field).toHaveValue('');
  await expect(lines(page, 'Sigo aquí')).toHaveCount(1);
  await expectAccessible(page);

  await button(page, 'Volver').click();
  await expect(page.getByRole('heading', { name: 'Centro de Chats' })).toBeVisible();
  await support.say('Ya quedó');
  // The row carries the newest line as its preview, and one unread line, because only this one
  // came after the chat was left.
  await button(page, /Mi rutina.*Ya quedó.*Sin leer: 1$/).click();
  await expect(lines(page, 'Ya quedó')).toBeVisible();
  await support.close();
  // The rating appears on the open page once the staff close the chat, without a reload.
  await button(page, '4 de 5 estrellas').click();
  await button(page, 'Enviar Calificación').click();
  await expect(page.getByText('¡Gracias por calificar nuestra atención!')).toBeVisible();
  // Opening the chat again has set the unread count back to 0, and a rating sent without a comment
  // stores null.
  expect(
    await storedRows(user, 'support_chats', 'rating, rating_feedback, unread_user_count'),
  ).toEqual([{ rating: 4, rating_feedback: null, unread_user_count: 0 }]);
});

test('tickets: the limit, the wait for staff, templates, and lines written while the socket was down', async ({
  page,
  newUser,
  newStaff,
  openAs,
}) => {
  const [user, staff] = [await newUser(), await newStaff('support')];
  await settle(user);
  let isCut = false;
  const sockets: { close: () => Promise<void> }[] = [];
  // Set up before the page opens, since only sockets created afterwards are routed. While `isCut`
  // is true a new connection is closed at once; otherwise it is passed on to the server and kept,
  // so that it can be cut later.
  await page.routeWebSocket(/realtime/, (socket) => {
    if (isCut) return socket.close();
    socket.connectToServer();
    return void sockets.push(socket);
  });
  await openAs(user, '/support/tickets');
  // Three open tickets are the limit, so the fourth below is refused.
  for (const subject of ['Uno', 'Dos', 'Tres']) {
    await button(page, 'Enviar Ticket').click();
    await fileTicket(page, subject);
    await expect(
      button(page, new RegExp(`^${subject}.*Categoría: Reportar un Error`)),
    ).toBeVisible();
    // The next round looks for a dialog again, so the old one has to be gone first.
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  await button(page, 'Enviar Ticket').click();
  await fileTicket(page, 'Cuatro');
  await expect(page.getByText('Has alcanzado el límite de tickets permitidos.')).toBeVisible();
  // A refusal must not cost the customer what they typed.
  await expect(page.getByLabel('Asunto del ticket')).toHaveValue('Cuatro');
  await page.keyboard.press('Escape');

  // The search ignores case. It also has to narrow the list to one ticket: the button pattern
  // below fits all three, and a click on several matches fails.
  await page.getByRole('textbox', { name: /Buscar/ }).fill('DOS');
  await button(page, /Categoría: Reportar un Error/).click();
  await expect(page.getByText(/Podrás responder tan pronto/)).toBeVisible();
  const support = desk(staff, page.url().split('/').at(-1) ?? '');
  // Raised before the sockets are closed, or the page could reconnect in between and get the lines
  // live.
  isCut = true;
  await Promise.all(sockets.map((socket) => socket.close()));
  // Both writes happen while the page has no socket, so no live change can deliver them. They can
  // only show up if the page reads the conversation again, and the longer timeout below leaves
  // room for its reconnecting.
  await support.claim();
  await support.say('Cuéntame más');
  isCut = false;
  await expect(lines(page, 'Cuéntame más')).toBeVisible({ timeout: 20_000 });

  const field = page.getByRole('textbox', { name: 'Añadir una respuesta...' });
  // One character over `MAX_MESSAGE_LENGTH`.
  await field.fill('x'.repeat(1501));
  await button(page, 'Enviar Respuesta').click();
  await expect(page.getByText(/demasiado largo/)).toBeVisible();
  await field.fill('Gracias');
  // Saves "Gracias" as a template. Using it later adds it after the draft with a space, which
  // makes "Listo. Gracias".
  await button(page, 'Plantilla').click();
  await field.fill('Listo.');
  await button(page, 'Gracias').click();
  await expectAccessible(page);
  await button(page, 'Enviar Respuesta').click();
  await expect(lines(page, 'Listo. Gracias')).toBeVisible();
});

test('a mailed link leads through the sign-in to its ticket, where typing goes on while a line is sent', async ({
  page,
  newUser,
  newStaff,
  openAs,
  connection,
}) => {
  const [user, staff] = [await newUser(), await newStaff('support')];
  await Promise.all([user, staff].map((person) => settle(person)));
  const id = await storeRow(user, 'support_chats', { subject: 'Acceso', type: 'ticket' });
  // A ticket takes the customer's replies only after somebody on the staff has claimed it.
  await desk(staff, id).claim();
  // Nobody is signed in yet, so the address has to survive the sign-in form.
  await page.goto(`/support-chat/${id}`);
  await page.getByLabel('Correo o nombre de usuario').fill(user.email);
  await page.getByLabel('Contraseña', { exact: true }).fill(testPassword);
  await page.keyboard.press('Enter');

  const field = page.getByRole('textbox', { name: 'Añadir una respuesta...' });
  await field.fill('Hola');
  // Holds back only the posting of messages; reads go on as usual.
  await connection.fail('hang', { url: 'support_messages', method: 'POST' });
  await button(page, 'Enviar Respuesta').click();
  // Typed at the keyboard and not into a locator, so it lands only if the focus is back in the
  // field while the first line is still on its way.
  await page.keyboard.type('Otra cosa');
  connection.restore();
  await expect(lines(page, 'Hola')).toBeVisible();
  // Only the later text is left: the sent line was taken out of the field and didn't come back.
  await expect(field).toHaveValue('Otra cosa');

  await field.fill('SYSTEM_MSG::Se rechaza');
  await connection.fail('hang', { url: 'support_messages', method: 'POST' });
  await button(page, 'Enviar Respuesta').click();
  // The page is left before the answer arrives. The refusal must still be reported on the list,
  // and the text must be waiting when the ticket is opened again.
  await button(page, 'Volver').click();
  connection.restore();
  await expect(page.getByText('Error al enviar mensaje.')).toBeVisible();
  await button(page, /Acceso/).click();
  await expect(field).toHaveValue('SYSTEM_MSG::Se rechaza');

  // The customer's address shows nothing to others, not even to the staff member who claimed the
  // ticket.
  await openAs(staff, `/support-chat/${id}`);
  await expect(page.getByText('Esta conversación no existe o es de otra cuenta.')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveCount(0);
});

test('a visitor files a ticket, loses the connection and the PIN, and gets back in', async ({
  page,
  newStaff,
  services,
  connection,
}) => {
  // Triples the time limit, as this scenario is a long one.
  test.slow();
  // Unique to this run, so the search through the mails below can't find another run's PIN.
  const email = `guest_${crypto.randomUUID()}@example.com`;
  // Moves the page's clock instead of waiting, which makes the next poll for new lines due at
  // once.
  const nextPoll = () => page.clock.fastForward(5000);
  // Has to come before the page loads, so that its timers run on the controlled clock from the
  // start.
  await page.clock.install();
  await page.goto('/support/select');
  await button(page, /Enviar un Ticket/).click();
  await button(page, 'Crear Nuevo Ticket').click();
  await fileTicket(page, 'Sin acceso', email);
  const { id, pin } = await createdKey(page);
  // Nothing else will ever show this PIN.
  for (let press = 0; press < 2; press++) await page.goBack();
  // Even after leaving and reloading, the page must still offer the way to the ticket.
  await page.reload();
  await button(page, 'Ir a mi ticket').click();
  await expect(page.getByText(/^Tu ticket fue recibido/)).toBeVisible();

  const support = desk(await newStaff('support'), id);
  await support.claim();
  await nextPoll();
  const field = page.getByRole('textbox', { name: 'Añadir una respuesta...' });
  await field.fill('Aquí estoy');
  await connection.fail('lose-answer');
  // Listening starts before the clock moves; a failure that came earlier would be missed and the
  // wait would time out.
  const failedPoll = page.waitForEvent('requestfailed', (request) =>
    /get_guest/.test(request.url()),
  );
  await nextPoll();
  await failedPoll;
  await button(page, 'Enviar Respuesta').click();
  await expect(page.getByText('Error al enviar respuesta.')).toBeVisible();
  await connection.restore();
  // The first sending reached the server although its answer was lost. The repeat has to clear the
  // field without adding a second copy, which the count below checks.
  await button(page, 'Enviar Respuesta').click();
  await expect(field).toHaveValue('');
  await support.say('Lo revisamos');
  await nextPoll();
  await expect(lines(page, 'Lo revisamos')).toBeVisible();
  await expect(lines(page, 'Aquí estoy')).toHaveCount(1);
  await expectAccessible(page);

  await button(page, 'Volver').click();
  async function enter(typed: string) {
    // The spaces imitate a careless paste; the id must be accepted with them.
    await page.getByLabel('ID del Ticket').fill(` ${id} `);
    await page.getByLabel('PIN de Seguridad').fill(typed);
    await button(page, 'Acceder al Ticket').click();
  }
  // Dashes never occur in a PIN, so each try is wrong. The first four are told so, and the fifth
  // locks the ticket.
  for (let wrong = 1; wrong <= 5; wrong++) {
    await enter('------');
    await expect(page.getByRole('main').getByRole('alert')).toHaveText(
      wrong < 5 ? /incorrecto/ : /bloqueado/,
    );
  }
  await button(page, '¿Olvidaste tu PIN?').click();
  await page.getByLabel('Correo electrónico').fill(email);
  await button(page, 'Enviar PINs').click();
  await button(page, 'Volver al Portal').click();
  // Undefined until the mail has arrived, which is why it is polled before the PIN is used.
  const mailedPin = async () =>
    (await services.mails()).find(({ to }) => to === email)?.text.match(/PIN: (\w{6})/)?.[1];
  await expect.poll(mailedPin).toBeDefined();
  // The mailed PIN opens the ticket in spite of the lock, and in small letters too.
  await enter((await mailedPin())?.toLowerCase() ?? '');
  await expect(lines(page, 'Lo revisamos')).toBeVisible();

  // A page with the old PIN asks once and no more, or it would lock the ticket again.
  await page.evaluate((old) => sessionStorage.setItem('guest_ticket_pin', old), pin);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Acceso Denegado' })).toBeVisible();
  // Listening starts after the denial, so the one permitted request isn't counted. Thirty seconds
  // would hold six polls of five seconds, and none may happen.
  const asked: string[] = [];
  page.on('request', (request) => /get_guest/.test(request.url()) && asked.push(request.url()));
  await page.clock.runFor(30_000);
  await button(page, 'Volver al portal').click();
  await expect(page.getByRole('heading', { name: 'Portal de Invitados' })).toBeVisible();
  expect(asked).toEqual([]);
});

test('a suspended account reaches support as a guest, and nothing else', async ({
  page,
  newUser,
  openAs,
  services,
}) => {
  const user = await newUser();
  await settle(user);
  await services.database.asPlatform((sql) =>
    sql('update public.app_users set is_suspended = true where id = $1', [user.id]),
  );
  // The account asks for its own chats and ends up where a guest would, with a ticket reached by
  // key.
  await openAs(user, '/support/chats');
  await button(page, 'Contactar Soporte').click();
  await button(page, 'Crear Nuevo Ticket').click();
  await fileTicket(page, 'Mi cuenta');
  await button(page, 'Ir a mi ticket').click();
  await expect(page.getByRole('heading', { name: 'Mi cuenta' })).toBeVisible();
  // Being let into support must not open the rest of the app.
  await page.goto('/dashboard');
  await expect(page.getByRole('heading', { name: 'Cuenta Suspendida' })).toBeVisible();
});

test('the help centre is searched and read, and leads to support', async ({
  page,
  newUser,
  openAs,
}) => {
  const user = await newUser();
  await settle(user);
  await openAs(user, '/settings/help');
  await button(page, /^Académico/).click();
  await page.getByRole('tab', { name: 'Recursos' }).click();
  await expect(page.getByRole('heading', { name: 'Guarda enlaces y archivos' })).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Entendido').click();

  const search = page.getByRole('textbox');
  // The guide is found in capitals too, and opens at the tab with its events rather than at a
  // general start.
  await search.fill('CALENDARIO');
  await expect(page.getByText('1 disponibles')).toBeVisible();
  await button(page, /^Calendario/).click();
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Eventos');
  await button(page, 'Entendido').click();

  // No guide matches, but the common questions are searched as well and still give results.
  await search.fill('¿cómo');
  await expect(page.getByText('No se encontraron guías para "¿cómo"')).toBeVisible();
  await button(page, /promedio ponderado/).click();
  await button(page, /pago recurrente/).click();
  // The check fails on more than one match, so it also proves that opening the second question
  // closed the first.
  await expect(page.getByRole('button', { expanded: true })).toHaveText(/pago recurrente/);
  await button(page, 'Contactar Soporte').click();
  await expect(page).toHaveURL(/\/support\/select$/);
});
