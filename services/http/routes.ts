import type { Service } from '../types.ts';
import { allowOrigins, answerPreflight } from './cors.ts';
import { bearerOf, checkKey, claimsOf, isServiceKey, visitor } from './gate.ts';
import { type ErrorForm, toRefusal } from './refusal.ts';

export interface Route {
  prefix: string;
  service: Service;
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

export async function callRoute(
  route: Route,
  request: Request,
  sessionKey: Buffer,
): Promise<Response> {
  if (request.method === 'OPTIONS') return answerPreflight(request.headers);
  const { pathname, searchParams: query } = new URL(request.url);
  const path = pathname.slice(route.prefix.length) || '/';
  try {
    const access = route.access(request, path);
    const key = request.headers.get('apikey') ?? query.get('apikey');
    if (access === 'key' && !isServiceKey(sessionKey, key)) checkKey(key);
    const claims = access === 'open' ? visitor : claimsOf(sessionKey, bearerOf(request.headers));
    query.delete('apikey');
    return allowOrigins(await route.service({ request, path, query, claims }));
  } catch (error) {
    return refuse(route, error);
  }
}
