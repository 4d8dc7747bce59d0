import { getCurrentUserId } from '../session';
import { openChannel } from './changes';
import { exclusively } from './locks';
import { namedRowIds, newOperation, type OfflineOperation, type WriteRecord } from './operation';
import { addOperation, changeOperation, emptyQueue, readQueue, removeOperation } from './queue';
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
  /** Goes up with every change, so that a slower reading of before doesn't count. */
  #version = 0;
  #loading: Promise<void> | undefined;
  readonly #arriving = new Set<WriteRecord>();
  readonly #turns = new Map<string, number>();
  readonly #store: OfflineStore;
  readonly #sentElsewhere: (table: string) => void;
  readonly #channel = openChannel();

  constructor(store: OfflineStore, sentElsewhere: (table: string) => void) {
    this.#store = store;
    this.#sentElsewhere = sentElsewhere;
    this.#channel?.addEventListener('message', ({ data }) => this.#hear(data));
  }

  isLoadedFor(userId: string): boolean {
    return this.#userId === userId;
  }

  load(): Promise<void> {
    this.#version++;
    this.#loading ??= this.#read()
      .catch((error) => console.warn('The queued changes could not be read:', error))
      .finally(() => {
        this.#loading = undefined;
      });
    return this.#loading;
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
  add({ record, userId, turn }: IssuedWrite): Promise<void> {
    const operation = newOperation(record, userId);
    this.#turns.set(operation.id, turn);
    return exclusively('offline_queue', async () => {
      // A request that failed late still comes before what the user did after it.
      const later = this.operations.find(({ id }) => (this.#turns.get(id) ?? 0) > turn);
      operation.place = await addOperation(operation, later?.place);
      this.#channel?.postMessage(null);
      if (!this.isLoadedFor(userId)) return this.load();
      this.#learn(userId, [...this.operations, operation].sort(byPlace));
    });
  }

  async change(operation: OfflineOperation, changes: Partial<OfflineOperation>): Promise<void> {
    await changeOperation(operation.place, operation.userId, changes);
    this.#channel?.postMessage(null);
    await this.load();
  }

  async remove(operation: OfflineOperation): Promise<void> {
    await removeOperation(operation);
    this.hasLeft(operation);
  }

  /** A write of this queue has been taken out on the device. */
  hasLeft({ id }: OfflineOperation) {
    this.#forget(id);
    this.#channel?.postMessage(id);
  }

  async clear(): Promise<void> {
    await emptyQueue(getCurrentUserId());
    this.#channel?.postMessage(null);
    await this.load();
  }

  close() {
    this.#channel?.close();
  }

  /** Others tell the id of a write that has left the queue, or nothing for any other change. */
  #hear(leftId: string | null) {
    if (!leftId) return void this.load();
    const left = this.operations.find(({ id }) => id === leftId);
    if (!left) return;
    this.#forget(leftId);
    if (!this.operations.some(({ table }) => table === left.table)) this.#sentElsewhere(left.table);
  }

  #forget(id: string) {
    this.#turns.delete(id);
    if (this.#userId === undefined) return;
    this.#learn(
      this.#userId,
      this.operations.filter((operation) => operation.id !== id),
    );
  }

  async #read(): Promise<void> {
    for (;;) {
      const version = this.#version;
      const userId = getCurrentUserId();
      const operations = await readQueue(userId);
      if (version === this.#version) return this.#learn(userId, operations);
    }
  }

  #learn(userId: string, operations: OfflineOperation[]) {
    this.#version++;
    if (userId !== getCurrentUserId()) return;
    this.#userId = userId;
    this.operations = operations;
    this.#store.getState().setPending(operations.length);
  }
}

const byPlace = (one: OfflineOperation, other: OfflineOperation) =>
  one.place < other.place ? -1 : 1;
