/*
 * Plays through what someone with a stolen password, an unlocked device or a lured click could
 * try, and checks that the owner keeps the account. The tests talk to running services over HTTP,
 * mostly through the Supabase client, and read links out of the mailbox instead of receiving mail.
 * Nearly all share one set of services, and with it the database, the mailbox and the counted
 * limits. That is why each test takes addresses of its own, and why tests of limits by caller set
 * a forwarded address.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { totpCode } from '../../tests/totp.ts';
import { changeAccount } from '../console.ts';
import { publicKey } from '../http/gate.ts';
import { grantRole } from '../roles.ts';
import { startTestServices, type TestServices, testPassword } from '../testing.ts';

let services: TestServices;
beforeAll(async () => {
  // With one proxy the last entry of "x-forwarded-for" is the caller, which the tests of limits
  // below rely on.
  services = await startTestServices({ proxies: 1 });
});
afterAll(() => services.stop());

/**
 * The mailbox lists the newest mail first, so this finds the latest one to the address.
 */
const mailTo = async (address: string) => (await services.mails()).find(({ to }) => to === address);
const linkTo = async (address: string) => (await mailTo(address))?.text.match(/http\S+/)?.[0] ?? '';

/**
 * The redirect isn't followed, because the result is in the address itself: tokens or an error
 * stand behind the "#".
 */
async function follow(link: string): Promise<URL> {
  const response = await fetch(link, { redirect: 'manual' });
  return new URL(response.headers.get('location') ?? '');
}

/**
 * Doesn't look at the error. A refused sign-in leaves a client without a session, which one test
 * below checks for.
 */
async function signIn(email: string) {
  const client = services.createClient();
  await client.auth.signInWithPassword({ email, password: testPassword });
  return client;
}

test.each([
  '/none.txt',
  '/reset-password?expired=true',
  '/storage/v1/object/public/avatars/a.png',
  '//Storage/v1/object/public/avatars/a.png',
])('a recovery link leads to the form for a new password, not to %s', async (path) => {
  // A random name for each case, as the cases share one database and one count of mails for each
  // address.
  const { email, client } = await services.createUser(`lured-${crypto.randomUUID()}`);
  await client.auth.resetPasswordForEmail(email, { redirectTo: services.url + path });
  const link = new URL(await linkTo(email));
  // The first of two checks: the unwanted page is already replaced when the letter is written.
  // Then the link is edited by hand, and opening it must replace the page again.
  expect(link.searchParams.get('redirect_to')).toBe(`${services.url}/reset-password`);
  link.searchParams.set('redirect_to', services.url + path);
  const { pathname, search, hash } = await follow(link.href);
  expect([pathname, search]).toEqual(['/reset-password', '']);
  expect(hash).toContain('access_token');
});

test('a link of a public site leads to its pages and apps, never to a bare address of its machine', async () => {
  // Needs services of its own, since the address of the site decides which targets are allowed.
  const site = await startTestServices({
    siteUrl: 'https://your.site',
    appUrls: ['corvelle://app'],
  });
  const lure = 'http://127.0.0.1/';
  const { email, client } = await site.createUser('overheard');
  await client.auth.resetPasswordForEmail(email, { redirectTo: lure });
  const credentials = { email: 'new@example.org', password: testPassword };
  await client.auth.signUp({ ...credentials, options: { emailRedirectTo: lure } });
  await client.auth.resetPasswordForEmail(email, { redirectTo: 'corvelle://app/new' });
  // Mails are fetched and the services stopped before anything is compared, so a failed comparison
  // leaves nothing running.
  const mails = await site.mails();
  await site.stop();
  const targets = mails.map(({ text }) =>
    new URL(text.match(/http\S+/)?.[0] ?? '').searchParams.get('redirect_to'),
  );
  // Newest first, so in reverse order of the requests. The app's address is kept; the lure gives
  // way to the usual page for each type, one for sign-up and one for recovery.
  expect(targets).toEqual([
    'corvelle://app/new',
    'https://your.site/email-confirmed',
    'https://your.site/reset-password',
  ]);
});

