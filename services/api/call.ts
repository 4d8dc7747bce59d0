import type { Limit } from '../auth/limits.ts';
import type { Mailer } from '../mailbox/mailer.ts';
import type { Caller, Rank } from './access.ts';
import type { Messaging } from './messaging.ts';
import type { Platform } from './platform.ts';

/** The ways out to people. A route that needs a missing one answers 503. */
export interface Outlets {
  mailer?: Mailer;
  messaging?: Messaging;
  /** Where links in mails lead. */
  siteUrl?: string;
}

/** What all calls of one running API share. */
export interface ApiContext extends Outlets {
  platform: Platform;
  startedAt: number;
  /** Of visitors' PINs, by network address. */
  recoveries: Limit;
  /** Of generated routines, by user. */
  generations: Limit;
  /** For work that the caller doesn't wait for; a failure is only logged. */
  afterAnswer(work: () => Promise<void>): void;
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
