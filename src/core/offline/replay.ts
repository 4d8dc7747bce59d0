// Sends the queued writes to the database, in pages and in the background worker alike.

import { PostgrestClient } from '@supabase/postgrest-js';
import { PAGE_HEADER, pageId } from '../data/pageId';
import { holdWrite } from '../device/locks';
import {
  type Answer,
  foundNoRow,
  hasNoAnswer,
  isDuplicate,
  isRefusal,
  isStatementFailure,
} from './failures';
import { fetchAnswer } from './fetchAnswer';
import {
  followsRowOf,
  getTargetId,
  mentionsRowsOf,
  namedRowIds,
  namesRows,
  needsOrder,
  type OfflineOperation,
  type Row,
  rowsOf,
  touchSameRow,
  type WriteRecord,
} from './operation';
import { changeQueue, type QueueChange, readQueue } from './queue';
import { holdsAlready } from './sameValues';
import {
  isMergeable,
  isNewer,
  mergedOnto,
  replacesUnseen,
  type Written,
  withWritten,
  writtenBy,
} from './seen';

/** A request that hangs longer counts as lost; sending it again does no harm. */
const TIMEOUT_MS = 30_000;

/** What a request needs to act for one user, even if another has signed in meanwhile. */
export interface Access {
  address: string;
  publicKey: string;
  userId: string;
  token: string;
}

/** What a replay asks of the page or worker that runs it, and what it tells them. */
export interface ReplayHost {
  /** Resolves once the writes that the page is sending directly at the moment have their answers. */
  settled(): Promise<void>;
  /** Whether the write has to wait, for the user's choice or because it can still be undone. */
  isHeld(operation: OfflineOperation): boolean;
  queueChanged(queue: OfflineOperation[]): void;
  stored(written: Written): void;
  /** The write has left the queue, because the server has stored or refused it. */
  delivered(operation: OfflineOperation): void;
  refused(operation: OfflineOperation, error: unknown): void | Promise<void>;
  /** The database failed on the write, for example by a timeout, and it stays queued. */
  failed(operation: OfflineOperation): void;
  conflicts(operation: OfflineOperation, serverRow: Row): void;
}

export interface ReplayResult {
  flushed: number;
  failed: number;
  /** Why it ended early, leaving the rest queued. */
  stoppedBy?: 'connection' | 'server';
}

type Outcome =
  | { is: 'stored'; rows: unknown }
  | { is: 'refused'; error?: unknown }
  | { is: 'postponed' }
  | { is: 'conflict'; serverRow: Row }
  | { is: 'undelivered'; by: 'connection' | 'server' };

type Request = PromiseLike<Answer> & { [method: string]: (...args: unknown[]) => Request };

export const clientFor = (access: Access) =>
  new PostgrestClient(`${access.address}/rest/v1`, {
    headers: {
      apikey: access.publicKey,
      Authorization: `Bearer ${access.token}`,
      [PAGE_HEADER]: pageId,
    },
    fetch: (input, init) => fetchAnswer(input, init, TIMEOUT_MS),
    retry: false,
  });

