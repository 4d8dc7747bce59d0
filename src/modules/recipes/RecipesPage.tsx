/*
 * Shows the user's recipe book with today's section, a toolbar and the list, and opens sheets for
 * the editor, a recipe's details and the planner. Every opening, whether from a click, the add
 * button or a page request, goes through one function that loads the sheets' code first and then
 * names the sheet to show. On a first run the onboarding takes the place of the sheets.
 */
import { Suspense, useState } from 'react';
import { loadAhead } from '@/core/platform/idle';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton, usePageRequest } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { QueryFallback } from '@/ui/ListState';
import { lazyPart } from '@/ui/lazyPart';
import { openLazily } from '@/ui/openLazily';
import { useSheet } from '@/ui/useSheet';
import { useRecipes } from './data/book';
import { BookToolbar } from './page/BookToolbar';
import { RecipeList } from './page/RecipeList';
import type { OpenSheet } from './page/RecipeSheets';
import { RecipesPageSkeleton } from './page/RecipesPageSkeleton';
import { Today } from './page/Today';
import { NO_FILTERS } from './rules/book';

/**
 * Kept as a named function so that the early load, the later opening and the state's type all
 * refer to the same module.
 */
const loadSheets = () => import('./page/RecipeSheets');
loadAhead(loadSheets);
const RecipesOnboarding = lazyPart(() => import('./page/RecipesOnboarding'));

export default function RecipesPage() {
  const { t } = useTranslation();
  const recipes = useRecipes();
  const book = recipes.data;
  // An unset preference counts as a first run just as false does.
  const isFirstRun = usePreferencesStore(({ preferences }) => !preferences.recipes_onboarding);
  const [search, setSearch] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  // Holds the loaded code, while the state below says which sheet is open. The code stays after a
  // sheet closes, so the component remains mounted.
  const [sheets, setSheets] = useState<Awaited<ReturnType<typeof loadSheets>>>();
  const [sheet, show, close] = useSheet<OpenSheet>();
  // Nothing is shown until the module has arrived; then both states are set in the same callback.
  const open = (next: OpenSheet) =>
    void openLazily(loadSheets, (loaded) => {
      setSheets(loaded);
      show(next);
    });
  const addRecipe = () => open({ name: 'editor' });
  const showRecipe = (id: string) => open({ name: 'detail', id });
  const openPlanner = () => open({ name: 'planner' });

  useAddButton(addRecipe);
  // Requests for other names are ignored here.
  usePageRequest('openModal', (name) => name === 'recipe' && addRecipe());
  // The sheet is asked for first, without waiting for the book. If the book has been read but
  // lacks the id, it is fetched again; if it has not been read yet, no extra fetch is started.
  usePageRequest('openRecipeId', (id) => {
    showRecipe(id);
    // The search also finds what another device has added since the book was read.
    if (book && !book.some((recipe) => recipe.id === id)) void recipes.refetch();
  });

  // Must stay below the hooks, since React needs them to run in the same order on each render.
  if (recipes.isLoading) return <RecipesPageSkeleton />;
  return (
    <>
      <TopAppBar title={t('dashboard.moduleRecipes')} />
      <main className="page-column flex flex-col gap-4 py-4">
        <BookToolbar
          search={search}
          onSearchChange={setSearch}
          filters={filters}
          onFiltersChange={setFilters}
          onOpenPlanner={openPlanner}
        />
        {book ? (
          <>
            <Today book={book} onSelect={showRecipe} onOpenPlanner={openPlanner} />
            <RecipeList
              book={book}
              search={search}
              filters={filters}
              onSelect={showRecipe}
              onAdd={addRecipe}
            />
          </>
        ) : (
          <QueryFallback query={recipes} />
        )}
      </main>
      <BottomNav />
      <Suspense>
        {isFirstRun ? (
          <RecipesOnboarding />
        ) : (
          sheets && (
            <sheets.RecipeSheets sheet={sheet} open={show} close={close} book={book ?? []} />
          )
        )}
      </Suspense>
    </>
  );
}
