import { TOO_LARGE } from './failures';

/** Once an answer has begun, a slow connection gets this long for the rest of it. */
const BODY_MS = 60_000;

/** Worded like the browser's own error, which `isNetworkError` and the query cache know. */
export const noConnection = (reason: string) => new TypeError(`Failed to fetch: ${reason}`);

/**
 * A `fetch` that fails like a lost connection when no answer begins in time, or when a proxy's error
 * page comes in its place. The clients would take such a page for the service's own word: an empty
 * 404 for a success, a 403 for the end of the session.
 */
export async function fetchAnswer(
  input: RequestInfo | URL,
  init: RequestInit | undefined,
  limitMs: number,
): Promise<Response> {
  const request = new AbortController();
  const passOn = () => request.abort(init?.signal?.reason);
  if (init?.signal?.aborted) passOn();
  init?.signal?.addEventListener('abort', passOn);
  const giveUp = () => request.abort(noConnection('timeout'));
  const timer = setTimeout(giveUp, limitMs);
  let response: Response;
  try {
    response = await fetch(input, { ...init, signal: request.signal });
  } finally {
    clearTimeout(timer);
  }
  setTimeout(giveUp, BODY_MS);
  const isJson = response.headers.get('content-type')?.includes('json');
  if (response.ok || isJson || response.status === TOO_LARGE) return response;
  throw noConnection(`the host answered ${response.status}`);
}
