// Shows queued writes in the cached lists, until the server returns the changed rows itself.

import type { Query, QueryClient } from '@tanstack/react-query';
import { settledData } from '../data/histories';
import { dependsOn, listsRowsOf, writeAppliers } from '../data/queryTables';
import { getTargetId, type RecordedCall, type Row, rowsOf, type WriteRecord } from './operation';
import { isNewer, seenBy } from './seen';

/** A row keeps the version that the server gave it: the next edit is checked against that one. */
function changesOf(update: WriteRecord): Row {
  const { updated_at: _byDeviceClock, ...changes } = rowsOf(update)[0] ?? {};
  return changes;
}

/** Adds to an update what the cached lists know of its row, and what its user saw of it. */
export function withKnownRow(cache: QueryClient | undefined, write: WriteRecord): WriteRecord {
  const id = getTargetId(write);
  if (!cache || write.method !== 'update' || !id) return write;
  const queries = cache
    .getQueryCache()
    .findAll({ predicate: (query) => dependsOn(query, write.table) })
    .sort((one, other) => other.state.dataUpdatedAt - one.state.dataUpdatedAt);
  const plain = queries.filter(
    (query) => listsRowsOf(query, write.table) || query.meta?.filters === write.table,
  );
  // Without the optimistic changes of mutations under way, which the server hasn't confirmed.
  const seen =
    write.seen?.updated_at === undefined ? newestRow(id, queries.map(settledData)) : write.seen;
  return {
    ...write,
    knownRow: newestRow(
      id,
      plain.map(({ state }) => state.data),
    ),
    seen: seen && seenBy(write.payload, seen),
  };
}

/** A list that isn't on the screen may hold an older version of the row. */
const newestRow = (id: unknown, lists: unknown[]) =>
  lists
    .filter(Array.isArray)
    .flatMap((list): Row[] => list.find((row) => row?.id === id) ?? [])
    .reduce<Row | undefined>(
      (newest, row) => (newest && !isNewer(row.updated_at, newest.updated_at) ? newest : row),
      undefined,
    );

/** The rows that the server will return, as far as the device can know them. */
export function buildOptimisticData(operation: WriteRecord): Row[] | null {
  const now = new Date().toISOString();
  if (operation.method === 'delete') return null;
  if (operation.method === 'update') {
    return [{ id: getTargetId(operation), ...changesOf(operation) }];
  }
  return rowsOf(operation).map((row) => ({ ...row, created_at: row.created_at ?? now }));
}

/** Shows queued writes in the cached queries of their tables. */
export function applyOptimistic(cache: QueryClient | undefined, ...operations: WriteRecord[]) {
  if (!cache) return;
  for (const query of cache.getQueryCache().getAll()) patch(cache, query, operations);
}

/** Applies the queued writes again to queries that are refetched or restored. */
export function keepPendingShown(cache: QueryClient, pending: () => readonly WriteRecord[]) {
  return cache.getQueryCache().subscribe((event) => {
    const mayLackWrites =
      event.type === 'added' ||
      // A query's own `applyWrite` is only known once its module has loaded.
      (event.type === 'observerAdded' && writeAppliers.has(event.query.queryKey[0])) ||
      (event.type === 'updated' &&
        (event.action.type === 'setState' ||
          (event.action.type === 'success' && !event.action.manual)));
    if (mayLackWrites) patch(cache, event.query, pending());
  });
}

export function invalidateTableQueries(cache: QueryClient | undefined, table: string) {
  void cache?.invalidateQueries({ predicate: (query) => dependsOn(query, table) });
}

/** Changes the data but not its age: a stale query stays stale. */
function patch(cache: QueryClient, query: Query, operations: readonly WriteRecord[]) {
  const { data, dataUpdatedAt, isInvalidated } = query.state;
  const isUnread = data === undefined;
  if (isUnread && !query.meta?.showsQueuedAlone) return;
  const patched = operations.reduce<unknown>(
    (now, write) => applyToQuery(query, now, write),
    isUnread ? [] : data,
  );
  if (isUnread ? (patched as Row[]).length === 0 : patched === data) return;
  cache.setQueryData(query.queryKey, patched, { updatedAt: dataUpdatedAt });
  if (isInvalidated) query.invalidate();
}

function applyToQuery(query: Query, data: unknown, write: WriteRecord): unknown {
  if (!dependsOn(query, write.table)) return data;
  const [name, ...args] = query.queryKey;
  const applyWrite = writeAppliers.get(name);
  try {
    if (applyWrite) return applyWrite(data, write, args);
    const isPlain = listsRowsOf(query, write.table) && !query.meta?.appliesWrites;
    return isPlain && Array.isArray(data) ? applyToRows(data, write) : data;
  } catch (error) {
    // The write is queued: reporting a failure would make the user enter it again.
    console.error(`A queued write could not be shown in ${name}:`, error);
    return data;
  }
}

/** A list of the write's table with the write applied. Applying it twice changes nothing more. */
export function applyToRows<Item extends object>(items: Item[], write: WriteRecord): Item[] {
  const list = items as Row[];
  if (write.method === 'insert') {
    const missing = (buildOptimisticData(write) ?? []).filter(
      (row) => !list.some((entry) => entry.id === row.id),
    );
    return missing.length > 0 ? ([...missing, ...list] as Item[]) : items;
  }
  const id = getTargetId(write);
  // Occurrences of a repeated event carry the id of the row they came from.
  const isTarget = (entry: Row) =>
    id
      ? entry.id === id || entry.original_id === id
      : write.filters.every((filter) => passes(entry, filter));
  if (!list.some(isTarget)) return items;
  const changed =
    write.method === 'delete'
      ? list.filter((entry) => !isTarget(entry))
      : list.map((entry) => (isTarget(entry) ? { ...entry, ...changesOf(write) } : entry));
  return changed as Item[];
}

/** Like `applyToRows` for a filtered list, which an update may move a row into or out of. */
export function applyToMatching<Item extends object>(
  items: Item[],
  write: WriteRecord,
  matches: (item: Item) => boolean,
): Item[] {
  const { knownRow } = write;
  const isMissing = knownRow && !(items as Row[]).some(({ id }) => id === knownRow.id);
  return applyToRows(isMissing ? [knownRow as Item, ...items] : items, write).filter(matches);
}

/** Knows `eq`, `is` and `in`. A write with any other filter shows only once it has been sent. */
function passes(row: Row, { method, args: [column, value] }: RecordedCall): boolean {
  // Lists often leave the owner's column out.
  if (column === 'user_id' && !('user_id' in row)) return true;
  if (method === 'in') return (value as unknown[]).includes(row[column as string]);
  return (method === 'eq' || method === 'is') && row[column as string] === value;
}