/** Sends the user's queued writes in their order. Each leaves the queue once it is stored or refused. */
export async function replayQueue(access: Access, host: ReplayHost): Promise<ReplayResult> {
  const client = clientFor(access);
  const waitedFor = new Set<string>();
  const postponed = new Set<string>();
  const result: ReplayResult = { flushed: 0, failed: 0 };
  const change = async (change: QueueChange) =>
    host.queueChanged(await changeQueue(access.userId, change));

  for (;;) {
    await host.settled();
    const queue = await readQueue(access.userId);
    const operation = nextToSend(queue, postponed, host);
    if (!operation) return postponed.size > 0 ? { ...result, stoppedBy: 'server' } : result;
    if (operation.underway && !waitedFor.has(operation.id)) {
      // The page that made this write is still sending it, and removes it from the queue if an answer comes.
      (await holdWrite(operation.id))();
      waitedFor.add(operation.id);
      continue;
    }

    // Queued updates of the same rows need the rows as this write leaves them: see `withWritten`.
    const needsRows = queue.some(
      (other) =>
        other.method === 'update' && (other === operation || touchSameRow(other, operation)),
    );
    const outcome = await deliver(client, needsRows ? { ...operation, select: '*' } : operation);
    if (outcome.is === 'undelivered') return { ...result, stoppedBy: outcome.by };
    if (outcome.is === 'postponed') host.failed(operation);
    // A write that has overtaken a postponed one may be refused only for that reason. For example, the
    // postponed one deletes a row whose unique key this one uses again.
    if (outcome.is === 'postponed' || (outcome.is === 'refused' && postponed.size > 0)) {
      postponed.add(operation.id);
      continue;
    }
    if (outcome.is === 'conflict') {
      const { serverRow } = outcome;
      if (isMergeable(serverRow, operation)) {
        await change((current) => mergedOnto(serverRow, operation, current));
        continue;
      }
      host.conflicts(operation, serverRow);
      await change((current) =>
        current.map((other) => (other.id === operation.id ? { ...other, held: true } : other)),
      );
      continue;
    }
    const written = outcome.is === 'stored' ? writtenBy(operation, outcome.rows) : new Map();
    host.stored(written);
    await change((current) =>
      withWritten(
        current.filter(({ id }) => id !== operation.id),
        written,
      ),
    );
    host.delivered(operation);
    if (outcome.is === 'stored') result.flushed++;
    else {
      result.failed++;
      await host.refused(operation, outcome.error);
    }
  }
}

/** The first write that may be sent. Postponed ones wait for the next replay, and so do writes tied to them. */
function nextToSend(queue: OfflineOperation[], postponed: Set<string>, host: ReplayHost) {
  const waiting: OfflineOperation[] = [];
  return queue.find((candidate, index) => {
    const isTied = (earlier: OfflineOperation) => needsOrder(candidate, earlier);
    if (postponed.has(candidate.id) || waiting.some(isTied)) {
      waiting.push(candidate);
      return false;
    }
    return (
      !host.isHeld(candidate) &&
      // An earlier write that names the same row and is still queued is held, so this one has to wait too.
      !queue
        .slice(0, index)
        .some((earlier) => mentionsRowsOf(earlier, candidate) || followsRowOf(candidate, earlier))
    );
  });
}

/** Few enough for the database's time limit, and for all their ids to fit into one address. */
export const ROWS_AT_ONCE = 100;

/** An insert of many rows takes several requests, and is stored whole or not at all in the end. */
async function deliver(client: PostgrestClient, operation: OfflineOperation): Promise<Outcome> {
  const rows = rowsOf(operation);
  if (operation.method !== 'insert' || rows.length <= ROWS_AT_ONCE) {
    return deliverAtOnce(client, operation);
  }
  const stored: unknown[] = [];
  for (let from = 0; from < rows.length; from += ROWS_AT_ONCE) {
    const payload = rows.slice(from, from + ROWS_AT_ONCE);
    const outcome = await deliverAtOnce(client, { ...operation, payload }, { isPart: true });
    if (outcome.is === 'refused') {
      return (await takeBack(client, operation, rows.slice(0, from))) ?? outcome;
    }
    if (outcome.is !== 'stored') return outcome;
    stored.push(outcome.rows);
  }
  return { is: 'stored', rows: stored.flat() };
}

async function takeBack(client: PostgrestClient, { table }: OfflineOperation, rows: Row[]) {
  for (let from = 0; from < rows.length; from += ROWS_AT_ONCE) {
    const ids = rows.slice(from, from + ROWS_AT_ONCE).map(({ id }) => id);
    const undelivered = whyUndelivered(await client.from(table).delete().in('id', ids));
    if (undelivered) return undelivered;
  }
  return undefined;
}

async function deliverAtOnce(
  client: PostgrestClient,
  operation: OfflineOperation,
  { isPart = false, triedVersion }: { isPart?: boolean; triedVersion?: unknown } = {},
): Promise<Outcome> {
  if (!namesRows(operation)) return { is: 'refused' };
  const check = await checkConflict(client, operation);
  if (check && 'is' in check) return check;
  const version = check?.version;
  // An update is sent for the version that was just checked. If that finds no row, the check is repeated: the
  // same version again means that the write's own filters leave the row out.
  const isGuarded = version !== undefined && version !== triedVersion;
  const answer = await buildReplayRequest(
    client,
    isGuarded ? onVersion(operation, version) : operation,
  );
  if (isGuarded && foundNoRow(answer)) {
    return deliverAtOnce(client, operation, { isPart, triedVersion: version });
  }
  if (!answer.error) return afterSuccess(client, operation, answer);
  const undelivered = whyUndelivered(answer);
  if (undelivered) return undelivered;
  return operation.method === 'insert' && isDuplicate(answer)
    ? findStored(client, operation, isPart)
    : { is: 'refused', error: answer.error };
}

