// Finds out whether an update would replace a value that another device has stored and its user hasn't seen,
// and merges lists that both have changed.

import {
  getTargetId,
  namedRowIds,
  type Row,
  rowsOf,
  touchSameRow,
  type WriteRecord,
} from './operation';
import { isSame, mergeLists } from './sameValues';
import { MERGED_COLUMNS, UNCOMPARED_COLUMNS } from './tables';

/** A row's `updated_at`, by the server's clock. The device's own may be minutes off. */
type Version = unknown;

const timeOf = (version: Version) => (typeof version === 'string' && Date.parse(version)) || 0;

export const isNewer = (version: Version, than: Version) => timeOf(version) > timeOf(than);

/** What `seen` keeps of a row for an update: `updated_at`, and the columns that the update replaces. */
export const seenBy = (payload: WriteRecord['payload'], row: Row): Row =>
  pick(row, [...Object.keys(payload ?? {}), 'updated_at']);

const pick = (row: Row, columns: string[]): Row =>
  Object.fromEntries(columns.filter((column) => column in row).map((one) => [one, row[one]]));

/** Whether another device has stored a value that the update would replace unseen. */
export function replacesUnseen(serverRow: Row, { payload, seen, own }: WriteRecord): boolean {
  if (seen?.updated_at === undefined || !isNewer(serverRow.updated_at, seen.updated_at)) {
    return false;
  }
  return Object.entries(payload ?? {}).some(([column, value]) => {
    const stored = serverRow[column];
    const isKnown = [seen, own].some((row) => row && column in row && isSame(stored, row[column]));
    return !UNCOMPARED_COLUMNS.has(column) && !isKnown && !isSame(stored, value);
  });
}

/** Whether the only unseen values are lists of days and the like, which merge without a question. */
export const isMergeable = (serverRow: Row, write: WriteRecord) =>
  !replacesUnseen(serverRow, {
    ...write,
    payload: Object.fromEntries(
      Object.entries(write.payload ?? {}).filter(
        ([column]) =>
          ![serverRow, write.seen, write.payload].every((row) => isPlainList(row, column)),
      ),
    ),
  });

const isPlainList = (row: unknown, column: string) => {
  const list = (row as Row)[column];
  const isList = MERGED_COLUMNS.has(column) && Array.isArray(list);
  return isList && list.every((item) => typeof item !== 'object');
};

/**
 * Prepares the queued updates of a row to be sent although another device has changed it: their lists, such
 * as days or classes, are merged with the server's, each update building on the one before, or stay as they
 * are if the user has chosen `local`. After a `choice` all values of the server count as seen; else only the
 * merged lists do.
 */
export function mergedOnto<Write extends WriteRecord>(
  serverRow: Row,
  row: WriteRecord,
  queue: Write[],
  choice?: 'merge' | 'local',
): Write[] {
  let stored = serverRow;
  let own: Row = {};
  return queue.map((write) => {
    if (write.method !== 'update' || !touchSameRow(write, row)) return write;
    const before = { ...write.seen, ...own };
    const payload = { ...(write.payload as Row) };
    const lists = Object.keys(payload).filter(
      (column) =>
        choice !== 'local' &&
        MERGED_COLUMNS.has(column) &&
        [stored, before, payload].every((one) => Array.isArray(one[column])),
    );
    for (const column of lists) {
      payload[column] = mergeLists(
        ...([stored[column], before[column], payload[column]] as Parameters<typeof mergeLists>),
      );
    }
    // Without the lists that the user saw, the database doesn't merge the new ones.
    if (choice === 'local' && payload.new_lists) {
      payload.new_lists = { ...payload.new_lists, before: undefined };
    }
    const seen = choice ? seenBy(payload, stored) : { ...write.seen, ...pick(stored, lists) };
    stored = { ...stored, ...payload };
    own = { ...own, ...write.payload };
    return { ...write, payload, seen };
  });
}

/** The values that a stored write has put into its rows, by the ids of the rows. */
export type Written = Map<unknown, Row>;

export function writtenBy(write: WriteRecord, answer: unknown): Written {
  const stored = [answer].flat() as (Row | null)[];
  const written: Written = new Map();
  for (const id of namedRowIds(write)) {
    const row = stored.find((one) => one?.id === id) ?? {};
    const [first] = rowsOf(write);
    const sent = rowsOf(write).find((one) => one.id === id) ?? first ?? {};
    // Of an updated row only these columns are the user's own; the others may be another device's.
    written.set(
      id,
      write.method === 'insert' ? { ...sent, ...row } : { ...sent, ...seenBy(sent, row) },
    );
  }
  return written;
}

/**
 * Marks what a stored write has put into its rows as seen in the queued updates of these rows, beside what their
 * user saw: another write that is still queued may lead to that.
 */
export const withWritten = <Write extends WriteRecord>(queue: Write[], written: Written) =>
  queue.map((write) => {
    const values = written.get(getTargetId(write));
    if (write.method !== 'update' || !write.seen || !values) return write;
    const seen = { ...write.seen, ...values, updated_at: write.seen.updated_at };
    return { ...write, seen, own: { ...write.seen, ...write.own } };
  });

/** What the user has stored from this device. Cached lists and open editors may not have it yet. */
export class OwnValues {
  readonly #rows = new Map<unknown, Record<string, { value: unknown; version: Version }>>();

  note(written: Written) {
    for (const [id, { updated_at: version, ...values }] of written) {
      const row = this.#rows.get(id) ?? {};
      for (const column in values) row[column] = { value: values[column], version };
      this.#rows.set(id, row);
    }
  }

  addTo<Write extends WriteRecord>(write: Write): Write {
    const written = this.#rows.get(getTargetId(write));
    if (!write.seen || !written) return write;
    const own: Row = {};
    for (const column of Object.keys(write.payload ?? {})) {
      const { value, version } = written[column] ?? {};
      if (isNewer(version, write.seen.updated_at)) own[column] = value;
    }
    return { ...write, seen: { ...own, ...write.seen }, own };
  }
}
