/** One keyed store in IndexedDB; page and workers open it alike. */
export class ObjectStore {
  readonly #database: string;
  readonly #store: string;
  readonly #keys: IDBObjectStoreParameters | undefined;
  #connection: Promise<IDBDatabase> | undefined;

  constructor(database: string, store: string, keys?: IDBObjectStoreParameters) {
    this.#keys = keys;
    this.#database = database;
    this.#store = store;
  }

  get<Value>(key: string): Promise<Value | undefined> {
    return this.#run('readonly', (store) => store.get(key) as IDBRequest<Value | undefined>);
  }

  set(key: string, value: unknown): Promise<unknown> {
    return this.#run('readwrite', (store) => store.put(value, key));
  }

  /** For a store whose values carry their key; resolves with that key. */
  put(value: object): Promise<IDBValidKey> {
    return this.#run('readwrite', (store) => store.put(value));
  }

  values<Value>(): Promise<Value[]> {
    return this.#run('readonly', (store) => store.getAll() as IDBRequest<Value[]>);
  }

  remove(key: IDBValidKey | IDBKeyRange): Promise<unknown> {
    return this.#run('readwrite', (store) => store.delete(key));
  }

  /** Stores the value only where there is none yet, and returns what is stored. */
  async getOrSet<Value>(key: string, value: Value): Promise<Value> {
    try {
      // Fails where the key has a value.
      await this.#run('readwrite', (store) => store.add(value, key));
      return value;
    } catch (error) {
      const standing = await this.get<Value>(key);
      if (standing === undefined) throw error;
      return standing;
    }
  }

  /** The values whose keys begin with the text, in the order of the keys. */
  valuesFrom<Value>(beginning: string): Promise<Value[]> {
    return this.#run(
      'readonly',
      (store) => store.getAll(rangeOf(beginning)) as IDBRequest<Value[]>,
    );
  }

  removeFrom(beginning: string): Promise<unknown> {
    return this.#run('readwrite', (store) => store.delete(rangeOf(beginning)));
  }

  /** Stores all of the values or none; `undefined` removes a key. */
  setAll(values: Record<string, unknown>): Promise<unknown> {
    return this.#run('readwrite', (store) => {
      for (const [key, value] of Object.entries(values)) {
        if (value === undefined) store.delete(key);
        else store.put(value, key);
      }
      return store.count();
    });
  }

  /** `work` makes all its requests at once: the transaction takes no more afterwards. */
  async #run<Result>(
    mode: IDBTransactionMode,
    work: (store: IDBObjectStore) => IDBRequest<Result>,
  ): Promise<Result> {
    const transaction = await this.#begin(mode);
    return new Promise((resolve, reject) => {
      transaction.onabort = () => reject(transaction.error ?? new Error('Storage gave up'));
      try {
        const request = work(transaction.objectStore(this.#store));
        transaction.oncomplete = () => {
          if (request.readyState === 'done') return resolve(request.result);
          // Chromium may still be reading a large value.
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        };
        // Safari may freeze a page that is left, and an open transaction, even one that only reads, would then lock
        // the store for all later pages.
        transaction.commit();
      } catch (error) {
        // What `work` had asked for before it threw would be stored all the same.
        transaction.abort();
        reject(error);
      }
    });
  }

  async #begin(mode: IDBTransactionMode): Promise<IDBTransaction> {
    // Strict, because a change that was reported as kept must survive a flat battery.
    const start = async () =>
      (await this.#open()).transaction(this.#store, mode, { durability: 'strict' });
    try {
      return await start();
    } catch {
      // The browser may drop a connection in the background without telling the page.
      this.#connection = undefined;
      return start();
    }
  }

  #open(): Promise<IDBDatabase> {
    this.#connection ??= new Promise((resolve, reject) => {
      const opening = indexedDB.open(this.#database, 1);
      opening.onupgradeneeded = () => opening.result.createObjectStore(this.#store, this.#keys);
      opening.onerror = () => reject(opening.error);
      opening.onsuccess = () => {
        const database = opening.result;
        database.onversionchange = () => database.close();
        resolve(database);
      };
    });
    return this.#connection;
  }
}

const rangeOf = (beginning: string) => IDBKeyRange.bound(beginning, `${beginning}\uffff`);