/**
 * A deletion may name the values that its user saw, such as the average of a grade. If another device has
 * changed them, nothing is deleted, and the user is told that it was refused.
 */
async function afterSuccess(
  client: PostgrestClient,
  operation: OfflineOperation,
  { data }: Answer,
) {
  const stored: Outcome = { is: 'stored', rows: data };
  if (operation.method !== 'delete' || !Array.isArray(data) || data.length > 0) return stored;
  const found: Answer = await findRows(client, operation);
  return Array.isArray(found.data) && found.data.length > 0 ? ({ is: 'refused' } as const) : stored;
}

function whyUndelivered(answer: Answer): Outcome | undefined {
  if (hasNoAnswer(answer)) return { is: 'undelivered', by: 'connection' };
  if (isStatementFailure(answer)) return { is: 'postponed' };
  if (answer.error && !isRefusal(answer)) return { is: 'undelivered', by: 'server' };
  return undefined;
}

const onVersion = (operation: OfflineOperation, version: unknown): OfflineOperation => ({
  ...operation,
  filters: [
    ...operation.filters,
    { method: version === null ? 'is' : 'eq', args: ['updated_at', version] },
  ],
});

/**
 * An update conflicts only if it would replace a value from another device that its user hasn't seen. Without
 * a conflict, returns the version of the row that was compared.
 */
async function checkConflict(
  client: PostgrestClient,
  operation: OfflineOperation,
): Promise<Outcome | { version: unknown } | undefined> {
  const id = getTargetId(operation);
  const { method, seen } = operation;
  if (method !== 'update' || !id || !seen) return undefined;
  const answer: Answer = await client.from(operation.table).select('*').eq('id', id).maybeSingle();
  const undelivered = whyUndelivered(answer);
  if (undelivered) return undelivered;
  const serverRow = answer.data as Row | null;
  if (!serverRow) return undefined;
  const version = serverRow.updated_at;
  if (!isNewer(version, seen.updated_at)) return { version };
  // An earlier attempt arrived and only its answer was lost.
  if (holdsAlready(serverRow, operation.payload as Row)) {
    return { is: 'stored', rows: serverRow };
  }
  return replacesUnseen(serverRow, operation) ? { is: 'conflict', serverRow } : { version };
}

/** After an insert was refused as a duplicate: an earlier attempt has stored it if its own rows are there. */
async function findStored(
  client: PostgrestClient,
  operation: OfflineOperation,
  isPart: boolean,
): Promise<Outcome> {
  const ids = namedRowIds(operation);
  const answer: Answer = await findRows(client, operation);
  const undelivered = whyUndelivered(answer);
  if (undelivered) return undelivered;
  const rows = (answer.data ?? []) as Row[];
  // While the rest of a long list waited, another device may have deleted some of its rows.
  const isStored = isPart ? rows.length > 0 : ids.length > 0 && rows.length === ids.length;
  return isStored ? { is: 'stored', rows } : { is: 'refused' };
}

/** The rows that a write names by their ids. */
export const findRows = (client: PostgrestClient, write: WriteRecord): PromiseLike<Answer> =>
  client
    .from(write.table)
    .select(write.select ?? '*')
    .in('id', namedRowIds(write));

export function buildReplayRequest(client: PostgrestClient, operation: WriteRecord): Request {
  const { method, payload, filters, select } = operation;
  const table = client.from(operation.table) as unknown as Record<string, Request[string]>;
  let request = call(table, method, method === 'delete' ? [] : [payload]);
  for (const filter of filters) request = call(request, filter.method, filter.args);
  if (select) request = call(request, 'select', [select]);
  if (operation.single) request = call(request, 'single', []);
  if (operation.maybeSingle) request = call(request, 'maybeSingle', []);
  return request;
}

function call(target: Record<string, Request[string]>, method: string, args: unknown[]): Request {
  const member = target[method];
  if (!member) throw new Error(`The database client has no "${method}"`);
  return member.apply(target, args);
}