test('a new password takes a recovery link, and ends the links that were asked for before', async () => {
  const { email, client } = await services.createUser('robbed');
  // An ordinary session with the right password isn't enough to set a new one.
  const refused = await client.auth.updateUser({ password: 'a new password' });
  expect(refused.error?.code).toBe('reauthentication_needed');
  await client.auth.resetPasswordForEmail(email);
  const token_hash = new URL(await linkTo(email)).searchParams.get('token') ?? '';
  await client.auth.verifyOtp({ type: 'recovery', token_hash });
  // Leaves two links open on purpose, one for a new address and one for a recovery. The new
  // password has to end both.
  await client.auth.updateUser({ email: 'thief@example.org' });
  await client.auth.resetPasswordForEmail(email);
  const { data } = await client.auth.updateUser({ password: 'a new password' });
  expect(data.user?.email).toBe(email);
  // The pending address is gone too, because changePassword clears it along with writing the hash.
  expect(data.user?.new_email).toBeUndefined();
  // One recovery is good for one new password; the next change is refused in the same session.
  expect((await client.auth.updateUser({ password: 'one more' })).error).toBeTruthy();
  for (const address of [email, 'thief@example.org']) {
    expect((await follow(await linkTo(address))).hash).toContain('otp_expired');
  }
});

test('a new address ends them too, and the old one is told, also when staff change it', async () => {
  const { id, email, client } = await services.createUser('moving', { language: 'en' });
  await client.auth.resetPasswordForEmail(email);
  const recovery = await linkTo(email);
  await client.auth.updateUser({ email: 'second@example.org' });
  // The change takes effect only after both links were opened. The latest mail to the old address
  // is now the one about the change, so the recovery link was saved before.
  for (const address of [email, 'second@example.org']) await follow(await linkTo(address));
  expect((await follow(recovery)).hash).toContain('otp_expired');
  expect((await mailTo(email))?.text).toContain('uses the address second@example.org');

  const support = await services.createUser('helper');
  await grantRole(services.database, support.email, 'support');
  await support.client
    .rpc('admin_update_user_email', { target_user_id: id, new_email: 'third@example.org' })
    .throwOnError();
  // The change by staff tells the address that was current until then, which is the second one and
  // not the first.
  expect((await mailTo('second@example.org'))?.text).toContain('uses the address third@');
});

test('staff correct an address that was never confirmed: only the right one hears of it', async () => {
  const support = await services.createUser('corrector');
  await grantRole(services.database, support.email, 'support');
  const { auth } = services.createClient();
  const { data } = await auth.signUp({ email: 'wrong@example.org', password: testPassword });
  const former = await linkTo('wrong@example.org');
  await support.client
    .rpc('admin_update_user_email', {
      target_user_id: data.user?.id,
      new_email: 'right@example.org',
    })
    .throwOnError();
  // The single mail is the one from the sign-up: a wrong address may belong to a stranger, who
  // should learn nothing about the correction.
  expect((await services.mails()).filter(({ to }) => to === 'wrong@example.org')).toHaveLength(1);
  expect((await follow(former)).hash).toContain('otp_expired');

  const { pathname, hash } = await follow(await linkTo('right@example.org'));
  expect(pathname).toBe('/email-confirmed');
  expect(hash).toContain('access_token');
  const credentials = { email: 'right@example.org', password: testPassword };
  // The password from the sign-up survives the correction, so the person needn't choose another.
  expect((await auth.signInWithPassword(credentials)).error).toBeNull();
});

test('a recovery meets the same limit for known and unknown addresses', async () => {
  const { email } = await services.createUser('known');
  const { auth } = services.createClient();
  for (const address of [email, 'unknown@example.org']) {
    const statuses = [];
    for (let n = 0; n < 7; n++) {
      statuses.push((await auth.resetPasswordForEmail(address)).error?.status);
    }
    // Six requests pass for either address and the seventh gets 429, so the limit doesn't show
    // which one has an account.
    expect(statuses, address).toEqual([...Array(6).fill(undefined), 429]);
  }
});

