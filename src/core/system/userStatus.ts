import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { getCurrentUserId } from '../auth/session';
import { must, refresh } from '../data';
import { db } from '../data/database';
import { openFeed } from '../data/feeds';

const REREAD_MS = 30_000;

const statusQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: ['user', userId],
    queryFn: () =>
      must(
        db
          .from('app_users')
          .select('is_suspended, accepted_terms_version')
          .eq('id', userId ?? '')
          .single(),
      ),
  });

/** What the gates need to know of the account; staff may change it at any moment. */
export function useUserStatus(userId: string | undefined) {
  useEffect(() => {
    if (!userId) return undefined;
    return openFeed(
      'rt_app_users',
      { table: 'app_users', filter: `id=eq.${userId}` },
      // The console writes this row whenever it changes the account's roles, too.
      () => refresh(['user', 'user_roles', 'user_profile', 'own_account']),
      () => refresh(['user', 'user_profile', 'own_account']),
    );
  }, [userId]);
  return useQuery({ ...statusQuery(userId), enabled: Boolean(userId), refetchInterval: REREAD_MS });
}

/** For a page behind the gates, which keep the status fresh. */
export const useIsSuspended = () =>
  useQuery({ ...statusQuery(getCurrentUserId()), enabled: false }).data?.is_suspended === true;
