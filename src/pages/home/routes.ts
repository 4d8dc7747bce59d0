import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/dashboard',
    load: () => import('./Dashboard'),
  },
  {
    path: '/settings',
    load: () => import('./settings/Settings'),
    texts: ['settings'],
  },
] satisfies PageRoute[];
