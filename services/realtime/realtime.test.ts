/*
 * Tests the realtime service from outside, against running test services: mostly through the
 * Supabase client, and through bare sockets where frames are malformed, too many or left unread.
 * Two tests call the filter and presence functions directly instead. The services and the users
 * ana and eva are set up once and shared, so tests that count database questions create a user of
 * their own. What arrives is collected in arrays that fill in the background, which is why the
 * tests poll them.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { promisify } from 'node:util';
import type { RealtimeChannel, SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, describe, expect, it, onTestFinished, test, vi } from 'vitest';
import WebSocket from 'ws';
import { megabyte } from '../http/bodies.ts';
import { publicKey } from '../http/gate.ts';
import { listen as serve } from '../http/listening.ts';
import { createUnreadLimit } from '../http/unread.ts';
import { startTestServices, type TestServices, type TestUser, testPassword } from '../testing.ts';
import { readBinding, wants } from './bindings.ts';
import { createRealtime } from './index.ts';
import { createPresence } from './presence.ts';

let services: TestServices;
let ana: TestUser;
let eva: TestUser;

beforeAll(async () => {
  services = await startTestServices();
  await services.database.asPlatform(async (sql) => {
    // A grant on the whole table covers every column, so it has to go before the grant on three
    // columns can hide the others, such as gpa.
    await sql('revoke select on academic_semesters from authenticated');
    await sql('grant select (id, user_id, name) on academic_semesters to authenticated');
  });
  [ana, eva] = await Promise.all([services.createUser('ana'), services.createUser('eva')]);
});
afterAll(() => services.stop());

/**
 * Turns the status callback into a promise. It settles once, so a status that comes after the join
 * changes nothing.
 */
const joined = (channel: RealtimeChannel) =>
  new Promise<void>((resolve, reject) => {
    channel.subscribe((status, error) => {
      if (status === 'SUBSCRIBED') resolve();
      else if (status !== 'CLOSED') reject(error ?? new Error(status));
    });
  });

interface Seen {
  eventType: string;
  new: Record<string, unknown>;
  old: Record<string, unknown>;
}

/**
 * Resolves once the channel is joined, so a write made afterwards can't be missed. The returned
 * array goes on filling as changes arrive.
 */
async function listen(client: SupabaseClient, event: '*' | 'INSERT' = '*', filter?: string) {
  const seen: Seen[] = [];
  // The random name gives each call its own channel, even when one client listens twice as ana's
  // does below.
  const channel = client

    .channel(`semesters ${Math.random()}`)
    .on(
      'postgres_changes',
      { event: event as '*', schema: 'public', table: 'academic_semesters', filter },
      (change) => seen.push(change as unknown as Seen),
    );
  await joined(channel);
  return seen;
}

test('changes reach whoever may read the row, without hidden columns', async () => {
  const [own, foreign, visitor, inserts] = await Promise.all([
    listen(ana.client),
    listen(eva.client),
    listen(services.createClient()),
    listen(ana.client, 'INSERT', `user_id=eq.${ana.id}`),
  ]);
  const id = crypto.randomUUID();
  // The id is $1 in every statement, so further values start at $2.
  const write = (text: string, ...values: string[]) =>
    services.database.asPlatform((sql) => sql(text, [id, ...values]));
  await write(
    'insert into academic_semesters (id, user_id, name) values ($1, $2, $3)',
    ana.id,
    'I',
  );
  // Each write waits until the one before has been heard. Rights are asked of the row as it is at
  // that moment, so an insert whose row is already deleted would reach nobody.
  await vi.waitFor(() => expect(own).toHaveLength(1));
  await write('update academic_semesters set name = $2 where id = $1', 'II');
  await vi.waitFor(() => expect(own).toHaveLength(2));
  await write('delete from academic_semesters where id = $1');
  await vi.waitFor(() => expect(own).toHaveLength(3));

  expect(own).toMatchObject([
    { eventType: 'INSERT', new: { id, user_id: ana.id, name: 'I' }, old: {} },
    { eventType: 'UPDATE', new: { id, user_id: ana.id, name: 'II' }, old: { id } },
    { eventType: 'DELETE', new: {}, old: { id } },
  ]);
  expect(own[0]?.new).not.toHaveProperty('gpa');
  // By now the owner has heard all three changes, so the update and the deletion were kept from
  // the listener for inserts.
  expect(inserts).toHaveLength(1);
  // A deleted row leaves nothing to ask for rights: its bare key goes to all.
  await vi.waitFor(() => expect(foreign).toHaveLength(1));
  // Her only message is the deletion, which shows that the insert and the update of ana's row were
  // withheld.
  expect(foreign).toMatchObject([{ eventType: 'DELETE', old: { id } }]);
  await vi.waitFor(() => expect(visitor).toHaveLength(1));
});

