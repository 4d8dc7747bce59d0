import { getCurrentUserId } from '../auth/session';
import { openChannel } from './changes';
import { namedRowIds, newOperation, type OfflineOperation, type WriteRecord } from './operation';
import { changeQueue, type QueueChange, readQueue } from './queue';
import type { OfflineStore } from './store';

/** What this page knows of the queue on the device, which other pages and the worker change too. */
export class PageQueue {
  operations: OfflineOperation[] = [];
  #userId: string | undefined;
  readonly #arriving = new Set<WriteRecord>();
  /** When the queued writes of this page were made, as against one another. */
  readonly #turns = new Map<string, number>();
  readonly #store: OfflineStore;
  readonly #sentElsewhere: (table: string) => void;
  readonly #channel = openChannel();

  constructor(store: OfflineStore, sentElsewhere: (table: string) => void) {
    this.#store = store;
    this.#sentElsewhere = sentElsewhere;
    this.#channel?.addEventListener('message', () => this.#followOthers());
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
  concerns({ table, payload, filters }: WriteRecord): boolean {
    const queued = [...this.operations, ...this.#arriving];
    if (queued.length === 0) return false;
    const words = JSON.stringify([payload, filters]);
    return queued.some(
      (operation) =>
        operation.table === table || namedRowIds(operation).some((id) => words.includes(`"${id}"`)),
    );
  }

  /** Throws when the device can't keep the write. */
  enqueueOperation(record: WriteRecord, userId: string, turn: number): Promise<void> {
    const operation = newOperation(record, userId);
    return this.change((queue) => {
      // Only now: what has left the queue until here was made before, and must not look newer.
      operation.createdAt = new Date().toISOString();
      this.#turns.set(operation.id, turn);
      // A request that failed late still comes before what the user did after it.
      const later = queue.findIndex(({ id }) => (this.#turns.get(id) ?? 0) > turn);
      return later < 0 ? [...queue, operation] : queue.toSpliced(later, 0, operation);
    }, userId);
  }

  dequeueOperation(id: string): Promise<void> {
    return this.change((queue) => queue.filter((operation) => operation.id !== id));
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

  async #followOthers() {
    const tables = new Set(this.operations.map(({ table }) => table));
    await this.load();
    const queued = new Set(this.operations.map(({ id }) => id));
    this.#store.setState(({ conflicts }) => ({
      conflicts: conflicts.filter(({ id }) => queued.has(id)),
    }));
    for (const { table } of this.operations) tables.delete(table);
    for (const table of tables) this.#sentElsewhere(table);
  }

  #learn(userId: string, queue: OfflineOperation[]) {
    if (userId !== getCurrentUserId()) return;
    this.#userId = userId;
    this.operations = queue;
    if (queue.length === 0) this.#turns.clear();
    this.#store.getState().setPending(queue.length);
  }
}
