/*
 * Runs the offline layer and the background worker in one process, as the pages and the worker of
 * one browser in front of a model server. A `Device` first replaces the globals that they use,
 * such as fetch, locks and channels, and `leave` puts them back. Page and worker code runs within
 * `running`, which tells the replaced globals on whose behalf they are called. Closing a runner
 * leaves its pending storage and network calls without an answer and passes its locks on.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import { PostgrestClient } from '@supabase/postgrest-js';
import { vi } from 'vitest';
import { replayInBackground } from '@/workers/backgroundSync';
import { getCurrentUserId, NOBODY, SESSION_KEY } from '../auth/session';
import { ObjectStore } from '../device/indexedDb';
import { fetchAnswer } from './fetchAnswer';
import { OfflineLayer } from './layer';
import type { Access } from './replay';
import { copySession } from './sessionCopy';
import { ModelServer, turns } from './soak.server';
import { wrapTable } from './wrapper';
import type { Timer } from './writes';

const ADDRESS = 'http://model';

/** A page or worker; what it still had to do when it was closed never happens. */
class Runner {
  isClosed = false;
}

const running = new AsyncLocalStorage<Runner>();
/**
 * Code that awaits this stops there for good: neither its `catch` nor its `finally` runs, as in a
 * page that is gone.
 */
const never = new Promise<never>(() => {});
const unlessClosed = <Value>(value: Value) => (running.getStore()?.isClosed ? never : value);

/** A turn of the event loop stands for 40 ms. */
const timer: Timer = (run, ms) => {
  let isCancelled = false;
  // A delay of 400 ms takes 10 turns. Cancelling and closing are checked only when the time has
  // come, so both work until the last turn.
  void turns(ms / 40).then(() => isCancelled || running.getStore()?.isClosed || run());
  return () => {
    isCancelled = true;
  };
};

export class Page extends Runner {
  readonly layer: OfflineLayer;
  readonly #client: PostgrestClient;

  constructor() {
    super();
    this.#client = new PostgrestClient(`${ADDRESS}/rest/v1`, {
      fetch: (input, init) => {
        const headers = new Headers(init?.headers);
        // The token is chosen for each request, so a page that stays open over a change of user
        // sends the new user's.
        headers.set('Authorization', `Bearer ${ModelServer.tokenFor(getCurrentUserId())}`);
        return fetchAnswer(input, { ...init, headers }, 60_000);
      },
    });
    const access = async () => currentAccess();
    // The layer is built within the page's context, because a `Channel` remembers the runner that
    // was current when it was made.
    this.layer = this.run(
      () =>
        new OfflineLayer({
          address: ADDRESS,
          publicKey: 'public',
          access,
          hasToken: async () => true,
          timer,
          queued: () => {},
        }),
    );
  }

  from(table: string) {
    return wrapTable(table, this.#client.from(table), this.layer.write);
  }

  flush = () => this.run(() => this.layer.flush());

  run<Result>(work: () => Result): Result {
    return running.run(this, work);
  }
}

function currentAccess(): Access | null {
  const userId = getCurrentUserId();
  const token = ModelServer.tokenFor(userId);
  return userId === NOBODY ? null : { address: ADDRESS, publicKey: 'public', userId, token };
}

/** One browser: its storage, locks and pages, in front of the model server. */
export class Device {
  readonly server = new ModelServer();
  readonly pages = new Map<number, Page>();
  isStorageFull = false;
  /** How often a user was told that a write was refused. */
  refusals = 0;
  readonly #local = new Map<string, string>();
  readonly #locks = new Locks();
  readonly #restores: (() => void)[] = [];
  #worker: Runner | undefined;

  constructor({ hasLocks }: { hasLocks: boolean }) {
    vi.stubGlobal('localStorage', { getItem: (key: string) => this.#local.get(key) ?? null });
    vi.stubGlobal('navigator', { onLine: true, locks: hasLocks ? this.#locks : undefined });
    vi.stubGlobal('BroadcastChannel', Channel);
    // `getRandomValues` is bound to the real object, since it throws when called on another one.
    vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto), subtle });
    const window = new EventTarget();
    window.addEventListener('show-toast', () => this.refusals++);
    vi.stubGlobal('window', window);
    vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
      // Two direct writes may overtake each other on the network; the queue sends one after the other.
      const isFromQueue = new Headers(init.headers).has('apikey');
      // Requests from the queue are known by `apikey`, which `clientFor` sets and the page's own
      // client doesn't.
      if (isFromQueue && this.server.faults[0] === 'late') await turns(40);
      // Checked before and after: a runner that is already closed sends nothing, while one closed
      // during the request loses only the answer, and the server may have stored the write.
      await unlessClosed(undefined);
      return unlessClosed(await this.server.fetch(address, init));
    });
    this.#guardStorage();
  }

  async signIn(userId: string) {
    this.#local.set(SESSION_KEY, JSON.stringify({ user: { id: userId } }));
    // A copy that fails doesn't keep the open pages from learning of the new user.
    await copySession(currentAccess()).catch(() => {});
    const pages = [...this.pages.values()];
    await Promise.all(pages.map((page) => page.run(() => page.layer.changeUser())));
  }

  async open(index: number): Promise<Page> {
    // Opening a place that is taken works like a reload: the old page ends first and gives up its
    // locks.
    this.close(index);
    const page = new Page();
    this.pages.set(index, page);
    page.layer.store.setState({ online: this.server.isReachable });
    await page.run(() => page.layer.queue.load());
    return page;
  }

  close(index: number) {
    const page = this.pages.get(index);
    if (!page) return;
    this.pages.delete(index);
    this.#end(page);
    page.layer.probe.stop();
    page.layer.queue.close();
  }

  /** Restores the globals that the constructor has replaced. */
  leave() {
    for (const index of [...this.pages.keys()]) this.close(index);
    this.killWorker();
    this.#restores.forEach((restore) => void restore());
    vi.unstubAllGlobals();
  }

  #end(runner: Runner) {
    // This comes before the release, which may start another runner's work at once.
    runner.isClosed = true;
    this.#locks.release(runner);
  }

  setReachable(isReachable: boolean) {
    this.server.isReachable = isReachable;
    for (const { layer } of this.pages.values()) layer.store.getState().setOnline(isReachable);
  }

  wakeWorker() {
    this.killWorker();
    this.#worker = new Runner();
    return running.run(this.#worker, replayInBackground);
  }

  killWorker() {
    if (this.#worker) this.#end(this.#worker);
  }

  #guardStorage() {
    for (const method of ['get', 'set', 'getOrSet', 'setAll'] as const) {
      const original = ObjectStore.prototype[method] as (...args: unknown[]) => Promise<unknown>;
      const guarded = async function (this: ObjectStore, ...args: unknown[]) {
        // As with fetch, an access that has begun still takes effect after the runner is closed,
        // but nobody learns of its result.
        await unlessClosed(undefined);
        return unlessClosed(await original.apply(this, args));
      };
      const spy = vi.spyOn(ObjectStore.prototype, method).mockImplementation(guarded as never);
      this.#restores.push(() => spy.mockRestore());
    }
    // An arrow function, because `this` is the object store within the mocks below. It reads the
    // flag at each call, so storage can fill up and empty during a run.
    const isFull = () => this.isStorageFull;
    for (const method of ['put', 'add'] as const) {
      const original = IDBObjectStore.prototype[method];
      const spy = vi.spyOn(IDBObjectStore.prototype, method).mockImplementation(function (
        this: IDBObjectStore,
        ...args: Parameters<typeof original>
      ) {
        if (isFull()) throw new DOMException('Full', 'QuotaExceededError');
        return original.apply(this, args);
      });
      this.#restores.push(() => spy.mockRestore());
    }
  }
}