test('the password alone reaches no row and no file, and changes no account', async () => {
  const { id, email, client } = await services.createUser('guarded');
  // Writes the second factor straight into the table. Sessions that sign in with the password
  // afterwards owe a code.
  await services.database.asPlatform((sql) =>
    sql(`insert into public.app_user_totp (user_id, secret, last_step) values ($1, '', 0)`, [id]),
  );
  const thief = await signIn(email);
  expect((await thief.from('finance_accounts').select()).status).toBe(401);
  expect((await thief.from('finance_accounts').insert({ user_id: id })).status).toBe(401);
  const upload = thief.storage.from('avatars').upload(`${id}/a`, 'x', { contentType: 'image/png' });
  expect((await upload).error).toMatchObject({ status: 401 });
  expect((await thief.auth.updateUser({ password: 'mine now' })).error?.status).toBe(401);
  expect((await thief.auth.updateUser({ email: 'mine@example.org' })).error?.status).toBe(401);

  // Both sign-outs come from the session that owes a code. The first is refused, and the second
  // ends only that session, though it asks for all.
  await thief.auth.signOut({ scope: 'others' });
  // The token is kept because the client forgets its session when it signs out, and the last check
  // needs it.
  const { session } = (await thief.auth.getSession()).data;
  await thief.auth.signOut({ scope: 'global' });
  expect((await client.auth.getUser()).error).toBeNull();
  expect((await client.auth.getUser(session?.access_token)).error).not.toBeNull();
});

test('an unlocked device is not enough for a second factor, and the owner hears of each', async () => {
  const { id, email, client } = await services.createUser('unlocked');
  const secret = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';
  const enable = () => client.rpc('enable_totp', { p_secret: secret, p_code: totpCode(secret, 0) });
  // Makes the session eleven minutes old. Renewing its token afterwards must not make it count as
  // a fresh sign-in.
  await services.database.asPlatform((sql) =>
    sql(`update auth.sessions set created_at = now() - interval '11 minutes' where user_id = $1`, [
      id,
    ]),
  );
  await client.auth.refreshSession();
  expect(await enable()).toMatchObject({ status: 403, error: { code: '28000' } });
  // A refused attempt changes nothing, so the owner gets no mail about it.
  expect(await mailTo(email)).toBeUndefined();

  await client.auth.signInWithPassword({ email, password: testPassword });
  await client.auth.refreshSession();
  await enable().throwOnError();
  // The account has no language set, and the letter comes in Spanish.
  expect((await mailTo(email))?.text).toContain('verificación en dos pasos');
  const status = async (device: typeof client) =>
    (await device.from('finance_accounts').select()).status;
  const thief = await signIn(email);
  expect(await status(thief)).toBe(401);

  await changeAccount(services.database, email);
  // The device that enabled the factor keeps its access, while the one that knew only the password
  // gains nothing from the change.
  expect([await status(client), await status(thief)]).toEqual([200, 401]);
  const owner = await signIn(email);
  // The old password no longer opens a session after changeAccount, so the owner has to come back
  // through a recovery link.
  expect((await owner.auth.getSession()).data.session).toBeNull();
  await owner.auth.resetPasswordForEmail(email);
  const token_hash = new URL(await linkTo(email)).searchParams.get('token') ?? '';
  await owner.auth.verifyOtp({ type: 'recovery', token_hash });
  expect((await owner.auth.updateUser({ password: 'a new password' })).error).toBeNull();
  expect(await status(owner)).toBe(200);
});

test('a session moves to the network in which its token was renewed last', async () => {
  const { client } = await services.createUser('traveller');
  const { data } = await client.auth.getSession();
  // Plain fetch instead of the client, to choose the forwarded address for each renewal.
  const renew = (refresh_token: string | undefined, address: string) =>
    fetch(`${services.url}/auth/v1/token?grant_type=refresh_token`, {
      method: 'POST',
      headers: { apikey: publicKey, 'x-forwarded-for': address },
      body: JSON.stringify({ refresh_token }),
    }).then((response) => response.json());
  // Each renewal hands out the token for the next, so the second call uses the answer of the
  // first.
  const { refresh_token } = await renew(data.session?.refresh_token, '192.0.2.20');
  await renew(refresh_token, '2001:db8::20');
  // The list must have exactly one row: renewing moves the session and doesn't add another.
  expect((await client.rpc('list_my_sessions')).data).toMatchObject([
    { ip_address: '2001:db8::20' },
  ]);
});

