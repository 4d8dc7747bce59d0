// Keeps copies of the preferences in localStorage, so that the first screens need no request.

import { readLocal, readLocalJson, removeLocal, writeLocal } from '../device/localValues';
import type { UserPreferences } from './document';

/** Flags kept per user, each with the name of its copy for the whole device. */
const flags = {
  hasCompletedOnboarding: 'hasCompletedOnboarding',
  academic_onboarding: 'academic_onboarding_completed',
  calendar_onboarding: 'calendar_onboarding_completed',
  finance_onboarding: 'finance_onboarding_completed',
  fitness_onboarding: 'fitness_onboarding_completed',
  recipes_onboarding: 'recipes_onboarding_completed',
  selfcare_onboarding: 'selfcare_onboarding_completed',
  notif_calendar: 'notif_calendar',
  notif_academic: 'notif_academic',
};
const lists = ['dashboard_modules', 'bottom_nav_modules', 'finance_custom_categories'];

/** Preferences that have only a copy for the whole device, under these names. */
const deviceKeys: Record<string, string> = {
  theme: 'theme',
  language: 'app_language',
  calendar_view: 'calendar_preferred_view',
  recipes_use_metric: 'recipes_use_metric',
  recipes_filter_by_prefs: 'recipes_filter_by_prefs',
  recipes_diet: 'recipes_diet',
  recipes_dietary: 'recipes_dietary',
};

/** What the device remembers of the user; empty for one it doesn't know. */
export function readMirrors(userId: string): Partial<UserPreferences> {
  const found: Record<string, unknown> = {};
  for (const flag of Object.keys(flags)) {
    const text = readLocal(`${userId}_${flag}`);
    if (text !== null) found[flag] = text === 'true';
  }
  for (const list of lists) {
    const value = readLocalJson(`${userId}_${list}`);
    if (Array.isArray(value)) found[list] = value;
  }
  return found;
}

/** Copies the given values to the device; an absent value leaves the former copy. */
export function writeMirrors(part: Partial<UserPreferences>, userId: string | null) {
  const write = (key: string, deviceKey: string, text: string) => {
    writeLocal(deviceKey, text);
    if (userId) writeLocal(`${userId}_${key}`, text);
  };

  for (const [key, value] of Object.entries(part)) {
    if (value === undefined || value === null) continue;
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    const deviceKey = deviceKeys[key];
    if (deviceKey) writeLocal(deviceKey, text);
    else if (key in flags) write(key, flags[key as keyof typeof flags], String(value === true));
    else if (lists.includes(key)) write(key, key, text);
  }
}

export const documentKey = (userId: string) => `${userId}_preferences`;

/** The user's whole document as this device last knew it, with the changes made here since. */
export const readDocument = (userId: string) =>
  readLocalJson(documentKey(userId)) as Partial<UserPreferences> | undefined;

export const writeDocument = (userId: string, document: Partial<UserPreferences>) =>
  writeLocal(documentKey(userId), JSON.stringify(document));

/**
 * A diet or a weight leaves the device with its user, like the query cache. The theme and the language
 * stay, and so do the flags and module lists under the user's own id, for the next sign-in.
 */
export function forgetUser(userId: string) {
  const { theme: _theme, language: _language, ...personal } = deviceKeys;
  const own = [documentKey(userId), `${userId}_finance_custom_categories`];
  for (const key of [...own, ...Object.values(personal), ...Object.values(flags), ...lists]) {
    removeLocal(key);
  }
}
