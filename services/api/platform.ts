import { Refusal } from '../http/refusal.ts';

/** The database's HTTP interface: the embedded services or a hosted project. */
export interface PlatformSettings {
  url: string;
  publicKey: string;
  serviceKey: string;
}

/** The database as one token sees it. */
export interface DataClient {
  call<Result>(name: string, parameters?: Record<string, unknown>): Promise<Result>;
  select<Row>(table: string, query: Record<string, string>): Promise<Row[]>;
  delete(table: string, query: Record<string, string>): Promise<void>;
}

interface Account {
  id: string;
  email: string;
  user_metadata?: Record<string, unknown>;
}

export interface Platform {
  accountOf(token: string): Promise<Account>;
  asUser(token: string): DataClient;
  /** Passes every row rule: only for what no user's token may do. */
  asService: DataClient;
}

const timeoutMs = 15_000;

export const notSignedIn = () => new Refusal(401, 'not_signed_in', 'Sign in to use this service');

const unavailable = () =>
  new Refusal(502, 'platform_failed', 'The database did not answer, please try again later');

/** Keeps the database's error code. Its details stay out of the log: they may quote a PIN. */
function refusalOf(status: number, body: unknown, path: string): Refusal {
  const { code, message } = (body ?? {}) as { code?: unknown; message?: unknown };
  if (status === 401) return notSignedIn();
  if ([400, 403, 409].includes(status)) {
    return new Refusal(status, String(code), String(message ?? 'The request was refused'));
  }
  console.error(`The database answered ${status} (${code}) to ${path.split('?')[0]}`);
  return unavailable();
}

export function createPlatform({ url, publicKey, serviceKey }: PlatformSettings): Platform {
  const origin = url.replace(/\/+$/, '');

  async function send<Result>(key: string, token: string, path: string, init?: RequestInit) {
    let response: Response;
    let body: unknown;
    try {
      response = await fetch(origin + path, {
        ...init,
        headers: {
          apikey: key,
          authorization: `Bearer ${token}`,
          'content-type': 'application/json',
        },
        signal: AbortSignal.timeout(timeoutMs),
      });
      body = JSON.parse((await response.text()) || 'null');
    } catch (error) {
      console.error(`No usable answer from ${origin}: ${(error as Error).name}`);
      throw unavailable();
    }
    if (!response.ok) throw refusalOf(response.status, body, path);
    return body as Result;
  }

  function createClient(ask: <Result>(path: string, init?: RequestInit) => Promise<Result>) {
    const pathOf = (table: string, query: Record<string, string>) =>
      `/rest/v1/${table}?${new URLSearchParams(query)}`;
    return {
      call: (name, parameters = {}) =>
        ask(`/rest/v1/rpc/${name}`, { method: 'POST', body: JSON.stringify(parameters) }),
      select: (table, query) => ask(pathOf(table, query)),
      delete: (table, query) => ask(pathOf(table, query), { method: 'DELETE' }),
    } satisfies DataClient;
  }

  return {
    accountOf: (token) =>
      send<Account>(publicKey, token, '/auth/v1/user').catch((error: Refusal) => {
        // An ended session or a deleted account is a 403 there.
        throw error.status < 500 ? notSignedIn() : error;
      }),
    asUser: (token) => createClient((path, init) => send(publicKey, token, path, init)),
    asService: createClient(<Result>(path: string, init?: RequestInit) =>
      send<Result>(serviceKey, serviceKey, path, init).catch((error: Refusal) => {
        if (error.status !== 401 && error.status !== 403) throw error;
        // Not the caller's fault: a 401 would tell the client that its session has ended.
        throw new Refusal(503, 'service_key_refused', 'The service key is not accepted');
      }),
    ),
  };
}
