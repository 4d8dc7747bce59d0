import { getCurrentUserId } from '../auth/session';
import { openChannel } from './changes';
import { holdWrite } from './locks';
import { mentionsRowsOf, newOperation, type OfflineOperation, type WriteRecord } from './operation';
import { changeQueue, type QueueChange, readQueue } from './queue';
import { OwnValues, type Written, withWritten } from './seen';
import type { OfflineStore } from './store';

/** A write together with who made it, and when among the writes of this page. */
export interface IssuedWrite {
  record: WriteRecord;
  userId: string;
  turn: number;
}

/** The queued copy of a write that this page is still sending itself. */
export interface Backup {
  /** The server has decided on the write. */
  drop(written: Written): Promise<void>;
  /** It becomes an ordinary queued write, which is returned while its user is signed in. */
  handOver(): OfflineOperation | undefined;
}

interface Listener {
  /** Writes that are new to this page, followed by those queued after them. */
  learnt(operations: OfflineOperation[]): void;
  sentElsewhere(table: string): void;
}

/** What this page knows of the queue on the device, which other pages and the worker change too. */
export class PageQueue {
  /** Without this page's backups: those aren't pending yet. */
  operations: OfflineOperation[] = [];
  #stored: OfflineOperation[] = [];
  #userId: string | undefined;
  readonly #backups = new Set<string>();
  readonly #arriving = new Set<WriteRecord>();
  /** The order in which this page's queued writes were made. */
  readonly #turns = new Map<string, number>();
  readonly own = new OwnValues();
  readonly #store: OfflineStore;
  readonly #listener: Listener;
  readonly #channel = openChannel();

  constructor(store: OfflineStore, listener: Listener) {
    this.#store = store;
    this.#listener = listener;
    this.#channel?.addEventListener('message', ({ data }: MessageEvent<Written | null>) =>
      data ? this.own.note(data) : this.#followOthers(),
    );
  }

  isLoadedFor(userId: string): boolean {
    return this.#userId === userId;
  }

  async load(): Promise<void> {
    const userId = getCurrentUserId();
    try {
      this.#learn(userId, await readQueue(userId));
    } catch (error) {
      console.warn('The queued changes could not be read:', error);
    }
  }

  /** Counts a write as queued while it is being stored, until the given function is called. */
  expect(record: WriteRecord): () => void {
    const arriving = { ...record };
    this.#arriving.add(arriving);
    return () => this.#arriving.delete(arriving);
  }

  /** A write that builds on queued ones must not overtake them. */
  concerns(record: WriteRecord): boolean {
    return [...this.operations, ...this.#arriving].some(
      (operation) => operation.table === record.table || mentionsRowsOf(record, operation),
    );
  }

  /** Throws when the device can't keep the write. */
  enqueueOperation(write: IssuedWrite): Promise<void> {
    return this.#enqueue(newOperation(write.record, write.userId), write.turn);
  }

  /** Nobody replays the backup while this page is open and hasn't handed it over. */
  async backUp({ record, userId, turn }: IssuedWrite): Promise<Backup> {
    const operation = { ...newOperation(record, userId), underway: true };
    const { id } = operation;
    const release = await holdWrite(id);
    this.#backups.add(id);
    const handOver = () => {
      this.#backups.delete(id);
      if (this.isLoadedFor(userId)) this.#learn(userId, this.#stored);
      release();
      return this.operations.find((one) => one.id === id);
    };
    await this.#enqueue(operation, turn).catch((error) => {
      handOver();
      throw error;
    });
    const drop = (written: Written) =>
      this.change((queue) => withWritten(without(queue, id), written), userId)
        // It is sent once more then, and recognised.
        .catch((error) => console.warn('A sent change stays queued:', error))
        .finally(handOver);
    return { drop, handOver };
  }

  /** The user's own values never conflict with each other, whichever page has stored them. */
  noteOwn(written: Written) {
    this.own.note(written);
    if (written.size > 0) this.#channel?.postMessage(written);
  }

  dequeueOperation(id: string): Promise<void> {
    return this.change((queue) => without(queue, id));
  }

  async change(change: QueueChange, userId = getCurrentUserId()): Promise<void> {
    this.changed(userId, await changeQueue(userId, change));
  }

  changed(userId: string, queue: OfflineOperation[]) {
    this.#learn(userId, queue);
    this.#channel?.postMessage(null);
  }

  close() {
    this.#channel?.close();
  }

  #enqueue(issued: OfflineOperation, turn: number): Promise<void> {
    return this.change((queue) => {
      const operation = this.own.addTo(issued);
      this.#turns.set(operation.id, turn);
      // A request that failed late still comes before what the user did after it.
      const later = queue.findIndex(({ id }) => (this.#turns.get(id) ?? 0) > turn);
      return later < 0 ? [...queue, operation] : queue.toSpliced(later, 0, operation);
    }, issued.userId);
  }

  async #followOthers() {
    const tables = new Set(this.operations.map(({ table }) => table));
    await this.load();
    const queued = new Set(this.operations.map(({ id }) => id));
    this.#store.setState(({ conflicts }) => ({
      conflicts: conflicts.filter(({ id }) => queued.has(id)),
    }));
    for (const { table } of this.operations) tables.delete(table);
    for (const table of tables) this.#listener.sentElsewhere(table);
  }

  #learn(userId: string, queue: OfflineOperation[]) {
    if (userId !== getCurrentUserId()) return;
    const known = new Set(this.operations.map(({ id }) => id));
    this.#userId = userId;
    this.#stored = queue;
    this.operations = queue.filter(({ id }) => !this.#backups.has(id));
    if (queue.length === 0) this.#turns.clear();
    this.#store.setState(({ stuck }) => ({
      pending: this.operations.length,
      stuck: stuck.filter(({ op }) => queue.some(({ id }) => id === op.id)),
    }));
    const firstNew = this.operations.findIndex(({ id }) => !known.has(id));
    if (firstNew >= 0) this.#listener.learnt(this.operations.slice(firstNew));
  }
}

const without = (queue: OfflineOperation[], id: string) =>
  queue.filter((operation) => operation.id !== id);
