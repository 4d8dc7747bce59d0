// What the console only reads: the audit log, the state of the services, the owner's figures.

import { allRows, must, RequestError } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { DAY_MS } from '@/core/dates';
import { countDownloads, satisfactionOf } from '../rules/metrics';
import { adminFetch, consoleQuery, useConsoleQuery } from './requests';

const AUDIT_ROWS = 100;

/**
 * `users` is optional because the fallback read in `auditQuery` selects the log's own columns
 * without the join.
 */
export interface AuditLog extends Row<'app_audit_logs'> {
  users?: { full_name: string | null; email: string | null } | null;
}

const auditQuery = consoleQuery<AuditLog[]>('audit', async () => {
  // Generic over the literal string, so that the client can infer the row type from the columns
  // asked for.
  const newest = <Columns extends string>(columns: Columns) =>
    db
      .from('app_audit_logs')
      .select(columns)
      .order('created_at', { ascending: false })
      .limit(AUDIT_ROWS);
  // The error of this read is dropped on purpose of the next line: a failed join leaves `data`
  // null, and the plain rows are read instead. An empty log is `[]`, not null, so it causes no
  // second read.
  const { data } = await newest('*, users:app_users(full_name, email)');
  return data ?? must(newest('*'));
});

export const useAuditLogs = () => useConsoleQuery({ ...auditQuery, retry: false });

export interface ServiceStatus {
  db: boolean;
  firebaseConfigured: boolean;
  webhookSecretConfigured: boolean;
  resendWebhookConfigured: boolean;
  migrationCount: number;
  cacheMode: string;
  uptimeMs: number;
}

const statusQuery = consoleQuery<Partial<ServiceStatus>>('status', async () => {
  const { ok, status, data } = await adminFetch<ServiceStatus>('/api/admin/status');
  // `adminFetch` also clears `ok` for an HTML page, so the message can read "HTTP 200".
  if (!ok || !data) throw new Error(`HTTP ${status}`);
  return data;
});

export const useServiceStatus = () => useConsoleQuery({ ...statusQuery, retry: false });

/**
 * A `head` request brings no rows, only the exact count beside them, so the error is checked here.
 * `since` is inclusive.
 */
async function countRows(table: 'app_users' | 'app_audit_logs', since?: Date) {
  const all = db.from(table).select('id', { count: 'exact', head: true });
  const { count, error, status } = await (since ? all.gte('created_at', since.toISOString()) : all);
  if (error) throw new RequestError(error, status);
  return count ?? 0;
}

const metricsQuery = consoleQuery('owner_metrics', async () => {
  const failures: unknown[] = [];
  /** Undefined when the read fails: the other figures show all the same. */
  const orMissing = <Data>(read: Promise<Data>) =>
    read.catch((error) => {
      console.error('Error loading owner metrics:', error);
      failures.push(error);
      return undefined;
    });
  // The reads run side by side, and their order must match the destructuring below.
  const reads = await Promise.all([
    orMissing(countRows('app_users')),
    orMissing(countRows('app_audit_logs', new Date(Date.now() - DAY_MS))),
    orMissing(allRows(db.from('support_chats').select('id, rating').not('rating', 'is', null))),
    orMissing(
      allRows(db.from('app_audit_logs').select('id, details').eq('action', 'download_click')),
    ),
    // Row-level security would let an owner count only the own rows of these tables.
    orMissing(must(db.rpc('count_service_rows'))),
  ]);
  // Only when all five have failed does the query itself fail, with the error that came first;
  // otherwise the missing figures stay undefined.
  if (failures.length === reads.length) throw failures[0];
  const [userCount, dauCount, rated, clicks, counts] = reads;
  // Undefined when the counts could not be read, whereas a table absent from the answer adds 0:
  // with 12 habit logs and no entry for meals, `selfCareLogs` is 12.
  const rowsOf = (...tables: string[]) =>
    counts &&
    tables.reduce((sum, table) => sum + ((counts as Record<string, number>)[table] ?? 0), 0);
  return {
    userCount,
    dauCount,
    satisfaction: rated && satisfactionOf(rated.map(({ rating }) => Number(rating))),
    downloads: clicks && countDownloads(clicks.map(({ details }) => details)),
    financeTransactions: rowsOf('finance_transactions'),
    academicSubjects: rowsOf('academic_class_sessions'),
    projectsCount: rowsOf('dev_projects'),
    tasksCount: rowsOf('dev_project_tasks'),
    recipesCount: rowsOf('recipes'),
    fitnessRoutines: rowsOf('fitness_weekly_routines'),
    selfCareLogs: rowsOf('selfcare_habit_logs', 'selfcare_meals'),
  };
});

export const useOwnerMetrics = () => useConsoleQuery(metricsQuery);
/**
 * Follows the object that `metricsQuery` returns, so a figure added there appears here too.
 */
export type OwnerMetrics = NonNullable<ReturnType<typeof useOwnerMetrics>['data']>;
