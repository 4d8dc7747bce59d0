import { useQuery } from '@tanstack/react-query';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { useRealtimeInvalidation } from '@/core/data/feeds';

const REREAD_MS = 30_000;

/** What the gates need to know of the account; staff may change it at any moment. */
export function useUserStatus(userId: string | undefined) {
  const queryKey = ['user', userId];
  useRealtimeInvalidation(userId && 'app_users', queryKey);
  return useQuery({
    queryKey,
    queryFn: () =>
      must(
        db
          .from('app_users')
          .select('is_suspended, accepted_terms_version')
          .eq('id', userId ?? '')
          .single(),
      ),
    enabled: Boolean(userId),
    refetchInterval: REREAD_MS,
  });
}
