/*
 * Gives the academic tables their shared row operations. For the listed tables, each write goes to
 * the database layer first and then into the cached list, so a rejected write leaves the cache
 * untouched. The other data modules build their mutations on these objects and use the two
 * connection checks at the end.
 */
import { queryClient, type TableName } from '@/core/data';
import { removeCachedRow, updateCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import type { Row } from '@/core/data/database.types';
import { type NewRow, ownRows, type RowEdit } from '@/core/data/ownRows';
import { useOfflineStore } from '@/core/offline';

/**
 * `as const` keeps the literal names, from which `listedRows` takes the tables it accepts.
 */
export const LISTED_TABLES = [
  'academic_semesters',
  'academic_subjects',
  'academic_projects',
  'academic_grades',
  'academic_resources',
] as const satisfies TableName[];

/** A table's writes, which show in its cached list at once instead of after a refetch. */
function listedRows<Table extends (typeof LISTED_TABLES)[number]>(table: Table) {
  const rows = ownRows(table, { owner: 'user_id' as never });
  type Stored = Row<Table> & { id: string };

  return {
    list: rows.list,
    // A snapshot that doesn't follow later changes. It is also empty when the list hasn't been
    // loaded, so an empty result doesn't prove that there are no rows.
    cached: () => queryClient.getQueryData<Row<Table>[]>([table]) ?? [],

    async add(userId: string, row: NewRow<Table>) {
      // The cache gets the row that `insertOnce` resolves with, not the one that was passed in.
      const stored = (await rows.insertOnce(userId, row)) as Stored;
      upsertCachedRows(table, [stored]);
      return stored;
    },

    async addMany(userId: string, newRows: readonly NewRow<Table>[]) {
      upsertCachedRows(table, (await rows.insertMany(userId, newRows)) as Stored[]);
    },

    async update(userId: string, edit: RowEdit<Table>) {
      const changed = await rows.update(userId, edit);
      // Takes over what the write returned, so the list shows the result without a refetch.
      updateCachedRow(table, changed);
      return changed;
    },

    async remove(userId: string, id: string) {
      await rows.remove(userId, id);
      removeCachedRow(table, id);
    },
  };
}

export const semesterRows = listedRows('academic_semesters');
export const subjectRows = listedRows('academic_subjects');
export const projectRows = listedRows('academic_projects');
export const gradeRows = listedRows('academic_grades');
export const resourceRows = listedRows('academic_resources');
export const sessionRows = ownRows('academic_class_sessions');

/**
 * Reads the state at the time of the call; a component that has to follow it must subscribe to the
 * store itself.
 */
export const isOnline = () => useOfflineStore.getState().online;

/** For the steps that the offline queue can't take: files, grade items and the conversion. */
export function needConnection() {
  // Has the type and text of the error that Chromium's `fetch` throws without a network, so
  // callers meet it as a lost connection.
  if (!isOnline()) throw new TypeError('Failed to fetch');
}
