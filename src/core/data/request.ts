import { TOO_LARGE } from '../offline/failures';
import type { Database, Row } from './database.types';

export type TableName = keyof Database['public']['Tables'];

interface ResponseError {
  message: string;
  code?: string;
  details?: string | null;
  hint?: string | null;
}

/** A failed request, with the database's message and error code. */
export class RequestError extends Error {
  readonly code: string;
  readonly status: number | undefined;

  constructor(error: ResponseError, status?: number) {
    super(error.message, { cause: error });
    this.name = 'RequestError';
    this.code = error.code ?? '';
    this.status = status;
  }
}

/** The database refused a row because another row has the same unique key. */
export const isDuplicateRow = (error: unknown) =>
  error instanceof RequestError && error.code === '23505';

/** The row that was to be changed is gone, or belongs to somebody else. */
export const isMissingRow = (error: unknown) =>
  error instanceof RequestError && error.code === 'PGRST116';

/** The request, its answer or the memory that it needs is over the service's limit. */
export const isTooLarge = (error: unknown) =>
  error instanceof RequestError &&
  (error.status === TOO_LARGE || ['54000', '53200'].includes(error.code));

interface Result {
  data: unknown;
  error: ResponseError | null;
  status?: number;
}

type DataOf<R> = R extends { error: null; data: infer Data } ? Data : never;

/** Throws when the response carries an error, so that no screen reports success by accident. */
export async function must<R extends Result>(request: PromiseLike<R>): Promise<DataOf<R>> {
  const { data, error, status } = await request;
  if (error) throw new RequestError(error, status);
  return data as DataOf<R>;
}

/** The hosted service silently truncates every response at this many rows. */
const PAGE_ROWS = 1000;

/** The compiler asks for an entry for every table without an `id`. */
const PRIMARY_KEYS: Partial<Record<string, string[]>> = {
  app_changelog_translations: ['changelog_id', 'language'],
  app_menstrual_settings: ['user_id'],
  app_project_members: ['project_id', 'user_id'],
  app_system_settings: ['key'],
  app_user_fcm_tokens: ['user_id', 'token'],
  app_user_roles: ['user_id', 'role_id'],
  app_user_totp: ['user_id'],
} satisfies { [T in TableName as 'id' extends keyof Row<T> ? never : T]: (keyof Row<T>)[] };

interface Pageable<R extends Result> extends PromiseLike<R> {
  order(column: never): unknown;
  range(from: number, to: number): PromiseLike<R>;
}

/**
 * Fetches every row of a query, page by page, up to its own `limit` or `range`. Each page begins with the last
 * row of the page before. If another row stands there, rows were added or deleted meanwhile, and the read starts
 * again, because going on would repeat or skip rows. Pages of long rows shrink until they fit into an answer.
 */
export async function allRows<R extends Result>(query: Pageable<R>): Promise<DataOf<R>> {
  // The client has no public property for a query's table and limit.
  const { pathname, searchParams } = (query as unknown as { url: URL }).url;
  const offset = Number(searchParams.get('offset'));
  const limit = Number(searchParams.get('limit') ?? Number.POSITIVE_INFINITY);
  const primaryKey = PRIMARY_KEYS[pathname.split('/').at(-1) ?? ''] ?? ['id'];
  for (const column of primaryKey) query.order(column as never);
  const identify = (row: Record<string, unknown> = {}) =>
    JSON.stringify(primaryKey.map((column) => (column in row ? row[column] : row)));

  let rows: Record<string, unknown>[] = [];
  let pageRows = PAGE_ROWS;
  for (;;) {
    const last = rows.at(-1);
    const skipped = last ? rows.length - 1 : 0;
    const size = Math.min(pageRows, limit - skipped);
    const from = offset + skipped;
    let page: typeof rows;
    try {
      page = (await must(query.range(from, from + size - 1))) as typeof rows;
    } catch (error) {
      // A page of one row would only repeat the last row of the page before.
      if (!isTooLarge(error) || size <= 2) throw error;
      pageRows = Math.ceil(size / 2);
      continue;
    }
    if (last && identify(page[0]) !== identify(last)) {
      rows = [];
      continue;
    }
    rows.push(...page.slice(last ? 1 : 0));
    if (page.length < size || rows.length >= limit) return rows as DataOf<R>;
  }
}
