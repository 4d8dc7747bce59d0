/*
 * Describes what the search can find: for a kind of row, the table and column to match, the second
 * line of its hit and the page that opens it. sourcesOf picks the entries for a chip, the search
 * queries them, and the dialog builds the router's state from stateKey and sent. The order of the
 * entries is also the order of the sections on screen.
 */
import type { ModuleId } from '@/core/system/settings';
import type { Translate } from '@/core/texts';

export type SearchChip = 'all' | ModuleId;

/** What the search reads of the eight kinds of rows; each kind has some of it. */
export interface SearchRow {
  id: string;
  title?: string | null;
  name?: string | null;
  color?: string | null;
  type?: string | null;
  amount?: number | null;
  status?: string | null;
  start_time?: string | null;
  category?: string | null;
  day_of_week?: number | null;
  professor_name?: string | null;
  code?: string | null;
  subject_id?: string | null;
  /**
   * Comes from the join in the resources' `columns`.
   */
  subject?: { name?: string | null } | null;
  file_path?: string | null;
  url?: string | null;
}

type SourceKey =
  'finance' | 'projects' | 'events' | 'recipes' | 'fitness' | 'subjects' | 'resources' | 'selfcare';

export interface SearchSource {
  key: SourceKey;
  /** The chip that searches it. */
  chip: ModuleId;
  /**
   * Fitness is not read through this: searchRoutines names its table itself and makes up the
   * `name` shown as the title.
   */
  table: string;
  /** Searched, and shown as the hit's title. */
  column: 'title' | 'name';
  /**
   * What to select, or '*' when left out.
   */
  columns?: string;
  icon: string;
  /**
   * An empty string means that the hit shows no second line.
   */
  secondLine: (row: SearchRow, t: Translate) => string;
  path: string;
  /** The page finds the id of what it should show under this key of the router's state. */
  stateKey: string;
  /**
   * Gives the value to hand to the page in place of the row's id.
   */
  sent?: (row: SearchRow) => string | null | undefined;
}

function shortDay(time: string | null | undefined, t: Translate): string {
  // Without a start there is no date to format, and new Date(null) would show a day in 1970 or the
  // one before.
  if (!time) return '';
  return new Date(time).toLocaleDateString(t('common.locale'), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
  });
}

function teacherOrCode({ professor_name, code }: SearchRow, t: Translate): string {
  // The teacher wins over the code when a subject has both.
  if (professor_name) return t('search.details.teacher', { name: professor_name });
  return code ? t('search.details.code', { code }) : '';
}

function projectStatus({ status }: SearchRow, t: Translate): string {
  // The cast is there for the typed text keys; at run time the status can be any string. No
  // status, or an empty word for it, leaves the second line out.
  const word = status && t(`projectsPage.statuses.${status as 'Active'}`, '');
  return word ? t('search.details.status', { status: word }) : '';
}

function recipeCategory({ category }: SearchRow, t: Translate): string {
  // `high_protein` has its word under `categoryHighProtein`.
  const name = category?.replace(/(?:^|_)(.)/g, (_, letter) => letter.toUpperCase());
  // Without a category, or with an empty word for it, the line falls back to the general word for
  // a recipe.
  return (name && t(`recipes.category${name as 'Lunch'}`, '')) || t('search.details.recipe');
}

function subjectOrCategory({ subject, category }: SearchRow, t: Translate): string {
  // The subject's name says more than the category, so the category is used when the join brought
  // no name.
  if (subject?.name) return subject.name;
  const word = category && t(`academicPage.resource.categories.${category as 'others'}`, '');
  return word || t('search.details.resource');
}

export const sources: SearchSource[] = [
  {
    key: 'finance',
    chip: 'finance',
    table: 'finance_transactions',
    column: 'title',
    icon: 'receipt_long',
    // An expense of 12 reads "- 12". The check is against null, so an amount of 0 is still shown.
    secondLine: ({ type, amount }) => `${type === 'income' ? '+' : '-'} ${amount ?? ''}`,
    path: '/finance',
    stateKey: 'openTransactionId',
  },
  {
    key: 'projects',
    chip: 'projects',
    table: 'dev_projects',
    column: 'title',
    icon: 'folder_open',
    secondLine: projectStatus,
    path: '/projects',
    stateKey: 'openProjectId',
  },
  {
    key: 'events',
    chip: 'calendar',
    table: 'calendar_events',
    column: 'title',
    icon: 'event',
    // Wrapped because shortDay takes the time itself, not the row.
    secondLine: ({ start_time }, t) => shortDay(start_time, t),
    path: '/calendar',
    stateKey: 'openEventId',
  },
  {
    key: 'recipes',
    chip: 'recipes',
    table: 'recipes',
    column: 'title',
    icon: 'restaurant_menu',
    secondLine: recipeCategory,
    path: '/recipes',
    stateKey: 'openRecipeId',
  },
  {
    key: 'fitness',
    chip: 'fitness',
    table: 'fitness_routines',
    column: 'name',
    icon: 'fitness_center',
    // A routine of day 3 is named by that number; null and 0 get the general word for a routine.
    secondLine: ({ day_of_week }, t) =>
      day_of_week ? t('search.details.day', { n: day_of_week }) : t('search.details.routine'),
    path: '/fitness',
    stateKey: 'openRoutineId',
  },
  {
    key: 'subjects',
    chip: 'academic',
    table: 'academic_subjects',
    column: 'name',
    icon: 'school',
    secondLine: teacherOrCode,
    path: '/academic',
    stateKey: 'openSubjectId',
  },
  {
    key: 'resources',
    chip: 'academic',
    table: 'academic_resources',
    column: 'title',
    columns: '*, subject:academic_subjects(name, color)',
    icon: 'folder',
    secondLine: subjectOrCategory,
    path: '/academic',
    stateKey: 'openResourceSubjectId',
    // The page is given the subject that the resource belongs to. A resource without one opens the
    // page with no state.
    sent: ({ subject_id }) => subject_id,
  },
  {
    key: 'selfcare',
    chip: 'selfcare',
    table: 'selfcare_habits',
    column: 'title',
    icon: 'spa',
    secondLine: (_, t) => t('search.details.habit'),
    path: '/selfcare',
    stateKey: 'openHabitId',
  },
];

/**
 * In the order of the buttons. An id also completes the text key search.chips.<id>, so a new chip
 * needs its text as well.
 */
export const searchChips: { id: SearchChip; icon: string }[] = [
  { id: 'all', icon: 'grid_view' },
  { id: 'finance', icon: 'payments' },
  { id: 'projects', icon: 'folder_open' },
  { id: 'calendar', icon: 'event' },
  { id: 'recipes', icon: 'restaurant_menu' },
  { id: 'fitness', icon: 'fitness_center' },
  { id: 'academic', icon: 'school' },
  { id: 'selfcare', icon: 'spa' },
];

/**
 * 'academic' gives both subjects and resources, 'calendar' just the events. Filtering keeps the
 * order of `sources`.
 */
export const sourcesOf = (chip: SearchChip) =>
  sources.filter((source) => chip === 'all' || source.chip === chip);
