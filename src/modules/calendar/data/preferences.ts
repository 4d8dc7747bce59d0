import { savePreferences, usePreferencesStore } from '@/core/preferences';

type CalendarOptions = {
  defaultNotification: string;
  /** `20:00` for a habit, null for a calendar of events. */
  reminderTime: string | null;
  syncGoogle: boolean;
};

type CalendarPreferences = {
  /** Calendar ids, and "academic" for deadlines and classes. */
  hidden?: string[];
  /** Minutes before an event, or "none". */
  default_notification?: string;
  /** By calendar id. */
  settings?: Record<string, CalendarOptions>;
};

declare module '@/core/preferences/document' {
  interface UserPreferences {
    calendar?: CalendarPreferences;
  }
}

export const CALENDAR_VIEWS = [
  { value: 'daily', name: 'viewDaily', icon: 'view_day' },
  { value: 'weekly', name: 'viewWeekly', icon: 'view_week' },
  { value: 'monthly', name: 'viewMonthly', icon: 'calendar_month' },
] as const;

export type CalendarView = (typeof CALENDAR_VIEWS)[number]['value'];

export const DEFAULT_VIEW: CalendarView = 'monthly';

export function usePreferredView() {
  const stored = usePreferencesStore(({ preferences }) => preferences.calendar_view);
  const view = CALENDAR_VIEWS.find(({ value }) => value === stored)?.value ?? DEFAULT_VIEW;
  const setView = (next: CalendarView) => void savePreferences({ calendar_view: next });
  return [view, setView] as const;
}

export const useCalendarPreferences = () =>
  usePreferencesStore(({ preferences }) => preferences.calendar);

/** The object is stored whole, so its other fields are carried over. */
export function updateCalendarPreferences(
  change: (now: CalendarPreferences) => CalendarPreferences,
) {
  const { preferences, updatePreferences } = usePreferencesStore.getState();
  const now = preferences.calendar ?? {};
  return updatePreferences({ calendar: { ...now, ...change(now) } });
}
