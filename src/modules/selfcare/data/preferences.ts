/*
 * Adds the self-care choices to the shared preferences document by declaration merging, and reads
 * the two daily goals from it with defaults.
 */
import { usePreferencesStore } from '@/core/preferences';
import type { Goals } from '../rules/day';

export type Focus = 'mind' | 'body' | 'balance';

declare module '@/core/preferences/document' {
  interface UserPreferences {
    selfcare_goal?: Focus;
    /** Glasses of 250 ml. */
    selfcare_water_goal?: number;
    selfcare_sleep_goal?: number;
    /** The three reminder choices are only stored: nothing schedules them. */
    selfcare_notif_water?: boolean;
    selfcare_notif_journal?: boolean;
    selfcare_journal_notif_time?: string;
  }
}

export function useGoals(): Goals {
  // `||` makes a stored 0 count as unset, so a goal is never 0: 0 gives 8, 6 stays 6.
  const water = usePreferencesStore(({ preferences }) => preferences.selfcare_water_goal || 8);
  const sleep = usePreferencesStore(({ preferences }) => preferences.selfcare_sleep_goal || 8);
  return { water, sleep };
}
