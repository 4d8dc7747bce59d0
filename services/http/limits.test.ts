import { once } from 'node:events';
import { request } from 'node:http';
import { afterAll, expect, test, vi } from 'vitest';
import { startTestServices } from '../testing.ts';
import { publicKey } from './gate.ts';

const services = await startTestServices();
afterAll(() => services.stop());
const ana = await services.createUser('ana');
const { session } = (await ana.client.auth.getSession()).data;
const signedIn = { apikey: publicKey, authorization: `Bearer ${session?.access_token}` };

test.each([
  ['no key', {}],
  ['a forged token', { apikey: publicKey, authorization: 'Bearer a.b.c' }],
])('a request with %s is refused before its body is read', async (_, headers) => {
  const unfinished = request(`${services.url}/rest/v1/recipes`, { method: 'POST', headers });
  unfinished.write('[');
  const [response] = await once(unfinished, 'response');
  unfinished.destroy();
  expect(response.statusCode).toBe(401);
});

test('a user may send a large body, a visitor may not', async () => {
  const body = JSON.stringify({ user_id: ana.id, title: 'Soup', notes: 'a'.repeat(2_000_000) });
  const statusWith = async (headers: Record<string, string>) =>
    (await fetch(`${services.url}/rest/v1/recipes`, { method: 'POST', headers, body })).status;
  expect(await statusWith(signedIn)).toBe(201);
  expect(await statusWith({ apikey: publicKey })).toBe(413);
});

test.each([
  ['millions of rows', '/rest/v1/recipes', `[${'{},'.repeat(1_100_000)}{}]`, 413],
  ['NUL in an address', '/auth/v1/token?grant_type=password', '{"email": "a\\u0000@b.cd"}', 400],
])('a body with %s is refused', async (_, path, body, status) => {
  const response = await fetch(services.url + path, { method: 'POST', headers: signedIn, body });
  expect(response.status).toBe(status);
});

const bucket = 'finance-receipts';
const file = `${bucket}/${ana.id}/a.png`;
const odd = { toString: 1, valueOf: 1 };
const names = (length: number) => Array.from({ length }, (_, at) => `${ana.id}/${at}.png`);

test('signing many paths takes one turn at the database', async () => {
  const receipts = ana.client.storage.from(bucket);
  await receipts.upload(`${ana.id}/7.png`, new Blob(['a'], { type: 'image/png' }));
  const asCaller = vi.spyOn(services.database, 'asCaller');
  const { data } = await receipts.createSignedUrls([...names(999), 'a\0'], 60);
  expect(asCaller).toHaveBeenCalledOnce();
  asCaller.mockRestore();
  expect(data?.filter(({ error }) => !error)).toMatchObject([{ path: `${ana.id}/7.png` }]);
});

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
  const read = (inner: string) =>
    fetch(`${services.url}/rest/v1/recipes?select=recipe_steps(recipes(recipe_steps(${inner})))`, {
      headers: signedIn,
    });
  expect((await read('id')).status).toBe(200);
  expect((await read('recipes(id)')).status).toBe(400);
});
