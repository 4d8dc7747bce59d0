import type { ApiRoute } from './call.ts';
import { readRoutine, replaceRoutine } from './routines.ts';

/** By method and path, variable parts in braces. The first that matches is taken. */
export const routes: Record<string, ApiRoute> = {
  'GET /routines/me': { access: 'user', handler: readRoutine },
  'PUT /routines/me': { access: 'user', handler: replaceRoutine },
};

/** The first parts of the paths above: the server sends these here and all others to the pages. */
export const apiRoots = ['/api', '/routines'];
