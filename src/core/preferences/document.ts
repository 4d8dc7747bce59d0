/*
 * Builds the preference documents that the store starts from, and brings partial ones into the
 * current form. The defaults come in layers: `builtIn` extends `newAccount`, the device's theme
 * and language go over that, and `lastPreferences` adds the other local copies. `firstDocument`
 * goes back to `newAccount` and takes a few choices from the values shown so far.
 */
import { readLocal, readLocalJson } from '../device/localValues';
import type { ModuleId } from '../system/settings';

/**
 * One document for all modules. A module adds its own keys, as optional ones, from its folder:
 * `declare module '@/core/preferences/document' { interface UserPreferences { ... } }`.
 */
export interface UserPreferences {
  theme: string;
  language: string;
  calendar_view?: string;
  hasCompletedOnboarding: boolean;
  academic_onboarding: boolean;
  calendar_onboarding: boolean;
  finance_onboarding: boolean;
  fitness_onboarding: boolean;
  recipes_onboarding: boolean;
  selfcare_onboarding: boolean;
  recipes_use_metric: boolean;
  recipes_diet: string;
  recipes_filter_by_prefs: boolean;
  recipes_dietary: unknown;
  dashboard_modules: ModuleId[];
  bottom_nav_modules: ModuleId[];
  notif_calendar: boolean;
  notif_academic: boolean;
  academic_total_career_credits: number;
  academic_approved_credits: number;
  finance_custom_categories: unknown[];
  finance_last_account_id: string | null;
  finance_last_category_id: string | null;
}

/**
 * `normalise` cuts longer lists to this length; the defaults below fill it exactly.
 */
export const PINNED_LIMIT = 3;
const DEFAULT_PINNED: ModuleId[] = ['finance', 'calendar', 'academic'];

/** What every new account starts with. */
const newAccount = {
  hasCompletedOnboarding: false,
  academic_onboarding: false,
  calendar_onboarding: false,
  finance_onboarding: false,
  fitness_onboarding: false,
  recipes_onboarding: false,
  selfcare_onboarding: false,
  dashboard_modules: ['calendar', 'projects', 'fitness', 'finance'] as ModuleId[],
  bottom_nav_modules: DEFAULT_PINNED,
  notif_calendar: true,
  notif_academic: true,
  finance_custom_categories: [],
  finance_last_account_id: null,
  finance_last_category_id: null,
};

/**
 * The two credit totals are not part of a new account's row: they reach the store from here,
 * through `devicePreferences`.
 */
const builtIn: UserPreferences = {
  ...newAccount,
  theme: 'dark',
  language: 'es',
  recipes_use_metric: true,
  recipes_diet: 'omnivore',
  recipes_filter_by_prefs: false,
  recipes_dietary: { vegetarian: false, glutenFree: false, nutFree: false, dairyFree: false },
  academic_total_career_credits: 160,
  academic_approved_credits: 0,
};

/** The theme and the language belong to the device, whoever signs in. */
export function devicePreferences(): UserPreferences {
  return {
    ...builtIn,
    theme: readLocal('theme') ?? builtIn.theme,
    language: readLocal('app_language') ?? builtIn.language,
  };
}

/** The device's copies of the last user's choices, so that the first screens need no request. */
export function lastPreferences(): UserPreferences {
  // Copies are text, and each comparison makes a missing one give its default: metric units on,
  // the filter off.
  return {
    ...devicePreferences(),
    calendar_view: readLocal('calendar_preferred_view') ?? undefined,
    recipes_use_metric: readLocal('recipes_use_metric') !== 'false',
    recipes_diet: readLocal('recipes_diet') ?? builtIn.recipes_diet,
    recipes_filter_by_prefs: readLocal('recipes_filter_by_prefs') === 'true',
    recipes_dietary: readLocalJson('recipes_dietary') ?? builtIn.recipes_dietary,
  };
}

/** The document of an account that has none. */
export function firstDocument(current: UserPreferences, activeModules: string[]) {
  // An empty list leaves the defaults whole, or nothing would be pinned. Otherwise their order
  // holds: with calendar and finance active, the result is `['finance', 'calendar']`.
  const pinned = activeModules.length
    ? DEFAULT_PINNED.filter((id) => activeModules.includes(id))
    : DEFAULT_PINNED;
  // Picked by name, because `current` may hold other keys, such as flags already set, that must
  // not enter the new row.
  const { theme, language, calendar_view } = current;
  const { recipes_use_metric, recipes_diet, recipes_filter_by_prefs, recipes_dietary } = current;
  return {
    ...newAccount,
    theme,
    language,
    calendar_view,
    recipes_use_metric,
    recipes_diet,
    recipes_filter_by_prefs,
    recipes_dietary,
    bottom_nav_modules: pinned,
  };
}

const isSet = (value: unknown) => value !== undefined && value !== null;

/** Older documents write `finances`. */
const withCurrentIds = (ids: unknown[]) => ids.map((id) => (id === 'finances' ? 'finance' : id));

/**
 * An absent list stays absent: a default put in here would be saved by `updatePreferences` as if
 * the user had chosen it.
 */
export function normalise<Part extends Partial<UserPreferences>>(part: Part): Part {
  const result: Partial<UserPreferences> = { ...part };
  const { dashboard_modules: shown, bottom_nav_modules: pinned } = part;
  if (Array.isArray(shown)) result.dashboard_modules = withCurrentIds(shown) as ModuleId[];
  // `['finances', 'fitness', 'recipes', 'calendar']` becomes `['finance', 'fitness', 'recipes']`.
  // A value that is set but is no list gives way to the defaults.
  if (isSet(pinned)) {
    result.bottom_nav_modules = Array.isArray(pinned)
      ? (withCurrentIds(pinned).slice(0, PINNED_LIMIT) as ModuleId[])
      : DEFAULT_PINNED;
  }
  return result as Part;
}
