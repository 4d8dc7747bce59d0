import type { QueryClient } from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '../auth/session';
import { hasNoAnswer, isNetworkError } from './failures';
import { namesRows, type Row, rowsOf, type WriteRecord } from './operation';
import { applyOptimistic, buildOptimisticData } from './optimistic';
import type { PageQueue } from './pageQueue';
import { isPlatformOnline, type OfflineStore } from './store';
import { OFFLINE_TABLES } from './tables';

export interface Answer {
  data: unknown;
  error: unknown;
  status: number;
}

/** A write together with who made it, and when among the writes of this page. */
interface IssuedWrite {
  record: WriteRecord;
  userId: string;
  turn: number;
}

interface SentWrite extends IssuedWrite {
  answer: Promise<Answer>;
}

/** Sends writes while there is a connection, and keeps them on the device while there is none. */
export class Writes {
  readonly #store: OfflineStore;
  readonly #queue: PageQueue;
  readonly #cache: () => QueryClient | undefined;
  readonly #queued: () => void;
  /** Since the last moment at which no request was on its way. */
  #sent: SentWrite[] = [];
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

    const outcome = this.#send(write, request);
    this.#underway.add(outcome);
    try {
      return await outcome;
    } finally {
      this.#underway.delete(outcome);
      if (this.#underway.size === 0) this.#sent = [];
    }
  }

  async #send(write: IssuedWrite, request: PromiseLike<Answer>): Promise<Answer> {
    const sending = send(request);
    this.#sent.push({ ...write, answer: sending });
    const answer = await sending;
    return hasNoAnswer(answer) ? this.#keepLate(write, answer) : answer;
  }

  /** What the user has changed again in the meantime must not come back with the lost write. */
  async #keepLate(write: IssuedWrite, failure: Answer): Promise<Answer> {
    const arrived = this.#queue.expect(write.record);
    try {
      const overtaking = this.#sent.filter(
        (sent) => sent.turn > write.turn && haveSameTarget(sent.record, write.record),
      );
      let record = write.record;
      for (const { record: later, answer } of overtaking) {
        if (!(await answer).error) record = withoutFieldsOf(record, later);
      }
      const isOvertaken = record !== write.record && rowsOf(record).every(isEmpty);
      return isOvertaken ? answerTo(write.record) : await this.#keep({ ...write, record }, failure);
    } finally {
      arrived();
    }
  }

  async #keep(write: IssuedWrite, failure: Answer = notKept): Promise<Answer> {
    const arrived = this.#queue.expect(write.record);
    try {
      await this.#queue.enqueueOperation(write.record, write.userId, write.turn);
    } catch (error) {
      console.error('No se pudo guardar la cola offline (storage lleno?)', error);
      return failure;
    } finally {
      arrived();
    }
    applyOptimistic(this.#cache(), write.record);
    this.#queued();
    return answerTo(write.record);
  }
}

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

/** What the server would say, as far as the device can know it. */
function answerTo(record: WriteRecord): Answer {
  const rows = buildOptimisticData(record);
  const data = record.single || record.maybeSingle ? (rows?.[0] ?? null) : rows;
  const success = { success: true, error: null, count: null, status: 200, statusText: 'OK' };
  return { ...success, data };
}

const haveSameTarget = (one: WriteRecord, other: WriteRecord) =>
  one.table === other.table &&
  one.method === 'update' &&
  other.method === 'update' &&
  JSON.stringify(one.filters) === JSON.stringify(other.filters);

function withoutFieldsOf(record: WriteRecord, later: WriteRecord): WriteRecord {
  const overwritten = rowsOf(later)[0] ?? {};
  const fields = Object.entries(rowsOf(record)[0] ?? {});
  return {
    ...record,
    payload: Object.fromEntries(fields.filter(([key]) => !(key in overwritten))),
  };
}

const isEmpty = (row: Row) => Object.keys(row).length === 0;

/** A chain with `throwOnError` throws its lost connection; here both look the same. */
async function send(request: PromiseLike<Answer>): Promise<Answer> {
  try {
    return await request;
  } catch (error) {
    if (!isNetworkError(error)) throw error;
    return { data: null, error, status: 0 };
  }
}
