import { must, queryClient, useUserQuery } from '../data';
import { db } from '../database';
import { getCurrentUserId, NOBODY } from '../session';
import { revokeAllTrustedDevices } from './secondFactor';

const KEY = ['app_user_totp'];

/** The signed-in user's second factor, for the settings. */
export function useTotp() {
  const { data, isLoading, refetch } = useUserQuery(
    KEY,
    async (userId) =>
      (await must(
        db.from('app_user_totp').select('user_id').eq('user_id', userId).maybeSingle(),
      )) !== null,
    { staleTime: 0 },
  );

  const disable = async (code: string) => {
    if (getCurrentUserId() === NOBODY) throw new Error('User not authenticated');
    await must(db.rpc('disable_totp', { p_code: code.replace(/\s/g, '') }));
    await revokeAllTrustedDevices();
    queryClient.setQueryData(KEY, false);
  };

  return {
    enabled: data === true,
    loading: isLoading,
    refresh: async () => {
      await refetch();
    },
    disable,
  };
}
