/** Tables whose writes wait on the device while there is no connection. */
export const OFFLINE_TABLES: ReadonlySet<string> = new Set([
  'app_user_preferences',
  'finance_accounts',
  'finance_transactions',
  'finance_transfers',
  'finance_recurring_transactions',
  'finance_receipts',
  'finance_budgets',
  'calendars',
  'calendar_events',
  'calendar_tracking_logs',
  'academic_subjects',
  'academic_class_sessions',
  'academic_projects',
  'academic_grades',
  'academic_resources',
  'academic_semesters',
  'recipes',
  'recipe_ingredients',
  'recipe_steps',
  'recipe_tags',
  'recipe_meal_plans',
  'recipe_publications',
  'recipe_publication_likes',
  'recipe_publication_reports',
  'dev_projects',
  'dev_project_tasks',
  'dev_project_minutes',
  'dev_project_bin',
  'fitness_weekly_routines',
  'fitness_routine_exercises',
  'fitness_day_statuses',
  'fitness_targets',
  'selfcare_daily_entries',
  'selfcare_water_logs',
  'selfcare_meals',
  'selfcare_steps',
]);

/** Tables whose rows change a counter by their `amount`, up or down. The counter stops at zero. */
export const STEP_TABLES: ReadonlySet<string> = new Set(['selfcare_steps']);

/** Lists whose items are merged when two devices have changed them. */
export const MERGED_COLUMNS: ReadonlySet<string> = new Set(['recurrence_exceptions', 'schedule']);

/**
 * Columns that are never compared: the database stores something else than was sent, or they only say when
 * the user has changed another column of the same update.
 */
export const UNCOMPARED_COLUMNS: ReadonlySet<string> = new Set([
  'updated_at',
  'new_lists',
  'instead_of',
  'entered_scale',
  'completed_at',
  'archived_at',
]);
