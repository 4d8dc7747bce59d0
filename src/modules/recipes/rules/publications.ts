import type { PublicRecipe } from './recipeMapping';

/** It waits for its review or is published, and can be retracted. */
export const isActive = ({ status }: Pick<PublicRecipe, 'status'>) =>
  status === 'pending' || status === 'approved';

type Counted = Pick<PublicRecipe, 'status' | 'likes_count' | 'saved_count'>;

/** Retracted publications count for nothing; rejected ones lower the rate. */
export function creatorMetrics<Item extends Counted>(publications: readonly Item[]) {
  const kept = publications.filter(({ status }) => status !== 'removed');
  if (kept.length === 0) return undefined;
  const approved = kept.filter(({ status }) => status === 'approved');
  const mostLikes = Math.max(1, ...kept.map((one) => one.likes_count));
  return {
    likes: kept.reduce((sum, one) => sum + one.likes_count, 0),
    copies: kept.reduce((sum, one) => sum + one.saved_count, 0),
    approvalRate: Math.round((approved.length / kept.length) * 100),
    bars: kept.map((publication) => ({
      publication,
      percent: Math.max(6, Math.round((publication.likes_count / mostLikes) * 100)),
    })),
  };
}
