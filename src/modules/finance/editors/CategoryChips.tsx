/*
 * Offers the categories of one money type as chips. The selection belongs to the parent: a press
 * only reports the new id, and the chip lights up once that comes back as the value.
 */
import { useTranslation } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { FilterChip } from '@/ui/FilterChip';
import { useFinanceCategories } from '../data/categories';
import { categoryIcon } from '../rules/categories';
import type { MoneyType } from '../rules/money';

interface CategoryChipsProps {
  type: MoneyType;
  /**
   * An id of the other type lights no chip, yet stays selected until the parent changes it.
   */
  value: string | null;
  onChange: (id: string | null) => void;
}

/** One category or none: pressing the selected one clears it. */
export function CategoryChips({ type, value, onChange }: CategoryChipsProps) {
  const { t, language } = useTranslation();
  // Until the categories have loaded, the list is empty and only the legend shows.
  const { data: categories = [] } = useFinanceCategories();
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">
        {t('financeForms.rule.category')}
      </legend>
      <div className="scroll-row -mx-5 gap-2 px-5 py-1 md:flex-wrap">
        {categories
          .filter((category) => category.type === type)
          .map((category) => (
            <FilterChip
              key={category.id}
              variant="primary"
              icon={categoryIcon(category)}
              label={translateCategoryName(category.name, language)}
              active={category.id === value}
              onPress={() => onChange(category.id === value ? null : category.id)}
            />
          ))}
      </div>
    </fieldset>
  );
}
