/*
 * Combines the built-in project categories with those the user made, which are stored as one list
 * in the preferences. Reading and writing both pass through `listOf`, so they work on the same
 * repaired form of that list. The three mutations differ only in the function that turns the old
 * list into the new one.
 */
import { useMemo } from 'react';
import { useUserMutation } from '@/core/data';
import { usePreferencesStore } from '@/core/preferences';
import { changeStoredList } from '@/core/preferences/storedList';
import { useTranslation } from '@/core/texts';
import { DEFAULT_PROJECT_CATEGORIES, type ProjectCategory } from '../rules/categories';
import { cutText } from '../rules/vocabulary';

/**
 * What a form may set. The id and the colour are given here when the category is added.
 */
export type CategoryDraft = Pick<ProjectCategory, 'name' | 'icon'>;

const CUSTOM_COLOR = 'bg-primary/10 text-primary border-primary/20';

/**
 * Anything but an array counts as an empty list, and a missing or empty icon becomes `folder`.
 */
const listOf = (stored: ProjectCategory[] | undefined) =>
  Array.isArray(stored) ? stored.map((one) => ({ ...one, icon: one.icon || 'folder' })) : [];

export function useCustomCategories() {
  const stored = usePreferencesStore(({ preferences }) => preferences.project_custom_categories);
  // `listOf` builds a new array on each call, so the memo keeps the same one until the stored list
  // changes.
  return useMemo(() => listOf(stored), [stored]);
}

/** The built-in ones in the user's language, then the user's own. */
export function useProjectCategories(): ProjectCategory[] {
  const { t } = useTranslation();
  const builtIn = DEFAULT_PROJECT_CATEGORIES.map((category) => ({
    ...category,
    name: t(`projectsPage.categories.${category.id}`),
  }));
  return [...builtIn, ...useCustomCategories()];
}

/**
 * `change` gets the stored list rather than the one a component last rendered, and must return a
 * new list.
 */
const changeCategories = (userId: string, change: (list: ProjectCategory[]) => ProjectCategory[]) =>
  changeStoredList<ProjectCategory>(userId, 'project_custom_categories', (stored) =>
    change(listOf(stored)),
  );

/**
 * Adds at the end, and `CategoryField` relies on that order to find the new category.
 */
export const useAddProjectCategory = () =>
  useUserMutation((userId, { name, icon }: CategoryDraft) =>
    changeCategories(userId, (list) => [
      ...list,
      { id: `custom_${Date.now()}`, name: cutText(name, 'category'), icon, color: CUSTOM_COLOR },
    ]),
  );

/**
 * The spread keeps the id and the colour. An id that isn't in the list changes nothing.
 */
export const useUpdateProjectCategory = () =>
  useUserMutation((userId, { id, name, icon }: CategoryDraft & { id: string }) =>
    changeCategories(userId, (list) =>
      list.map((one) => (one.id === id ? { ...one, name: cutText(name, 'category'), icon } : one)),
    ),
  );

/** Its projects keep the id and show as "General". */
export const useDeleteProjectCategory = () =>
  useUserMutation((userId, id: string) =>
    changeCategories(userId, (list) => list.filter((one) => one.id !== id)),
  );
