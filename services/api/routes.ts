import type { ApiRoute } from './call.ts';
import {
  listExercises,
  readExercise,
  readExerciseFilters,
  searchExercises,
} from './exercises/handlers.ts';
import { proposeDay, proposeWeeks } from './generator/handlers.ts';
import { pushAnnouncement, pushSuspension, pushTest } from './notifications.ts';
import { changePin, readPinStatus, recoverPin, setUpPin, verifyPin } from './pins.ts';
import { readRoutine, replaceRoutine } from './routines.ts';
import { readStatus } from './status.ts';
import { mailReply, recoverGuestPins } from './tickets.ts';

/** By method and path, variable parts in braces. The first that matches is taken. */
export const routes: Record<string, ApiRoute> = {
  'GET /routines/me': { access: 'user', handler: readRoutine },
  'PUT /routines/me': { access: 'user', handler: replaceRoutine },
  'POST /routines/generate/multiple': { access: 'user', handler: proposeWeeks },
  'POST /routines/generate/day': { access: 'user', handler: proposeDay },

  'GET /api/exercises': { access: 'user', handler: listExercises },
  'GET /api/exercises/search': { access: 'user', handler: searchExercises },
  'GET /api/exercises/filters': { access: 'user', handler: readExerciseFilters },
  'GET /api/exercises/{id}': { access: 'user', handler: readExercise },

  'POST /api/tickets/recover-all': { access: 'open', handler: recoverGuestPins },
  'POST /api/tickets/reply': { access: 'staff', handler: mailReply },

  'GET /api/admin/pin/status': { access: 'staff', handler: readPinStatus },
  'POST /api/admin/pin/setup': { access: 'staff', handler: setUpPin },
  'POST /api/admin/pin/verify': { access: 'staff', handler: verifyPin },
  'POST /api/admin/pin/change': { access: 'staff', handler: changePin },
  'POST /api/admin/pin/recover': { access: 'staff', handler: recoverPin },

  'GET /api/admin/status': { access: 'admin', handler: readStatus },
  'POST /api/admin/notifications/announcements': { access: 'admin', handler: pushAnnouncement },
  'POST /api/admin/notifications/test': { access: 'admin', handler: pushTest },
  'POST /api/admin/notifications/users/{id}/suspend': { access: 'staff', handler: pushSuspension },
};

/** The first parts of the paths above: the server sends these here and all others to the pages. */
export const apiRoots = ['/api', '/routines'];
