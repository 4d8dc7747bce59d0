import { getCurrentUserId } from '../session';
import { openChannel } from './changes';
import { namedRowIds, newOperation, type OfflineOperation, type WriteRecord } from './operation';
import { changeQueue, readQueue } from './queue';
import type { OfflineStore } from './store';

/** A write together with who made it, and when among the writes of this page. */
export interface IssuedWrite {
  record: WriteRecord;
  userId: string;
  turn: number;
}

/** What this page knows of the queue on the device, which other pages and the worker change too. */
export class PageQueue {
  operations: OfflineOperation[] = [];
  #userId: string | undefined;
  readonly #arriving = new Set<WriteRecord>();
  readonly #turns = new Map<string, number>();
  readonly #store: OfflineStore;
  readonly #channel = openChannel();

  constructor(store: OfflineStore, changedElsewhere: (tables: Set<string>) => void) {
    this.#store = store;
    this.#channel?.addEventListener('message', async () => {
      const before = this.operations;
      await this.load();
      const left = new Set(this.operations.map(({ id }) => id));
      const gone = before.filter(({ id }) => !left.has(id));
      if (gone.length > 0) changedElsewhere(new Set(gone.map(({ table }) => table)));
    });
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

  /** Raises when the device can't keep the write. */
  async add({ record, userId, turn }: IssuedWrite): Promise<void> {
    const operation = newOperation(record, userId);
    this.#turns.set(operation.id, turn);
    const queue = await changeQueue(userId, (current) => {
      // A request that failed late still comes before what the user did after it.
      const later = current.findIndex(({ id }) => (this.#turns.get(id) ?? 0) > turn);
      return later < 0 ? [...current, operation] : current.toSpliced(later, 0, operation);
    });
    this.changed(userId, queue);
  }

  async change(userId: string, change: (queue: OfflineOperation[]) => OfflineOperation[]) {
    this.changed(userId, await changeQueue(userId, change));
  }

  changed(userId: string, queue: OfflineOperation[]) {
    this.#learn(userId, queue);
    this.#channel?.postMessage('changed');
  }

  close() {
    this.#channel?.close();
  }

  #learn(userId: string, queue: OfflineOperation[]) {
    if (userId !== getCurrentUserId()) return;
    this.#userId = userId;
    this.operations = queue;
    if (queue.length === 0) this.#turns.clear();
    this.#store.getState().setPending(queue.length);
  }
}
