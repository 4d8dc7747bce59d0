/*
 * Makes the same calls through the library's client and the lazy one, and expects equal requests,
 * public URLs and signed answers. A fake fetch notes the method and URL and gives one reply that
 * serves all the calls, so no network is needed.
 */
import { StorageClient } from '@supabase/storage-js';
import { expect, test, vi } from 'vitest';
import { LazyStorageClient } from './lazyStorage';

test('files are asked for as the whole client does it', async () => {
  const outcomes = [StorageClient, LazyStorageClient].map(async (Client) => {
    const ask = vi.fn(async (input: RequestInfo | URL, init?: RequestInit) => {
      asked.push(`${init?.method} ${input}`);
      return Response.json({ signedURL: '/object/sign/a?token=1', Key: 'a' });
    });
    const asked: string[] = [];
    // Awaiting a bucket must not hang.
    const files = await new Client('https://x.example/storage/v1', {}, ask).from('avatars');
    // The space and the ñ show whether both encode paths alike, as in `foto%20a%C3%B1o.png`.
    const { data } = files.getPublicUrl('ana/foto año.png');
    await files.upload('ana/1.png', new Blob(['x']), { upsert: true });
    await files.remove(['ana/1.png']);
    const signed = await files.createSignedUrl('ana/1.png', 60);
    return { asked, data, signed };
  });
  const [whole, lazy] = await Promise.all(outcomes);
  expect(lazy).toEqual(whole);
});
