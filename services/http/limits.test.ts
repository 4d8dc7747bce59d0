/*
 * Checks the limits on bodies, waiting answers, queries and database turns, mostly over HTTP
 * against running services. One set of services, one client folder and the user ana are shared by
 * the tests, so rows and files made by one remain for the next. Whatever a test takes up or spies
 * on has to be given back before it ends.
 */
import { once } from 'node:events';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { get, type IncomingMessage, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { startTestServices, type TestUser } from '../testing.ts';
import { createBodyBudget, megabyte } from './bodies.ts';
import { publicKey } from './gate.ts';

const clientDir = await mkdtemp(join(tmpdir(), 'corvelle-client-'));
// A .bin file isn't compressed on its way out, so each answer really carries 16 megabytes.
await writeFile(join(clientDir, 'large.bin'), Buffer.alloc(16 * megabyte));
const services = await startTestServices({ clientDir });
// The services stop first, as they read from the folder that is then removed.
afterAll(async () => {
  await services.stop();
  await rm(clientDir, { recursive: true });
});
const ana = await services.createUser('ana');
const { session } = (await ana.client.auth.getSession()).data;
/**
 * For requests made without the client library, which would add these headers itself.
 */
const signedIn = { apikey: publicKey, authorization: `Bearer ${session?.access_token}` };

test.each([
  ['a request without a key', 'rest/v1/recipes', {}, 401],
  [
    'a request with a forged token',
    'rest/v1/recipes',
    { apikey: publicKey, authorization: 'Bearer a.b.c' },
    401,
  ],
  ["a visitor's upload", 'storage/v1/object/avatars/a.png', { apikey: publicKey }, 400],
  ["an upload to somebody else's folder", 'storage/v1/object/avatars/eva/a.png', signedIn, 400],
])('%s is refused before its body is read', async (_, path, headers, status) => {
  // The request is never ended. A service that waited for the whole body would give no answer, and
  // the test would time out.
  const unfinished = request(`${services.url}/${path}`, { method: 'POST', headers });
  unfinished.write('[');
  const [response] = await once(unfinished, 'response');
  unfinished.destroy();
  expect(response.statusCode).toBe(status);
});

test('a user may send a large body, a visitor may not', async () => {
  // Just over two million bytes: more than the one megabyte that callRoute leaves to visitors, but
  // within the limit for users.
  const body = JSON.stringify({ user_id: ana.id, title: 'Soup', notes: 'a'.repeat(2_000_000) });
  const statusWith = async (headers: Record<string, string>) =>
    (await fetch(`${services.url}/rest/v1/recipes`, { method: 'POST', headers, body })).status;
  expect(await statusWith(signedIn)).toBe(201);
  expect(await statusWith({ apikey: publicKey })).toBe(413);
});

test('bodies beyond the share of a network, or of all, find no room until others are done', () => {
  const shareFor = createBodyBudget();
  // Each call opens a new share that is never released, so whatever fits stays taken for the rest
  // of the test.
  const fits = (network: string, size = 30 * megabyte) => shareFor(network).growTo(size);
  const first = shareFor('home');
  // Home holds 30 and can't have 60, whereas two other networks get 30 each: 90 megabytes are now
  // held.
  expect([first.growTo(30 * megabyte), fits('home'), fits('office'), fits('school')]).toEqual([
    true,
    false,
    true,
    true,
  ]);
  // A further 30 would make 120 and is refused to a network that holds nothing, so this is the
  // limit for all. Six more still fit, and so does a small body from home.
  expect([fits('café'), fits('café', 6 * megabyte), fits('home', 60_000)]).toEqual([
    false,
    true,
    true,
  ]);
  // Gives back the first 30 of home, which makes room there and in the total.
  first.release();
  expect(fits('home')).toBe(true);
});

test('of large bodies at once a network gets only so many, however many accounts send them', async () => {
  const users = [ana, await services.createUser('bea'), await services.createUser('kim')];
  const blanks = Buffer.alloc(15 * megabyte, ' ');
  const begin = async ({ client }: TestUser) => {
    const token = (await client.auth.getSession()).data.session?.access_token;
    const headers = { apikey: publicKey, authorization: `Bearer ${token}` };
    const sent = request(`${services.url}/rest/v1/nothing`, { method: 'POST', headers });
    // Listening starts before the body is written, so that an early refusal isn't missed. The
    // answer's content is discarded to let the connection finish.
    const answer = once(sent, 'response').then(([response]) => response.resume().statusCode);
    await new Promise((written) => sent.write(blanks, written));
    return { sent, answer };
  };
  // No body is ended until all have been written, which keeps them in the server's memory
  // together. The blanks followed by [] are valid JSON.
  const sendAtOnce = async (senders: TestUser[]) => {
    const bodies = await Promise.all(senders.map(begin));
    for (const { sent } of bodies) sent.end('[]');
    return Promise.all(bodies.map(({ answer }) => answer));
  };
  // Six bodies of 15 megabytes come from one address. Each account sends only two, so a limit by
  // account alone could let all 90 megabytes in.
  expect(await sendAtOnce([...users, ...users])).toContain(429);
  // The room is free again.
  expect(await sendAtOnce(users.slice(1))).toEqual([404, 404]);
});

// Counted as in readJsonText, the rows have 2,200,002 brackets, braces and commas, over the
// 2,000,000 allowed. The 300,000 keys make only 300,000 such marks, so it is the limit of 250,000
// keys that stops them.
test.each([
  ['an endless password', '/auth/v1/token?grant_type=password', ' '.repeat(16_385), 413],
  ['20 megabytes', '/rest/v1/recipes', `[${' '.repeat(20 * megabyte)}]`, 413],
  ['millions of rows', '/rest/v1/recipes', `[${'{},'.repeat(1_100_000)}{}]`, 413],
  [
    'hundreds of thousands of keys',
    '/rest/v1/recipes',
    `{${Array.from({ length: 300_000 }, (_, at) => `"k${at}": 1`)}}`,
    413,
  ],
  ['NUL in an address', '/auth/v1/token?grant_type=password', '{"email": "a\\u0000@b.cd"}', 400],
])('a body with %s is refused', async (_, path, body, status) => {
  const response = await fetch(services.url + path, { method: 'POST', headers: signedIn, body });
  expect(response.status).toBe(status);
});

test('of large answers that nobody reads only so many are kept', async () => {
  const ask = async () => {
    // The response is returned unread, and each request has a connection of its own, since the
    // limit closes whole connections.
    const [response] = await once(get(`${services.url}/large.bin`, { agent: false }), 'response');
    return response as IncomingMessage;
  };
  const unread = await Promise.all(Array.from({ length: 12 }, ask));
  const sizeOf = async (response: IncomingMessage) => {
    let size = 0;
    for await (const piece of response) size += piece.length;
    return size;
  };
  // A connection closed by the server makes its reader fail, so failures are expected here and
  // counted instead of thrown.
  const sizes = await Promise.allSettled(unread.map(sizeOf));
  const whole = sizes.filter(({ status }) => status === 'fulfilled').length;
  // Twelve answers make 192 megabytes, against a default of 128 in createUnreadLimit. The exact
  // number that survives depends on how much the system's own buffers take, hence a range.
  expect(whole).toBeGreaterThan(4);
  expect(whole).toBeLessThan(12);
  // Once the others are read or closed, a new answer arrives whole.
  expect(await sizeOf(await ask())).toBe(16 * megabyte);
});

const bucket = 'finance-receipts';
const file = `${bucket}/${ana.id}/a.png`;
/**
 * Neither property is a function, so turning this object into a string or number throws. It
 * survives JSON unchanged.
 */
const odd = { toString: 1, valueOf: 1 };
const names = (length: number) => Array.from({ length }, (_, at) => `${ana.id}/${at}.png`);

test('signing many paths takes one turn at the database', async () => {
  const receipts = ana.client.storage.from(bucket);
  await receipts.upload(`${ana.id}/7.png`, new Blob(['a'], { type: 'image/png' }));
  // Set after the upload, whose own turns would otherwise be counted.
  const asCaller = vi.spyOn(services.database, 'asCaller');
  // One thousand paths, of which only 7.png exists. The one with NUL must fail by itself and not
  // spoil the rest.
  const { data } = await receipts.createSignedUrls([...names(999), 'a\0'], 60);
  expect(asCaller).toHaveBeenCalledOnce();
  asCaller.mockRestore();
  expect(data?.filter(({ error }) => !error)).toMatchObject([{ path: `${ana.id}/7.png` }]);
});

test('a small read goes before the large inserts of accounts that have used no time yet', async () => {
  const eva = await services.createUser('eva');
  const read = () => eva.client.from('recipes').select('id').throwOnError();
  // Gives eva's account some used time, so that an order by used time alone would put the
  // newcomers first.
  for (let turn = 0; turn < 30; turn++) await read();
  const newcomers = await Promise.all(
    ['leo', 'mia', 'tom'].map((name) => services.createUser(name)),
  );
  const asCaller = vi.spyOn(services.database, 'asCaller');
  // Waits up to ten seconds until that many calls have reached the database.
  const queued = (count: number) =>
    vi.waitFor(() => expect(asCaller).toHaveBeenCalledTimes(count), 10_000);
  let release = () => {};
  // Occupies the database until release is called, so that everything sent meanwhile has to queue.
  const busy = services.database.asPlatform(
    () =>
      new Promise<void>((resolve) => {
        release = resolve;
      }),
  );

  const answered: string[] = [];
  const inserts = newcomers.map(async ({ id, client }) => {
    const soup = { user_id: id, title: 'Soup', notes: 'a'.repeat(1_000_000) };
    await client.from('recipes').insert(soup).throwOnError();
    answered.push('insert');
  });
  // All three inserts are waiting before the read is sent; it can't come first merely by arriving
  // first.
  await queued(3);
  const reading = read().then(() => answered.push('read'));
  await queued(4);
  // From here the order of the answers shows the order in which the queue was served.
  release();
  await Promise.all([busy, reading, ...inserts]);
  asCaller.mockRestore();
  expect(answered).toEqual(['read', 'insert', 'insert', 'insert']);
});

// 1001 paths are one more than the thousand signed above. The escapes in the metadata are doubled
// so that they reach the service as JSON escapes and become bad characters only when parsed there.
test.each<[string, string, string, unknown, string?]>([
  ['too many paths', 'POST', `sign/${bucket}`, { expiresIn: 60, paths: names(1001) }],
  ['an object for a path', 'POST', `sign/${bucket}`, { expiresIn: 60, paths: [odd] }],
  ['an object for a time', 'POST', `sign/${file}`, { expiresIn: odd }],
  ['an object for a name', 'DELETE', bucket, { prefixes: [odd] }],
  ['NUL in a name', 'DELETE', bucket, { prefixes: ['a\0'] }],
  ['NUL in a bucket', 'GET', 'public/a%00/b', undefined],
  ['NUL in metadata', 'POST', file, 'a', '{"a": "\\u0000"}'],
  ['half a character in metadata', 'POST', file, 'a', '{"a": "\\ud800"}'],
  ['metadata nested without end', 'POST', file, 'a', '['.repeat(5000) + ']'.repeat(5000)],
])('the storage answers 400 to %s', async (_, method, path, body, metadata = '') => {
  const response = await fetch(`${services.url}/storage/v1/object/${path}`, {
    method,
    headers: { ...signedIn, 'content-type': 'image/png', 'x-metadata': btoa(metadata) },
    body: JSON.stringify(body),
  });
  expect(response.status).toBe(400);
});

test('rows can be embedded three levels deep, and no deeper', async () => {
  // The fixed part embeds steps, recipes and steps again, three levels; passing recipes(id) adds
  // the fourth.
  const read = (inner: string) =>
    fetch(`${services.url}/rest/v1/recipes?select=recipe_steps(recipes(recipe_steps(${inner})))`, {
      headers: signedIn,
    });
  expect((await read('id')).status).toBe(200);
  expect((await read('recipes(id)')).status).toBe(400);
});

/**
 * Each query holds two halves, 202 characters together. In the second and third they stand in
 * separate conditions, where a check of one pattern at a time would see only 101.
 */
const half = 'a'.repeat(101);
test.each([
  `notes=like.${half}${half}`,
  `or=(notes.imatch.${half},title.ilike.*${half}*)`,
  `notes=wfts.${half}&title=like(any).{${half}}`,
  `select=recipe_steps!inner(id)&recipe_steps.text=not.match.${half}${half}`,
])('long patterns are refused, wherever they stand (%#)', async (query) => {
  const response = await fetch(`${services.url}/rest/v1/recipes?${query}`, { headers: signedIn });
  expect(response.status).toBe(400);
  expect(await response.json()).toMatchObject({ code: '54000' });
});

test('an answer that repeats a long text is refused, with the write that asked for it', async () => {
  const recipe_id = crypto.randomUUID();
  const recipe = { id: recipe_id, user_id: ana.id, title: 'Long', notes: 'a'.repeat(60_000) };
  await ana.client.from('recipes').insert(recipe).throwOnError();
  const steps = () => ana.client.from('recipe_steps');
  // With 400 steps of one recipe, each row repeats its 60,000 characters of notes: 24 million in
  // one answer.
  await steps()
    .insert(Array.from({ length: 400 }, () => ({ recipe_id, text: 'Stir' })))
    .throwOnError();

  const withNotes = 'text, recipes(notes)';
  const tooLarge = { status: 400, error: { code: '54000' } };
  expect(await steps().select(withNotes)).toMatchObject(tooLarge);
  // The update itself is valid; only the answer it asks for is too large.
  const change = steps().update({ text: 'Boil' }).eq('recipe_id', recipe_id);
  expect(await change.select(withNotes)).toMatchObject(tooLarge);
  // Ten gigabytes: it must fail long before there is an answer to measure.
  expect(await steps().select('recipes(recipe_steps(recipes(notes)))')).toMatchObject({
    status: 500,
    error: { code: '53200' },
  });
  // Finding 200 steps that still say Stir proves that the refused update was undone. It also shows
  // that half the answer, 12 million characters, is allowed.
  expect((await steps().select(withNotes).eq('text', 'Stir').limit(200)).data).toHaveLength(200);
});

test('the largest backup that a request can carry has the memory to be restored', async () => {
  const account = { id: crypto.randomUUID(), name: 'Cash' };
  const row = { account_id: account.id, amount: 1, type: 'expense', date: '2026-01-31' };
  // A thousand rows of 16,000 characters make about 16 million bytes, below the 20 megabytes that
  // are refused above. Each row needs its own id, while all share one account.
  const p_transactions = Array.from({ length: 1000 }, () => ({
    ...row,
    id: crypto.randomUUID(),
    title: 'Tea',
    description: 'a'.repeat(16_000),
  }));
  const { error } = await ana.client.rpc('restore_finance_backup', {
    p_accounts: [account],
    p_transactions,
  });
  expect(error).toBeNull();
});
