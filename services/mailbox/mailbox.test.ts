import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterAll, expect, test } from 'vitest';
import { changeEmail } from '../auth/accounts.ts';
import { tellFormerAddresses } from '../auth/addressChanges.ts';
import { isThisMachine } from '../http/callers.ts';
import { publicKey } from '../http/gate.ts';
import { grantRole } from '../roles.ts';
import { startTestServices, testPassword } from '../testing.ts';

const local = await startTestServices();
afterAll(() => local.stop());
const withKey = `?key=${local.secrets.mailbox}`;

test.each([
  { status: 200, version: '1.1', headers: 'Host: 127.0.0.1:4310' },
  { status: 403, version: '1.1', headers: 'Host: evil.example:4310' },
  { status: 403, version: '1.1', headers: 'Host: localhost\r\nX-Forwarded-For: 192.0.2.1' },
  { status: 403, version: '1.1', headers: 'Host: localhost\r\nForwarded: for=192.0.2.1' },
  { status: 403, version: '1.0', headers: 'Host: 127.0.0.1:4310' },
])(
  'the mailbox answers $status to HTTP/$version with $headers',
  async ({ status, version, headers }) => {
    const socket = connect(Number(new URL(local.url).port), '127.0.0.1');
    socket.write(
      `GET /mailbox.json${withKey} HTTP/${version}\r\n${headers}\r\nConnection: close\r\n\r\n`,
    );
    expect((await text(socket)).split(' ')[1]).toBe(String(status));
  },
);

// What a server sees that listens at one address of the local network.
test.each([
  { from: '192.0.2.5', at: '192.0.2.5', host: '192.0.2.5:4310', expected: true },
  { from: 'fd00::5', at: 'fd00::5', host: '[fd00::5]:4310', expected: true },
  { from: '192.0.2.9', at: '192.0.2.5', host: '192.0.2.5:4310', expected: false },
  { from: '192.0.2.5', at: '192.0.2.5', host: 'evil.example:4310', expected: false },
])('a call from $from to $host is from this machine: $expected', ({ from, at, host, expected }) => {
  const socket = { remoteAddress: from, localAddress: at };
  const incoming = { socket, headers: { host }, httpVersion: '1.1' } as IncomingMessage;
  expect(isThisMachine(incoming)).toBe(expected);
});

test('the mailbox needs its key also from what looks like this machine, and a browser keeps it', async () => {
  const open = (path: string, cookie = '') => fetch(local.url + path, { headers: { cookie } });
  for (const path of ['/mailbox', '/mailbox.json', '/mailbox?key=', '/mailbox.json?key=abc']) {
    const refused = await open(path, 'mailbox_key=abc');
    expect([refused.status, refused.headers.has('set-cookie')]).toEqual([403, false]);
    expect(await refused.text()).toContain('npm start');
  }
  const [cookie] = (await open(`/mailbox${withKey}`)).headers.get('set-cookie')?.split(';') ?? [];
  expect((await open('/mailbox', `other=1; ${cookie}`)).status).toBe(200);
});

test('without a proxy in front, forwarding headers name nobody', async () => {
  const { email, client } = await local.createUser('ana');
  await fetch(`${local.url}/auth/v1/token?grant_type=password`, {
    method: 'POST',
    headers: { apikey: publicKey, 'x-forwarded-for': '192.0.2.1', 'x-real-ip': '192.0.2.1' },
    body: JSON.stringify({ email, password: testPassword }),
  });
  const { data } = await client.rpc('list_my_sessions').eq('is_current', false);
  expect(data).toMatchObject([{ ip_address: '127.0.0.1' }]);
});

test('a deleted account takes along every mail that names it', async () => {
  const { client, email, id } = await local.createUser('bea');
  const other = await local.createUser('carla');
  await other.client.auth.resetPasswordForEmail(other.email);
  await client.auth.resetPasswordForEmail(email);
  await client.auth.updateUser({ email: 'wanted@example.org' });
  await local.database.asPlatform(async (sql) => {
    await changeEmail(sql, id, 'present@example.org');
    await tellFormerAddresses(sql);
  });
  const staff = await local.createUser('dora');
  await grantRole(local.database, staff.email, 'support');
  const { data: ticket } = await client
    .from('support_chats')
    .insert({ user_id: id, subject: 'Help', type: 'ticket', contact_email: 'b@example.org' })
    .select('id')
    .single()
    .throwOnError();
  const session = (await staff.client.auth.getSession()).data.session;
  await fetch(`${local.url}/api/tickets/reply`, {
    method: 'POST',
    headers: { authorization: `Bearer ${session?.access_token}` },
    body: JSON.stringify({ ticketId: ticket.id, toEmail: 'b@example.org', message: 'Done' }),
  });
  expect(await local.mails()).toHaveLength(6);

  await client.rpc('delete_my_account', { p_user_id: id }).throwOnError();
  expect(await local.mails()).toMatchObject([{ to: other.email }]);
});
