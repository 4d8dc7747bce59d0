/*
 * Puts a search field, a filter button and further buttons in one row. Search text and filters
 * belong to the caller; the row itself only tracks, through useSheet, whether the filter sheet is
 * open. Changes in the sheet go straight to onFiltersChange, so the badge counts along while it is
 * open.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { SearchInput } from '@/ui/SearchInput';
import { useSheet } from '@/ui/useSheet';
import { countFilters, type RecipeFilters } from '../rules/book';
import { RecipeFiltersModal } from './RecipeFiltersModal';

/**
 * The state and its setters, apart from Looks, so that they can be handed on as one object.
 */
export interface SearchRowProps {
  search: string;
  onSearchChange: (search: string) => void;
  filters: RecipeFilters;
  onFiltersChange: (filters: RecipeFilters) => void;
}

interface Looks {
  placeholder: string;
  showFavorites?: boolean;
  /** Further buttons. */
  children?: ReactNode;
}

export function SearchRow({
  search,
  onSearchChange,
  filters,
  onFiltersChange,
  placeholder,
  showFavorites,
  children,
}: SearchRowProps & Looks) {
  const { t } = useTranslation();
  const [isFiltering, setFiltering, close] = useSheet();
  // A count of 0 becomes null, which leaves the badge without a number.
  return (
    <div className="flex min-w-0 flex-1 flex-wrap items-center justify-end gap-1.5">
      <SearchInput
        className="min-w-0 flex-[1_1_9rem]"
        placeholder={placeholder}
        value={search}
        onChange={onSearchChange}
      />
      <HeaderActionButton
        icon="tune"
        label={t('recipes.filters')}
        badge={countFilters(filters) || null}
        onPress={() => setFiltering(true)}
      />
      {children}
      {isFiltering && (
        <RecipeFiltersModal
          filters={filters}
          onChange={onFiltersChange}
          showFavorites={showFavorites}
          onClose={close}
        />
      )}
    </div>
  );
}
