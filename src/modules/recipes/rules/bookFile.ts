/*
 * Writes the recipe book to an exportable object and reads such a file back. Reading goes in two
 * steps: `readRecipeBookFile` checks the outer shape and the lists, then `importedColumns` brings
 * the single values of an entry into range. The lists of an entry aren't among those columns and
 * have to be stored separately.
 */
import {
  clampServings,
  cut,
  DIFFICULTIES,
  isRecipeCategory,
  type LooseMacros,
  type LooseParts,
  newRecipeColumns,
  type Recipe,
} from './recipeMapping';

/**
 * The day is that of UTC, so near midnight it can differ from the local date.
 */
export const bookFileName = (now: Date) => `recetario-${now.toISOString().slice(0, 10)}.json`;

/**
 * Fields are named one by one, which keeps the id, the favorite mark and the image path out of the
 * file.
 */
export const buildRecipeBookFile = (recipes: readonly Recipe[]) => ({
  app: 'corvelle',
  type: 'recipes',
  version: 1,
  recipes: recipes.map((recipe) => ({
    title: recipe.title,
    description: recipe.description,
    category: recipe.category,
    prep_time: recipe.prep_time,
    difficulty: recipe.difficulty,
    servings: recipe.servings,
    macros: recipe.macros,
    ingredients: recipe.ingredients,
    prep_steps: recipe.prep_steps,
    tags: recipe.tags,
    notes: recipe.notes,
    video_url: recipe.video_url,
  })),
});

/**
 * Other members stay `unknown`, so they must be checked or converted before use.
 */
export type FileEntry = LooseParts & { macros?: LooseMacros | null; [member: string]: unknown };

function isEntry(value: unknown): value is FileEntry {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const { ingredients, prep_steps, tags } = value as FileEntry;
  // A missing or null list passes as an empty one; a string doesn't.
  return [ingredients, prep_steps, tags].every((list) => Array.isArray(list ?? []));
}

/** The recipes of an exported book, or of a bare list. Throws if any of it is something else. */
export function readRecipeBookFile(content: unknown): FileEntry[] {
  const entries = Array.isArray(content) ? content : (content as FileEntry | null)?.recipes;
  // A single bad entry refuses the whole file, while an empty list is accepted.
  if (Array.isArray(entries) && entries.every(isEntry)) return entries;
  throw new Error('Not a recipe book');
}

const text = (value: unknown) => String(value ?? '');

/**
 * Unusable values fall back instead of failing: servings of `dos` become 1 and 150 become 99, and
 * an unknown difficulty ends up as `easy`.
 */
export const importedColumns = (id: string, entry: FileEntry) =>
  newRecipeColumns(id, {
    title: cut(text(entry.title), 120),
    description: text(entry.description ?? entry.desc),
    category: isRecipeCategory(entry.category) ? entry.category : 'general',
    prep_time: text(entry.prep_time),
    difficulty: DIFFICULTIES.find((one) => one === entry.difficulty),
    servings: Number.isFinite(Number(entry.servings)) ? clampServings(Number(entry.servings)) : 1,
    macros: entry.macros,
    notes: text(entry.notes),
    video_url: text(entry.video_url),
  });
