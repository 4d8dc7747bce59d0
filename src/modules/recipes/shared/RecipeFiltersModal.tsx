/*
 * A sheet for narrowing recipes by category, tag and, on request, favourites. It holds no draft:
 * each tap sends a complete new filter object to the caller, so there is nothing to apply or roll
 * back when the sheet closes.
 */
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { NO_FILTERS, type RecipeFilters } from '../rules/book';
import { ChipGroup } from './ChipGroup';
import { categoryOptions, tagOptions } from './options';

interface RecipeFiltersModalProps {
  filters: RecipeFilters;
  /** Called on every tap: the list changes while the sheet is open. */
  onChange: (filters: RecipeFilters) => void;
  /**
   * Without it the group is left out, but a favoritesOnly that is already set survives the other
   * groups' changes.
   */
  showFavorites?: boolean;
  onClose: () => void;
}

export function RecipeFiltersModal({
  filters,
  onChange,
  showFavorites,
  onClose,
}: RecipeFiltersModalProps) {
  const { t } = useTranslation();
  // The favourites flag is shown as a group with the single option 'only': true becomes ['only'],
  // and an empty choice becomes false again. Clearing sends NO_FILTERS without closing the sheet.
  return (
    <Sheet closesUnasked title={t('recipes.filterTitle')} onClose={onClose}>
      <ChipGroup
        label={t('recipes.filterCategory')}
        options={categoryOptions(t)}
        chosen={filters.categories}
        onChange={(categories) => onChange({ ...filters, categories })}
      />
      <ChipGroup
        label={t('recipes.filterTags')}
        options={tagOptions(t)}
        chosen={filters.tags}
        onChange={(tags) => onChange({ ...filters, tags })}
      />
      {showFavorites && (
        <ChipGroup
          label={t('recipes.filterFavorites')}
          options={[{ value: 'only', label: t('recipes.filterOnlyFavorites'), icon: 'favorite' }]}
          chosen={filters.favoritesOnly ? ['only'] : []}
          onChange={(chosen) => onChange({ ...filters, favoritesOnly: chosen.length > 0 })}
        />
      )}
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={() => onChange(NO_FILTERS)}>
          {t('recipes.filterClear')}
        </PrimaryButton>
        <PrimaryButton type="submit" onClick={onClose}>
          {t('recipes.filterDone')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
