import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { roleNames } from '@/core/system/settingRules';
import { toViewer } from '../rules/tabs';
import { consoleQuery, useConsoleQuery } from './requests';

const viewerQuery = consoleQuery('viewer', async (userId) => {
  const held = db.from('app_user_roles').select('roles:app_roles(name)').eq('user_id', userId);
  return toViewer(userId, roleNames(await must(held))) ?? null;
});

/** Asked again at every visit, whatever roles the device remembers. Null for somebody who is not staff. */
export const useViewer = () => useConsoleQuery({ ...viewerQuery, retry: false });
