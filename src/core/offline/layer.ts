// Joins the parts of the offline support for one page: `Writes` sends or queues a write, `replayQueue` sends
// the queue later, `PageQueue` knows what is queued, and the store tells the components.

import type { QueryClient } from '@tanstack/react-query';
import { getCurrentUserId } from '../auth/session';
import { exclusively } from '../device/locks';
import { explain } from '../notices/failure';
import { useNotificationStore } from '../notices/history';
import { showError } from '../notices/toast';
import { loadTexts } from '../texts/documents';
import { storedLanguage, translate } from '../texts/lookup';
import { within } from '../within';
import type { Answer } from './failures';
import { noConnection } from './fetchAnswer';
import { nameOfWrite } from './names';
import {
  followsRowOf,
  type OfflineOperation,
  type Row,
  touchSameRow,
  type WriteRecord,
} from './operation';
import { applyOptimistic, invalidateTableQueries, withKnownRow } from './optimistic';
import { type IssuedWrite, PageQueue } from './pageQueue';
import { Probe } from './probe';
import {
  type Access,
  clientFor,
  findRows,
  type ReplayHost,
  type ReplayResult,
  replayQueue,
} from './replay';
import { mergedOnto, replacesUnseen } from './seen';
import { type ConflictChoice, createOfflineStore, type SyncConflict } from './store';
import { undoTimeLeft } from './undoTime';
import { type Timer, type WriteRequest, Writes } from './writes';

const NOTHING: ReplayResult = { flushed: 0, failed: 0 };
/** Attempts after which the user is asked about a write that the database keeps failing on. */
const STUCK_AFTER = 3;
const NAMES_WAIT_MS = 3000;

export interface Surroundings {
  address: string;
  publicKey: string;
  /** The signed-in user's access with a valid token; null when there is none. */
  access(): Promise<Access | null>;
  /** False while somebody is signed in whose token can't be renewed. */
  hasToken(): Promise<boolean>;
  timer: Timer;
  /** A write has been put on the device. */
  queued(): void;
}

export async function tellRefusal(writes: Parameters<typeof nameOfWrite>[0][], error?: unknown) {
  await within(NAMES_WAIT_MS, loadTexts(storedLanguage(), 'modules'));
  const table = [...new Set(writes.map((write) => nameOfWrite(write, translate)))].join(', ');
  const message = explain(translate('common.sync.refused', { table }), error);
  showError(message, { icon: 'warning', duration: 5000 });
  // What was refused has to be entered again, perhaps later than the toast goes.
  useNotificationStore.getState().addNotification({ title: message, icon: 'warning' });
}

/**
 * Whether the user's choice in the conflict over `op` also decides on `other`: a deletion of the row, an
 * update of all that belongs to it, or another edit of the row that would raise the same question.
 */
const isAtStake = (serverRow: Row, op: OfflineOperation, other: OfflineOperation) =>
  isDeletionOf(op, other) ||
  followsRowOf(other, op) ||
  (touchSameRow(other, op) && replacesUnseen(serverRow, other));

const isDeletionOf = (op: OfflineOperation, other: OfflineOperation) =>
  other.method === 'delete' && touchSameRow(other, op);

