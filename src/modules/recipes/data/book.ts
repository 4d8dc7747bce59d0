import { defineQuery, queryClient, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { applyToRows, buildOptimisticData } from '@/core/offline';
import { getTargetId, rowsOf, type WriteRecord } from '@/core/offline/operation';
import { macrosToColumns, mapRecipeRow, type Recipe, type SourceRow } from '../rules/recipeMapping';
import { LINK_RENEWAL_MS, signRecipeImages } from './photos';

const withParts = ownRows<'recipes', Row<'recipes'> & SourceRow>('recipes', {
  columns:
    '*, recipe_ingredients(position, name, amount), recipe_steps(position, text), recipe_tags(tag)',
});

/** Straight from the server and without photo links: all recipes, newest first, or one. */
export async function readRecipes(userId: string, id?: string): Promise<Recipe[]> {
  const rows = await withParts.list(userId, (query) =>
    id ? query.eq('id', id) : query.order('created_at', { ascending: false }),
  );
  return rows.map(mapRecipeRow);
}

export const PART_OF_TABLE = {
  recipe_ingredients: 'ingredients',
  recipe_steps: 'prep_steps',
  recipe_tags: 'tags',
} as const;

export type PartTable = keyof typeof PART_OF_TABLE;
export const PART_TABLES = Object.keys(PART_OF_TABLE) as PartTable[];

export function withColumns(recipe: Recipe, columns: Partial<Row<'recipes'>>): Recipe {
  const { ingredients, prep_steps, tags } = recipe;
  const changed = mapRecipeRow({ ...recipe, ...macrosToColumns(recipe.macros), ...columns });
  return { ...changed, ingredients, prep_steps, tags };
}

/** A recipe's list is always written as a whole, so inserted rows replace it. */
export function withPart(recipe: Recipe, table: PartTable, rows: object[]): Recipe {
  const part = PART_OF_TABLE[table];
  return { ...recipe, [part]: mapRecipeRow({ [table]: rows })[part] };
}

function applyToRecipes(book: Recipe[], write: WriteRecord): Recipe[] {
  if (write.method === 'delete') return applyToRows(book, write);
  if (write.method === 'update') {
    const [{ new_lists, ...changes } = {}] = rowsOf(write);
    const lists = Object.entries(new_lists ?? {}) as [PartTable, object[]][];
    const changed = (recipe: Recipe) =>
      lists.reduce((now, list) => withPart(now, ...list), withColumns(recipe, changes));
    return book.map((one) => (one.id === getTargetId(write) ? changed(one) : one));
  }
  const known = new Set(book.map(({ id }) => id));
  const rows = (buildOptimisticData(write) ?? []) as Row<'recipes'>[];
  return [...rows.filter(({ id }) => !known.has(id)).map(mapRecipeRow), ...book];
}

function applyToParts(book: Recipe[], write: WriteRecord): Recipe[] {
  const lists = new Map<unknown, object[]>();
  for (const row of rowsOf(write)) {
    lists.set(row.recipe_id, [...(lists.get(row.recipe_id) ?? []), row]);
  }
  return book.map((recipe) => {
    const rows = lists.get(recipe.id);
    return rows ? withPart(recipe, write.table as PartTable, rows) : recipe;
  });
}

export const bookQuery = defineQuery(
  'recipes',
  async (userId): Promise<Recipe[]> => signRecipeImages(await readRecipes(userId)),
  {
    dependsOn: PART_TABLES,
    applyWrite: (book, write) =>
      write.table === 'recipes' ? applyToRecipes(book, write) : applyToParts(book, write),
  },
);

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
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
  queryClient.setQueryData(queryKey, (book) => book && change(book), { updatedAt });
}
