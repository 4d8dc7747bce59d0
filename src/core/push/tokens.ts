/*
 * Stores and removes messaging tokens for the current user. When the user id is `NOBODY`, both
 * functions return without a request.
 */
import { getCurrentUserId, NOBODY } from '../auth/session';
import { must } from '../data';
import { db } from '../data/database';

export type DeviceType = 'web' | 'android';

const table = () => db.from('app_user_fcm_tokens');

export async function saveToken(token: string, deviceType: DeviceType) {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return;
  // Saving the same user and token again updates that row and its time instead of adding another.
  await must(
    table().upsert(
      {
        user_id: userId,
        token,
        device_type: deviceType,
        last_updated: new Date().toISOString(),
      },
      { onConflict: 'user_id,token' },
    ),
  );
}

export async function deleteToken(token: string) {
  const userId = getCurrentUserId();
  if (userId !== NOBODY) await must(table().delete().eq('user_id', userId).eq('token', token));
}
