import type { IncomingMessage } from 'node:http';
import { callerOf } from '../auth/limits.ts';
import { answerFor } from '../database/turns.ts';
import type { Call, Service } from '../types.ts';
import { type BodyShare, megabyte } from './bodies.ts';
import { allowOrigins, answerPreflight } from './cors.ts';
import { bearerOf, checkKey, claimsOf, isServiceKey, visitor } from './gate.ts';
import { withBody } from './messages.ts';
import { type ErrorForm, toRefusal } from './refusal.ts';

export interface Route {
  prefix: string;
  service: Service;
  /** Gives the refusal of a request whose body needn't be read. */
  admit?: (call: Call) => Promise<Response | undefined>;
  errorForm: ErrorForm;
  /** "open": links that carry their own proof, and the product's API, which checks its callers itself. */
  access: (request: Request, path: string) => 'key' | 'open';
  /** Bytes. */
  bodyLimit: number;
}

export const findRoute = (routes: Route[], pathname: string): Route | undefined =>
  routes.find(({ prefix }) => pathname === prefix || pathname.startsWith(`${prefix}/`));

export function refuse(route: Route, error: unknown): Response {
  const refusal = toRefusal(error);
  return allowOrigins(Response.json(route.errorForm(refusal), { status: refusal.status }));
}

/** The key is public, so that it proves nothing; visitors only send short forms. */
const visitorBodyLimit = megabyte;

/** The body is read only when key and token have passed. */
export async function callRoute(
  route: Route,
  head: Request,
  incoming: IncomingMessage,
  sessionKey: Buffer,
  shareFor: (network: string) => BodyShare,
): Promise<Response> {
  if (head.method === 'OPTIONS') return answerPreflight(head.headers);
  const { pathname, searchParams: query } = new URL(head.url);
  const path = pathname.slice(route.prefix.length) || '/';
  let share: BodyShare | undefined;
  try {
    const access = route.access(head, path);
    const key = head.headers.get('apikey') ?? query.get('apikey');
    if (access === 'key' && !isServiceKey(sessionKey, key)) checkKey(key);
    const claims = access === 'open' ? visitor : claimsOf(sessionKey, bearerOf(head.headers));
    query.delete('apikey');
    const isVisitor = access === 'key' && claims.role === 'anon';
    const limit = isVisitor ? Math.min(route.bodyLimit, visitorBodyLimit) : route.bodyLimit;
    const network = callerOf(head);
    const caller = { network, account: claims.sub ?? `${network} ${claims.role}` };
    share = shareFor(network);
    const response = await answerFor(caller, async () => {
      const call = { request: head, path, query, claims };
      const refusal = await route.admit?.(call);
      if (refusal) return refusal;
      return route.service({ ...call, request: await withBody(head, incoming, limit, share) });
    });
    return allowOrigins(response);
  } catch (error) {
    return refuse(route, error);
  } finally {
    share?.release();
  }
}
