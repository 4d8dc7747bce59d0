import { queryClient } from '.';

interface Row {
  id: string;
}

/**
 * Shows stored rows in the cached lists of a name: reading thousands again for each change would keep
 * the user waiting. New rows come first; a list with an order of its own sorts them in `select`.
 */
export const upsertCachedRows = (name: string, rows: readonly Row[]) =>
  changeLists(name, (list) => {
    const changes = new Map(rows.map((row) => [row.id, row]));
    const kept = list.map((row) => {
      const change = changes.get(row.id);
      changes.delete(row.id);
      return change ? { ...row, ...change } : row;
    });
    return [...changes.values(), ...kept];
  });

export const removeCachedRow = (name: string, id: string) =>
  changeLists(name, (list) => list.filter((row) => row.id !== id));

function changeLists(name: string, change: (list: Row[]) => Row[]) {
  for (const { queryKey, state } of queryClient.getQueryCache().findAll({ queryKey: [name] })) {
    const { data, dataUpdatedAt: updatedAt, isInvalidated, fetchStatus } = state;
    if (Array.isArray(data)) queryClient.setQueryData(queryKey, change(data), { updatedAt });
    // An answer that is on its way may be older than the change.
    if (isInvalidated || fetchStatus !== 'idle') void queryClient.invalidateQueries({ queryKey });
  }
}
