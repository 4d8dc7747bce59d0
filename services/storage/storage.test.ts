/*
 * Runs the storage service through the client library and plain `fetch`, against test services
 * started once for all tests. The setup makes two buckets and policies that give each user a
 * folder named after their id. Since the tests share these buckets and users, each works under
 * file names of its own. Statuses in the library's errors come from the response body, while those
 * of `fetch` are the HTTP ones, which are mostly 400.
 */
import { afterAll, beforeAll, describe, expect, it, test } from 'vitest';
import { startTestServices, type TestServices, type TestUser } from '../testing.ts';

let services: TestServices;
let ana: TestUser;
let eva: TestUser;

/**
 * The first folder of a name must be the user's id: `<id>/subject 1/notes.md` belongs to that
 * user, whatever follows.
 */
const ownFolder = `bucket_id in ('papers', 'photos') and (storage.foldername(name))[1] = auth.uid()::text`;

beforeAll(async () => {
  services = await startTestServices();
  await services.database.asPlatform(async (sql) => {
    // `papers` is private and takes 100 bytes of any type; `photos` is public, has no limit of its
    // own and takes only images.
    await sql(`insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types)
      values ('papers', 'papers', false, 100, null), ('photos', 'photos', true, null, '{image/*}')`);
    for (const action of ['select', 'insert', 'update', 'delete']) {
      // PostgreSQL takes only `with check` for inserts, as there is no existing row to test. An
      // update policy with just `using` applies it to the new row as well.
      const check = action === 'insert' ? 'with check' : 'using';
      await sql(
        `create policy "test ${action}" on storage.objects for ${action} ${check} (${ownFolder})`,
      );
    }
  });
  [ana, eva] = await Promise.all([services.createUser('ana'), services.createUser('eva')]);
});
afterAll(() => services.stop());

const papers = (user: TestUser) => user.client.storage.from('papers');
const text = (content: string, type = 'text/plain') => new Blob([content], { type });

test('a file goes up, comes down and is gone after its removal', async () => {
  const path = `${ana.id}/subject 1/notes.md`;
  expect((await papers(ana).upload(path, text('first'))).data?.path).toBe(path);

  // Without `upsert` the taken name is a conflict, and the first content must survive it.
  const again = await papers(ana).upload(path, text('second'));
  expect(again.error).toMatchObject({ statusCode: '409', message: 'The resource already exists' });
  expect(await (await papers(ana).download(path)).data?.text()).toBe('first');

  await papers(ana).upload(path, text('second'), { upsert: true });
  expect(await (await papers(ana).download(path)).data?.text()).toBe('second');

  // The answer lists the rows that were removed, so this shows that the policy let the delete
  // through.
  expect((await papers(ana).remove([path])).data).toMatchObject([{ name: path }]);
  expect((await papers(ana).download(path)).error).toBeTruthy();
});

test('a form arrives whole, and one with many or long fields is refused', async () => {
  // Holds what a careless splitter would trip over: blank lines at the start, a zero byte, and a
  // line break with dashes that is not the full boundary.
  const content = '\r\n\r\n--a\0\r\n--';
  const path = `${ana.id}/form.txt`;
  await papers(ana).upload(path, text(content), { cacheControl: '60', metadata: { page: 'ñ' } });
  const { data } = await papers(ana).createSignedUrl(path, 60);
  // Sent without any key: the token in the address is enough.
  const response = await fetch(data?.signedUrl ?? '');
  expect(response.headers.get('cache-control')).toBe('max-age=60');
  expect(await response.text()).toBe(content);
  expect(
    await services.database.asPlatform((sql) =>
      sql('select user_metadata from storage.objects where name = $1', [path]),
    ),
  ).toEqual([{ user_metadata: { page: 'ñ' } }]);

  // Gives the error's message, or undefined when the upload went through.
  const send = async (fields: string[]) => {
    const form = new FormData();
    for (const field of fields) form.append('metadata', field);
    form.append('', text('new'));
    // The library sends a form as it is.
    const { error } = await papers(ana).upload(`${ana.id}/${crypto.randomUUID()}`, form);
    return error?.message;
  };
  // An empty field counts as no metadata, not as broken JSON.
  expect(await send([''])).toBeUndefined();
  // Each field is a part, so the reading stops at the eleventh, long before the thousandth.
  expect(await send(Array(1000).fill(''))).toBe('The form could not be read');
  // The JSON has 20,000 letters and two quotes, 20,002 bytes, above the 16,384 that a field may
  // have.
  expect(await send([JSON.stringify('a'.repeat(20_000))])).toBe('The form could not be read');
});

