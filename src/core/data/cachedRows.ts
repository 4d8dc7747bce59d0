import { inEveryTab } from './otherTabs';
import { queryClient } from './queryClient';
import { dependsOn, listsRowsOf } from './queryTables';
import type { TableName } from './request';

interface Row {
  id: string;
}

/**
 * Puts saved rows into the plain cached lists of a table, in every tab, instead of refetching
 * thousands of rows for one change. New rows come first. Other queries that read the table are
 * marked as stale.
 */
export const upsertCachedRows = inEveryTab('upsertRows', (table: TableName, rows: readonly Row[]) =>
  changeLists(table, (list) => withRows(list, rows)),
);

/**
 * Puts `rows`, which the server has returned for these `ids`, into the cached lists of this tab. A row whose id is
 * missing among them was deleted, and leaves the lists.
 */
export const replaceCachedRows = (table: TableName, ids: readonly string[], rows: readonly Row[]) =>
  changeLists(table, (list) => {
    const gone = new Set(ids);
    for (const { id } of rows) gone.delete(id);
    return withRows(
      list.filter(({ id }) => !gone.has(id)),
      rows,
    );
  });

/**
 * Like `upsertCachedRows` for the result of an update. That may lack columns, so it changes lists that have the row
 * and is never added to others.
 */
export const updateCachedRow = inEveryTab('updateRow', (table: TableName, changes: Row) =>
  changeLists(table, (list) =>
    list.map((row) => (row.id === changes.id ? { ...row, ...changes } : row)),
  ),
);

export const removeCachedRow = inEveryTab('removeRow', (table: TableName, id: string) =>
  changeLists(table, (list) => list.filter((row) => row.id !== id)),
);

function withRows(list: Row[], rows: readonly Row[]) {
  const changes = new Map(rows.map((row) => [row.id, row]));
  const kept = list.map((row) => {
    const change = changes.get(row.id);
    changes.delete(row.id);
    return change ? { ...row, ...change } : row;
  });
  return [...changes.values(), ...kept];
}

function changeLists(table: TableName, change: (list: Row[]) => Row[]) {
  const queries = queryClient
    .getQueryCache()
    .findAll({ predicate: (one) => dependsOn(one, table) });
  for (const query of queries) {
    const { queryKey } = query;
    const { data, dataUpdatedAt: updatedAt, isInvalidated, fetchStatus } = query.state;
    const isList = listsRowsOf(query, table) && Array.isArray(data);
    if (isList) queryClient.setQueryData(queryKey, change(data), { updatedAt });
    // A response that is under way may be older than the change.
    if (!isList || isInvalidated || fetchStatus !== 'idle') {
      void queryClient.invalidateQueries({ queryKey, exact: true });
    }
  }
}
