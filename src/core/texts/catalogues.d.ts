/**
 * The Spanish documents give the keys that the compiler knows. This is a declaration file
 * so that a namespace may be named before its document is written; until then it takes any key.
 */
export interface Catalogues {
  /**
   * A property name must equal the base name of its file: `loadTexts` builds `es/academic.json`
   * from the namespace, so a differing name would pass the compiler and find no document at run
   * time. The import is a type only and loads nothing.
   */
  academic: typeof import('../../../locales/es/academic.json');
  academicOnboarding: typeof import('../../../locales/es/academicOnboarding.json');
  academicSettings: typeof import('../../../locales/es/academicSettings.json');
  accountOptions: typeof import('../../../locales/es/accountOptions.json');
  addAccountModal: typeof import('../../../locales/es/addAccountModal.json');
  addCategoryModal: typeof import('../../../locales/es/addCategoryModal.json');
  addEventModal: typeof import('../../../locales/es/addEventModal.json');
  admin: typeof import('../../../locales/es/admin.json');
  appInfo: typeof import('../../../locales/es/appInfo.json');
  auth: typeof import('../../../locales/es/auth.json');
  /**
   * Spelled with underscores because the file is. The lookup splits a key at its dots and takes
   * the first part as the namespace, so a name here may hold underscores but no dot.
   */
  bottom_nav_updated: typeof import('../../../locales/es/bottom_nav_updated.json');
  calendar: typeof import('../../../locales/es/calendar.json');
  calendarOnboarding: typeof import('../../../locales/es/calendarOnboarding.json');
  calendarSettings: typeof import('../../../locales/es/calendarSettings.json');
  categoryIcons: typeof import('../../../locales/es/categoryIcons.json');
  collaboration: typeof import('../../../locales/es/collaboration.json');
  comingSoon: typeof import('../../../locales/es/comingSoon.json');
  /**
   * Bundled for both languages, as `errors` is, so `Text` leaves out the '' that a list or group
   * of another catalogue may give while loading. A list adds number paths: `months` allows both
   * `common.months` and `common.months.0`.
   */
  common: typeof import('../../../locales/es/common.json');
  dashboard: typeof import('../../../locales/es/dashboard.json');
  dashboardSettings: typeof import('../../../locales/es/dashboardSettings.json');
  /**
   * A group is a key too: `t('errors.404')` has the type of the object under `404`, so its `title`
   * can be read without a check. With a text fallback the type is string, because the lookup then
   * returns the fallback instead of the group.
   */
  errors: typeof import('../../../locales/es/errors.json');
  eventDetails: typeof import('../../../locales/es/eventDetails.json');
  finance: typeof import('../../../locales/es/finance.json');
  financeFilters: typeof import('../../../locales/es/financeFilters.json');
  financeForms: typeof import('../../../locales/es/financeForms.json');
  financeNotices: typeof import('../../../locales/es/financeNotices.json');
  financeOnboarding: typeof import('../../../locales/es/financeOnboarding.json');
  /**
   * `fetchText('financePage.credited', …)` takes `financePage` from before the first dot, waits
   * for that document and only then looks up `credited`.
   */
  financePage: typeof import('../../../locales/es/financePage.json');
  financeSettings: typeof import('../../../locales/es/financeSettings.json');
  fitness: typeof import('../../../locales/es/fitness.json');
  fitnessOnboarding: typeof import('../../../locales/es/fitnessOnboarding.json');
  fitnessSettings: typeof import('../../../locales/es/fitnessSettings.json');
  helpCenter: typeof import('../../../locales/es/helpCenter.json');
  /**
   * The English document is not compared with this type. A path that only the Spanish one has
   * still compiles, and an English lookup then gives the Spanish text if that document is loaded.
   */
  infoHelp: typeof import('../../../locales/es/infoHelp.json');
  landing: typeof import('../../../locales/es/landing.json');
  legal: typeof import('../../../locales/es/legal.json');
  maintenance: typeof import('../../../locales/es/maintenance.json');
  menstrual: typeof import('../../../locales/es/menstrual.json');
  modules: typeof import('../../../locales/es/modules.json');
  notificationsSettings: typeof import('../../../locales/es/notificationsSettings.json');
  onboarding: typeof import('../../../locales/es/onboarding.json');
  profile: typeof import('../../../locales/es/profile.json');
  projectSettings: typeof import('../../../locales/es/projectSettings.json');
  projects: typeof import('../../../locales/es/projects.json');
  publicRecipes: typeof import('../../../locales/es/publicRecipes.json');
  recipes: typeof import('../../../locales/es/recipes.json');
  recipesSettings: typeof import('../../../locales/es/recipesSettings.json');
  recurringTransactionModal: typeof import('../../../locales/es/recurringTransactionModal.json');
  search: typeof import('../../../locales/es/search.json');
  selfcare: typeof import('../../../locales/es/selfcare.json');
  selfcareSettings: typeof import('../../../locales/es/selfcareSettings.json');
  /**
   * Namespaces match whole: `settings` and `financeSettings` are separate documents, each fetched
   * on its own.
   */
  settings: typeof import('../../../locales/es/settings.json');
  support: typeof import('../../../locales/es/support.json');
  suspended: typeof import('../../../locales/es/suspended.json');
  transactionDetails: typeof import('../../../locales/es/transactionDetails.json');
  transactionModal: typeof import('../../../locales/es/transactionModal.json');
  user: typeof import('../../../locales/es/user.json');
}
