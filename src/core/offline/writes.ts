// Sends each insert, update and delete at once or queues it, and answers its caller either way.

import { getCurrentUserId, NOBODY } from '../auth/session';
import { type Answer, foundNoRow, isDuplicate, isUndecided } from './failures';
import { noConnection } from './fetchAnswer';
import {
  hasFreshId,
  namedRowIds,
  namesRows,
  needsOrder,
  type OfflineOperation,
  type Row,
  rowsOf,
  type WriteRecord,
} from './operation';
import { buildOptimisticData } from './optimistic';
import type { Backup, IssuedWrite, PageQueue } from './pageQueue';
import { holdsAlready } from './sameValues';
import { isMergeable, isNewer, replacesUnseen, writtenBy } from './seen';
import { isPlatformOnline, type OfflineStore } from './store';
import { OFFLINE_TABLES } from './tables';

/** A write without an answer by then is also stored on the device, in case the page is closed. */
const BACKUP_MS = 50;
/** After this the queue takes the write over, and the user can go on. */
export const PATIENCE_MS = 6000;

export interface WriteRequest extends PromiseLike<Answer> {
  abortSignal(signal: AbortSignal): PromiseLike<Answer>;
  select(columns: string): unknown;
  /** Not a public member of the client, but after `select` there is no other way to add a filter. */
  url: URL;
}

/** Calls `run` after a time, unless the returned function is called first. */
export type Timer = (run: () => void, ms: number) => () => void;

interface WritesHost {
  timer: Timer;
  /** The write with what the cached lists know of its row. */
  withKnownRow(record: WriteRecord): WriteRecord;
  /** Reads the rows that a write names by their ids. */
  findRows(write: IssuedWrite): Promise<Answer>;
  conflicts(operation: OfflineOperation, serverRow: Row): void;
  queued(): void;
  timedOut(): void;
}

/** `serverRow` is there when the write would have replaced values of that row which its user hasn't seen. */
type Contested = Answer & { serverRow?: Row };

/** A request on its way to the server. */
interface Attempt {
  record: WriteRecord;
  backUp(): Promise<unknown>;
  outcome: Promise<Answer>;
}

export class Writes {
  readonly #store: OfflineStore;
  readonly #queue: PageQueue;
  readonly #host: WritesHost;
  readonly #underway = new Set<Attempt>();
  /** The ids that this page has sent in inserts. */
  readonly #insertedIds = new Set<unknown>();
  #turn = 0;

  constructor(store: OfflineStore, queue: PageQueue, host: WritesHost) {
    this.#store = store;
    this.#queue = queue;
    this.#host = host;
  }

