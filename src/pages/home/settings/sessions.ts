import { defineQuery, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';

const readSessions = () => must(db.rpc('list_my_sessions'));
const sessionsQuery = defineQuery('my_sessions', readSessions);

/** One device or browser on which the account is signed in. */
export type DeviceSession = Awaited<ReturnType<typeof readSessions>>[number];

export const useSessions = () => useUserQuery(sessionsQuery(), { staleTime: 0 });

/** Returns false when the session had ended already. */
export const useRevokeSession = () =>
  useUserMutation(
    (_userId, id: string) => must(db.rpc('revoke_my_session', { p_session_id: id })),
    {
      refreshes: [sessionsQuery],
    },
  );

/** Returns the number of sessions that were ended. */
export const useRevokeOthers = () =>
  useUserMutation(() => must(db.rpc('revoke_other_sessions')), { refreshes: [sessionsQuery] });
