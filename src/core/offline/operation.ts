import { randomUuid } from '../ids';
// A write to a table as plain data that can be stored and sent later, and which rows such a write names.

import { STEP_TABLES } from './tables';

export type Row = Record<string, unknown>;

export interface RecordedCall {
  method: string;
  args: unknown[];
}

/** One write as the database client was asked to make it. */
export interface WriteRecord {
  table: string;
  method: 'insert' | 'update' | 'delete';
  payload: Row | Row[] | undefined;
  /** Every call that decides which rows are meant, in the order they were made. */
  filters: RecordedCall[];
  select: string | null;
  single: boolean;
  maybeSingle: boolean;
  /** The row as its user saw it: `updated_at`, and the columns that the update replaces. */
  seen?: Row;
  /** What the user has stored in these columns from this device since then. */
  own?: Row;
  /** The whole row from the cached lists, to be shown in a filtered list that the update moves it into. */
  knownRow?: Row;
}

/** A write in the queue. */
export interface OfflineOperation extends WriteRecord {
  id: string;
  userId: string;
  /** When it was queued, by the device's clock. */
  createdAt: string;
  /** The write waits for the user's choice in a conflict, for which only a page can ask. */
  held?: boolean;
  /** The write was queued while its page was still sending it: see `holdWrite`. */
  underway?: boolean;
}

export const rowsOf = ({ payload }: Pick<WriteRecord, 'payload'>): Row[] =>
  Array.isArray(payload) ? payload : payload ? [payload] : [];

const seenRows = new WeakMap<object, Row>();

/**
 * Attaches the row that the user saw to the payload of an update, or to the options of a deletion. The
 * database client has no argument for it.
 */
export function markSeen(payload: Row, seen: object | undefined): Row {
  if (seen) seenRows.set(payload, seen as Row);
  return payload;
}

export const seenRowOf = (payload: WriteRecord['payload']) => payload && seenRows.get(payload);

const isRow = (value: unknown): value is Row => typeof value === 'object' && value !== null;

const freshIds = new Set<unknown>();

/** An id for the row of a single insert: no other write uses it. */
export function freshId(): string {
  const id = randomUuid();
  freshIds.add(id);
  return id;
}

/** Whether the row's id comes from `freshId`. If the id is stored already, then this insert has stored it. */
export const hasFreshId = (row: Row) => freshIds.has(row.id);

/** Rows get their ids on the device, so that an insert sent twice is recognised. */
export function ensureIds(operation: Pick<WriteRecord, 'method' | 'payload'>) {
  if (operation.method !== 'insert') return;
  for (const row of rowsOf(operation)) {
    if (isRow(row) && !row.id) row.id = freshId();
  }
}

export function getTargetId({ filters }: Pick<WriteRecord, 'filters'>): unknown {
  const byId = filters.find(({ method, args }) => method === 'eq' && args[0] === 'id');
  return byId?.args[1] ?? null;
}

/** The ids of the rows that an operation names one by one. */
export function namedRowIds(operation: WriteRecord): unknown[] {
  const ids =
    operation.method === 'insert'
      ? rowsOf(operation).map((row) => row.id)
      : [getTargetId(operation)];
  return ids.filter(Boolean);
}

const ARRANGING = ['order', 'limit', 'range'];

/** An update or delete without a filter would reach every row of the table. */
export const namesRows = ({ method, filters }: WriteRecord) =>
  method === 'insert' || filters.some((call) => !ARRANGING.includes(call.method));

export function touchSameRow(one: WriteRecord, other: WriteRecord): boolean {
  if (one.table !== other.table) return false;
  const ids = namedRowIds(one);
  return namedRowIds(other).some((id) => ids.includes(id));
}

/** The first calendar has its owner's id, which all of the user's writes name in this column. */
const OWNER = 'user_id';

/** Whether a write names a row of the other one, as its target or as a foreign key. */
export function mentionsRowsOf({ payload, filters }: WriteRecord, other: WriteRecord): boolean {
  const named = [payload, filters.filter(({ args }) => args[0] !== OWNER)];
  const words = JSON.stringify(named, (key, value) => (key === OWNER ? undefined : value));
  return namedRowIds(other).some((id) => words.includes(`"${id}"`));
}

/** Whether `later` updates all that belongs to a row of `earlier`, such as the tasks of a project. */
export const followsRowOf = (later: WriteRecord, earlier: WriteRecord) =>
  later.method === 'update' && !getTargetId(later) && mentionsRowsOf(later, earlier);

/** Counters stop at zero, so a step up and a step down give another total in the other order. */
function areOppositeSteps(one: WriteRecord, other: WriteRecord): boolean {
  if (!STEP_TABLES.has(one.table) || other.table !== one.table) return false;
  return Number(rowsOf(one)[0]?.amount) * Number(rowsOf(other)[0]?.amount) < 0;
}

/**
 * Whether the writes must arrive in this order. Either may name a row of the other: a payment needs its new account,
 * and an account can only be closed after the payments that were made from it.
 */
export const needsOrder = (later: WriteRecord, earlier: WriteRecord) =>
  mentionsRowsOf(later, earlier) ||
  mentionsRowsOf(earlier, later) ||
  areOppositeSteps(later, earlier) ||
  (later.table === earlier.table && [later, earlier].some((one) => !namedRowIds(one).length));

export function newOperation(write: WriteRecord, userId: string): OfflineOperation {
  const now = new Date();
  const random = Array.from(crypto.getRandomValues(new Uint8Array(7)), (byte) =>
    (byte % 36).toString(36),
  );
  const operation = {
    id: `op_${now.getTime()}_${random.join('')}`,
    userId,
    createdAt: now.toISOString(),
    ...write,
  };
  return { ...operation, payload: withCreationTime(operation) };
}

/** A queued row keeps the time of its entry, by which lists are sorted. */
function withCreationTime({ method, payload, createdAt }: OfflineOperation) {
  if (method !== 'insert' || !payload) return payload;
  const stamp = (row: Row) => ({ ...row, created_at: row.created_at ?? createdAt });
  return Array.isArray(payload) ? payload.map(stamp) : stamp(payload);
}
