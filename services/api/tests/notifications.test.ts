import { beforeEach, expect, test } from 'vitest';
import { openApi, type Person, refused } from './setting.ts';

const { ask, another, push, sql, newPerson, suspend } = await openApi();
const [admin, support, ana] = [
  await newPerson('admin'),
  await newPerson('support'),
  await newPerson(),
];

const broadcast = 'POST /api/admin/notifications/announcements';
const toSelf = 'POST /api/admin/notifications/test';
const words = { title: 'News', body: 'Read this' };

const register = ({ id }: Person, ...tokens: string[]) =>
  sql('insert into app_user_fcm_tokens (user_id, token) select $1, unnest($2::text[])', [
    id,
    tokens,
  ]);
const storedTokens = async () =>
  (await sql('select token from app_user_fcm_tokens order by token')).map(({ token }) => token);

beforeEach(async () => {
  await sql('delete from app_user_fcm_tokens');
  push.take();
});

test('a broadcast reaches each device once, beyond one page of them', async () => {
  const many = Array.from({ length: 1001 }, (_, index) => `device-${index}`);
  await sql(
    `with owners as (
       insert into auth.users (email) select place || '@many.example' from generate_series(0, 1000) place
       returning id, email)
     insert into app_user_fcm_tokens (user_id, token)
     select id, 'device-' || split_part(email, '@', 1) from owners`,
  );
  await register(ana, 'shared');
  await register(admin, 'shared');
  const { body } = await ask(admin, broadcast, { ...words, link: '/finance', buttonText: '' });
  expect(body).toMatchObject({ sent: 1002, failed: 0 });
  const pushed = push.take();
  expect(pushed.map(({ token }) => token).sort()).toEqual([...many, 'shared'].sort());
  expect(pushed[0]).toMatchObject({
    notification: words,
    data: { type: 'announcement', url: '/finance' },
  });
});

test('a long announcement still arrives; only tokens that were given up are dropped', async () => {
  await register(ana, 'broken', 'gone', 'phone');
  const { body } = await ask(admin, broadcast, {
    title: '🎉'.repeat(300),
    body: '🎉'.repeat(9000),
  });
  expect(body).toMatchObject({ sent: 1, failed: 1 });
  expect(await storedTokens()).toEqual(['broken', 'phone']);
});

test("a test goes to the caller's own devices, and fails when there is none", async () => {
  await register(ana, 'hers');
  expect(await ask(admin, toSelf, words)).toEqual(refused(409));
  await register(admin, 'mine');
  expect((await ask(admin, toSelf, words)).status).toBe(200);
  expect(push.take()).toMatchObject([{ token: 'mine', data: { targetUserId: admin.id } }]);
});

test('the notice of a suspension goes only to an account that is suspended', async () => {
  const bea = await newPerson();
  await register(ana, 'other');
  await register(bea, 'hers');
  const notify = (id: string) => ask(support, `POST /api/admin/notifications/users/${id}/suspend`);
  expect(await notify(bea.id)).toEqual(refused(409));
  expect(await notify(crypto.randomUUID())).toEqual(refused(404));
  await suspend(bea);
  expect((await notify(bea.id)).status).toBe(200);
  expect(push.take()).toMatchObject([{ token: 'hers', data: { accountEmail: bea.email } }]);
});

test.each([
  ['no service account', 503, undefined, words],
  ['a key that is not accepted', 502, push.withWrongKey(), words],
  ['a wrong project', 502, push.withWrongProject(), words],
  ['no title', 400, push.messaging, { body: 'Read this' }],
  ['a link that is no text', 400, push.messaging, { ...words, link: {} }],
])('with %s the answer is %i, and the tokens stay', async (_, status, messaging, body) => {
  await register(ana, 'phone');
  expect(await (await another({ messaging })).ask(admin, broadcast, body)).toEqual(refused(status));
  expect([push.take(), await storedTokens()]).toEqual([[], ['phone']]);
});
