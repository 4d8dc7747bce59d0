import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { randomUuid } from '@/core/ids';
import {
  buildRecipeChildRows,
  type LooseParts,
  type Recipe,
  type RecipeChildRows,
  type RecipeColumns,
} from '../rules/recipeMapping';
import { changeCachedBook, PART_OF_TABLE, PART_TABLES, type PartTable, toRecipe } from './book';

export const recipeRows = ownRows('recipes');

const ROWS_OF_TABLE = {
  recipe_ingredients: 'ing',
  recipe_steps: 'steps',
  recipe_tags: 'tagRows',
} as const satisfies Record<PartTable, keyof RecipeChildRows>;

function listsOf(tables: PartTable[], parts: LooseParts) {
  const rows = buildRecipeChildRows(parts);
  return Object.fromEntries(tables.map((table) => [table, rows[ROWS_OF_TABLE[table]]]));
}

/**
 * The columns by which a recipe is written together with the lists that are given. With the lists that
 * the user saw, the database merges them with what is stored by then.
 */
export function listColumns(parts: LooseParts, seen?: LooseParts) {
  const tables = PART_TABLES.filter((table) => parts[PART_OF_TABLE[table]]);
  if (tables.length === 0) return {};
  const before = seen && { before: listsOf(tables, seen) };
  return { new_lists: { ...listsOf(tables, parts), ...before }, lists_version: randomUuid() };
}

type NewRecipe = RecipeColumns & Partial<Pick<Row<'recipes'>, 'created_at'>>;

/** Stores a recipe with its lists. Given the same `id` again, the present values replace the earlier. */
export async function insertRecipe(
  userId: string,
  columns: NewRecipe,
  parts: LooseParts,
  insert = recipeRows.insertOnce,
): Promise<Recipe> {
  const lists = listColumns(parts);
  const recipe = toRecipe({ ...(await insert(userId, { ...columns, ...lists })), ...lists });
  changeCachedBook((book) => [recipe, ...book.filter(({ id }) => id !== recipe.id)]);
  return recipe;
}
