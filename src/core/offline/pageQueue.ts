// What this page knows of the queue on the device, which other pages and the background worker change too.

import { getCurrentUserId, NOBODY } from '../auth/session';
import { holdWrite } from '../device/locks';
import { openChannel } from './changes';
import { needsOrder, newOperation, type OfflineOperation, type WriteRecord } from './operation';
import { changeQueue, type QueueChange, readQueue } from './queue';
import { OwnValues, type Written, withWritten } from './seen';
import type { OfflineStore } from './store';

/** A write and the user who made it. */
export interface IssuedWrite {
  record: WriteRecord;
  userId: string;
  /** Counts the writes of this page in the order in which they were made. */
  turn: number;
}

/** The queued copy of a write that this page is still sending itself. */
export interface Backup {
  /** Removes the copy, once the server has stored or refused the write. */
  drop(written: Written): Promise<void>;
  /** Makes the copy an ordinary queued write, and returns it if its user is still signed in. */
  handOver(): OfflineOperation | undefined;
}

interface Listener {
  /** The first queued write that is new to this page, and all that are queued after it. */
  learnt(operations: OfflineOperation[]): void;
  /** Another page or the worker has sent the last queued write to this table. */
  sentElsewhere(table: string): void;
}

export class PageQueue {
  /** Without the backups of writes that this page is still sending. */
  operations: OfflineOperation[] = [];
  /** With these backups. */
  #stored: OfflineOperation[] = [];
  #userId: string | undefined;
  readonly #backups = new Set<string>();
  /** Writes that are just being put into the queue. */
  readonly #arriving = new Set<WriteRecord>();
  /** The `turn` of each write that this page has queued, by its id. */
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

  /** Counts a write as queued while it is being stored, until the returned function is called. */
  expect(record: WriteRecord): () => void {
    const arriving = { ...record };
    this.#arriving.add(arriving);
    return () => this.#arriving.delete(arriving);
  }

  /** Whether a write has to wait behind the queued writes, because it or one of them may build on the other. */
  concerns(record: WriteRecord): boolean {
    return [...this.operations, ...this.#arriving].some(
      (operation) => operation.table === record.table || needsOrder(record, operation),
    );
  }

  /** Throws when the device can't keep the write. */
  enqueueOperation(write: IssuedWrite): Promise<void> {
    return this.#enqueue(newOperation(write.record, write.userId), write.turn);
  }

  /**
   * Queues a copy of a write that this page is sending. No replay sends the copy before it is handed over or
   * the page is closed.
   */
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
        // The replay then sends the write again, and recognises that it is stored.
        .catch((error) => console.warn('A sent change stays queued:', error))
        .finally(handOver);
    return { drop, handOver };
  }

  /** Tells all pages what the user has stored, so that none takes it for another device's change. */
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

  /** Takes over the queue as it is on the device now, and makes the other pages read it. */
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
    if (!this.isLoadedFor(userId)) {
      this.#store.setState({ leftBehind: userId === NOBODY ? this.operations.length : 0 });
    }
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
