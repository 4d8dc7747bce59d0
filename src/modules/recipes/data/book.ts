/*
 * Reads the user's recipe book with its ingredients, steps and tags, and keeps the cached copy in
 * step with writes. Rows from the server become recipes and get signed photo links before they are
 * cached. Offline writes are replayed on that cached list by the query's applyWrite, which handles
 * deletes, updates and inserts differently. Readers receive the list sorted anew.
 */
import { defineQuery, queryClient, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { applyToRows, buildOptimisticData } from '@/core/offline';
import { deleteSeen } from '@/core/offline/deleteSeen';
import { getTargetId, rowsOf, type WriteRecord } from '@/core/offline/operation';
import { macrosToColumns, mapRecipeRow, type Recipe, type SourceRow } from '../rules/recipeMapping';
import { LINK_RENEWAL_MS, signRecipeImages } from './photos';

const COLUMNS =
  '*, recipe_ingredients(position, name, amount), recipe_steps(position, text), recipe_tags(tag)';

const withParts = ownRows<'recipes', Row<'recipes'> & SourceRow>('recipes', { columns: COLUMNS });

/** Straight from the server and without photo links, newest first. */
export async function readRecipes(userId: string): Promise<Recipe[]> {
  const rows = await withParts.list(userId, (query) =>
    query.order('created_at', { ascending: false }),
  );
  return rows.map(mapRecipeRow);
}

/** Returns the recipe as it was stored, with what other devices have added. */
export async function deleteRecipe(recipe: Recipe): Promise<Recipe> {
  const row = await deleteSeen<Row<'recipes'> & SourceRow>('recipes', recipe, COLUMNS);
  return row ? mapRecipeRow(row) : recipe;
}

export const PART_OF_TABLE = {
  recipe_ingredients: 'ingredients',
  recipe_steps: 'prep_steps',
  recipe_tags: 'tags',
} as const;

export type PartTable = keyof typeof PART_OF_TABLE;
export const PART_TABLES = Object.keys(PART_OF_TABLE) as PartTable[];

/** `new_lists` has the written lists, by their tables; one that it doesn't name stays. */
type Written<Columns> = Columns & { new_lists?: unknown };

/** The record of a new recipe. */
export const toRecipe = ({ new_lists, ...row }: Written<Row<'recipes'>>): Recipe =>
  mapRecipeRow({ ...row, ...(new_lists as SourceRow | null) });

export function withColumns(
  recipe: Recipe,
  { new_lists, ...columns }: Written<Partial<Row<'recipes'>>>,
): Recipe {
  // `before` is split off so that it isn't spread into the recipe with the lists.
  const { before: _seen, ...lists } = (new_lists ?? {}) as SourceRow & { before?: unknown };
  // Later spreads win: the macros go back to their columns first, so that a changed macro column
  // can replace its old value before the row is mapped again.
  const changed = mapRecipeRow({
    ...recipe,
    ...macrosToColumns(recipe.macros),
    ...columns,
    ...lists,
  });
  // Takes the lists that the write doesn't name from the old recipe. If it names just recipe_tags,
  // ingredients and prep_steps are kept. An emptied list arrives as an empty array, which is
  // truthy, and so stays empty.
  const kept = PART_TABLES.filter((table) => !lists[table]).map((table) => PART_OF_TABLE[table]);
  return { ...changed, ...Object.fromEntries(kept.map((part) => [part, recipe[part]])) };
}

function applyToRecipes(book: Recipe[], write: WriteRecord): Recipe[] {
  if (write.method === 'delete') return applyToRows(book, write);
  if (write.method === 'update') {
    const [changes = {}] = rowsOf(write);
    return book.map((one) => (one.id === getTargetId(write) ? withColumns(one, changes) : one));
  }
  const known = new Set(book.map(({ id }) => id));
  const rows = (buildOptimisticData(write) ?? []) as Row<'recipes'>[];
  // Inserts whose id the book already has are skipped, or a replayed write would show its recipe
  // twice.
  return [...rows.filter(({ id }) => !known.has(id)).map(toRecipe), ...book];
}

export const bookQuery = defineQuery(
  'recipes',
  async (userId): Promise<Recipe[]> => signRecipeImages(await readRecipes(userId)),
  { applyWrite: (book, write) => applyToRecipes(book, write) },
);

/**
 * The first map builds a new array, so the sort doesn't reorder the cached one, and each date is
 * parsed once instead of at every comparison.
 */
const newestFirst = (book: Recipe[]) =>
  book
    .map((recipe) => ({ recipe, time: Date.parse(recipe.created_at) }))
    .sort((one, other) => other.time - one.time)
    .map(({ recipe }) => recipe);

export const useRecipes = () =>
  useUserQuery(bookQuery(), { select: newestFirst, refetchInterval: LINK_RENEWAL_MS });

/** Shows a saved change at once: the refetch of a large book takes a while, and may fail. */
export function changeCachedBook(change: (book: Recipe[]) => Recipe[]) {
  const { queryKey } = bookQuery();
  // Setting data would normally stamp it as fresh. Passing the old time back keeps the book as
  // stale as it was, so a due refetch still happens. Without a cached book the updater returns
  // undefined and nothing is stored.
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
  queryClient.setQueryData(queryKey, (book) => book && change(book), { updatedAt });
}
