/*
 * Declares the self-care page and its settings page, each with a dynamic import and the groups of
 * texts it names.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/selfcare',
    load: () => import('./SelfCare'),
    texts: ['calendar', 'selfcare', 'selfcarePage'],
    module: 'selfcare',
  },
  {
    path: '/settings/selfcare',
    load: () => import('./SelfCareSettings'),
    texts: ['menstrual', 'selfcarePage', 'selfcareSettings'],
    settingsRow: { label: 'settings.selfcare', icon: 'self_improvement', order: 70 },
  },
] satisfies PageRoute[];
