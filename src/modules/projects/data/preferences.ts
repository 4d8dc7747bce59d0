/*
 * Declares the preferences that belong to projects and reads two of them with a default.
 */
import { usePreferencesStore } from '@/core/preferences';
import type { ProjectCategory } from '../rules/categories';
import { oneOf, VIEW_MODES } from '../rules/vocabulary';

/**
 * Merges into the shared interface. The fields are optional, so readers must expect undefined.
 */
declare module '@/core/preferences/document' {
  interface UserPreferences {
    project_custom_categories?: ProjectCategory[];
    projects_default_view?: string;
    projects_pomodoro_minutes?: number;
    projects_notification_lead_time?: string;
    notif_projects?: boolean;
  }
}

export const useViewMode = () =>
  usePreferencesStore(({ preferences }) =>
    oneOf(VIEW_MODES, preferences.projects_default_view, 'list'),
  );

/**
 * `||` rather than `??`, so a stored 0 gives 25 minutes too.
 */
export const useFocusMinutes = () =>
  usePreferencesStore(({ preferences }) => preferences.projects_pomodoro_minutes || 25);
