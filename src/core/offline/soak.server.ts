import type { Row } from './operation';

/** What happens to one request on its way. */
export type Fault =
  | 'none'
  | 'late'
  | 'request lost'
  | 'request lost, noticed late'
  | 'answer lost'
  | 'hangs'
  | 'answer hangs'
  | 'sent twice'
  | 'stored, then 502'
  | 'error page'
  | 'empty 404'
  | 'session ended'
  | 'statement timeout'
  | 401
  | 429
  | 500;

/** Turns of the event loop: the measure of time in a history. */
export async function turns(count: number) {
  for (let turn = 0; turn < count; turn++) await new Promise((resolve) => setImmediate(resolve));
}

/** Takes longer than a page waits for a write. The error stands for the time limit of a replayed request. */
async function hang(): Promise<never> {
  await turns(400);
  throw new TypeError('Failed to fetch');
}

const json = (status: number, body: unknown) =>
  new Response(JSON.stringify(body), { status, headers: { 'Content-Type': 'application/json' } });

const page = (status: number) => new Response('<html></html>', { status });

const tokenFor = (userId: string) => `token of ${userId}`;

/** The hosted tables as far as the queue can tell: own rows only, unique ids, stamps on updates. */
export class ModelServer {
  readonly rows = new Map<string, Row>();
  isReachable = true;
  faults: Fault[] = [];
  requests = 0;
  /** The ids of the rows that were stored or changed, in this order. */
  readonly written: unknown[] = [];
  /** Some tables stamp new rows as if they were changed ones. */
  stampsInserts = false;

  /** Its own clock, which the devices' clocks don't match. */
  #time = Date.parse('2026-02-01T10:00:00Z');

  static tokenFor = tokenFor;

  /** Also how another device changes a row. */
  update(row: Row, changes: Row) {
    Object.assign(row, changes, { updated_at: this.#now() });
    this.written.push(row.id);
  }

  #now = () => new Date(++this.#time).toISOString();

  fetch = async (input: RequestInfo | URL, init: RequestInit = {}): Promise<Response> => {
    this.requests++;
    const fault = this.faults.shift() ?? 'none';
    await turns(1);
    if (fault === 'request lost, noticed late') await turns(120);
    if (!this.isReachable || String(fault).startsWith('request lost')) {
      throw new TypeError('Failed to fetch');
    }
    if (typeof fault === 'number') return json(fault, { message: 'Not now', code: '' });
    if (fault === 'session ended') return json(401, { message: 'Session ended', code: 'PT401' });
    if (fault === 'statement timeout') return json(500, { message: 'Timeout', code: '57014' });
    if (fault === 'error page') return page(403);
    if (fault === 'empty 404') return new Response(null, { status: 404 });
    if (fault === 'hangs') return hang();
    if (fault === 'sent twice') this.#answer(new URL(String(input)), init);
    const answer = this.#answer(new URL(String(input)), init);
    const wish = new Headers(init.headers).get('prefer') ?? '';
    const isAsked = init.method === 'GET' || !answer.ok || wish.includes('return=representation');
    await turns(1);
    if (fault === 'answer lost') throw new TypeError('Failed to fetch');
    if (fault === 'answer hangs') return hang();
    if (fault === 'stored, then 502') return page(502);
    return isAsked ? answer : new Response(null, { status: 204 });
  };

  #answer(url: URL, { method = 'GET', headers, body }: RequestInit): Response {
    if (url.pathname.endsWith('/health')) return json(200, {});
    const token = new Headers(headers).get('authorization')?.replace('Bearer ', '');
    const owned = [...this.rows.values()].filter((row) => tokenFor(String(row.user_id)) === token);
    const found = owned.filter((row) => matches(row, url.searchParams));
    if (method === 'POST') return this.#insert([JSON.parse(String(body))].flat(), token);
    if (method === 'DELETE') for (const row of found) this.rows.delete(String(row.id));
    if (method === 'PATCH') for (const row of found) this.update(row, JSON.parse(String(body)));
    return json(200, found);
  }

  #insert(rows: Row[], token: string | undefined): Response {
    if (rows.some((row) => tokenFor(String(row.user_id)) !== token)) {
      return json(403, { code: '42501', message: 'new row violates row-level security policy' });
    }
    if (rows.some((row) => this.rows.has(String(row.id)))) {
      return json(409, { code: '23505', message: 'duplicate key value' });
    }
    const created_at = this.#now();
    const stamps = this.stampsInserts ? { updated_at: created_at } : { updated_at: null };
    const stored = rows.map((row) => ({
      id: `made here ${this.requests}`,
      created_at,
      ...row,
      ...stamps,
    }));
    for (const row of stored) this.rows.set(String(row.id), row);
    this.written.push(...stored.map(({ id }) => id));
    return json(201, stored);
  }
}

function matches(row: Row, filters: URLSearchParams): boolean {
  return [...filters].every(([column, condition]) => {
    if (column === 'select' || column === 'columns') return true;
    const value = String(row[column]);
    if (condition === 'is.null') return row[column] === null || row[column] === undefined;
    return condition.startsWith('in.')
      ? condition.slice(4, -1).split(',').includes(value)
      : condition === `eq.${value}`;
  });
}
