/*
 * Tests support conversations in the database, both those of accounts and the tickets that
 * visitors open with a PIN. Statements run as the holder, as staff or as a visitor without an
 * account, and results are often read back outside any session to see what was really stored.
 * Accounts write to the tables directly and are refused by errors, while visitors go through
 * functions that mostly answer with ok or locked. Each test makes its own users or uses its own
 * email address, as limits count per holder.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { openTestDatabase, type TestDatabase } from './database';

let database: TestDatabase;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.close());

/**
 * The code for insufficient privilege, which PostgreSQL also raises when a row policy rejects a
 * write.
 */
const refused = { code: '42501' };

async function newStaff(): Promise<string> {
  const user = await database.newUser();
  await database.sql(
    `insert into app_user_roles select $1, id from app_roles where name = 'support'`,
    [user],
  );
  return user;
}

/**
 * The type may be null, which the limit on open conversations counts as a chat.
 */
async function openChat(user: string, type: string | null): Promise<string> {
  const [chat] = await database.as(user)<{ id: string }>(
    `insert into support_chats (user_id, subject, status, type) values ($1, 'Help', 'open', $2)
     returning id`,
    [user, type],
  );
  return chat?.id ?? '';
}

/**
 * The sender is a parameter of its own, which lets a test try to write in another person's name.
 */
const write = 'insert into support_messages (chat_id, sender_id, message) values ($1, $2, $3)';
/**
 * The condition on claimed_by settles who comes first: a second claim matches no row and returns
 * an empty result, not an error.
 */
const claim = `update support_chats set claimed_by = $2 where id = $1
  and claimed_by is null returning id`;
const storedChat = async (id: string) =>
  (await database.sql('select * from support_chats where id = $1', [id]))[0];

