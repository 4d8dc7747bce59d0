/*
 * Registers the staff console at /admin, with its component imported on demand.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/admin',
    load: () => import('./AdminDashboard'),
    texts: ['admin', 'adminPage', 'settings'],
    staff: true,
  },
] satisfies PageRoute[];
