import { getCurrentUserId, NOBODY } from '../auth/session';
import { allRows, must } from '.';
import { db } from './database';
import type { Database } from './database.types';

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

type Tables = Database['public']['Tables'];
type TableName = keyof Tables & string;
type RowOf<Table extends TableName> = Tables[Table]['Row'];
type NewRow<Table extends TableName> = Omit<Tables[Table]['Insert'], 'user_id'>;
type Changes<Table extends TableName> = Tables[Table]['Update'];

/** The table's name is only known at run time, so the client's own row types can't follow it. */
// biome-ignore lint/suspicious/noExplicitAny: the methods below name the row types instead
const open = (table: string): any => db.from(table as never);

interface ListOptions {
  /** Null for no order. */
  orderColumn?: string | null;
  ascending?: boolean;
  select?: string;
  /** Adds filters to the query. */
  queryBuilder?: (query: ReturnType<typeof open>) => ReturnType<typeof open>;
}

async function logged<Result>(step: string, request: Promise<Result>): Promise<Result> {
  try {
    return await request;
  } catch (error) {
    console.error(`${step}:`, error);
    throw error;
  }
}

/** Rows of the signed-in user only; without one every answer is empty. */
export const dbService = {
  async getUserId(): Promise<string | null> {
    const userId = getCurrentUserId();
    if (userId !== NOBODY) return userId;
    console.warn('No active session found in dbService');
    return null;
  },

  async fetchByUserId<Table extends TableName>(
    table: Table,
    { orderColumn = 'created_at', ascending = true, select = '*', queryBuilder }: ListOptions = {},
  ): Promise<RowOf<Table>[] | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    const own = open(table).select(select).eq('user_id', userId);
    const query = queryBuilder?.(own) ?? own;
    if (orderColumn) query.order(orderColumn, { ascending });
    return logged(`Error fetching from ${table}`, allRows(query));
  },

  async insertRecord<Table extends TableName>(
    table: Table,
    rows: NewRow<Table> | NewRow<Table>[],
  ): Promise<RowOf<Table>[] | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    const list: NewRow<Table>[] = Array.isArray(rows) ? rows : [rows];
    const owned = list.map((row) => ({ ...row, user_id: userId }));
    return logged(`Error inserting into ${table}`, must(open(table).insert(owned).select()));
  },

  async updateRecord<Table extends TableName>(
    table: Table,
    id: string,
    changes: Changes<Table>,
  ): Promise<RowOf<Table> | null> {
    const userId = await this.getUserId();
    if (!userId) return null;
    const request = open(table).update(changes).eq('id', id).eq('user_id', userId).select();
    const rows: RowOf<Table>[] = await logged(`Error updating in ${table}`, must(request));
    return rows[0] ?? null;
  },

  async deleteRecord(table: TableName, id: string): Promise<boolean> {
    const userId = await this.getUserId();
    if (!userId) return false;
    const request = open(table).delete().eq('id', id).eq('user_id', userId);
    await logged(`Error deleting from ${table}`, must(request));
    return true;
  },
};
