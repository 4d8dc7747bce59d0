/*
 * Describes the two academic pages to the shell; the code of each is imported only when its load
 * function runs.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/academic',
    load: () => import('./AcademicPage'),
    texts: ['academic', 'academicPage', 'academicSettings'],
    module: 'academic',
  },
  {
    path: '/settings/academic',
    load: () => import('./AcademicSettings'),
    texts: ['academic', 'academicPage', 'academicSettings'],
    settingsRow: { label: 'settings.academic', icon: 'school', order: 60 },
  },
] satisfies PageRoute[];
