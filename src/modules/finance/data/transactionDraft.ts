/*
 * Turns what a form holds into column values for a transaction row. For a new row every column
 * gets a value, with fallbacks for account, title and date, while for an edit only the columns
 * that the changes touch are set. Both paths send the amount through the same check, which throws
 * a translated message, so a refused draft fails before its row is written.
 */
import { must } from '@/core/data';
import type { Update } from '@/core/data/database.types';
import { toDayKey } from '@/core/dates';
import { sanitizeText } from '@/core/security';
import { fetchText } from '@/core/texts';
import { type MoneyType, readAmount } from '../rules/money';
import { accountRows } from './accounts';
import { categoryRows } from './categories';

/** What a form knows of a transaction. */
export interface TransactionDraft {
  /** Without one it goes to the oldest account. */
  account_id?: string | null;
  /** An id, or a category's name. */
  category_id?: string | null;
  /** In a text, commas group thousands. */
  amount: number | string;
  /** The currency that the form showed. If the account's is another by now, the database converts. */
  entered_in?: string;
  type: MoneyType;
  title: string;
  description?: string | null;
  /** Today, when it is empty. */
  date?: string;
}

/**
 * Tells an id from a category's name, since a draft's category can hold either.
 */
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;
const isId = (value: unknown): value is string => typeof value === 'string' && UUID.test(value);

const note = (text: string | null | undefined) => sanitizeText(text, 500) || null;

/**
 * The lookups are awaited in order, so a user without an account hears of that before an invalid
 * amount. An account that isn't a UUID counts as not given.
 */
export async function newColumns(userId: string, draft: TransactionDraft) {
  return {
    account_id: isId(draft.account_id) ? draft.account_id : await oldestAccount(userId),
    category_id: isId(draft.category_id)
      ? draft.category_id
      : await categoryNamed(userId, draft.category_id),
    amount: await checkAmount(draft.amount),
    entered_in: draft.entered_in ?? null,
    type: draft.type,
    title: sanitizeText(draft.title, 150) || 'Transacción',
    description: note(draft.description),
    date: draft.date || toDayKey(new Date()),
    transfer_id: null,
  };
}

/**
 * A column left out of the result keeps its stored value. A category that is a name, such as
 * 'food', is left out too, while null or '' clears the category.
 */
export async function changedColumns(changes: Partial<TransactionDraft>) {
  const { account_id, category_id, amount, type, title, description, date } = changes;
  const columns: Update<'finance_transactions'> = {};
  if (isId(account_id)) columns.account_id = account_id;
  if (isId(category_id)) columns.category_id = category_id;
  else if (category_id === null || category_id === '') columns.category_id = null;
  if (amount !== undefined) {
    columns.amount = await checkAmount(amount);
    // Goes only with an amount, whose currency it names. Its presence also makes the update watch
    // the row's amount.
    columns.entered_in = changes.entered_in;
  }
  if (type) columns.type = type;
  if (title !== undefined) columns.title = sanitizeText(title, 150);
  if (description !== undefined) columns.description = note(description);
  if (date) columns.date = date;
  return columns;
}

/**
 * Zero, negative numbers and NaN all fail the comparison and throw.
 */
async function checkAmount(value: number | string): Promise<number> {
  const amount = readAmount(value);
  if (amount > 0) return amount;
  throw new Error(await fetchText('financeNotices.invalidAmount'));
}

async function oldestAccount(userId: string): Promise<string> {
  const [oldest] = await must(
    accountRows.select(userId, 'id').eq('is_active', true).order('created_at').limit(1),
  );
  if (oldest) return oldest.id;
  throw new Error(await fetchText('financeNotices.noAccount'));
}

/**
 * Case doesn't matter, but the name has to be unique: 'food' finds 'Food', while 'Food' and 'FOOD'
 * together give null instead of an arbitrary one.
 */
async function categoryNamed(userId: string, name: string | null | undefined) {
  if (!name || name === 'all') return null;
  const categories = await must(categoryRows.select(userId, 'id, name'));
  const matches = categories.filter((one) => one.name.toLowerCase() === name.toLowerCase());
  return (matches.length === 1 && matches[0]?.id) || null;
}