interface Waiting {
  runner: Runner | undefined;
  start(): void;
}

/** The browser's locks: in turn, and free again when their holder is closed. */
class Locks {
  readonly #queues = new Map<string, Waiting[]>();

  request<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
    // A closed runner must not queue up: its work would hang, and the lock would never be free
    // again.
    if (running.getStore()?.isClosed) return never;
    return new Promise((resolve, reject) => {
      const queue = this.#queues.get(name) ?? [];
      this.#queues.set(name, queue);
      // A waiting request is started by whoever leaves the queue before it. The snapshot makes its
      // work run as the runner that asked, not as that other one.
      const inOwnContext = AsyncLocalStorage.snapshot();
      const waiting: Waiting = {
        runner: running.getStore(),
        start: () => {
          const done = () => this.#leave(queue, waiting);
          inOwnContext(() => work().then(resolve, reject).finally(done));
        },
      };
      queue.push(waiting);
      // The first in the queue is the holder, so a request that finds the queue empty starts at
      // once.
      if (queue[0] === waiting) waiting.start();
    });
  }

  release(runner: Runner) {
    for (const queue of this.#queues.values()) {
      // From the back, so that the holder goes last. With A1, A2 and B in the queue, A2 leaves
      // without effect and then A1 starts B; from the front, A1 would start A2, whose runner is
      // closed.
      for (const waiting of queue.filter((entry) => entry.runner === runner).reverse()) {
        this.#leave(queue, waiting);
      }
    }
  }

  #leave(queue: Waiting[], waiting: Waiting) {
    const place = queue.indexOf(waiting);
    // Work that still ends after `release` has removed its entry comes here again, and must not
    // start the next one twice.
    if (place < 0) return;
    queue.splice(place, 1);
    if (place === 0) queue[0]?.start();
  }
}

class Channel extends EventTarget {
  static readonly #open = new Set<Channel>();
  readonly #runner = running.getStore();

  constructor() {
    super();
    Channel.#open.add(this);
  }

  postMessage(data: unknown) {
    for (const other of Channel.#open) {
      // The message arrives a turn later, so `#receive` checks again whether the channel is still
      // open.
      if (other !== this) void turns(1).then(() => other.#receive(data));
    }
  }

  close() {
    Channel.#open.delete(this);
  }

  #receive(data: unknown) {
    const deliver = () => this.dispatchEvent(new MessageEvent('message', { data }));
    // Listeners run as the runner that made the channel; otherwise their storage and network calls
    // would count as the sender's.
    if (Channel.#open.has(this)) this.#runner ? running.run(this.#runner, deliver) : deliver();
  }
}

/** Checks the scope but encrypts nothing: no seed repeats the timing of the real cipher's threads. */
const subtle = {
  importKey: async () => ({}),
  // The wait depends on the text alone, so it is the same in every run: the bytes 97 and 98 sum to
  // 195 and take 3 turns, 97 alone takes 1.
  encrypt: async ({ additionalData }: AesGcmParams, _key: unknown, text: Uint8Array) => {
    // Of two writes, the one made later may be ready first.
    await turns(text.reduce((sum, byte) => sum + byte, 0) % 4);
    return new TextEncoder().encode(
      JSON.stringify([[...(additionalData as Uint8Array)], [...text]]),
    );
  },
  decrypt: async ({ additionalData }: AesGcmParams, _key: unknown, bytes: Uint8Array) => {
    const [scope, text] = JSON.parse(new TextDecoder().decode(bytes));
    // The real cipher fails with the same error name if the additional data differs from that of
    // the encryption.
    if (String(scope) !== String(additionalData)) throw new DOMException('', 'OperationError');
    return new Uint8Array(text);
  },
};
