// Plays random histories of two tabs, the worker and a failing connection, and compares what the users were
// told with what the server holds in the end.

import 'fake-indexeddb/auto';
import fc from 'fast-check';
import { afterEach, expect, test, vi } from 'vitest';
import { exclusively } from '../device/locks';
import { markSeen, type Row } from './operation';
import { Device } from './soak.device';
import { type Entry, Ledger } from './soak.ledger';
import { type Fault, turns } from './soak.server';

const TABLE = 'finance_transactions';
/** `npm run soak` plays many more. */
const RUNS = Number(process.env.SOAK_RUNS ?? 300);

/**
 * One random action. Its numbers are choices whose meaning is settled only when the step is
 * played, so a shortened list of steps can still be played.
 */
interface Step {
  does:
    | 'insert'
    | 'update'
    | 'delete'
    | 'edit elsewhere'
    | 'reload'
    | 'flush'
    | 'wake worker'
    | 'kill worker'
    | 'connect'
    | 'disconnect'
    | 'switch account'
    | 'fill storage'
    | 'free storage';
  page: number;
  /**
   * Taken modulo the rows that qualify at that moment: 5 among three rows picks index 2. An insert
   * ignores it.
   */
  row: number;
  /** Turns of the event loop before the next step; the user need not wait for an answer. */
  pause: number;
}

/**
 * The weights add up to 12 and `update` is listed twice, so about a quarter of the steps are
 * updates. Pauses are 0 to 6 turns, in which writes overlap, or 60.
 */
const step: fc.Arbitrary<Step> = fc.record({
  does: fc.oneof(
    { weight: 6, arbitrary: fc.constantFrom('insert', 'update', 'update', 'delete' as const) },
    { weight: 2, arbitrary: fc.constantFrom('connect', 'disconnect' as const) },
    {
      weight: 3,
      arbitrary: fc.constantFrom('reload', 'flush', 'edit elsewhere', 'wake worker' as const),
    },
    {
      weight: 1,
      arbitrary: fc.constantFrom(
        'kill worker',
        'switch account',
        'fill storage',
        'free storage' as const,
      ),
    },
  ) as fc.Arbitrary<Step['does']>,
  page: fc.nat(1),
  row: fc.nat(5),
  pause: fc.oneof(fc.nat(6), fc.constant(60)),
});

/**
 * The server takes one for each request, in order, and treats requests beyond the end of the list
 * as `none`.
 */
const fault: fc.Arbitrary<Fault> = fc.oneof(
  { weight: 5, arbitrary: fc.constant<Fault>('none') },
  {
    weight: 3,
    arbitrary: fc.constantFrom<Fault>(
      'late',
      'request lost',
      'request lost, noticed late',
      'answer lost',
      'hangs',
      'answer hangs',
      'sent twice',
      'stored, then 502',
      'error page',
      'empty 404',
      'session ended',
      'statement timeout',
      401,
      429,
      500,
    ),
  },
);

/**
 * Counts across all runs, so that no two histories share a user id: ana1 and ben1, then ana2 and
 * ben2.
 */
let histories = 0;

/**
 * Plays the steps on one device and writes down in the ledger what each write's caller was told.
 * `settle` must come after `play`, because the ledger can only be compared once the queues are
 * empty.
 */
class History {
  readonly device = new Device({ hasLocks: true });
  readonly ledger = new Ledger();
  readonly users = [`ana${++histories}`, `ben${histories}`];
  /** The rows' ids as the pages learnt them. */
  readonly ids = new Map<string, string>();
  /** The rows as the pages show them: with what was typed last, whatever is answered last. */
  readonly seen = new Map<string, Row>();
  /**
   * The write whose answer last filled the row in `seen`.
   */
  readonly shown = new Map<string, Entry>();
  user = 0;
  inserted = 0;
  /** On a full device a write may be reported as failed although it has arrived. */
  wasStorageFull = false;

  /**
   * The faults are set only after both pages are open, so opening them uses none up.
   */
  async play(steps: Step[], faults: Fault[]) {
    await this.device.signIn(this.userId);
    await this.device.open(0);
    await this.device.open(1);
    this.device.server.faults = faults;
    for (const [index, step] of steps.entries()) {
      // Nobody changes tabs faster than the tabs hear of each other.
      if (step.page !== steps[index - 1]?.page) await turns(60);
      // Waits for a reload or a change of account, but not for writes, flushes or the worker,
      // which go on during later steps.
      await this.take(step);
      await turns(step.pause);
    }
  }

  get userId() {
    return this.users[this.user] as string;
  }

  async take({ does, page, row }: Step) {
    const { device } = this;
    if (does === 'insert' || does === 'update' || does === 'delete') this.write(does, page, row);
    else if (does === 'edit elsewhere') this.editElsewhere(row);
    else if (does === 'reload') await device.open(page);
    else if (does === 'flush') void device.pages.get(page)?.flush();
    else if (does === 'wake worker') void device.wakeWorker().catch(() => {});
    else if (does === 'kill worker') device.killWorker();
    else if (does === 'connect' || does === 'disconnect') device.setReachable(does === 'connect');
    else if (does === 'switch account') {
      this.user = 1 - this.user;
      await device.signIn(this.userId);
    } else {
      device.isStorageFull = does === 'fill storage';
      this.wasStorageFull ||= device.isStorageFull;
    }
  }