test('presence tells who comes, stays and goes', async () => {
  const watching = services.createClient().channel('room');
  const joins = vi.fn();
  // The empty handler matters: the client asks for presence only if it has a presence listener
  // when it subscribes.
  watching.on('presence', { event: 'sync' }, () => {}).on('presence', { event: 'join' }, joins);
  await joined(watching);

  const staff = eva.client.channel('room', { config: { presence: { key: eva.id } } });
  await joined(staff);
  expect(await staff.track({ is_admin: true })).toBe('ok');
  await vi.waitFor(() =>
    expect(watching.presenceState()).toMatchObject({ [eva.id]: [{ is_admin: true }] }),
  );
  expect(joins).toHaveBeenCalledOnce();

  // Enters after the track, so it can learn of eva only from the state sent on joining, not from a
  // difference.
  const late = services.createClient().channel('room');
  late.on('presence', { event: 'sync' }, () => {});
  await joined(late);
  await vi.waitFor(() => expect(late.presenceState()).toHaveProperty(eva.id));

  // Nothing is untracked first: the end of the connection alone has to take her out of the room.
  eva.client.realtime.disconnect();
  await vi.waitFor(() => expect(watching.presenceState()).toEqual({}));
});

test('a token that was not signed here opens no channel', async () => {
  const client = services.createClient();
  // Has the three parts of a token, but no valid signature.
  await client.realtime.setAuth('a.b.c');
  await expect(joined(client.channel('forged'))).rejects.toThrow('not signed here');
});

test('a text of megabytes is stored within the time limit, and told whole', async () => {
  const seen = await listen(eva.client, 'INSERT');
  // The characters take 1, 2 and 4 bytes in UTF-8, so the text has 7 × 500,000 bytes, or 3.5 MB. A
  // text cut within a character would not come back equal.
  const name = 'añ😀'.repeat(500_000);
  await eva.client.from('academic_semesters').insert({ user_id: eva.id, name }).throwOnError();
  await vi.waitFor(() => expect(seen).toHaveLength(1), 20_000);
  // Compares to a boolean, so that a failure doesn't print megabytes.
  expect(seen[0]?.new.name === name).toBe(true);
}, 60_000);

test('many channels of one caller cost the database one question', async () => {
  const { id, client } = await services.createUser('leo');
  const lists = await Promise.all(Array.from({ length: 20 }, () => listen(client, 'INSERT')));
  // Starts only after all channels are joined, so that just the questions caused by the insert are
  // counted. The spy still calls the real method.
  const asCaller = vi.spyOn(services.database, 'asCaller');
  await services.database.asPlatform((sql) =>
    sql(`insert into academic_semesters (user_id, name) values ($1, 'I')`, [id]),
  );
  await vi.waitFor(() => expect(lists.flat()).toHaveLength(20), 10_000);
  // The 20 channels belong to one session and so form one group, which asks once for the one
  // changed table.
  expect(asCaller.mock.calls.filter(([claims]) => claims.sub === id)).toHaveLength(1);
  asCaller.mockRestore();
});

test('so do many sessions of one user, and those that ended or owe a code hear nothing', async () => {
  const { id, email, client } = await services.createUser('max');
  const clients = [client];
  // Signs in one after the other, because the statements below choose sessions by the order of
  // their creation.
  while (clients.length < 6) {
    const other = services.createClient();
    await other.auth.signInWithPassword({ email, password: testPassword });
    clients.push(other);
  }
  const seen = await Promise.all(clients.map((one) => listen(one, 'INSERT')));
  await services.database.asPlatform(async (sql) => {
    // From here on the user has a second factor, and a session that isn't among the verified ones
    // owes a code.
    await sql(`insert into app_user_totp (user_id, secret, last_step) values ($1, '', 0)`, [id]);
    const sessions = `select id from auth.sessions where user_id = $1 order by created_at`;
    // Verifies the first five sessions, so the sixth owes its code.
    await sql(`insert into private.verified_sessions select id, $1 from (${sessions} limit 5) s`, [
      id,
    ]);
    // Offset 4 is the fifth session, which was verified but has now ended. Four open ones remain,
    // hence the expected counts of 2, 2, 2, 2, 0, 0.
    await sql(`delete from auth.sessions where id = (${sessions} limit 1 offset 4)`, [id]);
  });

  const asCaller = vi.spyOn(services.database, 'asCaller');
  const add = () =>
    services.database.asPlatform((sql) =>
      sql(`insert into academic_semesters (user_id, name) values ($1, 'I')`, [id]),
    );
  await add();
  // It is told only after everybody has heard of the first.
  await add();
  const heard = () => seen.map(({ length }) => length);
  await vi.waitFor(() => expect(heard()).toEqual([2, 2, 2, 2, 0, 0]), 10_000);
  const questions = asCaller.mock.calls.filter(([claims]) => claims.sub === id);
  // Two inserts, with at most one question for each of the three states: open, ended and owing a
  // code.
  expect(questions.length).toBeLessThanOrEqual(2 * 3);
  asCaller.mockRestore();
});

