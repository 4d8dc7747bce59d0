/*
 * Runs the data hooks of support against a database, without their pages. The main concern is a
 * request that the server carried out but whose answer was lost: sending it again must neither
 * double a conversation nor change its key. The last test covers closing by idleness, which
 * happens on opening only.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { database, mount, userPerTest, write } from '@/core/testing/services';

const { useConversation } = await import('../data/conversation');
const { useCreateConversation } = await import('../data/conversationList');
const { readGuestTicket, useCreateGuestTicket } = await import('../data/guestTickets');
const { queryClient } = await import('@/core/data');
const { db } = await import('@/core/data/database');

// Vitest lifts this call above the imports, so the feeds are already replaced when the modules
// above load.
vi.mock('@/core/data/feeds');
const { user, stored } = userPerTest();
const chat = { subject: 'Duda', description: 'No carga', contact_name: 'Ana' };

afterEach(() => vi.unstubAllGlobals());

/** The server gets the requests to this address, the page no answers. */
function loseAnswers(address: RegExp) {
  const send = fetch;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // The answer is awaited before the error is thrown, so the server has finished its work. A
    // `TypeError` is what `fetch` itself throws when the network fails.
    const response = await send(...request);
    if (address.test(String(request[0]))) throw new TypeError('Failed to fetch');
    return response;
  });
}

test('the third chat, sent again after a lost answer, is neither refused nor doubled', async () => {
  const create = write(() => useCreateConversation('chat'));
  await create(chat);
  await create(chat);
  // The third chat is stored, though its sender sees a failure.
  loseAnswers(/support_chats/);
  await expect(create(chat)).rejects.toThrow();
  vi.unstubAllGlobals();
  // Taken as new, this would be a fourth chat and refused. The next call has the same text but
  // follows an answered one, so it does count as new.
  await create(chat);
  await expect(create(chat)).rejects.toThrow('3 chats abiertos');
  expect(await stored('id', 'support_chats')).toHaveLength(3);
});

test("a guest's ticket sent again keeps its id and PIN, which nobody else can take over", async () => {
  // Taken once, so both sendings go through the same function.
  const create = mount(useCreateGuestTicket).result.current;
  const ticket = { ...chat, category: 'Bug', contact_email: 'ana@example.com' };
  loseAnswers(/create_guest_ticket/);
  await expect(create(ticket)).rejects.toThrow();
  vi.unstubAllGlobals();
  const key = await create(ticket);
  // One guest row only, under the id handed out on the second try.
  expect(
    await database.asPlatform((sql) => sql('select id from support_chats where user_id is null')),
  ).toEqual([{ id: key.id }]);
  expect(await readGuestTicket(key)).toMatchObject({ ok: true });

  // Guessing this way counts towards the lock, too.
  for (let guess = 0; guess < 5; guess++) {
    const answer = await db.rpc('create_guest_ticket', {
      p_ticket_id: key.id,
      p_guest_pin: `GUESS${guess}`,
      p_subject: 'x',
      p_category: 'x',
      p_contact_email: 'x@example.com',
      p_contact_name: 'x',
      p_description: 'x',
    });
    // A wrong PIN gets neither data nor an error. After five, even the right PIN is locked out.
    expect(answer).toMatchObject({ data: null, error: null });
  }
  expect(await readGuestTicket(key)).toMatchObject({ ok: false, locked: true });
});

// One hour on either side of the 48-hour limit.
test.each([
  [47, 'open'],
  [49, 'closed'],
])('a conversation opened after %i quiet hours is %s, and read', async (hours, status) => {
  const id = crypto.randomUUID();
  await database.asPlatform((sql) =>
    sql(
      `insert into support_chats (id, user_id, subject, unread_user_count, updated_at)
       values ($1, $2, 'Duda', 2, now() - $3 * interval '1 hour')`,
      [id, user.id, hours],
    ),
  );
  const { result, unmount } = mount(() => useConversation(id));
  await expect.poll(() => result.current.chat?.status).toBe(status);
  await expect
    .poll(() => stored('status, unread_user_count', 'support_chats'))
    .toEqual([{ status, unread_user_count: 0 }]);

  // Waiting on the page, however long, closes nothing, whatever is read again meanwhile.
  const later = Date.now() + 2 * 60 * 60_000;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(later);
  await queryClient.refetchQueries();
  clock.mockRestore();
  expect(result.current.chat?.status).toBe(status);
  unmount();
});
