/** What a signed token says of the caller; visitors have the role alone. */
export interface Claims {
  role: 'anon' | 'authenticated' | 'service_role';
  sub?: string;
  session_id?: string;
  email?: string;
  [claim: string]: unknown;
}

export type Sql = <Row = Record<string, unknown>>(
  text: string,
  values?: unknown[],
  /** Commits together with this statement, which saves half the time of a short one. */
  isLast?: boolean,
) => Promise<Row[]>;

/** One changed row of a table in the realtime publication, after its transaction was committed. */
export interface Change {
  schema: string;
  table: string;
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  /** The whole row as JSON values; null after a delete. */
  record: Record<string, unknown> | null;
  /** The primary key of the row as it was before; null for an insert. */
  old: Record<string, unknown> | null;
  /** ISO instant, equal for all changes of one transaction. */
  committedAt: string;
}

export interface Database {
  /** One transaction with the platform's own rights: for accounts, sessions, files. */
  asPlatform<Result>(work: (sql: Sql) => Promise<Result>): Promise<Result>;
  /**
   * One transaction with the caller's role and claims, so that row-level security decides. `size`, in
   * bytes, is what it writes: large ones wait for small ones.
   */
  asCaller<Result>(
    claims: Claims,
    work: (sql: Sql) => Promise<Result>,
    size?: number,
  ): Promise<Result>;
  /** Calls the listener once per committed transaction that changed published tables; returns the function that unsubscribes. */
  onChanges(listener: (changes: Change[]) => void): () => void;
  close(): Promise<void>;
}

/** One call of the HTTP interface, its key and token already checked. */
export interface Call {
  request: Request;
  /** The path below the service's own prefix, beginning with "/". */
  path: string;
  query: URLSearchParams;
  claims: Claims;
}

export type Service = (call: Call) => Promise<Response>;