/**
 * Takes the meta as JSON text, so that 20,000 nested brackets can be sent without building the
 * value first.
 */
const track = (meta: string) => ['presence', `{"event": "track", "payload": {"a": ${meta}}}`];
const joinWith = (config: unknown) => ['phx_join', JSON.stringify({ config })];

// Each name is also the topic, which gives every case a room of its own. The filter has 6
// characters in front of its 294 letters, 300 together.
test.each([
  ['a presence nested without end', track('['.repeat(20_000) + ']'.repeat(20_000))],
  ['a large presence', track(`"${'a'.repeat(10_000)}"`)],
  ['the key "constructor"', joinWith({ presence: { key: 'constructor' } })],
  ['the key "__proto__"', joinWith({ presence: { key: '__proto__' } })],
  ['listeners without end', joinWith({ postgres_changes: Array(500).fill({ event: '*' }) })],
  [
    'a filter of 300 characters',
    joinWith({ postgres_changes: [{ event: '*', filter: `id=eq.${'a'.repeat(294)}` }] }),
  ],
])('%s is refused, and the room stays usable', async (topic, [event, payload]) => {
  const address = `${services.url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${publicKey}`;
  const socket = new WebSocket(address);
  await once(socket, 'open');
  async function statusOf(event = '', payload = '') {
    // The payload is inserted as it stands, but the topic needs escaping because two of the names
    // contain quotation marks.
    socket.send(`["1", "1", ${JSON.stringify(`realtime:${topic}`)}, "${event}", ${payload}]`);
    // Takes the next message for the answer, so each call has to be awaited before the next.
    const [answer] = await once(socket, 'message');
    // The address names no version, so answers come as arrays with the payload at index 4.
    return JSON.parse(String(answer))[4].status;
  }
  // A valid join comes first, so that a presence frame is refused for its content and not for want
  // of a room.
  expect(await statusOf('phx_join', '{}')).toBe('ok');
  expect(await statusOf(event, payload)).toBe('error');

  const late = services.createClient().channel(topic, { config: { presence: { key: 'late' } } });
  await joined(late.on('presence', { event: 'sync' }, () => {}));
  socket.close();
  await late.track({});
  // Only the newcomer is listed, so the refused frame left nothing behind in the room.
  await vi.waitFor(() => expect(Object.keys(late.presenceState())).toEqual(['late']), 10_000);
});

test('a connection has a hundred listeners, however its channels share them', async () => {
  const client = services.createClient();
  const openWith = (listeners: number) => {
    const channel = client.channel(`${listeners} listeners`);
    const scope = { event: '*', schema: 'public' } as const;
    for (let at = 0; at < listeners; at++) channel.on('postgres_changes', scope, () => {});
    return joined(channel);
  };
  // The channels of one client share a socket: 60 and 40 make exactly 100, and a single listener
  // more is refused, though its own channel has no other.
  await openWith(60);
  await openWith(40);
  await expect(openWith(1)).rejects.toThrow('Too many listeners');
});

test('a filter compares numbers and texts, never lists or objects', () => {
  const change = { schema: 'public', table: 'academic_subjects', type: 'INSERT' } as const;
  const record = { credits: 3, name: 'Art', schedule: ['Art'], professor: null };
  const isWanted = (filter: string) => {
    const binding = readBinding({ event: '*', filter }, 1);
    return binding && wants(binding, { ...change, record, old: null, committedAt: '' });
  };
  // The third would match if the list were turned into text, since ['Art'] becomes Art. The last
  // is false because null isn't unequal to anything here, as in SQL.
  expect(
    ['credits=gte.3', 'name=in.(Art,Law)', 'schedule=eq.Art', 'professor=neq.Art'].map(isWanted),
  ).toEqual([true, true, false, false]);
});

/**
 * Rejects when the upgrade is refused: ws then emits an error that names the HTTP status, which is
 * how a test can look for 429.
 */
async function open(url: string, caller = ''): Promise<WebSocket> {
  const address = `${url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${publicKey}`;
  const socket = new WebSocket(address, { headers: { 'x-forwarded-for': caller } });
  await once(socket, 'open');
  return socket;
}
const sendTo = (socket: WebSocket, event: string, payload: unknown = {}) =>
  socket.send(JSON.stringify(['1', '1', 'realtime:crowd', event, payload]));