test('metadata never outgrows a token, at once or bit by bit', async () => {
  // One such text makes 3010 bytes of JSON and fits into 4096; two together make 6019 and don't.
  const text = 'a'.repeat(3000);
  const { error } = await services.createClient().auth.signUp({
    email: 'buried@example.org',
    password: testPassword,
    options: { data: { one: text, two: text } },
  });
  expect(error?.status).toBe(400);

  const { client } = await services.createUser('hoarder');
  expect((await client.auth.updateUser({ data: { one: text } })).error).toBeNull();
  // The second text alone would pass metadataOf. The refusal shows that the size is also checked
  // after merging with what is stored.
  expect((await client.auth.updateUser({ data: { two: text } })).error?.status).toBe(400);
  expect((await client.auth.getUser()).data.user?.user_metadata).not.toHaveProperty('two');
});

test('an ended session neither reads nor ends the others', async () => {
  const { email, client } = await services.createUser('careless');
  const phone = await signIn(email);
  // Ends the phone's session. From here on its token must neither read rows nor, with either way
  // of signing out, reach the remaining one.
  await client.rpc('revoke_other_sessions').throwOnError();
  expect((await phone.from('app_users').select()).status).toBe(401);
  expect((await phone.rpc('revoke_other_sessions')).status).toBe(401);
  await phone.auth.signOut({ scope: 'global' });
  expect((await client.auth.getUser()).error).toBeNull();
});

test('tries that one account refuses lock nobody else at the same address', async () => {
  const { email } = await services.createUser('besieged');
  const neighbour = await services.createUser('neighbour');
  const post = async (credentials: object) => {
    const response = await fetch(`${services.url}/auth/v1/token?grant_type=password`, {
      method: 'POST',
      headers: { apikey: publicKey, 'x-forwarded-for': '192.0.2.12' },
      body: JSON.stringify(credentials),
    });
    return response.status;
  };
  const guess = () => post({ email, password: 'a guess' });
  const statuses = await Promise.all(Array.from({ length: 35 }, guess));
  // Ten guesses for one caller and address are let through, so 25 of 35 get 429.
  expect(statuses.filter((status) => status === 429)).toHaveLength(25);
  // The caller may have 30 wrong sign-ins. Only the ten real guesses may count towards them; if
  // the 25 refused ones did too, the neighbour would be locked out.
  expect(await post({ email: neighbour.email, password: testPassword })).toBe(200);
});

// The callers differ only in ways that mustn't help: an entry before the last in the forwarded
// list, or another address in the same IPv6 network.
test.each([
  { path: '/token?grant_type=password', usual: 400, from: (n: number) => `10.0.0.${n}, 192.0.2.1` },
  { path: '/signup', usual: 200, from: (n: number) => `2001:db8::${n}` },
  { path: '/recover', usual: 200, from: () => '192.0.2.1' },
])(
  'one caller meets a limit at $path, whatever the addresses',
  async ({ path, usual, from }) => {
    const post = async (caller: string) => {
      const response = await fetch(`${services.url}/auth/v1${path}`, {
        method: 'POST',
        headers: { apikey: publicKey, 'x-forwarded-for': caller },
        body: JSON.stringify({ email: `${crypto.randomUUID()}@example.org`, password: 'a guess' }),
      });
      return response.status;
    };
    const statuses = await Promise.all(Array.from({ length: 32 }, (_, n) => post(from(n))));
    // Requests run at once and finish in any order, hence the sorting. Of 32, 30 get the usual
    // status and two get 429.
    expect(statuses.sort()).toEqual([...Array(30).fill(usual), 429, 429]);
    // Another caller still gets the usual status, so the limit belongs to the caller and not to
    // the path.
    expect(await post('192.0.2.2')).toBe(usual);
  },
  60_000,
);
