// Stands for the client that keeps files: it comes with the first of them.

type Files = Record<string, (...args: unknown[]) => Promise<unknown>>;

export class StorageClient {
  readonly #settings: [address: string, ...unknown[]];

  constructor(...settings: [address: string, ...unknown[]]) {
    this.#settings = settings;
  }

  from(bucket: string): unknown {
    const load = async () => {
      const { StorageClient } = await import('@supabase/storage-js');
      const settings = this.#settings as ConstructorParameters<typeof StorageClient>;
      return new StorageClient(...settings).from(bucket) as unknown as Files;
    };
    const getPublicUrl = (path: string) => {
      const publicUrl = encodeURI(`${this.#settings[0]}/object/public/${bucket}/${path}`);
      return { data: { publicUrl } };
    };
    return new Proxy(
      { getPublicUrl },
      {
        get: (own, name: string) =>
          name in own
            ? getPublicUrl
            : async (...args: unknown[]) => (await load())[name]?.(...args),
      },
    );
  }
}
