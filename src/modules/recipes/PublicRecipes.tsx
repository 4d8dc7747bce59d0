/*
 * Shows the public recipes page: a search row, the user's publication requests and the community
 * list. Search text and filters are held here because the row edits them and the list reads them.
 * The add button loads the recipe editor on demand and opens it over the page.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { loadAhead } from '@/core/platform/idle';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { openLazily } from '@/ui/openLazily';
import { useSheet } from '@/ui/useSheet';
import { CommunityList } from './community/CommunityList';
import { MyPublicationRequests } from './community/MyPublicationRequests';
import { NO_FILTERS } from './rules/book';
import { SearchRow } from './shared/SearchRow';

/**
 * One loader serves both the early load and the click, so both ask for the same module, which the
 * runtime fetches only once.
 */
const loadEditor = () => import('./editors/RecipeEditorModal');
loadAhead(loadEditor);

export default function PublicRecipes() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [search, setSearch] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  // The sheet's value is the loaded module itself: while it is set, the editor is drawn from it,
  // and closing clears the need for a separate flag.
  const [editor, open, close] = useSheet<Awaited<ReturnType<typeof loadEditor>>>();
  useAddButton(() => void openLazily(loadEditor, open));

  return (
    <>
      <TopAppBar title={t('publicRecipes.title')} onBack={() => void navigate('/recipes')} />
      <main className="page-column flex flex-col gap-4 py-4">
        <SearchRow
          placeholder={t('publicRecipes.searchPlaceholder')}
          search={search}
          onSearchChange={setSearch}
          filters={filters}
          onFiltersChange={setFilters}
        />
        <MyPublicationRequests />
        <CommunityList search={search} filters={filters} />
      </main>
      <BottomNav />
      {editor && <editor.RecipeEditorModal onClose={close} />}
    </>
  );
}
