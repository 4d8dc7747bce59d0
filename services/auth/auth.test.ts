import { afterAll, beforeAll, describe, expect, it, test } from 'vitest';
import { startTestServices, type TestServices, testPassword } from '../testing.ts';

let services: TestServices;
beforeAll(async () => {
  services = await startTestServices();
});
afterAll(() => services.stop());

const linkIn = (text: string) => text.match(/https?:\/\/\S+/)?.[0] ?? '';

async function lastLink(): Promise<string> {
  const [mail] = await services.mails();
  return linkIn(mail?.text ?? '');
}

async function follow(link: string): Promise<{ target: URL; fields: URLSearchParams }> {
  const response = await fetch(link, { redirect: 'manual' });
  const target = new URL(response.headers.get('location') ?? '');
  return { target, fields: new URLSearchParams(target.hash.slice(1)) };
}

const signUp = (email: string, data = {}, emailRedirectTo = `${services.url}/email-confirmed`) =>
  services.createClient().auth.signUp({
    email,
    password: testPassword,
    options: { data, emailRedirectTo },
  });

// Every password is hashed slowly, on purpose.
describe('signing up', { timeout: 30_000 }, () => {
  it('lets a person in only after the link in the mail was opened, once', async () => {
    const client = services.createClient();
    const credentials = { email: 'new@example.org', password: testPassword };
    const { data } = await signUp('New@Example.org', { name: 'Nora', language: 'en' });
    expect(data).toMatchObject({ session: null, user: { email: 'new@example.org' } });
    expect(data.user?.identities).toHaveLength(1);
    expect((await client.auth.signInWithPassword(credentials)).error?.message).toBe(
      'Email not confirmed',
    );

    const [mail] = await services.mails();
    expect(mail).toMatchObject({
      to: 'new@example.org',
      subject: 'Confirm your email for Corvelle',
    });
    const { target, fields } = await follow(linkIn(mail?.text ?? ''));
    expect(target.pathname).toBe('/email-confirmed');
    const tokens = Object.fromEntries(fields) as { access_token: string; refresh_token: string };
    expect((await client.auth.setSession(tokens)).data.user?.user_metadata).toEqual({
      name: 'Nora',
      language: 'en',
    });
    const used = await follow(linkIn(mail?.text ?? ''));
    expect(Object.fromEntries(used.fields)).toMatchObject({
      error_code: 'otp_expired',
      language: 'en',
    });
    expect((await client.auth.signInWithPassword(credentials)).error).toBeNull();
  });

  it('tells of a known address by a user without identities, and mails nothing', async () => {
    const { email } = await services.createUser('known');
    const before = await services.mails();
    expect((await signUp(email)).data.user?.identities).toEqual([]);
    expect(await services.mails()).toEqual(before);
  });

  it('sends the confirmation again, and only the newest link counts', async () => {
    await signUp('again@example.org');
    const first = await lastLink();
    const { error } = await services.createClient().auth.resend({
      type: 'signup',
      email: 'again@example.org',
    });
    expect(error).toBeNull();
    const second = await lastLink();
    expect((await follow(first)).fields.get('error_code')).toBe('otp_expired');
    expect((await follow(second)).fields.get('type')).toBe('signup');
  });

  it.each([
    { who: 'first', passwords: ['of a stranger', testPassword] },
    { who: 'second', passwords: [testPassword, 'of a stranger'] },
    { who: 'twice', passwords: [testPassword, 'of a stranger', 'of a stranger'] },
  ])(
    'lets the link choose the password when a stranger signs up $who',
    async ({ who, passwords }) => {
      const email = `${who}@example.org`;
      const { auth } = services.createClient();
      const links = [];
      for (const password of passwords) {
        await auth.signUp({ email, password });
        links.push(await lastLink());
      }
      expect((await follow(links[0] ?? '')).fields.get('error_code')).toBe('otp_expired');
      const { target, fields } = await follow(await lastLink());
      expect(target.pathname).toBe('/reset-password');
      const stranger = await auth.signInWithPassword({ email, password: 'of a stranger' });
      expect(stranger.error?.code).toBe('invalid_credentials');

      await auth.refreshSession({ refresh_token: fields.get('refresh_token') ?? '' });
      await auth.updateUser({ password: testPassword });
      expect((await auth.signInWithPassword({ email, password: testPassword })).error).toBeNull();
    },
  );

  it('lets the link choose the password when a stranger has used up the mails', async () => {
    const email = 'outrun@example.org';
    const { auth } = services.createClient();
    for (let n = 0; n < 6; n++) await auth.signUp({ email, password: 'of a stranger' });
    expect((await signUp(email)).error?.status).toBe(429);

    expect((await follow(await lastLink())).target.pathname).toBe('/reset-password');
    const stranger = await auth.signInWithPassword({ email, password: 'of a stranger' });
    expect(stranger.error?.code).toBe('invalid_credentials');
  });

  it('keeps the password of who signs up twice, but not past a recovery link', async () => {
    const { auth } = services.createClient();
    const signIn = (email: string) => auth.signInWithPassword({ email, password: testPassword });
    await signUp('repeated@example.org');
    await signUp('repeated@example.org');
    await follow(await lastLink());
    expect((await signIn('repeated@example.org')).error).toBeNull();

    await signUp('squatted@example.org');
    await auth.resetPasswordForEmail('squatted@example.org');
    await follow(await lastLink());
    expect((await signIn('squatted@example.org')).error?.code).toBe('invalid_credentials');
  });

  it('keeps nothing of an account that the database refuses', async () => {
    const { database } = services;
    await database.asPlatform(async (sql) => {
      await sql(`create function refuse_user() returns trigger language plpgsql as
        $$ begin raise 'Registration is closed'; end $$`);
      await sql(`create trigger refuse_user after insert on auth.users
        for each row when (new.email like 'closed%') execute function refuse_user()`);
    });
    expect((await signUp('closed@example.org')).error?.message).toBe('Registration is closed');
    const rows = await database.asPlatform((sql) =>
      sql(`select from auth.users where email like 'closed%'`),
    );
    expect(rows).toEqual([]);
  });

  it('leads a link to our own pages only', async () => {
    await signUp(
      'lured@example.org',
      { name: 'https://evil.example' },
      'https://evil.example/steal',
    );
    expect((await follow(await lastLink())).target.origin).toBe(services.url);
  });
});

