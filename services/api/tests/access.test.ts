import { expect, test } from 'vitest';
import { routes } from '../routes.ts';
import { askAt, openApi, refused } from './setting.ts';

const { ask, url, services, platform, another, mail, sql, newPerson, suspend } = await openApi();

const [user, support, admin, owner, suspended, unverified, signedOut] = [
  await newPerson('beta_tester'),
  await newPerson('support'),
  await newPerson('admin'),
  await newPerson('owner'),
  await newPerson('admin'),
  await newPerson('admin'),
  await newPerson('admin'),
];
await suspend(suspended);
await sql(`insert into app_user_totp (user_id, secret, last_step) values ($1, 'x', 0)`, [
  unverified.id,
]);
await signedOut.client.auth.signOut();

const callers = {
  visitor: null,
  forged: { token: `${admin.token.slice(0, -6)}AAAAAA` },
  serviceKey: { token: platform.serviceKey },
  signedOut,
  unverified,
  suspended,
  user,
  support,
  admin,
  owner,
};
const strangers = { visitor: 401, forged: 401, serviceKey: 401, signedOut: 401, unverified: 401 };
const belowUser = { ...strangers, suspended: 403 };
const belowStaff = { ...belowUser, user: 403 };
const belowAdmin = { ...belowStaff, support: 403 };

const keptOut: Record<string, Record<string, number>> = {
  'GET /routines/me': belowUser,
  'PUT /routines/me': belowUser,
  'POST /routines/generate/multiple': belowUser,
  'POST /routines/generate/day': belowUser,
  'GET /api/exercises': belowUser,
  'GET /api/exercises/search': belowUser,
  'GET /api/exercises/filters': belowUser,
  'GET /api/exercises/{id}': belowUser,
  'POST /api/tickets/recover-all': {},
  'POST /api/tickets/reply': belowStaff,
  'GET /api/admin/pin/status': belowStaff,
  'POST /api/admin/pin/setup': belowStaff,
  'POST /api/admin/pin/verify': belowStaff,
  'POST /api/admin/pin/change': belowStaff,
  'POST /api/admin/pin/recover': belowStaff,
  'POST /api/admin/notifications/users/{id}/suspend': belowStaff,
  'GET /api/admin/status': belowAdmin,
  'POST /api/admin/notifications/announcements': belowAdmin,
  'POST /api/admin/notifications/test': belowAdmin,
};

test.each(Object.keys(routes))('%s lets in only whom it is for', async (route) => {
  const turnedAway: Record<string, number> = {};
  for (const [name, caller] of Object.entries(callers)) {
    const { status } = await ask(caller, route.replace('{id}', 'unknown'));
    expect(status, name).toBeLessThan(500);
    if (status === 401 || status === 403) turnedAway[name] = status;
  }
  expect(turnedAway).toEqual(keptOut[route]);
});

test('pages of other origins may call it and read its refusals', async () => {
  const preflight = await fetch(`${url}/routines/me`, {
    method: 'OPTIONS',
    headers: { 'access-control-request-headers': 'authorization' },
  });
  expect(preflight.headers.get('access-control-allow-headers')).toBe('authorization');
  const unknown = await fetch(`${url}/api/nothing`);
  expect([unknown.status, unknown.headers.get('access-control-allow-origin')]).toEqual([404, '*']);
});

test('a database that is away is not taken for an ended session', async () => {
  const alone = await another({ platform: { ...platform, url: 'http://127.0.0.1:1' } });
  expect(await alone.ask(user, 'GET /routines/me')).toEqual(refused(502));
});

test('the status tells what really works', async () => {
  const route = 'GET /api/admin/status';
  const [{ count } = {}] = await sql(
    'select count(*)::int from supabase_migrations.schema_migrations',
  );
  expect((await ask(admin, route)).body).toEqual({
    db: true,
    firebaseConfigured: true,
    webhookSecretConfigured: true,
    resendWebhookConfigured: true,
    migrationCount: count,
    cacheMode: 'memory',
    uptimeMs: expect.any(Number),
  });
  expect((await askAt(services.url)(admin, route)).body).toMatchObject({
    firebaseConfigured: false,
    webhookSecretConfigured: true,
    resendWebhookConfigured: true,
  });

  mail.state.isDown = true;
  for (const serviceKey of ['wrong', platform.publicKey, admin.token]) {
    const broken = await another({ platform: { ...platform, serviceKey } });
    expect((await broken.ask(admin, route)).body).toMatchObject({
      db: true,
      webhookSecretConfigured: false,
      resendWebhookConfigured: false,
    });
  }
  mail.state.isDown = false;
});
