import { defineQuery, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import { changeStoredList } from '@/core/preferences/storedList';
import type { MoneyType } from '../rules/money';

export type FinanceCategory = Omit<Row<'finance_categories'>, 'created_at'>;

export interface CategoryDraft {
  /** The same for every try of one form: the answer to an earlier one may have been lost. */
  id: string;
  name: string;
  type: MoneyType;
  icon: string;
  color: string;
}

const defaults = { type: 'expense', icon: 'category', color: '#3B82F6', is_default: false };

export const categoryRows = ownRows('finance_categories');

const categoriesQuery = defineQuery('finance_categories', readCategories);

/** The user's own ones first, each group by name. */
export const useFinanceCategories = () => useUserQuery(categoriesQuery());

async function readCategories(userId: string): Promise<FinanceCategory[]> {
  const stored = await categoryRows.list(userId);
  const copies = await readCopies(userId).catch(() => []);
  const missing = copies
    .filter(({ id }) => id && !stored.some((row) => row.id === id))
    .map(({ id, name, type, icon, color }) => ({
      ...defaults,
      id,
      user_id: userId,
      name,
      type: type || defaults.type,
      icon: icon || defaults.icon,
      color: color || defaults.color,
    }));
  if (missing.length) await db.from('finance_categories').upsert(missing, { onConflict: 'id' });
  return [...stored, ...missing].sort(
    (one, other) =>
      Number(one.is_default !== false) - Number(other.is_default !== false) ||
      (one.name ?? '').localeCompare(other.name ?? ''),
  );
}

/** The preference document keeps copies of the user's own categories. */
async function readCopies(userId: string): Promise<FinanceCategory[]> {
  const row = await must(
    ownRows('app_user_preferences').select(userId, 'preferences').maybeSingle(),
  );
  const document = row?.preferences as { finance_custom_categories?: unknown } | null | undefined;
  const copies = document?.finance_custom_categories;
  return Array.isArray(copies) ? copies : [];
}

const changeCopies = (userId: string, change: (copies: FinanceCategory[]) => FinanceCategory[]) =>
  changeStoredList(userId, 'finance_custom_categories', change);

export const useCreateCategory = () =>
  useUserMutation(
    async (userId, { id, name, type, icon, color }: CategoryDraft) => {
      const { created_at: _, ...category } = await categoryRows.upsert(userId, {
        ...defaults,
        id,
        name: name.trim(),
        type,
        icon,
        color,
      });
      await changeCopies(userId, (copies) => [...copies, category]).catch((error) =>
        console.warn('Failed to sync custom category to preferences:', error),
      );
      return category;
    },
    { refreshes: ['finance_categories'] },
  );

/** Transactions of the category stay, without one. */
export const useDeleteCategory = () =>
  useUserMutation(
    async (userId, id: string) => {
      await removeCopy(userId, id);
      await categoryRows.remove(userId, id);
      await db
        .from('finance_transactions')
        .update({ category_id: null })
        .eq('user_id', userId)
        .eq('category_id', id);
      return id;
    },
    { refreshes: ['finance_categories', 'finance_transactions'] },
  );

/** Throws unless the server has done it: any page that found the copy without its row would store the row again. */
async function removeCopy(userId: string, id: string) {
  const isCopy = (copy: FinanceCategory) => copy.id === id;
  await changeCopies(userId, (copies) => copies.filter((copy) => !isCopy(copy)));
  // On a slow line the change is queued, and counts as saved.
  await drainQueue('app_user_preferences');
  if ((await readCopies(userId)).some(isCopy)) throw new Error('The copy could not be removed');
}
