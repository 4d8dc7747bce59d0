export interface Answer {
  data: unknown;
  error: { message: string; code?: string } | null;
  status: number;
}

const QUERY_CANCELED = '57014';
const LOST_CODES = ['NETWORK_ERROR', 'ERR_NETWORK', 'ECONNABORTED'];
const LOST_WORDS = [
  'failed to fetch',
  'networkerror',
  'network request failed',
  'load failed',
  'fetch failed',
  'econnrefused',
  'connection refused',
  'net::err_',
  'aborted',
  'timeout',
];

/** Says whether an error means that the server couldn't be reached. */
export function isNetworkError(error: unknown): boolean {
  if (!error) return false;
  const { code, message } = error as { code?: unknown; message?: unknown };
  // The database's statement timeout is an answer, whatever its words.
  if (code === QUERY_CANCELED) return false;
  const words = String(message ?? '').toLowerCase();
  return LOST_CODES.includes(String(code ?? '')) || LOST_WORDS.some((word) => words.includes(word));
}

/**
 * The database client doesn't throw a lost connection, it answers with status 0. An error under a
 * successful status is the page of a public network's sign-in, not the database.
 */
export const hasNoAnswer = ({ error, status }: Answer) =>
  Boolean(error) && (status === 0 || (status >= 200 && status < 300));

export const foundNoRow = ({ data, error }: Answer) =>
  error ? error.code === 'PGRST116' : data === null || (Array.isArray(data) && data.length === 0);

/** Statuses that say nothing about the write itself: sign-in run out, too busy, broken down. */
export const isPassing = (status: number) =>
  status === 401 || status === 408 || status === 429 || status >= 500;

/** The sign-in service has turned a session's tokens down, and would do so again. */
export function isSessionRefused(error: unknown): boolean {
  const status = (error as { status?: number }).status ?? 0;
  return status >= 400 && status < 500 && !isPassing(status);
}

/** A write that is too large stays so, so this status is a refusal even when it comes from a proxy. */
export const TOO_LARGE = 413;

/** Only the database's errors have an SQLSTATE or a `PGRST` code; those of proxies and gateways don't. */
const isFromDatabase = ({ error, status }: Answer) =>
  status === TOO_LARGE || /^([\dA-Z]{5}|PGRST\d+)$/.test(error?.code ?? '');

/** The database itself has turned the write down, and would do so again. */
export const isRefusal = (answer: Answer) => isFromDatabase(answer) && !isPassing(answer.status);

/** The database failed on this statement, for example by a timeout; others may succeed. */
export const isStatementFailure = (answer: Answer) =>
  isFromDatabase(answer) && answer.status === 500;

/** The write may have been stored, or can be once the user has a token again. */
export const isUndecided = (answer: Answer) =>
  Boolean(answer.error) && (!isFromDatabase(answer) || answer.status === 401);

export const isDuplicate = ({ error }: Answer) => error?.code === '23505';
