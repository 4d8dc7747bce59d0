/*
 * Answers API requests: method and path are matched against the route table, the caller is
 * admitted unless the route is open, and the handler's result goes out as JSON. One context, with
 * its platform client and limits, serves the requests of one API object. Work given to afterAnswer
 * starts later and is tracked until it ends, so that settle can wait for it.
 */
import { setImmediate } from 'node:timers/promises';
import { createLimit } from '../auth/limits.ts';
import { Refusal } from '../http/refusal.ts';
import { admit } from './access.ts';
import type { ApiContext, Outlets } from './call.ts';
import { createPlatform, type PlatformSettings } from './platform.ts';
import { routes } from './routes.ts';

export { apiRoots } from './routes.ts';

/** Bytes. */
export const apiBodyLimit = 1024 * 1024;

export interface ApiSettings extends Outlets {
  platform: PlatformSettings;
}

export interface Api {
  /** Throws a `Refusal` for whatever it doesn't answer with success. */
  answer(request: Request): Promise<Response>;
  /** Waits for the work that goes on after its answer. */
  settle(): Promise<void>;
}

/**
 * The name GET /api/exercises/{id} becomes a pattern whose group id takes exactly one path
 * segment. The table's order is kept, which lets /search win over {id}.
 */
const patterns = Object.entries(routes).map(([name, route]) => ({
  pattern: new RegExp(`^${name.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`),
  route,
}));

export function createApi(settings: ApiSettings): Api {
  const unfinished = new Set<Promise<unknown>>();
  const context: ApiContext = {
    ...settings,
    platform: createPlatform(settings.platform),
    startedAt: Date.now(),
    recoveries: createLimit(5, 15 * 60),
    replies: createLimit(20, 15 * 60),
    generations: createLimit(1, 2),
    // The catch stands before the finally, so work that fails is logged, leaves the set and can't
    // make settle reject.
    afterAnswer(work) {
      const running: Promise<unknown> = setImmediate()
        .then(work)
        .catch((error: Error) => console.error(`Failed after its answer: ${error.message}`))
        .finally(() => unfinished.delete(running));
      unfinished.add(running);
    },
  };

  async function run(request: Request): Promise<unknown> {
    const { pathname, searchParams: query } = new URL(request.url);
    const name = `${request.method} ${pathname}`;
    for (const { pattern, route } of patterns) {
      const match = pattern.exec(name);
      if (!match) continue;
      // Path parts stay percent-encoded, as they stood in the URL; a route without any gets an
      // empty object.
      const call = { context, request, query, parts: { ...match.groups } };
      if (route.access === 'open') return route.handler(call);
      const caller = await admit(context.platform, request, route.access);
      return route.handler({ ...call, caller });
    }
    throw new Refusal(404, 'not_found', `${name} does not exist`);
  }

  return {
    settle: async () => void (await Promise.all(unfinished)),
    answer: async (request) =>
      Response.json(await run(request), { headers: { 'cache-control': 'no-store' } }),
  };
}
