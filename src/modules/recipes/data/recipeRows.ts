import { must } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { randomUuid } from '@/core/offline/operation';
import {
  buildRecipeChildRows,
  type LooseParts,
  mapRecipeRow,
  type Recipe,
  type RecipeChildRows,
  type RecipeColumns,
} from '../rules/recipeMapping';
import { changeCachedBook, PART_OF_TABLE, PART_TABLES, type PartTable, withPart } from './book';

export const recipeRows = ownRows('recipes');

const ROWS_OF_TABLE = {
  recipe_ingredients: 'ing',
  recipe_steps: 'steps',
  recipe_tags: 'tagRows',
} as const satisfies Record<PartTable, keyof RecipeChildRows>;

const childRows = (table: PartTable, parts: LooseParts) =>
  buildRecipeChildRows(parts)[ROWS_OF_TABLE[table]];

/** The tables of the lists that are given. */
const tablesOf = (parts: LooseParts) => PART_TABLES.filter((table) => parts[PART_OF_TABLE[table]]);

/** A record with these lists as they are stored. */
export const withParts = (recipe: Recipe, parts: LooseParts) =>
  tablesOf(parts).reduce((now, table) => withPart(now, table, childRows(table, parts)), recipe);

/** One request for each table, however many recipes. */
export async function writeRecipeChildRows(recipes: { id: string; parts: LooseParts }[]) {
  for (const table of PART_TABLES) {
    const rows = recipes.flatMap(({ id, parts }) =>
      childRows(table, parts).map((row) => ({ ...row, recipe_id: id })),
    );
    if (rows.length > 0) await must(db.from(table).insert(rows as never));
  }
}

/** The first error is the one to report, so that of cleaning up after it is only logged. */
export const logFailedRollback = (error: unknown) =>
  console.error('A failed write of recipes could not be rolled back:', error);

/** The columns by which an update of a recipe replaces the lists that are given. */
export function listColumns(parts: LooseParts) {
  const lists = tablesOf(parts).map((table) => [table, childRows(table, parts)]);
  if (lists.length === 0) return {};
  return { new_lists: Object.fromEntries(lists), lists_version: randomUuid() };
}

/** Stores a recipe with its lists, or leaves nothing of it. */
export async function insertRecipe(
  userId: string,
  columns: RecipeColumns & Partial<Pick<Row<'recipes'>, 'created_at'>>,
  parts: LooseParts,
): Promise<Recipe> {
  const { id } = columns;
  try {
    const row = await recipeRows.insert(userId, columns);
    await writeRecipeChildRows([{ id, parts }]);
    const recipe = withParts(mapRecipeRow(row), parts);
    changeCachedBook((book) => [recipe, ...book.filter((other) => other.id !== id)]);
    return recipe;
  } catch (error) {
    await recipeRows.remove(userId, id).catch(logFailedRollback);
    throw error;
  }
}
