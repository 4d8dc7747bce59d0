/*
 * Declares the pages open to visitors, which `src/routes.tsx` collects by its glob. Every entry
 * sets `visitors`, so none of them waits for the full stylesheet or the bar's texts.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  { path: '/', load: () => import('./landing/Landing'), visitors: 'only' },
  {
    path: '/terms',
    // Runs together with the loading of `texts`, so the page appears with its words ready.
    load: () => import('./Terms'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  {
    path: '/privacy',
    load: () => import('./Privacy'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  {
    path: '/cookies',
    load: () => import('./Cookies'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  { path: '/open', load: () => import('./Bounce'), visitors: 'welcome', example: null },
  {
    path: '/error/:code',
    load: () => import('../ErrorPage'),
    visitors: 'welcome',
    example: '/error/500',
  },
  { path: '*', load: () => import('../ErrorPage'), visitors: 'welcome', example: '/no-such-page' },
] satisfies PageRoute[];
