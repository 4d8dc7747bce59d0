/*
 * Filters the recipe book and shows the result as a grid of cards, or a message when nothing is
 * left. The search and filters come from the caller, and the dietary preferences from the store
 * can add further tags. A selected card reports just its id.
 */
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { dietaryOf } from '../data/preferences';
import { FavoriteButton } from '../detail/FavoriteButton';
import { filterRecipeBook, type RecipeFilters, requiredTags } from '../rules/book';
import { type Recipe, translateRecipeCategory } from '../rules/recipeMapping';
import { CardGrid } from '../shared/CardGrid';
import { bulleted, RecipeCard } from '../shared/RecipeCard';

/** On wide screens the newest recipe takes half a row, the next two a quarter each, the rest a third. */
const WIDE_COLUMNS =
  'lg:grid-cols-12 lg:*:col-span-4 lg:*:first:col-span-6 lg:*:only:col-span-12 lg:*:nth-2:col-span-3 lg:*:nth-3:col-span-3';

interface RecipeListProps {
  book: Recipe[];
  search: string;
  filters: RecipeFilters;
  onSelect: (id: string) => void;
  onAdd: () => void;
}

export function RecipeList({ book, search, filters, onSelect, onAdd }: RecipeListProps) {
  const { t } = useTranslation();
  const preferences = usePreferencesStore((store) => store.preferences);
  // Adds nothing unless the user has switched on filtering by preferences.
  const required = preferences.recipes_filter_by_prefs ? requiredTags(dietaryOf(preferences)) : [];
  // Builds new objects, so the caller's `filters` keep only the tags chosen there: a chosen tag A
  // and a required tag B are filtered as A and B, but only A stays in `filters`.
  const shown = filterRecipeBook(book, search, {
    ...filters,
    tags: [...filters.tags, ...required],
  });

  // An empty result after a search says that nothing was found, and a search of only spaces
  // doesn't count as one. Otherwise the message offers to add a recipe.
  if (shown.length === 0) {
    return search.trim() ? (
      <EmptyState
        icon="search_off"
        title={t('recipes.noResults')}
        description={t('recipes.noResultsDesc')}
      />
    ) : (
      <EmptyState
        icon="restaurant_menu"
        title={t('recipes.emptyState')}
        description={t('recipes.emptyStateHint')}
        retryText={t('recipes.newRecipe')}
        onRetry={onAdd}
      />
    );
  }
  // `listId` is built from the content of the search and filters, so a new object with equal
  // values gives the same id. On wide screens the twelve columns are filled as 6 + 3 + 3 and then
  // 4 + 4 + 4, and a single recipe takes all twelve. The favorite button is a sibling of the card,
  // so pressing it doesn't bubble into the card.
  return (
    <CardGrid items={shown} listId={JSON.stringify([search, filters])} className={WIDE_COLUMNS}>
      {(recipe) => (
        <>
          <RecipeCard
            recipe={recipe}
            caption={bulleted(translateRecipeCategory(t, recipe.category), recipe.prep_time)}
            onSelect={() => onSelect(recipe.id)}
          />
          <FavoriteButton
            recipe={recipe}
            label={t('recipesPage.favoriteOf', { title: recipe.title })}
            className="absolute top-2 right-2 bg-surface/90 shadow-sm"
          />
        </>
      )}
    </CardGrid>
  );
}
