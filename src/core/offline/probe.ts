import type { OfflineStore } from './store';

const TIMEOUT_MS = 6000;
const PROBE_INTERVAL_MS = 12_000;

/** Whether the database answers. */
export async function isReachable(address: string, publicKey: string, timeoutMs = TIMEOUT_MS) {
  try {
    // The hosted service's gateway refuses even this question without the public key.
    const { ok } = await fetch(`${address}/auth/v1/health`, {
      credentials: 'omit',
      cache: 'no-store',
      headers: { apikey: publicKey },
      signal: AbortSignal.timeout(timeoutMs),
    });
    return ok;
  } catch {
    return false;
  }
}

interface Target {
  address: string;
  publicKey: string;
  /** A session without a usable token counts as no connection. */
  hasToken(): Promise<boolean>;
}

/** While the page is offline or has queued writes, asks the server regularly whether it can be reached. */
export class Probe {
  readonly #target: Target;
  readonly #store: OfflineStore;
  readonly #flush: () => Promise<unknown>;
  #next: ReturnType<typeof setTimeout> | undefined;

  constructor(target: Target, store: OfflineStore, flush: () => Promise<unknown>) {
    this.#target = target;
    this.#store = store;
    this.#flush = flush;
  }

  run = async (): Promise<void> => {
    const { setOnline, setProbing } = this.#store.getState();
    setProbing(true);
    try {
      const { address, publicKey } = this.#target;
      const isHealthy = (await isReachable(address, publicKey)) && (await this.#target.hasToken());
      setOnline(isHealthy);
      if (isHealthy && this.#store.getState().pending > 0) await this.#flush();
    } finally {
      setProbing(false);
      this.schedule();
    }
  };

  schedule() {
    this.stop();
    this.#next = setTimeout(() => {
      this.#next = undefined;
      const { online, pending } = this.#store.getState();
      if (!online || pending > 0) void this.run();
    }, PROBE_INTERVAL_MS);
  }

  /** Makes sure that a check is coming, without putting off the one that is due. */
  keepGoing() {
    if (this.#next === undefined) this.schedule();
  }

  stop() {
    clearTimeout(this.#next);
    this.#next = undefined;
  }
}
