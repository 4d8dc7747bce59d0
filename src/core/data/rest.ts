/*
 * Sends JSON requests to the API and either returns the parsed answer with its status or throws.
 * `createRestClient` builds both clients from a path prefix and a token source; a call gets the
 * token, builds the address, sends with a time limit and then checks first the status, then the
 * body. `api` asks for the session on every call, while `apiClient` relies on `heldToken`, which
 * the auth listener replaces. Network failures pass through unchanged, so callers can also meet
 * errors other than `RestError`.
 */
import { config } from '../config';
import { db } from './database';

const TIMEOUT_MS = 60_000;

interface CallOptions {
  params?: Record<string, string | number | boolean | undefined>;
  timeout?: number;
}

interface RestResponse<Data> {
  data: Data;
  status: number;
}

/** A failed call of the API. Without an answer of the API, `status` is undefined. */
export class RestError extends Error {
  readonly status: number | undefined;
  readonly data: unknown;

  constructor(message: string, status?: number, data?: unknown) {
    super(message);
    this.name = 'RestError';
    this.status = status;
    this.data = data;
  }
}

function addressOf(base: string, path: string, params: CallOptions['params'] = {}) {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(params)) {
    if (value !== undefined) query.set(name, String(value));
  }
  const origin = config.apiOrigin || location.origin;
  // With `a` as 1 and `b` undefined, `/x` becomes `/x?a=1` and `/x?c=2` becomes `/x?c=2&a=1`.
  return `${origin}${base}${path}${query.size ? `${path.includes('?') ? '&' : '?'}${query}` : ''}`;
}

function readBody(text: string): { data: unknown; isJson: boolean } {
  try {
    // An empty body, as with a 204, counts as JSON without data, so such a call succeeds.
    return { data: text ? JSON.parse(text) : undefined, isJson: true };
  } catch {
    return { data: text, isJson: false };
  }
}

async function send(address: string, init: RequestInit, timeout: number) {
  try {
    const response = await fetch(address, { ...init, signal: AbortSignal.timeout(timeout) });
    // The signal also covers reading the body, so a download that stalls ends in the same timeout.
    return { response, ...readBody(await response.text()) };
  } catch (error) {
    const isTimeout = error instanceof DOMException && error.name === 'TimeoutError';
    throw isTimeout ? new RestError(`timeout of ${timeout}ms exceeded`) : error;
  }
}

/**
 * Only a string in the body's `error` field is used; a page or an empty body gives the text with
 * the status code.
 */
function messageOf(data: unknown, status: number) {
  const error = (data as { error?: unknown } | undefined)?.error;
  return typeof error === 'string' ? error : `Request failed with status code ${status}`;
}

function createRestClient(base: string, getToken: () => Promise<string | undefined>) {
  async function call<Data>(method: string, path: string, body?: unknown, options?: CallOptions) {
    const token = await getToken();
    const { response, data, isJson } = await send(
      addressOf(base, path, options?.params),
      {
        method,
        headers: {
          'Content-Type': 'application/json',
          ...(token && { Authorization: `Bearer ${token}` }),
        },
        ...(body !== undefined && { body: JSON.stringify(body) }),
      },
      options?.timeout ?? TIMEOUT_MS,
    );
    if (response.status === 401) console.error('Unauthorized access - token may have expired');
    // Checked before `isJson`, so an HTML error page with status 502 still reports its status.
    if (!response.ok) {
      throw new RestError(messageOf(data, response.status), response.status, data);
    }
    // A host without the API, or a Wi-Fi sign-in, answers every address with a page and 200.
    if (!isJson) throw new RestError('The answer did not come from the API');
    return { data: data as Data, status: response.status } satisfies RestResponse<Data>;
  }

  return {
    get: <Data>(path: string, options?: CallOptions) => call<Data>('GET', path, undefined, options),
    post: <Data>(path: string, body?: unknown, options?: CallOptions) =>
      call<Data>('POST', path, body, options),
    put: <Data>(path: string, body?: unknown, options?: CallOptions) =>
      call<Data>('PUT', path, body, options),
    delete: <Data>(path: string, options?: CallOptions) =>
      call<Data>('DELETE', path, undefined, options),
  };
}

async function sessionToken(): Promise<string | undefined> {
  const { data } = await db.auth.getSession();
  return data.session?.access_token;
}

/** For paths under `/api`. */
export const api = createRestClient('/api', async () => {
  const token = await sessionToken();
  if (!token) console.warn('No active session found: the Authorization header is missing');
  return token;
});

let heldToken: string | undefined;
db.auth.onAuthStateChange((_event, session) => {
  heldToken = session?.access_token;
});

/** For paths at the API's root. They are called often, so the token is kept in `heldToken`. */
export const apiClient = createRestClient('', async () => {
  // Asks for the session only while no token is held, such as before the listener's first event or
  // after a sign-out.
  heldToken ??= await sessionToken();
  return heldToken;
});