describe('conversations of accounts', () => {
  test("blanks don't get a message past its length limit", async () => {
    const user = await database.newUser();
    const chat = await openChat(user, 'chat');
    const send = (message: string) => database.as(user)(write, [chat, user, message]);
    // Two letters and 2,000 blanks: trimmed it would be short enough, so the length must be taken
    // as sent. Exactly 1,500 characters still pass, and a later test has 1,501 refused.
    await expect(send(`Hi${' \n'.repeat(1000)}`)).rejects.toMatchObject(refused);
    await send('a'.repeat(1500));
  });

  test('three of a kind may be open', async () => {
    const user = await database.newUser();
    const first = await openChat(user, 'chat');
    // Without a type it takes one of the three places for chats. The ticket further down takes
    // none of them.
    await openChat(user, null);
    await openChat(user, 'chat');
    await openChat(user, 'ticket');
    await expect(openChat(user, 'chat')).rejects.toThrow('3 chats abiertos');
    // Closing one frees its place, so the next chat can be opened.
    await database.as(user)(`update support_chats set status = 'closed' where id = $1`, [first]);
    await openChat(user, 'chat');
  });

  test('ten may be opened in an hour, however soon each is closed', async () => {
    const user = await database.newUser();
    // Closing at once keeps the limit of three open conversations out of the way, so that the
    // hourly limit is the one reached.
    const openAndClose = async () =>
      database.as(user)(`update support_chats set status = 'closed' where id = $1`, [
        await openChat(user, 'ticket'),
      ]);
    for (let count = 0; count < 10; count++) await openAndClose();
    await expect(openAndClose()).rejects.toThrow('Too many conversations');
    // Makes the ten older than an hour instead of waiting. Their closed state didn't free any
    // places, but their age does.
    await database.sql(
      `update support_chats set created_at = now() - interval '61 minutes' where user_id = $1`,
      [user],
    );
    await openAndClose();
  });

  test('a ticket takes lines once it is claimed, by one member of the staff', async () => {
    const [user, staff, colleague] = [await database.newUser(), await newStaff(), await newStaff()];
    const ticket = await openChat(user, 'ticket');
    // Even the ticket's owner can't add lines while nobody has claimed it.
    await expect(database.as(user)(write, [ticket, user, 'Hello?'])).rejects.toMatchObject(refused);
    expect(await database.as(staff)(claim, [ticket, staff])).toHaveLength(1);
    expect(await database.as(colleague)(claim, [ticket, colleague])).toEqual([]);

    // Staff may use the prefix of system messages, which is refused to holders and visitors.
    await database.as(staff)(write, [ticket, staff, 'SYSTEM_MSG::Here I am']);
    await database.as(user)(write, [ticket, user, 'Hello']);
    // Each line counts as unread for the other side: the staff's one for the user, the user's one
    // for the staff. The preview follows the latest line.
    expect(await storedChat(ticket)).toMatchObject({
      unread_user_count: 1,
      unread_admin_count: 1,
      last_message_preview: 'Hello',
    });
    // The user may write in this ticket, so the refusal is due to the foreign sender.
    await expect(database.as(user)(write, [ticket, staff, 'Forged'])).rejects.toMatchObject(
      refused,
    );
    // Sharing a conversation doesn't let the user read the staff member's account row, which comes
    // back as no rows.
    const address = 'select email from app_users where id = $1';
    expect(await database.as(user)(address, [staff])).toEqual([]);
  });

  // The second case puts blanks before the prefix, so a check of the very first characters
  // wouldn't be enough. The last is one character over the limit.
  test.each(['SYSTEM_MSG::You have won', ' \n SYSTEM_MSG::You have won', '   ', 'a'.repeat(1501)])(
    'the holder cannot write %j',
    async (message) => {
      const user = await database.newUser();
      const chat = await openChat(user, 'chat');
      await expect(database.as(user)(write, [chat, user, message])).rejects.toMatchObject(refused);
    },
  );

  test('the holder closes and rates, and changes nothing of the staff', async () => {
    const user = await database.newUser();
    const chat = await openChat(user, 'chat');
    const change = (what: string) =>
      database.as(user)(`update support_chats set ${what} where id = $1`, [chat]);
    for (const what of [`claimed_by = user_id`, 'unread_admin_count = 9', `subject = 'Other'`]) {
      await expect(change(what), what).rejects.toMatchObject(refused);
    }
    // The holder sends an old time along. The update is accepted, but the stored time has to be
    // that of the change and not the one sent.
    await change(`status = 'closed', rating = 5, updated_at = '2001-01-01'`);
    const stored = await storedChat(chat);
    expect(stored).toMatchObject({ status: 'closed', rating: 5 });
    expect(Number(stored?.updated_at)).toBeGreaterThan(Date.now() - 60_000);
    // Closing is final for the holder: the chat can't be reopened, and it takes no more lines.
    await expect(change(`status = 'open'`)).rejects.toMatchObject(refused);
    await expect(database.as(user)(write, [chat, user, 'Hello'])).rejects.toMatchObject(refused);
  });

  test('lines that come too fast are refused', async () => {
    const user = await database.newUser();
    const chat = await openChat(user, 'chat');
    // Five lines in a row are within the limit, and the sixth is too fast.
    for (let line = 0; line < 5; line++) await database.as(user)(write, [chat, user, 'Hi']);
    await expect(database.as(user)(write, [chat, user, 'Hi'])).rejects.toThrow('rápido');
  });
});

