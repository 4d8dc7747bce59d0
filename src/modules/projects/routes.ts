/*
 * Declares the projects page and its settings page for the shell; a dynamic import loads each one
 * when `load` is called.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/projects',
    load: () => import('./Projects'),
    texts: ['projects', 'projectsPage'],
    module: 'projects',
  },
  {
    path: '/settings/projects',
    load: () => import('./ProjectSettings'),
    texts: ['projectSettings', 'projectsPage'],
    settingsRow: { label: 'settings.projects', icon: 'account_tree', order: 20 },
  },
] satisfies PageRoute[];
