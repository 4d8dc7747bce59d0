import { must, RequestError } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { useOfflineStore } from '@/core/offline';
import { isUndecided } from '@/core/offline/failures';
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
export async function writeRecipeChildRows(
  recipes: { id: string; parts: LooseParts }[],
  tables = PART_TABLES,
) {
  for (const table of tables) {
    const rows = recipes.flatMap(({ id, parts }) =>
      childRows(table, parts).map((row) => ({ ...row, recipe_id: id })),
    );
    if (rows.length > 0) await must(db.from(table).insert(rows as never));
  }
}

/** The first error is the one to report, so that of cleaning up after it is only logged. */
export const logFailedRollback = (error: unknown) =>
  console.error('A failed write of recipes could not be rolled back:', error);

/** After this the queue takes an edit over, as it does with any write that hangs. */
const PATIENCE_MS = 6000;

/** Replaces the lists that are given, all or none. */
export async function replaceParts(id: string, parts: LooseParts) {
  const tables = tablesOf(parts);
  if (tables.length === 0) return;
  const { online, pending } = useOfflineStore.getState();
  if (online && pending === 0) {
    const p_lists = Object.fromEntries(tables.map((table) => [table, childRows(table, parts)]));
    const answer = await db
      .rpc('replace_recipe_lists', { p_recipe_id: id, p_lists })
      .abortSignal(AbortSignal.timeout(PATIENCE_MS));
    if (!answer.error) return;
    if (!isUndecided(answer)) throw new RequestError(answer.error, answer.status);
  }
  // Issued together, an insert is queued behind its delete: the device never has the delete alone.
  await Promise.all(
    tables.flatMap((table) => [
      must(db.from(table).delete().eq('recipe_id', id)),
      writeRecipeChildRows([{ id, parts }], [table]),
    ]),
  );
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
