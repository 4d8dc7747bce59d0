import type { TextKey, Translate } from '../texts/keys';
import { type Row, rowsOf, type WriteRecord } from './operation';

/** A text for each code, or a function that puts any value of a row into words. */
type Words = Record<string, TextKey> | ((t: Translate, value: never, row: Row) => string);

/**
 * By table and column: the label of the column's field in the editor and, for codes or a list, how a value
 * or an item reads. For example, the stage `done` of a task is "Completado". Two versions of a row are
 * compared by the columns that are named here.
 */
export type ConflictWords = Record<
  string,
  Record<string, TextKey | readonly [label: TextKey, words: Words]>
>;

/** What a table is called, by the beginning of its name; the first match counts. */
const NAMES = {
  finance_transactions: 'modules.finance',
  finance_accounts: 'modules.accounts',
  finance_budgets: 'modules.budgets',
  finance_recurring: 'modules.recurring',
  finance: 'modules.otherFinance',
  calendar_events: 'modules.calendar',
  calendar: 'modules.otherCalendar',
  academic_subjects: 'modules.academic',
  academic_grades: 'modules.grades',
  academic: 'modules.otherAcademic',
  recipe: 'modules.recipes',
  dev_project: 'modules.projects',
  fitness: 'modules.fitness',
  selfcare: 'modules.selfcare',
  app_user_preferences: 'modules.preferences',
} as const satisfies Record<string, TextKey>;

/** What people call a table. */
export function nameOfTable(table: string, t: Translate): string {
  const key = Object.entries(NAMES).find(([start]) => table.startsWith(start))?.[1];
  return key ? t(key, table) : table;
}

/** Also names the row by its title and amount, if the write has them, so that the user knows what to enter again. */
export function nameOfWrite(
  write: Pick<WriteRecord, 'table'> & Partial<Pick<WriteRecord, 'payload' | 'knownRow'>>,
  t: Translate,
): string {
  const row = { ...write.knownRow, ...rowsOf({ payload: write.payload })[0] };
  const title = row.title ?? row.name;
  const table = nameOfTable(write.table, t);
  const amount = [row.amount, row.entered_in].filter(Boolean).join(' ');
  return title ? `${table}: "${title}" ${amount}`.trim() : table;
}
