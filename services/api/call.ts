import type { Limit } from '../auth/limits.ts';
import type { Mailer } from '../mailbox/mailer.ts';
import type { Caller, Rank } from './access.ts';
import type { Messaging } from './messaging.ts';
import type { Platform } from './platform.ts';

/** Mail and push messages. A route that needs one that isn't configured answers 503. */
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
  /** Limits how often one network address can have visitors' PINs replaced. */
  recoveries: Limit;
  /** Limits how many replies one of the staff can have mailed. */
  replies: Limit;
  /** Limits how often one user can have a routine generated. */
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
