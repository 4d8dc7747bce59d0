import { allRows, isDuplicateRow, patchQuery, useUserMutation } from '@/core/data';
import { randomUuid } from '@/core/ids';
import { drainQueue } from '@/core/offline/drainQueue';
import { dropQueuedDeletion } from '@/core/offline/dropQueuedDeletion';
import { insertTogether } from '@/core/offline/insertTogether';
import { type FileEntry, importedColumns } from '../rules/bookFile';
import {
  type LooseParts,
  macrosToColumns,
  newRecipeColumns,
  type Recipe,
  type RecipeColumns,
} from '../rules/recipeMapping';
import { bookQuery, changeCachedBook, deleteRecipe, readRecipes, withColumns } from './book';
import { copyImageInBook, removeRecipePhotos, uploadRecipePhoto } from './photos';
import { insertRecipe, listColumns, recipeRows } from './recipeRows';

const BOOK = { refreshes: ['recipes'] };

export type RecipeValues = Partial<RecipeColumns> & LooseParts;

export const useUploadRecipePhoto = () => useUserMutation(uploadRecipePhoto);

export const useCreateRecipe = () =>
  useUserMutation(
    (userId, values: RecipeValues) =>
      insertRecipe(userId, newRecipeColumns(values.id ?? randomUuid(), values), values),
    BOOK,
  );

/** `recipe` is the record as it was when the editor opened. */
export const useUpdateRecipe = () =>
  useUserMutation(async (userId, edit: { recipe: Recipe; changes: RecipeValues }) => {
    const { id, image_path: oldPhoto, macros } = edit.recipe;
    const { ingredients, prep_steps, tags, ...columns } = edit.changes;
    const lists = listColumns({ ingredients, prep_steps, tags }, edit.recipe);
    // One write, so that a refusal or the user's choice in a conflict holds for the lists too.
    const seen = { ...edit.recipe, ...macrosToColumns(macros) };
    const row = await recipeRows.update(userId, { ...columns, ...lists, id, seen });
    // The answer lacks the lists, which another device may have changed: the version waits for the refetch.
    changeCachedBook((book) =>
      book.map((one) =>
        one.id === id ? withColumns(one, { ...row, ...lists, updated_at: one.updated_at }) : one,
      ),
    );
    if (columns.image_path && columns.image_path !== oldPhoto) void removeRecipePhotos([oldPhoto]);
  }, BOOK);

export const useToggleRecipeFavorite = () =>
  useUserMutation(
    (userId, { id, is_favorite }: Pick<Recipe, 'id' | 'is_favorite'>) =>
      recipeRows.update(userId, { id, is_favorite }),
    {
      optimistic: ({ id, is_favorite }) => [
        patchQuery(bookQuery, (book) =>
          book.map((one) => (one.id === id ? { ...one, is_favorite } : one)),
        ),
      ],
    },
  );

export const useDuplicateRecipe = () =>
  useUserMutation(async (userId, recipe: Recipe) => {
    const image_path = await copyImageInBook(userId, recipe.image_path);
    const columns = newRecipeColumns(randomUuid(), { ...recipe, image_path, is_favorite: false });
    return insertRecipe(userId, columns, recipe);
  }, BOOK);

/** Well beyond the time for which the toast offers to undo. */
const PHOTO_KEPT_MS = 30_000;

const photoRemovals = new Map<string, ReturnType<typeof setTimeout>>();

/** Returns what `useRestoreRecipe` needs to bring the recipe back. */
export const useDeleteRecipe = () =>
  useUserMutation(async (_userId, recipe: Recipe) => {
    const { id } = recipe;
    const snapshot = await deleteRecipe(recipe);
    changeCachedBook((book) => book.filter((other) => other.id !== id));
    const removePhoto = () => {
      photoRemovals.delete(id);
      void removeRecipePhotos([snapshot.image_path]);
    };
    if (snapshot.image_path) photoRemovals.set(id, setTimeout(removePhoto, PHOTO_KEPT_MS));
    return snapshot;
  }, BOOK);

export const useRestoreRecipe = () =>
  useUserMutation(async (userId, recipe: Recipe) => {
    const { id, created_at } = recipe;
    clearTimeout(photoRemovals.get(id));
    photoRemovals.delete(id);
    if (await dropQueuedDeletion('recipes', id)) {
      return changeCachedBook((book) => [recipe, ...book.filter((other) => other.id !== id)]);
    }
    const columns = { ...newRecipeColumns(id, recipe), created_at };
    try {
      await insertRecipe(userId, columns, recipe, recipeRows.insert);
    } catch (error) {
      // The deletion has never arrived: the recipe is still there, as other devices have left it.
      if (!isDuplicateRow(error)) throw error;
    }
  }, BOOK);

/** For an export, which must have what other devices have added since the book was cached. */
export const useReadLatestBook = () =>
  useUserMutation((userId) => drainQueue().then(() => readRecipes(userId)));

/** Adds all entries or none, and returns how many. */
export const useImportRecipes = () =>
  useUserMutation(async (userId, entries: FileEntry[]) => {
    const now = Date.now();
    const rows = entries.map((parts, place) => {
      const id = randomUuid();
      // A millisecond apart, so that the book lists them in the order of the file.
      const created_at = new Date(now - place).toISOString();
      return { ...importedColumns(id, parts), ...listColumns(parts), created_at };
    });
    if (rows.length > 0) await insertTogether(userId, [{ table: 'recipes', rows }]);
    return entries.length;
  }, BOOK);

/** Needs a connection: queued, it would also take the recipes added elsewhere in the meantime. */
export const useDeleteAllRecipes = () =>
  useUserMutation(async (userId) => {
    await drainQueue();
    const photos = await allRows(recipeRows.select(userId, 'id, image_path'));
    await recipeRows.removeWhere(userId, { user_id: userId });
    changeCachedBook(() => []);
    await removeRecipePhotos(photos.map(({ image_path }) => image_path));
  }, BOOK);
