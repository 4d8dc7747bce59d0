import { within } from '../within';
import { type UserPreferences, usePreferencesStore } from '.';

export type FirstRunFlag = Extract<
  keyof UserPreferences,
  'hasCompletedOnboarding' | `${string}_onboarding`
>;

const PATIENCE_MS = 3000;

/**
 * A first run may have stood open while its user went through it on another device, and its defaults must not
 * replace those choices. Without an answer from the server, what this device knows counts.
 */
export async function isDoneElsewhere(flag: FirstRunFlag): Promise<boolean> {
  const { userId, fetchPreferences } = usePreferencesStore.getState();
  if (userId && navigator.onLine) await within(PATIENCE_MS, fetchPreferences(userId));
  return usePreferencesStore.getState().preferences[flag] === true;
}