test('the boundary of a form has at most 70 characters', async () => {
  const send = async (length: number) => {
    // The line in the body is the boundary with two dashes before it; the header below names it
    // without them, hence `slice(2)`.
    const mark = `--${'b'.repeat(length)}`;
    // Written by hand, because `FormData` leaves no choice of boundary.
    const form = `${mark}\r\ncontent-disposition: form-data; filename="a"\r\n\r\nme\r\n${mark}--`;
    const contentType = `multipart/form-data; boundary=${mark.slice(2)}`;
    const { error } = await papers(ana).upload(`${ana.id}/${length}`, form, { contentType });
    return error?.message;
  };
  expect(await send(70)).toBeUndefined();
  expect(await send(71)).toBe('The form could not be read');
});

test('nobody else reads, signs, replaces, adds or removes', async () => {
  const path = `${ana.id}/private.txt`;
  await papers(ana).upload(path, text('mine'));

  expect((await papers(eva).download(path)).error).toBeTruthy();
  expect((await papers(eva).createSignedUrl(path, 60)).error).toBeTruthy();
  // With `upsert` the name being taken is no obstacle, so what refuses her is the policy.
  expect((await papers(eva).upload(path, text('hers'), { upsert: true })).error).toMatchObject({
    statusCode: '403',
  });
  // No row is there yet, so this one tests the insert policy alone.
  expect((await papers(eva).upload(`${ana.id}/new.txt`, text('x'))).error).toBeTruthy();
  // An empty list, not an error: the policy hides the row from her delete.
  expect((await papers(eva).remove([path])).data).toEqual([]);
  const address = `${services.url}/storage/v1/object/public/papers/${path}`;
  // The bucket is not public. The refusal itself is a 404, which goes out as 400.
  expect((await fetch(address)).status).toBe(400);
  // Neither the refused replacement nor the removal may have touched the content.
  expect(await (await papers(ana).download(path)).data?.text()).toBe('mine');
});

