/*
 * Lets a test use the database client without a server: `serveTables` replaces the global `fetch`,
 * logs table requests and answers them from the test's handlers, while `signInAs` puts a session
 * into local storage. A handler returns rows or a whole `Response`, so it can answer with
 * `refuse`, or call `loseConnection` to throw as a broken network does.
 */
import { vi } from 'vitest';
import { SESSION_KEY } from '../auth/session';

export interface TableCall {
  method: string;
  table: string;
  query: URLSearchParams;
  body: unknown;
}

type Answer = Response | unknown[];
type Tables = Record<string, (call: TableCall) => Answer | Promise<Answer>>;

export const refuse = (status: number) => Response.json({ message: 'refused' }, { status });
export const loseConnection = (): never => {
  throw new TypeError('Failed to fetch');
};

/** Answers requests for the rows of `tables`; other tables are empty. Returns the list of requests, which grows. */
export function serveTables(tables: Tables): TableCall[] {
  const calls: TableCall[] = [];
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const request = new Request(input, init);
    const { pathname, searchParams } = new URL(request.url);
    // A longer path, such as `/rest/v1/rpc/name`, gives no table, so it is answered with `{}` and
    // not recorded.
    const [, table] = pathname.match(/^\/rest\/v1\/(\w+)$/) ?? [];
    if (!table) return Response.json({});
    const text = await request.text();
    const body: unknown = text ? JSON.parse(text) : undefined;
    const call = { method: request.method, table, query: searchParams, body };
    calls.push(call);
    const answer = (await tables[table]?.(call)) ?? [];
    if (answer instanceof Response) return answer;
    // A `.single()` query asks for one object in its accept header and gets the first row instead
    // of the list.
    const wantsOne = request.headers.get('accept')?.includes('vnd.pgrst.object');
    return Response.json(wantsOne ? answer[0] : answer);
  });
  return calls;
}

const encode = (part: object) => btoa(JSON.stringify(part)).replaceAll('=', '');

/** Leaves a session on the device as a sign-in does. */
export function signInAs(userId: string, claims = {}) {
  const expiresAt = Math.floor(Date.now() / 1000) + 3600;
  // The last `{}` only fills the signature's place, giving the token its three parts. `claims` are
  // spread last, so a test can replace `exp` or `sub`.
  const token = [
    { alg: 'HS256', typ: 'JWT' },
    { sub: userId, session_id: userId, exp: expiresAt, ...claims },
    {},
  ].map(encode);
  localStorage.setItem(
    SESSION_KEY,
    JSON.stringify({
      access_token: token.join('.'),
      refresh_token: 'refresh',
      token_type: 'bearer',
      expires_in: 3600,
      expires_at: expiresAt,
      user: { id: userId, email: `${userId}@example.com`, app_metadata: {}, user_metadata: {} },
    }),
  );
}
