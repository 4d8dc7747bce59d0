import { restartAt } from '@/core/accounts';
import { db } from '@/core/database';

/** For accounts that may not go on: out, whatever the service answers. */
export async function leaveAccount() {
  globalThis.__manualSignout = true;
  const { error } = await db.auth.signOut();
  if (error) await db.auth.signOut({ scope: 'local' });
  await restartAt('/login');
}
