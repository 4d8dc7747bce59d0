/*
 * Reads the approved community recipes and handles liking, reporting and copying them into the
 * user's book. Likes and copies are cached as plain lists and turned into sets on reading, which
 * gives the detail view a quick lookup by publication id. A like is patched into the cached likes
 * and community lists before the server answers, and a copy is added to the cached copies once it
 * is stored. Toggles pass through one shared promise, so their order is that of the taps.
 */
import {
  allRows,
  defineQuery,
  isDuplicateRow,
  must,
  patchQuery,
  queryClient,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import { foldText, searchPattern } from '@/core/formats';
import { randomUuid } from '@/core/ids';
import { drainQueue } from '@/core/offline/drainQueue';
import { newRecipeColumns, type PublicRecipe } from '../rules/recipeMapping';
import { copyPublicImageToBook } from './photos';
import { readPublications } from './publications';
import { insertRecipe, recipeRows } from './recipeRows';

const likeRows = ownRows('recipe_publication_likes');
const reportRows = ownRows('recipe_publication_reports');

/** Most liked first. `categories` and `tags` are joined by commas, as in the query's key. */
export async function readCommunity(userId: string, search = '', categories = '', tags = '') {
  const recipes = await readPublications(userId, (query) => {
    // The builder is changed in place, which is why the results of these filter calls needn't be
    // kept.
    query.eq('status', 'approved');
    if (search) query.regexIMatch('title', searchPattern(search));
    if (categories) query.in('category', categories.split(','));
    return query
      .order('likes_count', { ascending: false })
      .order('created_at', { ascending: false });
  });
  // An empty string must give an empty list here, because splitting it would give one empty tag. A
  // recipe needs all the wanted tags, while one matching category is enough: 'quick,vegan' drops a
  // recipe tagged just 'quick'.
  const wanted = tags ? tags.split(',') : [];
  return recipes.filter((recipe) => wanted.every((tag) => recipe.tags.includes(tag)));
}

const communityQuery = defineQuery('public_recipes', readCommunity, {
  dependsOn: ['recipe_publications'],
  persist: false,
});

interface CommunityFilters {
  search?: string;
  categories?: readonly string[];
  tags?: readonly string[];
}

/**
 * Sorting makes the same choice share one cache entry: ['b', 'a'] and ['a', 'b'] both give 'a,b'.
 * The filter returns a new array, so the sort leaves the caller's list alone.
 */
const joined = (ids: readonly string[] = []) => ids.filter(Boolean).sort().join(',');

/** Read again on every visit, or a recipe just approved would be missing beside its author's list. */
export const usePublicRecipes = ({ search = '', categories, tags }: CommunityFilters = {}) =>
  useUserQuery(communityQuery(foldText(search.trim()), joined(categories), joined(tags)), {
    staleTime: 0,
  });

/**
 * Just the recipes with a source_public_id matter here, both in the select and when deciding
 * whether a written row belongs to this list.
 */
const copiesQuery = defineQuery(
  'saved_public_ids',
  (userId) =>
    allRows(recipeRows.select(userId, 'id, source_public_id').not('source_public_id', 'is', null)),
  { table: 'recipes', matches: (recipe) => Boolean(recipe.source_public_id) },
);

const sourcesOf = (copies: { source_public_id: string | null }[]) =>
  new Set(copies.map((copy) => copy.source_public_id));

/** The publications of which the book has a copy. */
export const useSavedPublicIds = () => useUserQuery(copiesQuery(), { select: sourcesOf });

// A list in the cache, because a set doesn't survive being persisted.
const likesQuery = defineQuery(
  'my_public_likes',
  async (userId) => (await likeRows.list(userId)).map((like) => like.public_recipe_id),
  { dependsOn: ['recipe_publication_likes'] },
);

const toSet = (ids: string[]) => new Set(ids);

export const useMyPublicLikes = () => useUserQuery(likesQuery(), { select: toSet });

async function toggleLike(userId: string, id: string) {
  // Queued writes go first, so that the lookup below sees the state they leave behind.
  await drainQueue();
  const like = await must(likeRows.select(userId).eq('public_recipe_id', id).maybeSingle());
  if (like) return likeRows.remove(userId, like.id);
  // A duplicate row means the like is there already, which is the wanted result. Other errors are
  // thrown on.
  await likeRows.insert(userId, { public_recipe_id: id }).catch((error) => {
    if (!isDuplicateRow(error)) throw error;
  });
}

/**
 * The end of the chain of toggles, shared by all users of the hook. The catch before the next link
 * keeps one failed toggle from blocking those after it, while the promise returned to the caller
 * still rejects.
 */
let lastToggle: Promise<unknown> = Promise.resolve();

export const useTogglePublicLike = () =>
  useUserMutation(
    (userId, id: string) => {
      // One after the other, or two quick taps would both find the same state.
      lastToggle = lastToggle.catch(() => {}).then(() => toggleLike(userId, id));
      return lastToggle;
    },
    {
      refreshes: ['my_publications'],
      optimistic(id) {
        // Undefined when no likes are cached, which then counts as not liked.
        const wasLiked = queryClient.getQueryData(likesQuery().queryKey)?.includes(id);
        // Moves the count by one against the old state: 4 becomes 3 if it was liked and 5 if not.
        // The lower bound keeps an outdated 0 from turning into -1.
        const recount = (recipe: PublicRecipe) => ({
          ...recipe,
          likes_count: Math.max(0, recipe.likes_count + (wasLiked ? -1 : 1)),
        });
        return [
          patchQuery(likesQuery, (ids) =>
            wasLiked ? ids.filter((one) => one !== id) : [...ids, id],
          ),
          patchQuery(communityQuery, (list) =>
            list.map((recipe) => (recipe.id === id ? recount(recipe) : recipe)),
          ),
        ];
      },
    },
  );

export type ReportReason = 'spam' | 'inappropriate' | 'copyright' | 'other';

/** A second report of the same recipe is refused as a duplicate row. */
export const useReportPublicRecipe = () =>
  useUserMutation(
    (userId, { publicRecipeId, reason }: { publicRecipeId: string; reason: ReportReason }) =>
      reportRows.insert(userId, { public_recipe_id: publicRecipeId, reason }),
    { refreshes: [communityQuery] },
  );

export async function copyIntoBook(userId: string, publication: PublicRecipe) {
  // The fields after the spread replace those of the publication: notes and video start empty, and
  // the photo is copied for this user. The copy has its own id, and source_public_id ties it to
  // the publication, which is how it is found again as saved.
  const columns = newRecipeColumns(randomUuid(), {
    ...publication,
    notes: '',
    video_url: '',
    image_path: await copyPublicImageToBook(userId, publication.image_path),
    source_public_id: publication.id,
  });
  return insertRecipe(userId, columns, publication);
}

export const useAddPublicRecipeToBook = () =>
  useUserMutation(
    async (userId, publication: PublicRecipe) => {
      // Awaited before the cache is touched, so a failed copy isn't marked as saved.
      const { id, source_public_id } = await copyIntoBook(userId, publication);
      // At once, or the button would offer a second copy until the refetch is through.
      queryClient.setQueryData(
        copiesQuery().queryKey,
        (copies) => copies && [...copies, { id, source_public_id }],
      );
    },
    { refreshes: ['recipes', 'recipe_publications'] },
  );