export class OfflineLayer {
  readonly store = createOfflineStore((conflict, choice) => this.#resolve(conflict, choice));
  readonly queue = new PageQueue(this.store, {
    learnt: (operations) => {
      applyOptimistic(this.cache, ...operations);
      // Another page may have queued these writes, and be closed before it can send them.
      this.probe.keepGoing();
    },
    sentElsewhere: (table) => invalidateTableQueries(this.cache, table),
  });
  readonly probe: Probe;
  cache: QueryClient | undefined;
  readonly #surroundings: Surroundings;
  readonly #writes = new Writes(this.store, this.queue, {
    timer: (run, ms) => this.#surroundings.timer(run, ms),
    withKnownRow: (record) => withKnownRow(this.cache, record),
    findRows: (write) => this.#findRows(write),
    conflicts: (op, serverRow) => this.#ask(op, serverRow),
    queued: () => this.#queued(),
    timedOut: () => void this.probe.run(),
  });
  /** How often the database has failed on a queued write, by its id. */
  readonly #failures = new Map<string, number>();
  /**
   * By the id of each write that `sendTogether` is sending: the list of refused ids which that call returns.
   * Its caller tells the user; for all other writes a refusal shows a toast.
   */
  readonly #refusalLists = new Map<string, string[]>();
  #replaying = false;
  #askedAgain = false;

  constructor(surroundings: Surroundings) {
    this.#surroundings = surroundings;
    this.probe = new Probe(surroundings, this.store, () => this.flush());
  }

  write = (record: WriteRecord, request: WriteRequest): Promise<Answer> =>
    this.#writes.run(record, request);

  /** Sends the user's queued writes; one replay at a time on the whole device. */
  async flush(): Promise<ReplayResult> {
    this.#askedAgain = this.#replaying;
    if (this.#replaying || !this.store.getState().online) return NOTHING;
    this.#replaying = true;
    try {
      return await exclusively('offline_replay', () => this.#replay());
    } catch (error) {
      console.warn('The queued changes could not be sent:', error);
      return NOTHING;
    } finally {
      this.#replaying = false;
      if (this.#askedAgain) void this.flush();
    }
  }

  /**
   * Queues all the writes in one step before it sends the first, so that closing the page can't lose some of
   * them. Returns the ids of the writes that the database has refused.
   */
  async sendTogether(userId: string, operations: OfflineOperation[]): Promise<string[]> {
    const refused: string[] = [];
    for (const { id } of operations) this.#refusalLists.set(id, refused);
    try {
      await this.queue.change((queue) => [...queue, ...operations], userId);
      this.#surroundings.queued();
      await this.flush();
      // A replay that was already under way sends them too.
      await exclusively('offline_replay', async () => {});
    } finally {
      for (const { id } of operations) this.#refusalLists.delete(id);
    }
    return refused;
  }

  /** Drops a queued write. The user is told if the database then refuses others that need its rows. */
  async discard({ id, table }: OfflineOperation): Promise<void> {
    await this.queue.dequeueOperation(id);
    invalidateTableQueries(this.cache, table);
    void this.flush();
  }

  /** Once another account has signed in, its queue is loaded, and the former one's questions are dropped. */
  async changeUser(): Promise<void> {
    if (this.queue.isLoadedFor(getCurrentUserId())) return;
    this.store.setState({ conflicts: [], stuck: [] });
    await this.queue.load();
    if (this.store.getState().pending > 0) await this.probe.run();
  }

  async #replay(): Promise<ReplayResult> {
    const access = await this.#surroundings.access();
    if (!access) return NOTHING;
    const sent = new Set<string>();
    const result = await replayQueue(access, this.#hostFor(access.userId, sent));
    // Other pages and the worker may have changed the queue as well.
    await this.queue.load();
    for (const table of sent) invalidateTableQueries(this.cache, table);
    // Whoever has asked for another replay meanwhile may have reached the server since: that replay will tell.
    if (result.stoppedBy === 'connection' && !this.#askedAgain) {
      this.store.getState().setOnline(false);
    }
    if (result.stoppedBy) this.probe.keepGoing();
    const undoTime = undoTimeLeft(...this.queue.operations);
    if (undoTime > 0) this.#surroundings.timer(() => void this.flush(), undoTime);
    if (result.flushed + result.failed > 0) {
      this.store.getState().setLastSyncAt(Date.now(), result.flushed > 0);
    }
    return { flushed: result.flushed, failed: result.failed };
  }

  #hostFor(userId: string, sent: Set<string>): ReplayHost {
    return {
      settled: () => this.#writes.settled(),
      isHeld: (op) =>
        undoTimeLeft(op) > 0 ||
        this.store.getState().conflicts.some((conflict) => conflict.id === op.id),
      queueChanged: (queue) => this.queue.changed(userId, queue),
      stored: (written) => this.queue.noteOwn(written),
      delivered: ({ table }) => sent.add(table),
      refused: async (op, error) => {
        const refused = this.#refusalLists.get(op.id);
        if (refused) refused.push(op.id);
        else await tellRefusal([op], error);
      },
      failed: (op) => this.#countFailure(op),
      conflicts: (op, serverRow) => this.#ask(op, serverRow),
    };
  }

  #ask(op: OfflineOperation, serverRow: Row) {
    console.warn(`Conflict in ${op.table}, operation ${op.id}`);
    const { id, table, payload } = op;
    // The question shows the values of all edits on which the answer decides.
    const edits = this.queue.operations.filter((other) => isAtStake(serverRow, op, other));
    const localRow = Object.assign({}, payload, ...edits.map((edit) => edit.payload));
    this.store.getState().addConflict({ id, table, localRow, serverRow, op });
  }

  #countFailure(op: OfflineOperation) {
    const failures = (this.#failures.get(op.id) ?? 0) + 1;
    this.#failures.set(op.id, failures);
    // The write may have been discarded, or its user may have signed out, during the request.
    const isQueued = this.queue.operations.some(({ id }) => id === op.id);
    if (failures < STUCK_AFTER || !isQueued) return;
    this.store.setState(({ stuck }) =>
      stuck.some((one) => one.op.id === op.id) ? {} : { stuck: [...stuck, { op, isKept: false }] },
    );
  }

  async #resolve({ id, table, serverRow, op }: SyncConflict, choice: ConflictChoice) {
    if (choice === 'server') {
      await this.queue.change((queue) =>
        queue.filter((other) => other.id !== id && !isAtStake(serverRow, op, other)),
      );
    } else {
      // An update holds only what the user changed: the other columns stay as the server has them.
      await this.queue.change((queue) =>
        mergedOnto(serverRow, op, queue, choice)
          // The question doesn't mention a deletion, which would also remove the other device's changes.
          .filter((other) => !isDeletionOf(op, other))
          .map((other) => (other.id === id ? { ...other, held: false } : other)),
      );
    }
    this.store.setState(({ conflicts }) => ({
      conflicts: conflicts.filter((conflict) => conflict.id !== id),
    }));
    if (choice === 'server') invalidateTableQueries(this.cache, table);
    void this.flush();
  }

  async #findRows({ record, userId }: IssuedWrite): Promise<Answer> {
    const access = await this.#surroundings.access();
    if (access?.userId === userId) return findRows(clientFor(access), record);
    return { data: null, error: noConnection('no token'), status: 0 };
  }

  #queued() {
    this.#surroundings.queued();
    if (this.store.getState().online) void this.flush();
  }
}
