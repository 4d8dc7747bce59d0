// Stands in the built page for those parts of the database client that it loads later, or never.

/** The live channel is in `./realtime`. */
export class RealtimeClient {
  setAuth() {}
  channel(): never {
    throw new Error('Live changes come through openFeed and acquirePresenceChannel');
  }
}

export class FunctionsClient {}
export class FunctionsError extends Error {}
export class FunctionsHttpError extends Error {}
export class FunctionsFetchError extends Error {}
export class FunctionsRelayError extends Error {}
export const FunctionRegion = {};

type Files = Record<string, (...args: unknown[]) => Promise<unknown>>;

/** Loads the real client with the first file that is asked for. */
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
export class StorageApiError extends Error {}
