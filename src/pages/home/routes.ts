/*
 * Lists page routes as data, each with the text groups it names and a dynamic import that fetches
 * the page's code only when load is called; satisfies checks the entries without widening their
 * types.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/dashboard',
    load: () => import('./Dashboard'),
    texts: ['calendar'],
  },
  {
    path: '/settings',
    load: () => import('./settings/Settings'),
    texts: ['settings', 'infoHelp'],
  },
  {
    path: '/edit-profile',
    load: () => import('./profile/EditProfile'),
    texts: ['profile'],
  },
  {
    path: '/settings/notifications',
    load: () => import('./notifications/NotificationsSettings'),
    texts: ['settings', 'notificationsSettings'],
  },
  {
    path: '/settings/info',
    load: () => import('./info/AppInfo'),
    texts: ['appInfo', 'infoHelp'],
  },
] satisfies PageRoute[];
