/*
 * Lists the public recipes that match a search and filters, with like counts and a mark on those
 * already saved. The query's state picks the view: a spinner while loading, an error with a retry
 * button when there is no data, otherwise the cards or an empty notice. Selecting a card opens a
 * detail sheet over the list.
 */
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { QueryError } from '@/ui/QueryError';
import { Spinner } from '@/ui/Spinner';
import { useSheet } from '@/ui/useSheet';
import { usePublicRecipes, useSavedPublicIds } from '../data/community';
import { countFilters, type RecipeFilters } from '../rules/book';
import { type PublicRecipe, translateRecipeCategory } from '../rules/recipeMapping';
import { CardGrid } from '../shared/CardGrid';
import { isConnectionFailure } from '../shared/failures';
import { bulleted, RecipeCard } from '../shared/RecipeCard';
import { PublicRecipeDetailSheet } from './PublicRecipeDetailSheet';

const BADGE = 'flex items-center gap-1 rounded-full px-2 py-1 text-xs font-semibold shadow-sm';

interface CommunityListProps {
  search: string;
  filters: RecipeFilters;
}

export function CommunityList({ search, filters }: CommunityListProps) {
  const { t } = useTranslation();
  // Search and filters are merged into one flat query argument, so a filter field named search
  // would override the text.
  const list = usePublicRecipes({ search, ...filters });
  // Undefined until the saved ids are read. The list does not wait for them; the badges simply
  // appear later.
  const saved = useSavedPublicIds().data;
  // Keeps the recipe as it was when clicked. The sheet prefers the entry with the same id from the
  // current list, so a like count that went from 4 to 5 shows as 5, and falls back on this copy if
  // the recipe is no longer listed.
  const [opened, open, close] = useSheet<PublicRecipe>();
  const recipes = list.data;

  if (list.isLoading) {
    return (
      <div className="flex flex-col items-center gap-3 py-12 text-on-surface-variant">
        <Spinner size="lg" />
        {t('publicRecipes.loading')}
      </div>
    );
  }
  // Tests for missing data rather than for an error, so recipes already at hand stay visible if a
  // later fetch fails. The hint about the connection is added only for that kind of failure.
  if (!recipes) {
    const reason = isConnectionFailure(list.failureReason)
      ? t('common.controls.needsConnection')
      : '';
    return (
      <QueryError
        message={`${t('publicRecipes.loadError')} ${reason}`}
        onRetry={() => void list.refetch()}
      />
    );
  }
  // Decides what an empty list means: with any search text or filter nothing matched, without them
  // there is nothing published to show.
  const isSearching = search !== '' || countFilters(filters) > 0;
  return (
    <>
      {recipes.length === 0 && (
        <EmptyState
          icon="public"
          title={t(isSearching ? 'publicRecipes.noResults' : 'publicRecipes.empty')}
        />
      )}
      <CardGrid
        items={recipes}
        listId={JSON.stringify([search, filters])}
        className="lg:grid-cols-3"
      >
        {(recipe) => (
          <RecipeCard
            recipe={recipe}
            caption={bulleted(
              recipe.author_name,
              recipe.prep_time,
              translateRecipeCategory(t, recipe.category),
            )}
            onSelect={() => open(recipe)}
          >
            <span className="absolute inset-x-2 top-2 flex flex-row-reverse flex-wrap justify-between gap-1">
              <span className={`${BADGE} bg-surface/90`}>
                <Icon
                  filled
                  name="favorite"
                  size={14}
                  label={t('myPublications.metrics.likes')}
                  className="text-rose-500"
                />
                {recipe.likes_count}
              </span>
              {saved?.has(recipe.id) && (
                <span className={`${BADGE} bg-primary text-on-primary`}>
                  <Icon name="check" size={14} />
                  {t('publicRecipes.savedBadge')}
                </span>
              )}
            </span>
          </RecipeCard>
        )}
      </CardGrid>
      {opened && (
        <PublicRecipeDetailSheet
          recipe={recipes.find(({ id }) => id === opened.id) ?? opened}
          onClose={close}
        />
      )}
    </>
  );
}
