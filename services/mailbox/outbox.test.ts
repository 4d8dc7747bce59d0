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

test('with a mail server, pages are not told to point at the mailbox', async () => {
  const answer = await fetch(`${services.url}/auth/v1/settings`, {
    headers: { apikey: publicKey },
  });
  expect(await answer.json()).toMatchObject({ mailbox: false });
});
