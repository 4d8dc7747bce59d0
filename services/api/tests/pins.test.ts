import { expect, test } from 'vitest';
import { askAt, openApi, type Person, refused } from './setting.ts';

const { ask, another, services, mail, sql, newPerson } = await openApi();

const post = (who: Person, action: string, body?: unknown) =>
  ask(who, `POST /api/admin/pin/${action}`, body);
const verify = (who: Person, pin: unknown) => post(who, 'verify', { pin });
const valid = { status: 200, body: { valid: true } };
const pinIn = (content = '') => content.match(/PIN: (\d{6})/)?.[1];

async function newStaffWithPin() {
  const staff = await newPerson('support', { language: 'en' });
  await post(staff, 'setup', { pin: '001234' });
  return staff;
}

test('a PIN is set once, and changed only with the old one', async () => {
  const ana = await newPerson('admin');
  const hasPin = async () => (await ask(ana, 'GET /api/admin/pin/status')).body.hasPin;
  expect(await verify(ana, '001234')).toEqual(refused(404));
  for (const pin of [123456, '12345', '12345a', '123456\n', undefined]) {
    expect(await post(ana, 'setup', { pin })).toEqual(refused(400));
  }
  expect(await hasPin()).toBe(false);

  await post(ana, 'setup', { pin: '001234' });
  expect(await hasPin()).toBe(true);
  expect(await post(ana, 'setup', { pin: '999999' })).toEqual(refused(409));
  expect(await post(ana, 'change', { oldPin: '001234', newPin: '1' })).toEqual(refused(400));
  expect((await post(ana, 'change', { oldPin: '999999', newPin: '555555' })).status).toBe(401);
  expect(await verify(ana, '001234')).toEqual(valid);

  await post(ana, 'change', { oldPin: '001234', newPin: '555555' });
  expect((await verify(ana, '001234')).status).toBe(401);
  expect(await verify(ana, '555555')).toEqual(valid);
});

test('five wrong tries lock it; the mailed one opens it again, once in a while', async () => {
  const ana = await newStaffWithPin();
  for (const remaining of [4, 3, 2, 1]) {
    expect(await verify(ana, '000000')).toMatchObject({ status: 401, body: { remaining } });
  }
  expect(await post(ana, 'change', { oldPin: '000000', newPin: '555555' })).toEqual(refused(429));
  expect(await verify(ana, '001234')).toEqual(refused(429));

  expect((await post(ana, 'recover')).body).toEqual({
    success: true,
    message: 'A new PIN has been sent to your email.',
  });
  expect(await post(ana, 'recover')).toEqual(refused(429));
  expect(mail.mailsTo(ana.email)).toHaveLength(1);
  expect(await verify(ana, pinIn(mail.mailsTo(ana.email)[0]))).toEqual(valid);
});

test('the old PIN stays where no mail can be sent', async () => {
  const ana = await newStaffWithPin();
  const mute = await another({ mailer: undefined });
  expect(await mute.ask(ana, 'POST /api/admin/pin/recover')).toEqual(refused(503));
  mail.state.isDown = true;
  expect(await post(ana, 'recover')).toEqual(refused(503));
  mail.state.isDown = false;
  mail.state.unknownAddress = ana.email;
  expect(await post(ana, 'recover')).toEqual(refused(503));
  expect(await verify(ana, '001234')).toEqual(valid);
});

test('mounted without a mail server, the PIN lands in the mailbox', async () => {
  const ana = await newPerson('support');
  await askAt(services.url)(ana, 'POST /api/admin/pin/recover');
  const [newest] = await services.mails();
  expect(newest?.to).toBe(ana.email);
  expect(await verify(ana, pinIn(newest?.text))).toEqual(valid);
});

test('not even the service gives a PIN to somebody who is not staff', async () => {
  const { id } = await newPerson('beta_tester');
  await expect(sql('select draw_admin_pin($1)', [id])).rejects.toMatchObject({ code: '42501' });
});
