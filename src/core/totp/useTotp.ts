import { getCurrentUserId, NOBODY } from '../auth/session';
import { defineQuery, must, queryClient, useUserQuery } from '../data';
import { db } from '../data/database';
import { revokeAllTrustedDevices } from './secondFactor';

const enabledQuery = defineQuery(
  'app_user_totp',
  async (userId) =>
    (await must(db.from('app_user_totp').select('user_id').eq('user_id', userId).maybeSingle())) !==
    null,
);

/** The signed-in user's second factor, for the settings. */
export function useTotp() {
  const { data: enabled, isLoading, refetch } = useUserQuery(enabledQuery(), { staleTime: 0 });

  /** `password`: the user entered it too long ago, and has to sign in again first. */
  const enable = async (
    secret: string,
    code: string,
  ): Promise<'enabled' | 'wrong code' | 'password'> => {
    const { error } = await db.rpc('enable_totp', { p_secret: secret, p_code: code });
    if (error?.code === '22023') return 'wrong code';
    if (error?.code === '28000') return 'password';
    if (error) throw error;
    queryClient.setQueryData(enabledQuery.queryKey, true);
    return 'enabled';
  };

  const disable = async (code: string) => {
    if (getCurrentUserId() === NOBODY) throw new Error('User not authenticated');
    await must(db.rpc('disable_totp', { p_code: code.replace(/\s/g, '') }));
    // The server has already forgotten all trusted devices; this also clears the token kept on this device.
    await revokeAllTrustedDevices().catch(() => {});
    queryClient.setQueryData(enabledQuery.queryKey, false);
  };

  return {
    /** Undefined until it has loaded. */
    enabled,
    loading: isLoading,
    refresh: async () => {
      await refetch();
    },
    enable,
    disable,
  };
}
