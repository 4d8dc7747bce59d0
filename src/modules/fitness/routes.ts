/*
 * Lists two pages, each with a function that imports its component only when called, and the names
 * in `texts` that belong to it.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/fitness',
    load: () => import('./FitnessPage'),
    texts: ['calendar', 'fitness', 'fitnessOnboarding', 'fitnessPage'],
    module: 'fitness',
  },
  {
    path: '/settings/fitness',
    load: () => import('./FitnessSettings'),
    texts: ['fitnessOnboarding', 'fitnessPage', 'fitnessSettings'],
    settingsRow: { label: 'settings.fitness', icon: 'fitness_center', order: 30 },
  },
] satisfies PageRoute[];
