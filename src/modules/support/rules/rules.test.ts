/*
 * Checks the pure support rules with literal inputs: when a conversation turns idle, ticket
 * search, merging, previews, presence and PIN drawing. No case needs a server, and only the PIN
 * test replaces a global, which it puts back.
 */
import { expect, test, vi } from 'vitest';
import { isIdle, searchTickets } from './conversations';
import { generateGuestPin } from './guestPin';
import { mergeMessages, previewOf, type SupportMessage } from './messages';
import { readPresence } from './presence';

// The limit is 48 hours and exclusive: exactly two days isn't idle yet, one second more is. A
// closed conversation isn't idle even after a month.
test.each([
  ['open', '2026-03-03T10:00:00Z', false],
  ['open', '2026-03-03T10:00:01Z', true],
  ['closed', '2026-04-01T00:00:00Z', false],
])('a conversation that is %s since March 1 at ten is idle at %s: %s', (status, now, idle) => {
  expect(isIdle({ status, updated_at: '2026-03-01T10:00:00+00:00' }, Date.parse(now))).toBe(idle);
});

// "ab" matches the id 1AB and the subject "No Abre", whatever the case. The query isn't trimmed: "
// ab" needs the space.
test.each([
  ['ab', ['1AB', '2']],
  [' ab', ['2']],
  ['zz', []],
])('the ticket search for "%s"', (query, ids) => {
  const tickets = [
    { id: '1AB', subject: 'Pago' },
    { id: '2', subject: 'No Abre' },
  ];
  expect(searchTickets(tickets, query).map(({ id }) => id)).toEqual(ids);
});

test('lines merge in either order, each once', () => {
  const line = (id: string, second: number): SupportMessage => ({
    id,
    sender_id: null,
    message: id,
    created_at: `2026-03-01T10:00:0${second}+00:00`,
  });
  const read = [line('a', 1), line('b', 2)];
  const delivered = [line('c', 3), line('b', 2)];
  const whole = [line('a', 1), line('b', 2), line('c', 3)];
  expect(mergeMessages(read, delivered)).toEqual(whole);
  expect(mergeMessages(delivered, read)).toEqual(whole);
});

test('a notice is no preview', () => {
  const previews = ['SYSTEM_MSG::Cerrada', '', 'Dice SYSTEM_MSG::'].map(previewOf);
  expect(previews).toEqual([undefined, undefined, 'Dice SYSTEM_MSG::']);
});

// One staff entry anywhere in a client makes support available, but the count looks at each
// client's first entry, hence true with 0.
test.each([
  [{}, false, 0],
  [{ a: [{ is_admin: true }], b: [{ is_admin: true }, { is_admin: true }] }, true, 2],
  [{ a: [{}, { is_admin: true }] }, true, 0],
  [{ a: [null], b: [{ is_admin: 'yes' }], c: [] }, false, 0],
])('the presence %j', (state, isAvailable, staffOnline) => {
  expect(readPresence(state)).toEqual({ isAvailable, staffOnline });
});

test('a PIN skips the bytes that would favour its first characters', () => {
  // 252 and 255 are dropped, 36 wraps to 0 and 251 to Z, giving 0Z0Z; a second draw of two bytes
  // adds A9.
  const bytes = [0, 252, 35, 255, 36, 251, 10, 9];
  const random = vi
    .spyOn(crypto, 'getRandomValues')
    .mockImplementation((array) => Uint8Array.from(bytes.splice(0, array.byteLength)));
  expect(generateGuestPin()).toBe('0Z0ZA9');
  random.mockRestore();
});
