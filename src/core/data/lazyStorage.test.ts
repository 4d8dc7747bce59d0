import { StorageClient } from '@supabase/storage-js';
import { expect, test, vi } from 'vitest';
import { StorageClient as LateStorageClient } from './lazyStorage';

test('files are asked for as the whole client does it', async () => {
  const outcomes = [StorageClient, LateStorageClient].map(async (Client) => {
    const ask = vi.fn(async (input: RequestInfo | URL, init?: RequestInit) => {
      asked.push(`${init?.method} ${input}`);
      return Response.json({ signedURL: '/object/sign/a?token=1', Key: 'a' });
    });
    const asked: string[] = [];
    const files = new Client('https://x.example/storage/v1', {}, ask).from('avatars') as ReturnType<
      StorageClient['from']
    >;
    const { data } = files.getPublicUrl('ana/foto año.png');
    await files.upload('ana/1.png', new Blob(['x']), { upsert: true });
    await files.remove(['ana/1.png']);
    const signed = await files.createSignedUrl('ana/1.png', 60);
    return { asked, data, signed };
  });
  const [whole, late] = await Promise.all(outcomes);
  expect(late).toEqual(whole);
});
