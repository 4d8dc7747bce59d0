/*
 * Reads and writes table rows for whoever is signed in. The four request methods get the id from
 * `getUserId` first and end early without one; otherwise they hand it to the functions that
 * `ownRows` builds for the table. The requests pass through `logged`, which reports a failure and
 * throws it again, so a caller has to deal with both an empty answer and a rejection.
 */
import { getCurrentUserId, NOBODY } from '../auth/session';
import type { Row, Update } from './database.types';
import { type NewRow, ownRows } from './ownRows';
import { allRows, RequestError, type TableName } from './request';

export const TABLES = {
  ACADEMIC_SEMESTERS: 'academic_semesters',
  ACADEMIC_SUBJECTS: 'academic_subjects',
  ACADEMIC_PROJECTS: 'academic_projects',
  ACADEMIC_PROJECT_SUBTASKS: 'academic_project_subtasks',
  ACADEMIC_GRADES: 'academic_grades',
  ACADEMIC_GRADE_ITEMS: 'academic_grade_items',
  ACADEMIC_RESOURCES: 'academic_resources',
  CALENDARS: 'calendars',
  CALENDAR_EVENTS: 'calendar_events',
  CALENDAR_TRACKING_LOGS: 'calendar_tracking_logs',
  USER_PREFERENCES: 'app_user_preferences',
  USER_PROFILES: 'user_profiles',
} as const;

// biome-ignore lint/suspicious/noExplicitAny: the methods below name the row types instead
type Untyped = any;
/**
 * The cast lets one column name pass for the types of different tables. The result is untyped, so
 * the compiler doesn't check the calls made on it below.
 */
const rowsOf = (table: TableName): Untyped => ownRows(table, { owner: 'user_id' as never });

const NO_ROW = 'PGRST116';

interface ListOptions {
  /** Null for no order. */
  orderColumn?: string | null;
  ascending?: boolean;
  /**
   * The result is typed as whole rows, whatever columns are named here.
   */
  select?: string;
  /** Adds filters to the query. */
  queryBuilder?: (query: Untyped) => Untyped;
}

async function logged<Result>(step: string, request: Promise<Result>): Promise<Result> {
  try {
    // Without `await` a rejection would leave the function without passing through the catch
    // below.
    return await request;
  } catch (error) {
    console.error(`${step}:`, error);
    throw error;
  }
}

/** `ownRows` for the signed-in user, with logging. Without a user it returns null or false. */
export const dbService = {
  async getUserId(): Promise<string | null> {
    const userId = getCurrentUserId();
    // Null in place of `NOBODY` lets the other methods test for a user with `!userId`.
    if (userId !== NOBODY) return userId;
    console.warn('No active session found in dbService');
    return null;
  },

  async fetchByUserId<Table extends TableName>(
    table: Table,
    { orderColumn = 'created_at', ascending = true, select = '*', queryBuilder }: ListOptions = {},
  ): Promise<Row<Table>[] | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    const own = rowsOf(table).select(userId, select);
    const query = queryBuilder?.(own) ?? own;
    // The default column replaces only undefined, so null gets here and leaves the query
    // unordered. The return value is dropped: this relies on `order` changing the query in place.
    if (orderColumn) query.order(orderColumn, { ascending });
    return logged(`Error fetching from ${table}`, allRows(query));
  },

  async insertRecord<Table extends TableName>(
    table: Table,
    rows: NewRow<Table> | NewRow<Table>[],
  ): Promise<Row<Table>[] | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    // A single row becomes a list of one, while a list stays as it is.
    return logged(`Error inserting into ${table}`, rowsOf(table).insertMany(userId, [rows].flat()));
  },

  async updateRecord<Table extends TableName>(
    table: Table,
    id: string,
    changes: Update<Table>,
  ): Promise<Row<Table> | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    // The `id` argument comes last in the spread, so an `id` among the changes can't point the
    // update at another row.
    const request = rowsOf(table)
      .update(userId, { ...changes, id })
      .catch((error: unknown) => {
        // Caught before `logged` sees the promise, so an update that finds no row gives null and
        // logs nothing.
        if (error instanceof RequestError && error.code === NO_ROW) return null;
        throw error;
      });
    return logged(`Error updating in ${table}`, request);
  },

  async deleteRecord(table: TableName, id: string): Promise<boolean> {
    const userId = await this.getUserId();
    if (!userId) return false;
    await logged(`Error deleting from ${table}`, rowsOf(table).remove(userId, id));
    // Says only that the request didn't fail, as the result of `remove` isn't looked at.
    return true;
  },
};
