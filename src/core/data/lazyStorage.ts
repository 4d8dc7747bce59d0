/*
 * Offers a storage client whose buckets exist at once, while the library is imported only when a
 * request is made. A request builds a new client from the kept settings and forwards its
 * arguments, so results and rejections are the library's own. Public URLs are put together here
 * and need no library.
 */
import type { StorageClient } from '@supabase/storage-js';

const METHODS = [
  'upload',
  'remove',
  'copy',
  'list',
  'createSignedUrl',
  'createSignedUrls',
] as const;

type FullBucket = ReturnType<StorageClient['from']>;
type Bucket = Pick<FullBucket, (typeof METHODS)[number]> & {
  download(path: string): Promise<Awaited<ReturnType<FullBucket['download']>>>;
  getPublicUrl(path: string): { data: { publicUrl: string } };
};

/** The part of the storage client that the app uses. The library is loaded with the first request. */
export class LazyStorageClient {
  readonly #settings: ConstructorParameters<typeof StorageClient>;

  constructor(...settings: ConstructorParameters<typeof StorageClient>) {
    this.#settings = settings;
  }

  from(bucket: string): Bucket {
    const load = async () => {
      const { StorageClient } = await import('@supabase/storage-js');
      return new StorageClient(...this.#settings).from(bucket);
    };
    const requests = METHODS.map((name) => [
      name,
      async (...args: unknown[]) => {
        const files = await load();
        // The library's methods use `this`, so the bucket has to be passed along with the
        // arguments.
        return Reflect.apply(files[name], files, args);
      },
    ]);
    // A plain object without `then`, so awaiting a bucket gives the bucket back.
    return {
      ...Object.fromEntries(requests),
      download: async (path: string) => (await load()).download(path),
      getPublicUrl: (path: string) => ({
        data: { publicUrl: encodeURI(`${this.#settings[0]}/object/public/${bucket}/${path}`) },
      }),
    };
  }
}