test.each([
  { email: 'short@example.org', password: '12345', code: 'weak_password' },
  { email: 'long@example.org', password: 'a'.repeat(73), code: 'weak_password' },
  { email: 'no address', password: testPassword, code: 'validation_failed' },
])('refuses a sign-up with $code', async ({ code, ...credentials }) => {
  expect((await services.createClient().auth.signUp(credentials)).error?.code).toBe(code);
});

describe('passwords', () => {
  it('are recovered by a one-time token, and the change ends the other sessions', async () => {
    const { email, client } = await services.createUser('forgetful');
    const fresh = services.createClient();
    await fresh.auth.resetPasswordForEmail(email, { redirectTo: `${services.url}/reset-password` });
    const token_hash = new URL(await lastLink()).searchParams.get('token') ?? '';
    expect((await fresh.auth.verifyOtp({ type: 'recovery', token_hash })).error).toBeNull();
    expect((await fresh.auth.verifyOtp({ type: 'recovery', token_hash })).error).toBeTruthy();

    const methods = async ({ auth }: typeof client) => {
      await auth.refreshSession();
      return (await auth.getClaims()).data?.claims.amr;
    };
    expect([await methods(fresh), await methods(client)]).toMatchObject([
      [{ method: 'otp' }],
      [{ method: 'password' }],
    ]);

    const same = await fresh.auth.updateUser({ password: testPassword });
    expect(same.error?.code).toBe('same_password');
    expect((await fresh.auth.updateUser({ password: 'another one' })).error).toBeNull();
    expect((await client.auth.getUser()).error).toBeTruthy();
    expect((await client.auth.refreshSession()).error).toBeTruthy();
    const signIn = (password: string) =>
      services.createClient().auth.signInWithPassword({ email, password });
    expect((await signIn(testPassword)).error?.message).toBe('Invalid login credentials');
    expect((await signIn('another one')).error).toBeNull();
  });

  it('cannot be guessed for long', async () => {
    const { email } = await services.createUser('guessed');
    const client = services.createClient();
    const tries = await Promise.all(
      Array.from({ length: 11 }, () => client.auth.signInWithPassword({ email, password: 'no' })),
    );
    expect(tries.map(({ error }) => error?.status).sort()).toEqual([...Array(10).fill(400), 429]);
  });
});