describe('tickets of visitors', () => {
  const visitor = () => database.as(null);

  async function createTicket(email: string): Promise<string> {
    const [row] = await visitor()<{ id: string }>(
      `select create_guest_ticket('Help', 'Bug', $1, 'Leo', 'It broke', 'AB12CD', 'en') as id`,
      [email],
    );
    return row?.id ?? '';
  }
  // Builds the placeholders from the number of values: two of them give name($1,$2). The
  // function's name is inserted as text, the values are passed as parameters.
  async function call(name: string, ...values: string[]): Promise<unknown> {
    const places = values.map((_, place) => `$${place + 1}`);
    const [row] = await visitor()(`select ${name}(${places}) as answer`, values);
    return row?.answer;
  }

  test('open for the right PIN, and lock after five wrong ones', async () => {
    const ticket = await createTicket('leo@example.com');
    expect(await call('get_guest_ticket_data', ticket, 'AB12CD')).toMatchObject({
      ok: true,
      ticket: { id: ticket, category: 'Bug' },
      messages: [],
    });
    // An id of the wrong form gets the same plain refusal as a wrong PIN, not an error about its
    // type.
    expect(await call('get_guest_ticket_data', 'no id', 'AB12CD')).toEqual({ ok: false });
    await expect(visitor()('select from support_chats')).rejects.toMatchObject(refused);

    // Four wrong attempts at reading and one at writing make five, so both functions must share a
    // count. After that even the right PIN is refused.
    for (let attempt = 0; attempt < 4; attempt++) {
      expect(await call('get_guest_ticket_data', ticket, 'WRONG1')).toEqual({ ok: false });
    }
    expect(await call('send_guest_message', ticket, 'WRONG1', 'Hi')).toMatchObject({
      locked: true,
    });
    expect(await call('get_guest_ticket_data', ticket, 'AB12CD')).toMatchObject({ locked: true });

    const renew = 'select * from draw_guest_pins($1)';
    await expect(visitor()(renew, ['leo@example.com'])).rejects.toMatchObject(refused);
    // The address is written with a capital here and still finds the ticket. Visitors can neither
    // draw a PIN nor store one.
    const [renewed] = await database.sql<{ pin: string }>(renew, ['Leo@example.com']);
    expect(renewed).toMatchObject({ ticket_id: ticket, language: 'en', subject: 'Help' });
    const store = 'select store_guest_pin($1, $2)';
    await expect(visitor()(store, [ticket, 'MINE00'])).rejects.toMatchObject(refused);
    // Storing the new PIN also lifts the lock, as the next read succeeds.
    await database.sql(store, [ticket, renewed?.pin]);
    expect(await call('get_guest_ticket_data', ticket, renewed?.pin ?? '')).toMatchObject({
      ok: true,
    });
    // A second draw straight after the first gives nothing, even for the right address.
    expect(await database.sql(renew, ['leo@example.com'])).toEqual([]);
  });

  test("one with a staff member's id neither tells, locks nor replaces that account's PIN", async () => {
    const staff = await newStaff();
    const verify = async (pin: string) =>
      (await database.as(staff)('select verify_admin_pin($1) as answer', [pin]))[0]?.answer;
    // The last argument makes the staff member's id the id of the ticket. Two PINs then belong to
    // the same id, and the rest of the test checks that they stay apart.
    await visitor()(
      `select create_guest_ticket('Help', 'Bug', 'eve@example.com', 'Eve', 'It broke', '000000',
         'en', $1)`,
      [staff],
    );
    // The account has no PIN yet, so the one of the ticket must not be found in its place.
    expect(await verify('000000')).toMatchObject({ found: false });
    await database.as(staff)(`select set_admin_pin('123456')`);
    // Setting the account's PIN has left the ticket's own in force.
    expect(await call('get_guest_ticket_data', staff, '000000')).toMatchObject({ ok: true });
    // Five tries with the account's PIN fail as wrong ones and lock the ticket, without telling
    // that this PIN fits elsewhere.
    for (let attempt = 0; attempt < 5; attempt++) {
      await call('get_guest_ticket_data', staff, '123456');
    }
    expect(await call('get_guest_ticket_data', staff, '000000')).toMatchObject({ locked: true });
    expect(await verify('000000')).toMatchObject({ valid: false });
    // The lock stays with the ticket: the account's PIN is still accepted, and it can be changed.
    expect(await verify('123456')).toMatchObject({ valid: true });
    await database.as(staff)(`select change_admin_pin('123456', '654321')`);
    expect(await verify('654321')).toMatchObject({ valid: true });
  });

  test("take lines once claimed; the staff's stay theirs when the account is gone", async () => {
    const [ticket, staff] = [await createTicket('mia@example.com'), await newStaff()];
    const send = (message: string) => call('send_guest_message', ticket, 'AB12CD', message);
    // The PIN is right, so it is the missing claim that causes the refusal.
    expect(await send('Hello?')).toEqual({ ok: false });
    await database.as(staff)(claim, [ticket, staff]);
    expect(await send('SYSTEM_MSG::Forged')).toEqual({ ok: false });
    expect(await send('Hello')).toMatchObject({
      ok: true,
      message: { message: 'Hello', sender_id: null },
    });
    await database.as(staff)(write, [ticket, staff, 'Good morning']);
    // Deleting the account clears the claim, but its message keeps a sender. A visitor's line has
    // null there, so an emptied sender would make the staff's line look like the visitor's.
    await database.sql('delete from auth.users where id = $1', [staff]);
    expect(await call('get_guest_ticket_data', ticket, 'AB12CD')).toMatchObject({
      ticket: { claimed_by: null },
      messages: [
        { message: 'Hello', sender_id: null },
        { message: 'Good morning', sender_id: expect.any(String) },
      ],
    });
  });

  test('three may be open for one address', async () => {
    for (let count = 0; count < 3; count++) await createTicket('tom@example.com');
    // The capital letter doesn't make it another address. This refusal is an exception, unlike the
    // answers to a wrong PIN.
    await expect(createTicket('Tom@example.com')).rejects.toThrow('3 chats abiertos');
  });
});
