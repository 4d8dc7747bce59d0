import type { Query, QueryClient } from '@tanstack/react-query';
import { getTargetId, type Row, rowsOf, type WriteRecord } from './operation';
import { TABLE_QUERY_KEYS } from './tables';

/** The rows that the server will answer with, as far as the device can know them. */
export function buildOptimisticData(operation: WriteRecord): Row[] | null {
  const now = new Date().toISOString();
  if (operation.method === 'delete') return null;
  if (operation.method === 'update') {
    return [{ id: getTargetId(operation), ...rowsOf(operation)[0], updated_at: now }];
  }
  return rowsOf(operation).map((row) => ({ ...row, created_at: row.created_at ?? now }));
}

/** Shows a queued write in the cached lists of its table. */
export function applyOptimistic(cache: QueryClient | undefined, operation: WriteRecord) {
  const name = TABLE_QUERY_KEYS[operation.table];
  if (!cache || !name) return;
  for (const query of cache.getQueryCache().findAll({ queryKey: [name] })) {
    patch(cache, query, [operation]);
  }
}

/** Lists that are read again or restored show the writes that are still on their way, too. */
export function keepPendingShown(cache: QueryClient, pending: () => readonly WriteRecord[]) {
  return cache.getQueryCache().subscribe((event) => {
    const hasNewData =
      event.type === 'added' ||
      (event.type === 'updated' &&
        (event.action.type === 'setState' ||
          (event.action.type === 'success' && !event.action.manual)));
    if (!hasNewData || pending().length === 0) return;
    const name = event.query.queryKey[0];
    const concerned = pending().filter(({ table }) => TABLE_QUERY_KEYS[table] === name);
    if (concerned.length > 0) patch(cache, event.query, concerned);
  });
}

export function invalidateTableQueries(cache: QueryClient | undefined, table: string) {
  const name = TABLE_QUERY_KEYS[table];
  if (name) void cache?.invalidateQueries({ queryKey: [name] });
}

/** Changes the rows, not their age: a list that was due to be read again stays so. */
function patch(cache: QueryClient, query: Query, operations: readonly WriteRecord[]) {
  const { data, dataUpdatedAt, isInvalidated } = query.state;
  if (!Array.isArray(data)) return;
  const list = operations.reduce(layOver, data as Row[]);
  if (list === data) return;
  cache.setQueryData(query.queryKey, list, { updatedAt: dataUpdatedAt });
  if (isInvalidated) query.invalidate();
}

function layOver(list: Row[], operation: WriteRecord): Row[] {
  if (operation.method === 'insert') {
    const missing = (buildOptimisticData(operation) ?? []).filter(
      (row) => !list.some((entry) => entry.id === row.id),
    );
    return missing.length > 0 ? [...missing, ...list] : list;
  }
  const id = getTargetId(operation);
  // Occurrences of a repeated event carry the id of the row they came from.
  const isTarget = (entry: Row) => entry.id === id || entry.original_id === id;
  if (!id || !list.some(isTarget)) return list;
  return operation.method === 'delete'
    ? list.filter((entry) => !isTarget(entry))
    : list.map((entry) => (isTarget(entry) ? { ...entry, ...rowsOf(operation)[0] } : entry));
}
