import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { startMailServer } from '../api/tests/standIns.ts';
import { publicKey } from '../http/gate.ts';
import { startTestServices, testPassword } from '../testing.ts';

const mail = await startMailServer();
const services = await startTestServices({ mailer: mail.mailer });
afterAll(async () => {
  await services.stop();
  await mail.stop();
});

vi.setConfig({ testTimeout: 60_000 });
const patiently = { timeout: 15_000 };
const signUp = (email: string) =>
  services.createClient().auth.signUp({ email, password: testPassword });

test('mails about signing in leave by SMTP, once, also after the server was away', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  mail.state.isDown = true;
  await signUp('ana@example.org');
  await vi.waitFor(() => expect(logged).toHaveBeenCalled(), patiently);
  expect(await services.mails()).toHaveLength(1);

  Object.assign(mail.state, { isDown: false, unknownAddress: 'typo@example.org' });
  await signUp('typo@example.org');
  await signUp('bea@example.org');
  await vi.waitFor(async () => expect(await services.mails()).toEqual([]), patiently);
  for (const address of ['ana@example.org', 'bea@example.org']) {
    expect(mail.mailsTo(address)).toEqual([expect.stringContaining('/auth/v1/verify?token=')]);
  }
  expect(String(logged.mock.calls)).not.toContain('token=');
});

test('what was written before there was a mail server stays in the mailbox', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'corvelle-mails-'));
  for (const [email, mailer] of [
    ['early@example.org', undefined],
    ['late@example.org', mail.mailer],
  ] as const) {
    const server = await startTestServices({ dataDir, mailer });
    await server.createClient().auth.signUp({ email, password: testPassword });
    const onlyEarly = [{ to: 'early@example.org' }];
    await vi.waitFor(async () => expect(await server.mails()).toMatchObject(onlyEarly), patiently);
    await server.stop();
  }
  expect(mail.mailsTo('early@example.org')).toEqual([]);
  expect(mail.mailsTo('late@example.org')).toHaveLength(1);
  await rm(dataDir, { recursive: true });
});

test('with a mail server, pages are not told to point at the mailbox', async () => {
  const answer = await fetch(`${services.url}/auth/v1/settings`, {
    headers: { apikey: publicKey },
  });
  expect(await answer.json()).toMatchObject({ mailbox: false });
});
