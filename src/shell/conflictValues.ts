/*
 * Turns the two versions of a row in a sync conflict into pairs of readable texts, the server's
 * first. `differences` picks the columns that really differ and sends arrays to `listPair` and
 * other values to `toText`; the lists stored apart from the row go through `listPair` as well.
 * Names behind ids come from the lists in the query cache, so an id that no cached list holds
 * gives an empty text. Pairs without any text are dropped at the end.
 */
import { queryClient } from '@/core/data';
import { formatCurrency, formatDisplayDate } from '@/core/formats';
import type { SyncConflict } from '@/core/offline';
import type { Row } from '@/core/offline/operation';
import { isSame } from '@/core/offline/sameValues';
import { usePreferencesStore } from '@/core/preferences';
import type { Language, TextKey, Translate } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';

/** Lists that a row is stored with, by the names of their tables. */
export type Lists = Record<string, Row[]>;

/** How the keys of the screens' words for a column's codes begin. */
const WORDS: Record<string, string> = {
  category: 'projectsPage.categories.',
  priority: 'projectsPage.priorities.',
  stage: 'projectsPage.stages.',
  status: 'projectsPage.statuses.',
  type: 'recurringTransactionModal.',
  frequency: 'recurringTransactionModal.frequency',
  recurrence_frequency: 'addEventModal.',
  difficulty: 'recipes.difficulty',
  meal_type: 'recipes.meal',
  'recipes.category': 'recipes.category',
  'selfcare_meals.type': 'recipes.meal',
  'academic_projects.status': 'academicPage.project.status.',
};
/** Codes that the keys spell differently. */
const KEYS: Record<string, TextKey> = {
  'academic_projects.status.in_progress': 'academicPage.project.status.inProgress',
  'academic_projects.type.project': 'academic.projectTypeWork',
  'academic_projects.type.exam': 'academic.projectTypeExam',
  'calendars.type.event': 'calendar.typeEvents',
  'calendars.type.tracking': 'calendar.typeTracking',
};

const LONGEST_TEXT = 80;
/**
 * A whole UUID in lower case; one in capitals would be treated as ordinary text.
 */
const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;
/**
 * Matches anywhere in a column's name, so `icon` also leaves out a column such as `icon_name`.
 */
const APPEARANCE = /color|icon|theme|entered/;

/** What differs between the versions of a conflict, as pairs of the server's and the user's text. */
export function differences(
  { table, localRow, serverRow }: Pick<SyncConflict, 'table' | 'localRow' | 'serverRow'>,
  storedLists: Lists,
  { t, language }: { t: Translate; language: Language },
): [string, string][] {
  // Without a single local row, no column counts as changed.
  const change = localRow && !Array.isArray(localRow) ? localRow : {};
  const columns = Object.keys(change).filter(
    (column) => !APPEARANCE.test(column) && !isSame(serverRow[column], change[column]),
  );
  // The user's side is the server's row with the changes laid over it, since a change may lack
  // what the text needs. If only `amount` changed from 15 to 20, both sides still find the row's
  // `currency`.
  const values = columns.map((column) =>
    Array.isArray(change[column])
      ? listPair(column, [serverRow[column], change[column]], t)
      : [serverRow, { ...serverRow, ...change }].map((row) =>
          toText(table, column, row, t, language),
        ),
  );
  const lists = Object.entries(storedLists).map(([name, stored]) =>
    listPair(name, [stored, (change.new_lists as Lists)[name]], t),
  );
  // A value that became empty stays, as one side still has text. `new_lists` itself is an object,
  // gives two empty texts and drops out here.
  return [...values, ...lists].filter((pair) => pair.some(Boolean)) as [string, string][];
}

/**
 * The checks run from the narrowest form to the widest: ids and dates are strings too, and would
 * otherwise end up as cut-off text.
 */
function toText(table: string, column: string, row: Row, t: Translate, language: Language) {
  const value = row[column];
  if (typeof value === 'number') {
    // A row without a currency of its own takes that of its account.
    const currency = row.currency ?? rowOf(row.account_id)?.currency;
    return currency && /amount|balance|budget|goal/.test(column)
      ? formatCurrency(value, String(currency), language)
      : value.toLocaleString(language);
  }
  // Null, booleans and objects have no text.
  if (typeof value !== 'string') return '';
  if (ID.test(value)) {
    const { name, title } = rowOf(value) ?? {};
    return column === 'category_id'
      ? translateCategoryName(String(name ?? ''), language)
      : String(name ?? title ?? '');
  }
  if (/^\d{4}-\d\d-\d\dT/.test(value)) {
    return new Date(value).toLocaleString(language, { dateStyle: 'medium', timeStyle: 'short' });
  }
  if (/^\d{4}-\d\d-\d\d$/.test(value)) return formatDisplayDate(value, language);
  // The entry for one table wins over the general one: `category` in `recipes` begins with
  // `recipes.category`, elsewhere with `projectsPage.categories.`.
  const words = WORDS[`${table}.${column}`] ?? WORDS[column];
  const key = KEYS[`${table}.${column}.${value}`] ?? (words && value && keyOf(words, value));
  const text = ownCategory(value) ?? value.slice(0, LONGEST_TEXT);
  return key ? t(key as TextKey, text) : text;
}

/**
 * After a dot the code is added as it is; otherwise it continues the word in capitals:
 * `recipes.difficulty` and `very_easy` make `recipes.difficultyVeryEasy`.
 */
const keyOf = (words: string, code: string) =>
  words +
  (words.endsWith('.') ? code : code.replace(/(?:^|_)(\w)/g, (_, one) => one.toUpperCase()));

const ownCategory = (id: string) =>
  usePreferencesStore.getState().preferences.project_custom_categories?.find((one) => one.id === id)
    ?.name;

/** An account, a subject or the like, if the device has it in a list. */
const rowOf = (id: unknown): Row | undefined =>
  queryClient
    .getQueryCache()
    .getAll()
    .flatMap(({ state: { data } }) => (Array.isArray(data) ? data : []))
    .find((row) => id && row?.id === id);

/** The entries that only one of them has, or all if just their order differs. */
function listPair(name: string, lists: unknown[], t: Translate): string[] {
  const texts = lists.map((list) =>
    (Array.isArray(list) ? list : []).map((item) => itemText(name, item, t)),
  );
  const [stored = [], own = []] = texts;
  const only = [
    stored.filter((text) => !own.includes(text)),
    own.filter((text) => !stored.includes(text)),
  ];
  // [a, b] against [b, a] leaves nothing in `only`, yet the joined texts differ, so both lists are
  // shown in full. The same goes for [a, a] against [a].
  const isReordered = only.every((list) => list.length === 0) && String(stored) !== String(own);
  return (isReordered ? texts : only).map((list) => list.filter(Boolean).join(', '));
}

function itemText(name: string, item: Row, t: Translate): string {
  if (name === 'recipe_tags')
    return t(keyOf('recipes.tag', String(item.tag)) as TextKey, String(item.tag));
  if (name === 'schedule') {
    const day = t(`academic.days.${Number(item.day)}` as TextKey, '');
    return `${day} ${item.startTime} - ${item.endTime} ${item.location || item.classroom || ''}`.trim();
  }
  // Parts that are missing, or an amount of 0, leave no gap.
  return [item.name, item.amount, item.text].filter(Boolean).join(' ').slice(0, LONGEST_TEXT);
}
