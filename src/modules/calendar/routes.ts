/*
 * Registers the calendar page and its settings page, each with an import that loads its code on
 * demand and the text groups it needs.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/calendar',
    load: () => import('./CalendarPage'),
    texts: ['calendar', 'calendarOnboarding', 'calendarPage'],
    module: 'calendar',
  },
  {
    path: '/settings/calendar',
    load: () => import('./CalendarSettings'),
    texts: ['calendar', 'calendarSettings', 'menstrual'],
    settingsRow: { label: 'settings.calendarTasks', icon: 'calendar_today', order: 10 },
  },
] satisfies PageRoute[];
