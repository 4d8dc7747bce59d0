/*
 * Reads modules, user roles and system settings through React Query and re-exports the rules that
 * interpret them. Modules and settings pair a realtime subscription with a refetch every minute,
 * so a change still arrives when no event does.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { must } from '../data';
import { db } from '../data/database';
import { useRealtimeInvalidation } from '../data/feeds';
import type { SystemSettings } from './settingRules';

export * from './settingRules';

const MINUTE = 60_000;

export const modulesQuery = queryOptions({
  queryKey: ['modules'],
  queryFn: () => must(db.from('app_modules').select('*')),
  staleTime: MINUTE,
});

export function useModules() {
  useRealtimeInvalidation('app_modules', modulesQuery.queryKey);
  return useQuery({ ...modulesQuery, refetchInterval: MINUTE });
}

/**
 * The id is part of the key, so one account's roles are cached apart from another's, and nothing
 * is fetched until an id is known.
 */
export function useUserRoles(userId: string | null | undefined) {
  return useQuery({
    queryKey: ['user_roles', userId],
    queryFn: () =>
      must(
        db
          .from('app_user_roles')
          .select('roles:app_roles(name)')
          .eq('user_id', userId ?? ''),
      ),
    enabled: Boolean(userId),
  });
}

export function useSystemSettings() {
  useRealtimeInvalidation('app_system_settings', ['system_settings']);
  return useQuery({
    queryKey: ['system_settings'],
    queryFn: async (): Promise<SystemSettings> => {
      const rows = await must(db.from('app_system_settings').select('key, value'));
      // Of two rows with the same key, the later one wins.
      return Object.fromEntries(rows.map(({ key, value }) => [key, value]));
    },
    staleTime: MINUTE,
    refetchInterval: MINUTE,
  });
}