  /** Waits for the requests that are on their way to the server now, not for later ones. */
  async settled(): Promise<void> {
    await Promise.allSettled([...this.#underway].map(({ outcome }) => outcome));
  }

  async run(record: WriteRecord, request: WriteRequest): Promise<Answer> {
    const userId = getCurrentUserId();
    if (!OFFLINE_TABLES.has(record.table) || userId === NOBODY || !namesRows(record)) {
      return request;
    }
    const write = { record: this.#host.withKnownRow(record), userId, turn: ++this.#turn };
    if (!this.#queue.isLoadedFor(userId)) await this.#queue.load();
    const isOffline = !this.#store.getState().online || !isPlatformOnline();
    const ahead = [...this.#underway].filter((attempt) => needsOrder(record, attempt.record));
    if (isOffline || ahead.length > 0 || this.#queue.concerns(record)) {
      return this.#keep(write, ahead);
    }

    const attempt = this.#attempt(write, request);
    this.#underway.add(attempt);
    const answer = await attempt.outcome.finally(() => this.#underway.delete(attempt));
    if ('wasThrown' in answer) throw answer.error;
    return answer;
  }

  #attempt(write: IssuedWrite, request: WriteRequest): Attempt {
    const store = () => this.#queue.backUp(write).catch(tellNotKept);
    let backup: Promise<Backup | undefined> | undefined;
    const backUp = () => (backup ??= store());
    const cancelBackup = this.#host.timer(backUp, BACKUP_MS);

    const conclude = async (answer: Contested) => {
      cancelBackup();
      if (isUndecided(answer)) {
        // A backup that found the storage full gets a second chance.
        backup = Promise.resolve(backup).then((made) => made ?? store());
        const kept = await backup;
        if (!kept) return answer;
        const operation = kept.handOver();
        const { serverRow } = answer;
        // Before the caller gets its answer, because an open question hides the toast "saved".
        if (serverRow && operation && !isMergeable(serverRow, operation)) {
          this.#host.conflicts(operation, serverRow);
        }
        this.#host.queued();
        return answerTo(write.record);
      }
      const written = answer.error ? new Map() : writtenBy(write.record, answer.data);
      this.#queue.noteOwn(written);
      backup ??= Promise.resolve(undefined);
      await (await backup)?.drop(written);
      return answer;
    };
    return {
      record: write.record,
      backUp,
      outcome: this.#sendInTime(write, request).then(conclude),
    };
  }

  #sendInTime(write: IssuedWrite, request: WriteRequest): Promise<Contested> {
    return new Promise((resolve, reject) => {
      const sending = new AbortController();
      const cancel = this.#host.timer(() => {
        // If the request still arrived later, it could undo what the user has done since.
        sending.abort();
        resolve({ data: null, error: noConnection('timeout'), status: 0 });
        this.#host.timedOut();
      }, PATIENCE_MS);
      request.abortSignal(sending.signal);
      const isOnSeenRow = write.record.seen?.updated_at !== undefined;
      (isOnSeenRow ? this.#writeOnSeen(write, request) : send(request))
        .then((answer) => this.#recognise(write, answer))
        .then(resolve, reject)
        .finally(cancel);
    });
  }

  /**
   * Sends the write with the condition that the row still has the `updated_at` that its user saw. If another
   * device has changed the row since, an update is sent again for the new version, unless it would replace a
   * value that its user hasn't seen: then it is queued, and the user is asked. A deletion isn't sent again:
   * its caller gets an empty answer.
   */
  async #writeOnSeen(
    { record: issued, ...write }: IssuedWrite,
    request: WriteRequest,
  ): Promise<Contested> {
    const record = this.#queue.own.addTo(issued);
    if (!record.select) request.select('id,updated_at');
    let version = record.seen?.updated_at;
    for (;;) {
      const filter = version === null ? 'is.null' : `eq.${version}`;
      request.url.searchParams.set('updated_at', filter);
      const answer = await send(request);
      if (!foundNoRow(answer) || record.method === 'delete') return answer;
      const found = await this.#host.findRows({ ...write, record: { ...record, select: '*' } });
      if (found.error) return { data: null, error: noConnection('lookup failed'), status: 0 };
      const [row] = found.data as Row[];
      // The row is gone, or the write's own filters leave it out.
      if (!row || !isNewer(row.updated_at, version)) return answer;
      if (holdsAlready(row, record.payload as Row)) return answerTo(record, [row]);
      if (replacesUnseen(row, record)) {
        const error = noConnection('changed on another device');
        return { data: null, error, status: 0, serverRow: row };
      }
      version = row.updated_at;
    }
  }

  /**
   * Browsers repeat a request whose connection was closed. An insert that arrives twice is refused as a
   * duplicate of its own row, so it is answered as stored.
   */
  async #recognise(write: IssuedWrite, answer: Contested): Promise<Contested> {
    const { record } = write;
    if (record.method !== 'insert') return answer;
    const ids = namedRowIds(record);
    // A caller that saves under the same id again wants to learn that the row is there.
    const isSecondTry = ids.some((id) => this.#insertedIds.has(id));
    for (const id of ids) this.#insertedIds.add(id);
    if (isSecondTry || !isDuplicate(answer)) return answer;
    const found = await this.#host.findRows(write);
    // The row may be stored or not. The write is queued then, and the replay finds out.
    if (found.error) return { data: null, error: noConnection('lookup failed'), status: 0 };
    const rows = (found.data ?? []) as Row[];
    // Under an id that the caller chose there may be an earlier row with other values.
    const isStored = (sent: Row) =>
      hasFreshId(sent) ||
      rows.some((row) => row.id === sent.id && holdsAlready({ ...sent, ...row }, sent));
    const isOwn = rows.length === ids.length && rowsOf(record).every(isStored);
    return isOwn ? answerTo(record, rows) : answer;
  }

  async #keep(write: IssuedWrite, ahead: Attempt[]): Promise<Answer> {
    const arrived = this.#queue.expect(write.record);
    try {
      // The queue needs the writes under way as well, or another page could send this one before them.
      await Promise.all(ahead.map((attempt) => attempt.backUp()));
      await this.#queue.enqueueOperation(write);
    } catch (error) {
      tellNotKept(error);
      return notKept;
    } finally {
      arrived();
    }
    this.#host.queued();
    return answerTo(write.record);
  }
}

function tellNotKept(error: unknown): undefined {
  console.error('No se pudo guardar la cola offline (storage lleno?)', error);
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
function answerTo(record: WriteRecord, rows = buildOptimisticData(record)): Answer {
  const data = record.single || record.maybeSingle ? (rows?.[0] ?? null) : rows;
  const success = { success: true, error: null, count: null, status: 200, statusText: 'OK' };
  return { ...success, data };
}

/** A request with `throwOnError` throws its error. Here it is returned, like that of any other request. */
async function send(request: PromiseLike<Answer>): Promise<Answer & { wasThrown?: true }> {
  try {
    return await request;
  } catch (error) {
    return { data: null, error: error as Error, status: 0, wasThrown: true };
  }
}