describe('links', () => {
  it('open with their own proof, for their own file and time', async () => {
    const path = `${ana.id}/linked.txt`;
    await papers(ana).upload(path, text('linked'));
    // The second file must exist, or the swapped address below would fail for the wrong reason.
    await papers(ana).upload(`${ana.id}/other.txt`, text('other'));
    const { data } = await papers(ana).createSignedUrl(path, 60, { download: 'Guía final.txt' });
    const address = data?.signedUrl ?? '';

    const response = await fetch(address);
    expect(await response.text()).toBe('linked');
    expect(response.headers.get('content-disposition')).toContain('Gu%C3%ADa%20final.txt');
    // The token still names `linked.txt`, so it does not fit the new path.
    expect((await fetch(address.replace('linked.txt', 'other.txt'))).ok).toBe(false);

    // A thousandth of a second, which is over before the link can be fetched.
    const { data: short } = await papers(ana).createSignedUrl(path, 0.001);
    expect((await fetch(short?.signedUrl ?? '')).ok).toBe(false);

    // A link to a file is no way to sign in.
    const token = new URL(address).searchParams.get('token');
    const headers = { apikey: 'corvelle-local', authorization: `Bearer ${token}` };
    expect((await fetch(`${services.url}/auth/v1/user`, { headers })).status).toBe(401);
  });

  it('never let a stored document run in our origin', async () => {
    const photos = ana.client.storage.from('photos');
    const path = `${ana.id}/avatar.svg`;
    await photos.upload(path, text('<svg onload="alert(1)"/>', 'image/svg+xml'));
    const { headers } = await fetch(photos.getPublicUrl(path).data.publicUrl);
    expect(headers.get('content-security-policy')).toContain('sandbox');
    expect(headers.get('x-content-type-options')).toBe('nosniff');
    expect(headers.get('content-disposition')).toBe('attachment');
  });

  // A semicolon ends the type and an unreadable character set is dropped, so
  // `image/png;,text/html` is served as `image/png`. A comma right after the type fits no type at
  // all and gives the fallback. `image/x+xml` is well formed but not on the list of harmless
  // types.
  it.each([
    { sent: 'image/png;,text/html', served: 'image/png', isShown: true },
    { sent: 'image/png; charset=x,text/html', served: 'image/png', isShown: true },
    { sent: 'Text/Plain; charset=UTF-8', served: 'text/plain;charset=utf-8', isShown: true },
    { sent: 'image/png,text/html', served: 'application/octet-stream', isShown: false },
    { sent: 'image/x+xml', served: 'image/x+xml', isShown: false },
  ])('serve what was sent as $sent as $served', async ({ sent, served, isShown }) => {
    const path = `${ana.id}/${crypto.randomUUID()}`;
    // Goes to `papers` because that bucket has no list of types that could refuse a case first.
    await papers(ana).upload(path, '<script></script>', { contentType: sent });
    const { data } = await papers(ana).createSignedUrl(path, 60);
    const { headers } = await fetch(data?.signedUrl ?? '');
    expect(headers.get('content-type')).toBe(served);
    expect(headers.has('content-security-policy')).toBe(!isShown);
  });
});

test.each([
  {
    name: 'too large',
    bucket: 'papers',
    file: 'a.txt',
    type: 'text/plain',
    size: 101,
    code: '413',
  },
  {
    name: 'of a refused type',
    bucket: 'photos',
    file: 'a.html',
    type: 'text/html',
    size: 1,
    code: '415',
  },
  {
    name: 'for no bucket',
    bucket: 'nothing',
    file: 'a.txt',
    type: 'text/plain',
    size: 1,
    code: '404',
  },
  {
    name: 'with a zero byte',
    bucket: 'papers',
    file: 'a\0.txt',
    type: 'text/plain',
    size: 1,
    code: '400',
  },
  {
    name: 'with accents',
    bucket: 'papers',
    file: 'Guía',
    type: 'text/plain',
    size: 1,
    code: '400',
  },
])('refuses an upload $name', async ({ bucket, file, type, size, code }) => {
  const upload = ana.client.storage
    .from(bucket)
    .upload(`${ana.id}/${file}`, text('x'.repeat(size), type));
  expect((await upload).error).toMatchObject({ statusCode: code });
});

// After decoding, the first three hold a part that is `..` or empty, the fourth is broken UTF-8
// and the last has a backslash, which names may not contain.
test.each(['..%2F..%2Fsecret', '%2Fetc%2Fpasswd', 'a%2F..%2Fb', '%E0%A4%A', 'a%5Cb'])(
  'refuses the path %s',
  async (path) => {
    const { data } = await ana.client.auth.getSession();
    // A plain `fetch` sends the escapes as they are written here; the library would encode the
    // path itself.
    const response = await fetch(`${services.url}/storage/v1/object/papers/${path}`, {
      method: 'POST',
      headers: { apikey: 'corvelle-local', authorization: `Bearer ${data.session?.access_token}` },
      body: 'x',
    });
    expect(response.status).toBe(400);
    expect(await response.json()).toMatchObject({ error: 'InvalidKey' });
  },
);
