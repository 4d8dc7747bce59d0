import { type QueryKey, queryOptions, type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '../auth/session';
import type { WriteRecord } from '../offline/operation';
import { applyToMatching } from '../offline/optimistic';
import { removeCopies } from './cacheStore';
import { inEveryTab } from './otherTabs';
import { queryClient } from './queryClient';
import { dependsOn, writeAppliers } from './queryTables';
import type { TableName } from './request';

interface QuerySettings<Data, Args extends unknown[]> {
  /** The table whose rows the query lists, if the query isn't named after it. */
  table?: TableName;
  /**
   * The columns that the fetcher selects, if not `*`. When another device has changed a row of a long list, only
   * that row is read again, with these columns.
   */
  columns?: string;
  /** Other tables that the query reads. A change in any of them makes the query stale. */
  dependsOn?: TableName[];
  /** The fetcher's filter as a function, so that a queued row shows only in the lists to which it belongs. */
  matches?: (row: Data extends readonly (infer Row)[] ? Row : never, ...args: Args) => boolean;
  /**
   * For data that isn't a plain list of rows: returns it with a queued write to one of the query's tables applied.
   * The data may show that write already, which `applyToRows` allows for.
   */
  applyWrite?: (data: Data, write: WriteRecord, ...args: Args) => Data;
  /** With `applyWrite`: the data is a plain list all the same, and takes saved rows like any other. */
  listsRows?: boolean;
  /**
   * Shows queued rows even if the list itself couldn't be read: its `dataUpdatedAt` is 0 then. Not for lists that
   * pages add up.
   */
  showsQueuedAlone?: boolean;
  /** False keeps the data off the device, as other people's data must be. */
  persist?: boolean;
}

/**
 * Declares a query once, beside its fetcher. Calling the result with the fetcher's arguments gives the
 * options for `useUserQuery`, `useQuery` or `queryClient`, with the key `[name, ...args]`.
 */
export function defineQuery<Data, Args extends unknown[] = []>(
  name: string,
  fetcher: (userId: string, ...args: Args) => Promise<Data>,
  settings: NoInfer<QuerySettings<Data, Args>> = {},
) {
  const { table = name, matches, columns, applyWrite, showsQueuedAlone, persist = true } = settings;
  const appliesWrites = Boolean(applyWrite || matches);
  if (appliesWrites) {
    writeAppliers.set(name, (data, write, args) => {
      if (applyWrite) return applyWrite(data as Data, write, ...(args as Args));
      if (write.table !== table || !Array.isArray(data)) return data;
      return applyToMatching(data, write, (row) => Boolean(matches?.(row, ...(args as Args))));
    });
  }
  const meta = {
    rowsOf: appliesWrites && !settings.listsRows ? null : table,
    ...(settings.listsRows && { appliesWrites }),
    ...(matches && { filters: table }),
    ...(columns && { columns }),
    ...(showsQueuedAlone && { showsQueuedAlone }),
    tables: [table, ...(settings.dependsOn ?? [])],
    persist,
  };
  const withArgs = (...args: Args) =>
    queryOptions<Data>({
      queryKey: [name, ...args],
      queryFn: () => fetcher(getCurrentUserId(), ...args),
      meta,
    });
  return Object.assign(withArgs, { queryKey: [name] as [string] });
}

type HookOptions<Data, Shown> = Pick<
  UseQueryOptions<Data, Error, Shown>,
  'enabled' | 'staleTime' | 'refetchInterval' | 'placeholderData' | 'select'
>;

/**
 * Runs a declared query while a user is signed in. Queued rows are put at the top of a list, so sort in
 * `select`, with a stable function: it then runs only when the data changes.
 */
export function useUserQuery<Data, Shown = Data>(
  query: Pick<UseQueryOptions<Data>, 'queryKey' | 'queryFn' | 'meta'>,
  options: HookOptions<Data, Shown> = {},
) {
  return useQuery<Data, Error, Shown>({
    ...query,
    ...options,
    enabled: getCurrentUserId() === NOBODY ? false : options.enabled,
  });
}

/** A table, for every query that reads it; or a query, by its declaration or its name. */
export type RefreshTarget = TableName | (string & {}) | { queryKey: QueryKey };

const invalidate = inEveryTab('invalidate', (target: string | QueryKey) => {
  void queryClient.invalidateQueries(
    typeof target === 'string'
      ? { predicate: (query) => dependsOn(query, target) }
      : { queryKey: target },
  );
});

/**
 * Drops the data of all queries whose keys begin with `queryKey`, in every tab and on the device. Queries on the
 * screen load again.
 */
export const forget = inEveryTab('forget', (queryKey: QueryKey) => {
  void queryClient.resetQueries({ queryKey });
  void removeCopies(queryKey);
});

/** Marks queries as stale, in every tab. Queries on the screen refetch in the background. */
export function refresh(targets: readonly RefreshTarget[]) {
  for (const target of targets) invalidate(typeof target === 'string' ? target : target.queryKey);
}
