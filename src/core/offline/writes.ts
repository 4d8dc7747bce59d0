import type { QueryClient } from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '../session';
import { hasNoAnswer, isNetworkError } from './failures';
import { namesRows, type WriteRecord } from './operation';
import { applyOptimistic, buildOptimisticData } from './optimistic';
import type { IssuedWrite, PageQueue } from './pageQueue';
import { isPlatformOnline, type OfflineStore } from './store';
import { OFFLINE_TABLES } from './tables';

export interface Answer {
  data: unknown;
  error: unknown;
  status: number;
}

/** Sends writes while there is a connection, and keeps them on the device while there is none. */
export class Writes {
  readonly #store: OfflineStore;
  readonly #queue: PageQueue;
  readonly #cache: () => QueryClient | undefined;
  readonly #queued: () => void;
  readonly #underway = new Set<Promise<unknown>>();
  #turn = 0;

  constructor(
    store: OfflineStore,
    queue: PageQueue,
    cache: () => QueryClient | undefined,
    queued: () => void,
  ) {
    this.#store = store;
    this.#queue = queue;
    this.#cache = cache;
    this.#queued = queued;
  }

  /** Resolves once no request of before is still on its way to the server. */
  async settled(): Promise<void> {
    await Promise.allSettled(this.#underway);
  }

  async run(record: WriteRecord, request: PromiseLike<Answer>): Promise<Answer> {
    const userId = getCurrentUserId();
    if (!OFFLINE_TABLES.has(record.table) || userId === NOBODY || !namesRows(record)) {
      return request;
    }
    const write = { record, userId, turn: ++this.#turn };
    if (!this.#queue.isLoadedFor(userId)) await this.#queue.load();
    const isOffline = !this.#store.getState().online || !isPlatformOnline();
    if (isOffline || this.#queue.concerns(record)) return this.#keep(write);

    const sending = send(request);
    this.#underway.add(sending);
    try {
      const answer = await sending;
      return hasNoAnswer(answer) ? await this.#keep(write, answer) : answer;
    } finally {
      this.#underway.delete(sending);
    }
  }

  async #keep(write: IssuedWrite, failure?: Answer): Promise<Answer> {
    try {
      await this.#queue.add(write);
    } catch (error) {
      console.error('No se pudo guardar la cola offline (storage lleno?)', error);
      return failure ?? notKept;
    }
    applyOptimistic(this.#cache(), write.record);
    this.#queued();
    return { ...success, data: optimisticAnswer(write.record) } as Answer;
  }
}

const success = { success: true, error: null, count: null, status: 200, statusText: 'OK' };

const notKept = {
  success: false,
  data: null,
  error: {
    name: 'StorageError',
    message: 'The change could not be stored on this device',
    details: '',
    hint: '',
    code: 'STORAGE_FULL',
  },
  count: null,
  status: 507,
  statusText: 'Insufficient Storage',
};

function optimisticAnswer(record: WriteRecord): unknown {
  const rows = buildOptimisticData(record);
  return record.single || record.maybeSingle ? (rows?.[0] ?? null) : rows;
}

/** A chain with `throwOnError` raises its lost connection; here both look the same. */
async function send(request: PromiseLike<Answer>): Promise<Answer> {
  try {
    return await request;
  } catch (error) {
    if (!isNetworkError(error)) throw error;
    return { data: null, error, status: 0 };
  }
}