describe('sessions', () => {
  it('survive an answer that got lost, but not an old token that comes back', async () => {
    const { client } = await services.createUser('rotating');
    const { data } = await client.auth.getSession();
    const first = data.session?.refresh_token ?? '';
    const refresh = (refresh_token: string) =>
      services.createClient().auth.refreshSession({ refresh_token });

    const [one, other] = await Promise.all([refresh(first), refresh(first)]);
    const second = one.data.session?.refresh_token ?? '';
    expect(other.data.session?.refresh_token).toBe(second);
    expect((await refresh(second)).error).toBeNull();

    await services.database.asPlatform((sql) =>
      sql(`update auth.refresh_tokens set updated_at = now() - interval '1 minute'`),
    );
    expect((await refresh(first)).error?.code).toBe('refresh_token_already_used');
    expect((await refresh(second)).error).toBeTruthy();
    expect((await client.auth.getUser()).error).toBeTruthy();
  });

  it.each([
    { scope: 'local', here: false, there: true },
    { scope: 'others', here: true, there: false },
    { scope: 'global', here: false, there: false },
  ] as const)('end with the scope $scope', async ({ scope, here, there }) => {
    const { email, client } = await services.createUser(`leaving-${scope}`);
    const second = services.createClient();
    await second.auth.signInWithPassword({ email, password: testPassword });
    const { data } = await client.auth.getSession();
    const isOpen = async (token: string | undefined) =>
      !(await services.createClient().auth.getUser(token ?? '')).error;

    await client.auth.signOut({ scope });
    expect(await isOpen(data.session?.access_token)).toBe(here);
    expect(await isOpen((await second.auth.getSession()).data.session?.access_token)).toBe(there);
  });
});

it('changes metadata field by field', async () => {
  const { client } = await services.createUser('moving', { language: 'es', gender: 'female' });
  const { data } = await client.auth.updateUser({
    data: { language: 'en', gender: null },
  });
  expect(data.user?.user_metadata).toEqual({ name: 'moving', username: 'moving', language: 'en' });
});

it.each([
  { order: 'the present mailbox first', isPresentFirst: true },
  { order: 'the new mailbox first', isPresentFirst: false },
])('changes the address when both mailboxes agree, $order', async ({ isPresentFirst }) => {
  const { email, client } = await services.createUser(`moving-${isPresentFirst}`);
  const wanted = `new.${email}`;
  const { data } = await client.auth.updateUser({ email: wanted });
  expect(data.user).toMatchObject({ email, new_email: wanted });
  const mails = await services.mails();
  const [first = '', second = ''] = (isPresentFirst ? [email, wanted] : [wanted, email]).map(
    (address) => linkIn(mails.find(({ to }) => to === address)?.text ?? ''),
  );
  const address = async () => (await client.auth.getUser()).data.user?.email;

  // Twice, as some mail services open each link before its reader does.
  for (const link of [first, first]) {
    expect([...(await follow(link)).fields.keys()]).toEqual(['message', 'language']);
    expect(await address()).toBe(email);
  }
  expect((await follow(second)).fields.has('access_token')).toBe(true);
  expect(await address()).toBe(wanted);
  expect((await follow(first)).fields.get('error_code')).toBe('otp_expired');
});

it('asks both mailboxes again for each new address', async () => {
  const { email, client } = await services.createUser('undecided');
  const linkTo = async (address: string) =>
    linkIn((await services.mails()).find(({ to }) => to === address)?.text ?? '');
  await client.auth.updateUser({ email: 'one@example.org' });
  await follow(await linkTo(email));
  await client.auth.updateUser({ email: 'two@example.org' });
  for (const address of ['one@example.org', 'two@example.org']) await follow(await linkTo(address));
  expect((await client.auth.getUser()).data.user?.email).toBe(email);
});

describe('the gateway', () => {
  const call = (path: string, headers: Record<string, string>, init: RequestInit = {}) =>
    fetch(`${services.url}${path}`, { headers, ...init });
  const key = { apikey: 'corvelle-local' };

  it.each<{ name: string; path: string; headers: Record<string, string> }>([
    { name: 'no key', path: '/auth/v1/health', headers: {} },
    { name: 'a foreign key', path: '/rest/v1/app_modules', headers: { apikey: 'other' } },
    {
      name: 'a token that somebody else signed',
      path: '/auth/v1/user',
      headers: {
        ...key,
        authorization: 'Bearer eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJzdWIiOiIxIn0.c2lnbmF0dXJl',
      },
    },
    { name: 'no session', path: '/api/exercises', headers: {} },
  ])('refuses $name', async ({ path, headers }) => {
    expect((await call(path, headers)).status).toBe(401);
  });

  it.each([
    { name: 'broken', body: '{"email":' },
    {
      name: 'bottomless',
      body: `{"email":"deep@example.org","password":"${testPassword}","data":{"a":${'['.repeat(6000)}${']'.repeat(6000)}}}`,
    },
  ])('answers $name input in the form of the platform', async ({ body }) => {
    const response = await call('/auth/v1/signup', key, { method: 'POST', body });
    expect(response.status).toBe(400);
    expect(await response.json()).toMatchObject({ error_code: 'bad_json' });
  });
});