describe('a caller', () => {
  let proxied: TestServices;
  beforeAll(async () => {
    // With one proxy the x-forwarded-for header decides who the caller is, so a test can play
    // several callers from one machine.
    proxied = await startTestServices({ proxies: 1 });
  });
  afterAll(() => proxied.stop());

  it('gets 200 sockets and another one for each that it closes, whatever others have', async () => {
    const openMany = Array.from({ length: 200 }, () => open(proxied.url, '192.0.2.1'));
    const [first] = await Promise.all(openMany);
    await expect(open(proxied.url, '192.0.2.1')).rejects.toThrow('429');
    await open(proxied.url, '192.0.2.2');
    first?.close();
    // The server may notice the close a little later, so a refused attempt is repeated until one
    // succeeds.
    await vi.waitFor(() => open(proxied.url, '192.0.2.1'), 10_000);
  }, 60_000);

  it.each([
    { done: 'enters rooms', event: 'phx_join', payload: {}, most: 3000 },
    { done: 'speaks in them', event: 'presence', payload: { event: 'track' }, most: 100 },
  ])(
    '$done only so often, with all sockets together',
    async ({ event, payload, most }) => {
      // The two addresses differ only after their first 64 bits and have to count as one caller.
      // The limit within the address keeps the two cases from using up each other's share.
      const caller = `2001:db8:0:${most}`;
      const sockets = await Promise.all(
        ['1', '2'].map((end) => open(proxied.url, `${caller}::${end}`)),
      );
      const answers: string[] = [];
      for (const socket of sockets) {
        if (event !== 'phx_join') sendTo(socket, 'phx_join');
        socket.on('message', (data) => answers.push(JSON.parse(String(data))[4].status));
        // Each socket sends half the limit and 5 more: 2 × 1505 is 3010 joins, 2 × 55 is 110
        // announcements. Both are 10 above the limit, hence exactly 10 errors.
        for (let turn = 0; turn < most / 2 + 5; turn++) sendTo(socket, event, payload);
      }
      await vi.waitFor(() => expect(answers.length).toBeGreaterThanOrEqual(most + 10), 30_000);
      expect(answers.filter((status) => status === 'error')).toHaveLength(10);
    },
    60_000,
  );
});

test('whoever enters a crowded room again and again without reading is thrown out', async () => {
  const { database, secrets } = services;
  const server = createServer();
  const limitUnread = createUnreadLimit(server, megabyte);
  const realtime = createRealtime({ database, key: secrets.sessions, proxies: 0, limitUnread });
  server.on('upgrade', (request, socket, head) =>
    realtime.upgrade(request, socket, head, new URLSearchParams({ apikey: publicKey })),
  );
  const url = await serve(server, 0, 'localhost');
  onTestFinished(async () => {
    await realtime.close();
    server.close();
  });

  // All sockets share one address, and 100 is also the number of announcements that one caller may
  // make at a time.
  const crowd = await Promise.all(Array.from({ length: 100 }, () => open(url)));
  for (const socket of crowd) {
    sendTo(socket, 'phx_join');
    // With some 500 bytes from each of the 100, one state is about 50 KB, and 400 joins ask for it
    // again and again.
    sendTo(socket, 'presence', { event: 'track', payload: { says: 'a'.repeat(450) } });
  }
  const deaf = await open(url);
  // Stops reading, so that the answers pile up on the server's side.
  deaf.pause();
  // Some 20 MB, more than the operating system takes.
  for (let turn = 0; turn < 400; turn++) {
    sendTo(deaf, 'phx_join', { config: { presence: { enabled: true } } });
  }
  const connections = promisify(server.getConnections.bind(server));
  await vi.waitFor(async () => expect(await connections()).toBe(crowd.length), 20_000);
  // The crowd has the same caller as the deaf socket, yet only the one that didn't read may be
  // closed.
  expect(crowd.every(({ readyState }) => readyState === WebSocket.OPEN)).toBe(true);
}, 60_000);

test('a room holds a thousand people who say something, and any number who watch', () => {
  const { join, track, untrack } = createPresence();
  const enter = (presenceKey: string) => {
    const member = { presenceKey, topic: 'full', watchesPresence: false, send: () => undefined };
    join(member);
    return member;
  };
  // All 1001 may enter, because joining has no limit. The 1000 that then track fill the room, and
  // the first finds a place only after another has untracked.
  const members = Array.from({ length: 1001 }, (_, at) => enter(`${at}`));
  const [first, ...others] = members;
  for (const member of others) track(member, {});
  if (!first) throw new Error('Nobody came.');
  expect(() => track(first, {})).toThrow('full');
  if (others[0]) untrack(others[0]);
  track(first, {});
});
