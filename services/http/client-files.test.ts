/*
 * Asks `createClientFiles` for files in a temporary folder and looks at status, headers and
 * content of the answers. The folder is filled before the first request, and the tests go on
 * changing it. Their order matters: the test of the content policy replaces index.html with a text
 * that the test of the pages would not accept.
 */
import { mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { brotliCompressSync, brotliDecompressSync } from 'node:zlib';
import { afterAll, expect, test, vi } from 'vitest';
import { createClientFiles } from './client-files.ts';

// The real functions go on working, and their calls are recorded, which the last test needs to
// count reads.
vi.mock('node:fs/promises', { spy: true });

const folder = mkdtempSync(join(tmpdir(), 'corvelle-client-'));
afterAll(() => rmSync(folder, { recursive: true }));

function put(path: string, content: string): void {
  const file = join(folder, 'dist', path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
}

put('index.html', '<p>landing</p><script>start()</script>');
put('app.html', '<p>app</p>');
put('login/index.html', '<p>login</p>');
put('assets/index-B3kf_9Qz.js', `export default ${JSON.stringify('text '.repeat(500))}`);
// Lands beside `dist`, where a path that climbs out of the folder would find it.
put('../secret.txt', 'secret');

const read = createClientFiles(join(folder, 'dist'));
const get = (path: string, headers = {}) =>
  read(new Request(`http://localhost${path}`, { headers }));

// No file belongs to `/finance/accounts`, so app.html is the answer there.
test.each([
  { path: '/', page: 'landing' },
  { path: '/login', page: 'login' },
  { path: '/login/', page: 'login' },
  { path: '/finance/accounts', page: 'app' },
])('$path opens the page "$page"', async ({ path, page }) => {
  const response = await get(path);
  expect(response.headers.get('content-type')).toContain('text/html');
  expect(await response.text()).toContain(page);
});

// The slash is written as %2F because a Request resolves a plain `/../` by itself. %00 stands for
// a null byte, and %E0%A4%A is cut short, so that decoding it fails. A missing file with an ending
// doesn't get the app's page.
test.each(['/missing.js', '/..%2Fsecret.txt', '/%00.txt', '/%E0%A4%A.txt'])(
  'gives nothing for %s',
  async (path) => {
    expect((await get(path)).status).toBe(404);
  },
);

test('hashed files come compressed and stay for ever, pages are asked for again', async () => {
  const script = await get('/assets/index-B3kf_9Qz.js', { 'accept-encoding': 'gzip, br' });
  expect(script.headers.get('content-encoding')).toBe('br');
  expect(script.headers.get('cache-control')).toContain('immutable');
  expect((await script.arrayBuffer()).byteLength).toBeLessThan(200);

  const page = await get('/');
  expect(page.headers.get('cache-control')).toBe('no-cache');
  const etag = page.headers.get('etag') ?? '';
  expect((await get('/', { 'if-none-match': etag })).status).toBe(304);
  put('index.html', '<p>a newer landing page</p>');
  // The old etag no longer fits the changed file, so the same request gets the whole page in place
  // of a 304.
  expect(await (await get('/', { 'if-none-match': etag })).text()).toContain('newer');
});

test("the build's compressed copy is sent, unless the file is newer", async () => {
  const text = 'text '.repeat(500);
  const sent = async () => {
    const answer = await get('/notes.txt', { 'accept-encoding': 'br' });
    return brotliDecompressSync(await answer.arrayBuffer()).toString();
  };
  put('notes.txt', text);
  // Its content differs from the file's on purpose: the answer shows which of the two was sent.
  writeFileSync(join(folder, 'dist/notes.txt.br'), brotliCompressSync('compressed by the build'));
  expect(await sent()).toBe('compressed by the build');

  put('notes.txt', text);
  // Five seconds ahead, so that the file counts as newer even where times are stored coarsely.
  utimesSync(join(folder, 'dist/notes.txt'), new Date(), new Date(Date.now() + 5000));
  expect(await sent()).toBe(text);
});

test("a page is sent with its own content policy, and can't be framed", async () => {
  put('index.html', `<meta http-equiv="Content-Security-Policy" content="script-src 'sha256-a'">`);
  // Browsers ignore `frame-ancestors` in a meta element, so it has to come in the header.
  expect((await get('/')).headers.get('content-security-policy')).toBe(
    "script-src 'sha256-a'; frame-ancestors 'none'",
  );
});

test('a file is kept once, however its path is spelled', async () => {
  put('assets/once.html', '<p>once</p>');
  // Forgets the reads of the earlier tests, which would be counted too.
  vi.mocked(readFile).mockClear();
  for (const path of ['/assets/once.html', '/assets//once.html', '/assets/.%2Fonce.html']) {
    expect(await (await get(path)).text()).toBe('<p>once</p>');
  }
  expect(readFile).toHaveBeenCalledOnce();
});
