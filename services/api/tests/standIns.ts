import { generateKeyPairSync, verify } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { SMTPServer } from 'smtp-server';
import { closeServer, listen } from '../../http/listening.ts';
import { createSmtpMailer } from '../../mailbox/mailer.ts';
import { createMessaging } from '../messaging.ts';

const fromQuotedPrintable = (raw: string) =>
  Buffer.from(
    raw
      .replace(/=\r\n/g, '')
      .replace(/=([0-9A-F]{2})/g, (_, hex) => String.fromCharCode(Number.parseInt(hex, 16))),
    'latin1',
  ).toString();

/** A real SMTP server that keeps what it gets. */
export async function startMailServer() {
  const received: { to: string[]; content: string }[] = [];
  const state = { isDown: false, unknownAddress: '' };
  const server = new SMTPServer({
    disabledCommands: ['STARTTLS'],
    allowInsecureAuth: true,
    disableReverseLookup: true,
    onConnect: (_, done) => done(state.isDown ? new Error('Down for now') : null),
    onAuth: ({ password }, _, done) =>
      password === 'secret' ? done(null, { user: 'corvelle' }) : done(new Error('Who?')),
    onRcptTo: ({ address }, _, done) =>
      done(address === state.unknownAddress ? new Error('No such mailbox') : null),
    async onData(stream, { envelope }, done) {
      const content = fromQuotedPrintable(await text(stream));
      received.push({ to: envelope.rcptTo.map(({ address }) => address), content });
      done();
    },
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.server.address() as AddressInfo;
  return {
    state,
    mailer: createSmtpMailer(`smtp://corvelle:secret@127.0.0.1:${port}`, 'hello@corvelle.example'),
    mailsTo: (address: string) =>
      received.filter(({ to }) => to.includes(address)).map(({ content }) => content),
    stop: () => new Promise<void>((resolve) => server.close(resolve)),
  };
}

interface Pushed {
  token: string;
  notification: { title: string; body: string };
  data: Record<string, string>;
}

/** Grants access for a rightly signed request only. Tokens "gone…" and "broken…" are refused. */
export async function startPushServer() {
  const newKeys = () => generateKeyPairSync('rsa', { modulusLength: 2048 });
  const keys = newKeys();
  const pushed: Pushed[] = [];

  function isGranted(form: URLSearchParams): boolean {
    const [head, body = '', signature = ''] = (form.get('assertion') ?? '').split('.');
    const { iss, aud, scope, exp } = JSON.parse(Buffer.from(body, 'base64url').toString());
    const signed = Buffer.from(`${head}.${body}`);
    return (
      verify('sha256', signed, keys.publicKey, Buffer.from(signature, 'base64url')) &&
      form.get('grant_type') === 'urn:ietf:params:oauth:grant-type:jwt-bearer' &&
      iss === 'sender@example.org' &&
      aud === `${url}/token` &&
      scope.endsWith('/firebase.messaging') &&
      exp * 1000 > Date.now()
    );
  }

  function answer(path = '', authorization = '', body = ''): [number, unknown] {
    if (path === '/token') {
      const grant = { access_token: 'granted', expires_in: 3600 };
      return isGranted(new URLSearchParams(body)) ? [200, grant] : [400, {}];
    }
    if (path !== '/v1/projects/demo/messages:send') return [404, {}];
    if (authorization !== 'Bearer granted') return [401, {}];
    if (Buffer.byteLength(body) > 4096) return [400, {}];
    const { message } = JSON.parse(body) as { message: Pushed };
    if (message.token.startsWith('broken')) return [503, {}];
    if (message.token.startsWith('gone')) {
      return [404, { error: { details: [{ errorCode: 'UNREGISTERED' }] } }];
    }
    pushed.push(message);
    return [200, {}];
  }

  const server = createServer(async (incoming, outgoing) => {
    const { url: path, headers } = incoming;
    const [status, body] = answer(path, headers.authorization, await text(incoming));
    outgoing.writeHead(status).end(JSON.stringify(body));
  });
  const url = await listen(server, 0, '127.0.0.1');

  function messagingWith({ privateKey }: typeof keys, project_id = 'demo') {
    const folder = mkdtempSync(join(tmpdir(), 'corvelle-push-'));
    const file = join(folder, 'account.json');
    const private_key = privateKey.export({ type: 'pkcs8', format: 'pem' });
    const names = { project_id, client_email: 'sender@example.org', token_uri: `${url}/token` };
    writeFileSync(file, JSON.stringify({ ...names, private_key }));
    const messaging = createMessaging(file, url);
    rmSync(folder, { recursive: true });
    return messaging;
  }

  return {
    messaging: messagingWith(keys),
    withWrongKey: () => messagingWith(newKeys()),
    withWrongProject: () => messagingWith(keys, 'other'),
    /** What has arrived since the last call. */
    take: () => pushed.splice(0),
    stop: () => closeServer(server),
  };
}
