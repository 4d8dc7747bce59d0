import { must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';

const KEY = 'my_sessions';

const readSessions = () => must(db.rpc('list_my_sessions'));

/** One device or browser on which the account is signed in. */
export type DeviceSession = Awaited<ReturnType<typeof readSessions>>[number];

export const useSessions = () => useUserQuery([KEY], readSessions, { staleTime: 0 });

/** Answers false when the session had ended already. */
export const useRevokeSession = () =>
  useUserMutation(
    (_userId, id: string) => must(db.rpc('revoke_my_session', { p_session_id: id })),
    {
      refreshes: [KEY],
    },
  );

/** Answers with the number of sessions that were ended. */
export const useRevokeOthers = () =>
  useUserMutation(() => must(db.rpc('revoke_other_sessions')), { refreshes: [KEY] });
