/*
 * Reads published recipes and carries them through publishing, moderation, retraction and
 * deletion. Both queries go through `readPublications`, which turns joined rows into recipes with
 * a public photo address. Authors change single rows through `authoredRows`, while publishing and
 * moderating call database functions whose answers pass through `accepted`. Publishing and
 * clearing the history drain the offline queue first, because both work on what the server has
 * stored.
 */
import { defineQuery, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import {
  mapRecipeRow,
  type PublicationNotes,
  type PublicRecipe,
  type Recipe,
  type SourceRow,
} from '../rules/recipeMapping';
import { copyImageToPublicBucket, publicRecipeImageUrl } from './photos';

const TABLE = 'recipe_publications';
const PUBLICATIONS = { refreshes: [TABLE] };

const PUBLICATION_SELECT =
  '*, recipe_publication_notes(notes, rejection_reason, admin_feedback), recipe_publication_ingredients(order_index, name, amount, unit), recipe_publication_steps(step_number, instruction), recipe_publication_tags(tag)';

type PublicationRow = Row<typeof TABLE> &
  SourceRow & { recipe_publication_notes: PublicationNotes | null };

/**
 * Without an owner column the list is not narrowed to the user's own rows, which moderation needs.
 * `mineQuery` therefore adds its own filter on `author_id`.
 */
const visibleRows = ownRows<typeof TABLE, PublicationRow>(TABLE, {
  columns: PUBLICATION_SELECT,
  owner: null,
});
const authoredRows = ownRows(TABLE, { owner: 'author_id' });

/** The publications that this user may see. */
export async function readPublications(
  ...request: Parameters<typeof visibleRows.list>
): Promise<PublicRecipe[]> {
  const rows = await visibleRows.list(...request);
  // The notes are a joined record that may be null, and spreading null adds nothing. Otherwise
  // their fields land beside those of the recipe and replace any of the same name.
  return rows.map(({ recipe_publication_notes: notes, ...row }) => ({
    ...mapRecipeRow(row),
    ...notes,
    imageUrl: publicRecipeImageUrl(row.image_path),
  }));
}

const mineQuery = defineQuery(
  'my_publications',
  (userId) =>
    readPublications(userId, (query) =>
      query.eq('author_id', userId).order('created_at', { ascending: false }),
    ),
  { table: TABLE },
);

/** Read again on every visit: moderators and readers change them. */
export const useMyPublications = () => useUserQuery(mineQuery(), { staleTime: 0 });

const moderationQuery = defineQuery(
  'moderation_queue',
  async (userId) => {
    // The two filters apply together: every pending row comes, but an approved one only with at
    // least one report. A pending row with 2 reports ends up in both lists below.
    const open = await readPublications(userId, (query) =>
      query
        .in('status', ['pending', 'approved'])
        .or('status.eq.pending,reports_count.gt.0')
        .order('created_at'),
    );
    return {
      pending: open.filter(({ status }) => status === 'pending'),
      reported: open.filter(({ reports_count }) => reports_count > 0),
    };
  },
  { dependsOn: [TABLE], persist: false },
);

export const useModerationQueue = () => useUserQuery(moderationQuery(), { staleTime: 0 });

/** The server has understood the request and declined it, for the reason that `code` names. */
export class Refusal extends Error {
  readonly code: string;

  constructor(code: string) {
    super(code);
    this.code = code;
  }
}

/**
 * Only `ok: true` passes. A null answer becomes an empty object and so a `Refusal` with
 * `unknownReason`, as does a refusal that carries no code.
 */
function accepted(answer: unknown, unknownReason: string) {
  const { ok, code, id } = (answer ?? {}) as { ok?: boolean; code?: string; id?: string };
  if (ok !== true) throw new Refusal(code ?? unknownReason);
  return id ?? '';
}

/** Returns the id of the publication, which waits for its review. */
export const usePublishRecipe = () =>
  useUserMutation(
    async (userId, recipe: Pick<Recipe, 'id' | 'image_path'>) => {
      // The server copies the recipe as it has it.
      await drainQueue();
      const answer = await must(db.rpc('publish_recipe', { p_recipe_id: recipe.id }));
      const id = accepted(answer, 'publish_failed');
      // Comes after the submission because the file is named after the new id. A recipe without a
      // photo, or a copy that failed, gives null, and the row is then left as it is.
      const image_path = await copyImageToPublicBucket(userId, id, recipe.image_path);
      if (image_path) {
        // The recipe is already submitted, so a missing photo must not throw.
        await authoredRows.update(userId, { id, image_path }).catch(console.warn);
      }
      return id;
    },
    { refreshes: [mineQuery] },
  );

export interface Moderation {
  publicRecipeId: string;
  action: 'approve' | 'reject' | 'remove';
  feedback?: string;
}

export const useModeratePublicRecipe = () =>
  useUserMutation(async (_userId, { publicRecipeId, action, feedback }: Moderation) => {
    const request = db.rpc('moderate_public_recipe', {
      p_public_id: publicRecipeId,
      p_action: action,
      // The function stores an empty text as null.
      p_feedback: feedback ?? '',
    });
    // The id in the answer is not needed here; the call is made for its throw when the action was
    // declined.
    accepted(await must(request), 'moderation_failed');
  }, PUBLICATIONS);

/** The database withdraws the photo. */
export const useRetractPublication = () =>
  useUserMutation(
    (userId, { id }: Pick<PublicRecipe, 'id'>) =>
      authoredRows.update(userId, { id, status: 'removed' }),
    PUBLICATIONS,
  );

export const useDeletePublication = () =>
  useUserMutation(
    (userId, { id }: Pick<PublicRecipe, 'id'>) => authoredRows.remove(userId, id),
    PUBLICATIONS,
  );

const FINISHED = ['removed', 'rejected'];

export const useClearPublicationHistory = () =>
  useUserMutation(async (userId) => {
    // The deletion picks rows by their stored status, so a change that is still queued has to
    // arrive before it.
    await drainQueue();
    await must(db.from(TABLE).delete().eq('author_id', userId).in('status', FINISHED));
  }, PUBLICATIONS);
