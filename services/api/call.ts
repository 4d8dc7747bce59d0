import type { Caller, Rank } from './access.ts';
import type { Platform } from './platform.ts';

/** What all calls of one running API share. */
export interface ApiContext {
  platform: Platform;
}

export interface OpenCall {
  context: ApiContext;
  request: Request;
  query: URLSearchParams;
  /** What the variable parts of the path hold, by their names. */
  parts: Record<string, string>;
}

export interface ApiCall extends OpenCall {
  caller: Caller;
}

/** Whatever it gives is sent as JSON; it refuses by throwing a `Refusal`. */
export type ApiHandler = (call: ApiCall) => unknown;

export type ApiRoute =
  { access: 'open'; handler: (call: OpenCall) => unknown } | { access: Rank; handler: ApiHandler };
