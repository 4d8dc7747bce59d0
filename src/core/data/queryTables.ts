import type { Query } from '@tanstack/react-query';
import type { WriteRecord } from '../offline/operation';

declare module '@tanstack/react-query' {
  interface Register {
    /** Persisted with the query, so it also holds for queries of modules that aren't loaded yet. */
    queryMeta: {
      /** The table whose plain rows the query lists; null if it applies queued writes itself. */
      rowsOf?: string | null;
      /** Whether a list of plain rows waits for its module to apply queued writes. */
      appliesWrites?: boolean;
      /** The table of a filtered list, which shows only the rows that match. */
      filters?: string;
      /** The columns that the list is read with, if not `*`. */
      columns?: string;
      /** Every table whose changes make the query stale. */
      tables?: string[];
      showsQueuedAlone?: boolean;
      persist?: boolean;
    };
  }
}

type ApplyWrite = (data: unknown, write: WriteRecord, args: unknown[]) => unknown;

/** How queries show queued writes, by query name. Functions can't be persisted, so they aren't part of `meta`. */
export const writeAppliers = new Map<unknown, ApplyWrite>();

export const listsRowsOf = ({ meta, queryKey }: Query, table: string) =>
  (meta?.rowsOf === undefined ? queryKey[0] : meta.rowsOf) === table;

/** Whether the query has this name or reads the table of this name. */
export const dependsOn = ({ meta, queryKey }: Query, name: string) =>
  queryKey[0] === name || (meta?.tables?.includes(name) ?? false);
