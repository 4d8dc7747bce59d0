import { queryOptions, useQuery } from '@tanstack/react-query';
import { getCurrentUserId } from '../auth/session';
import { must } from '../data';
import { db } from '../data/database';
import { useRealtimeInvalidation } from '../data/feeds';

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
  const query = statusQuery(userId);
  useRealtimeInvalidation(userId && 'app_users', query.queryKey);
  return useQuery({ ...query, enabled: Boolean(userId), refetchInterval: REREAD_MS });
}

/** For a page behind the gates, which keep the status fresh. */
export const useIsSuspended = () =>
  useQuery({ ...statusQuery(getCurrentUserId()), enabled: false }).data?.is_suspended === true;