  editElsewhere(choice: number) {
    const { server } = this.device;
    // Without rows the index is NaN, so nothing is found and the step does nothing.
    const row = [...server.rows.values()][choice % server.rows.size];
    if (!row) return;
    server.update(row, { note: `note ${server.requests}` });
    this.ledger.notes.set(String(row.name), String(row.note));
  }

  write(kind: 'insert' | 'update' | 'delete', index: number, choice: number) {
    const page = this.device.pages.get(index);
    if (!page) return;
    const rows = this.ledger.editable(this.userId, page);
    const row = kind === 'insert' ? `row${++this.inserted}` : rows[choice % rows.length];
    if (!row) return;
    if (kind === 'insert') this.ledger.owners.set(row, this.userId);
    // After 12 requests and at 3456.7 ms this is 1256. Two writes get the same value only if no
    // request came between them and the last two digits of the milliseconds agree.
    const value = this.device.server.requests * 100 + Math.floor(performance.now() % 100);
    // Entered before anything is sent, so the next step already finds the write unanswered and
    // `editable` can hold the row back.
    const entry = this.ledger.begin({ row, kind, value, page });
    // The account may be switched while the write waits, so the user is fixed here.
    const { userId } = this;
    void page.run(async () => {
      const table = page.from(TABLE);
      const save = () =>
        kind === 'insert'
          ? table.insert({ name: row, user_id: userId, value }).select()
          : kind === 'update'
            ? table
                .update(markSeen({ value }, this.seen.get(row)))
                .eq('id', this.ids.get(row))
                .select()
            : table.delete().eq('id', this.ids.get(row));
      let { data, error } = await save();
      // Whoever reads that saving failed presses Save again.
      if (error && kind === 'insert' && !this.wasStorageFull && userId === this.userId) {
        // If the first insert had arrived, this one would store the name twice, which the ledger
        // reports. Only the last answer counts.
        ({ data, error } = await save());
      }
      const shown = this.shown.get(row);
      // If 500 and then 700 are typed and 700 is answered first, the late answer for 500 must not
      // replace it.
      if (data?.[0] && !(shown && this.ledger.isLater(shown, entry))) {
        this.seen.set(row, { ...this.seen.get(row), ...data[0] });
        this.shown.set(row, entry);
      }
      if (kind === 'insert') this.ids.set(row, data?.[0].id);
      if (!error) entry.told = 'saved';
      // Any other error leaves open whether the write has arrived.
      else if (error.code === 'STORAGE_FULL') entry.told = 'not saved';
      await turns(60);
      // A write of open outcome stays unknown, which keeps the other page from changing its row.
      entry.isKnown = entry.told !== 'nothing';
    });
  }

  /** Everything works again, and both users come back once. */
  async settle() {
    const { device } = this;
    device.isStorageFull = false;
    // Requests already under way keep the fault they took.
    device.server.faults = [];
    device.killWorker();
    device.setReachable(true);
    await turns(60);
    device.close(1);
    for (const userId of this.users) {
      device.close(0);
      await device.signIn(userId);
      const page = await device.open(0);
      await page.flush();
      const state = () => page.layer.store.getState();
      // The state is read anew each time, since resolving one conflict changes the list and may
      // bring up another.
      for (let [conflict] = state().conflicts; conflict; [conflict] = state().conflicts) {
        const { id, serverRow } = conflict;
        // A full device forgets a write of unknown outcome, and asks about it as if it were another device's.
        if (this.wasStorageFull) this.ledger.mayKeep(String(serverRow.name));
        await page.run(() => state().resolveConflict(id, 'merge'));
        // Gets its turn only when the lock's present holder is done, so the next look at the
        // conflicts comes after that work.
        await page.run(() => exclusively('offline_replay', async () => {}));
      }
      // A write still queued here would make the ledger's comparison premature.
      expect(state()).toMatchObject({ pending: 0, conflicts: [] });
    }
    device.close(0);
  }
}

afterEach(() => vi.restoreAllMocks());

test('after any history the server holds what the users were told is saved', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  await fc.assert(
    fc.asyncProperty(
      fc.array(step, { minLength: 5, maxLength: 40, size: 'max' }),
      fc.array(fault, { maxLength: 40, size: 'max' }),
      async (steps, faults) => {
        const history = new History();
        try {
          // A copy, because the server removes faults from its list, while fast-check needs the
          // original to replay and shorten a failing history.
          await history.play(steps, [...faults]);
          await history.settle();
          expect(history.device.refusals).toBe(0);
          expect(history.ledger.faults([...history.device.server.rows.values()])).toEqual([]);
        } finally {
          // Also after a failure, since fast-check then plays shorter histories in the same
          // process.
          history.device.leave();
        }
      },
    ),
    { numRuns: RUNS },
  );
}, 3_600_000);
