import { Refusal } from '../http/refusal.ts';
import type { Claims, Database, Service } from '../types.ts';

export interface ApiCall {
  database: Database;
  request: Request;
  query: URLSearchParams;
  /** Of a signed-in user: visitors are refused before. */
  claims: Claims & { sub: string };
  /** What the variable parts of the path hold, by their names. */
  parts: Record<string, string>;
}

/** Whatever it gives is sent as JSON. */
export type ApiHandler = (call: ApiCall) => Promise<unknown>;

/** By method and path below the origin, variable parts in braces: "GET /api/exercises/{id}". */
const handlers: Record<string, ApiHandler> = {};

/** The first parts of the paths above: the server sends these here and all others to the pages. */
export const apiRoots = ['/api', '/routines'];

const routes = Object.entries(handlers).map(([name, handler]) => ({
  pattern: new RegExp(`^${name.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`),
  handler,
}));

export function createApi(database: Database, root: string): Service {
  return async ({ request, path, query, claims }) => {
    if (!claims.sub) throw new Refusal(401, 'no_authorization', 'Sign in to use this service');
    const name = `${request.method} ${path === '/' ? root : root + path}`;
    for (const { pattern, handler } of routes) {
      const match = pattern.exec(name);
      if (!match) continue;
      const signedIn = { ...claims, sub: claims.sub };
      const parts = { ...match.groups };
      return Response.json(await handler({ database, request, query, claims: signedIn, parts }));
    }
    throw new Refusal(404, 'not_found', `${name} does not exist`);
  };
}
