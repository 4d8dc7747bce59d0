/*
 * Shows the categories that aren't defaults in two groups, expenses and incomes, where they can be
 * added and deleted. Both groups filter the result of one query and share one editor and one
 * delete dialog. The lists hold no state: a press on a delete button hands the category up to the
 * section, whose state opens the dialog, and the deletion runs from there.
 */
import { useTranslation } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { AddButton } from '@/ui/AddButton';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { SettingsCard } from '@/ui/SettingsCard';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useSheet } from '@/ui/useSheet';
import { type FinanceCategory, useDeleteCategory, useFinanceCategories } from '../data/categories';
import { CategoryEditor } from '../editors/CategoryEditor';
import { categoryIcon } from '../rules/categories';
import type { MoneyType } from '../rules/money';

/**
 * In the order shown. `type` is what categories are matched by and what the editor receives; the
 * texts are keys. `as const` keeps the literal types, so that `type` fits `MoneyType`.
 */
const groups = [
  {
    type: 'expense',
    title: 'financeFilters.expenses',
    color: 'text-error',
    add: 'financeSettings.addExpenseCategory',
    empty: 'financeSettings.noCustomExpenses',
  },
  {
    type: 'income',
    title: 'financeFilters.incomes',
    color: 'text-success',
    add: 'financeSettings.addIncomeCategory',
    empty: 'financeSettings.noCustomIncomes',
  },
] as const;

/** Only the user's own ones: the default categories stay. */
export function CategoriesSection() {
  const { t } = useTranslation();
  const query = useFinanceCategories();
  const remove = useDeleteCategory();
  // The type doubles as the open state: while it is undefined, no editor is mounted.
  const [adding, setAdding, closeAdding] = useSheet<MoneyType>();
  const [deleting, setDeleting, closeDeleting] = useSheet<FinanceCategory>();
  // Undefined until there is data, which is not the same as an empty list: an empty one shows each
  // group's `empty` text, a missing one the fallback, once below both groups. The headings and add
  // buttons are there in either case.
  const own = query.data?.filter(({ is_default }) => !is_default);

  return (
    <SettingsCard title={t('financeSettings.categories')}>
      {groups.map(({ type, title, color, add, empty }) => (
        <div key={type} className="p-4">
          <div className="mb-3 flex flex-wrap items-center justify-between gap-3">
            <h3 className={`font-medium ${color}`}>{t(title)}</h3>
            <AddButton onPress={() => setAdding(type)}>{t(add)}</AddButton>
          </div>
          {own && (
            <CategoryList
              categories={own.filter((category) => category.type === type)}
              empty={t(empty)}
              onDelete={setDeleting}
            />
          )}
        </div>
      ))}
      {!own && (
        <div className="p-4">
          <QueryFallback query={query} />
        </div>
      )}
      {adding && <CategoryEditor type={adding} onClose={closeAdding} />}
      {deleting && (
        <DeleteDialog
          title={t('financeSettings.deleteCategoryTitle')}
          message={t('financeSettings.deleteCategoryMsg')}
          onDelete={() => remove.mutateAsync(deleting.id)}
          onClose={closeDeleting}
        />
      )}
    </SettingsCard>
  );
}

/**
 * `empty` arrives translated, unlike the category names, which the list translates itself.
 */
interface CategoryListProps {
  categories: FinanceCategory[];
  empty: string;
  onDelete: (category: FinanceCategory) => void;
}

function CategoryList({ categories, empty, onDelete }: CategoryListProps) {
  const { t, language } = useTranslation();
  // A delete button that has the focus disappears along with its category. The negative `tabIndex`
  // lets code focus the list instead, without making it a stop for the Tab key.
  const place = useFocusAfterRemoval<HTMLUListElement>(categories.length);
  return (
    <ul ref={place} tabIndex={-1} className="flex flex-wrap gap-2 outline-none">
      {categories.length === 0 && <li className="text-sm text-on-surface-variant">{empty}</li>}
      {categories.map((category) => {
        // For display alone: the stored name stays in `category`, which is what `onDelete` passes
        // on. The button shows just an icon, so its label carries this name to tell one delete
        // button from the next.
        const name = translateCategoryName(category.name, language);
        return (
          <li
            key={category.id}
            className="flex max-w-full min-w-0 items-center gap-2 rounded-full bg-surface-container pl-4 text-sm font-medium"
          >
            <Icon name={categoryIcon(category)} size={18} />
            <span className="truncate">{name}</span>
            <button
              type="button"
              title={t('common.delete')}
              aria-label={`${t('common.delete')}: ${name}`}
              onClick={() => onDelete(category)}
              className="flex size-11 shrink-0 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:bg-surface-container-high"
            >
              <Icon name="close" size={18} />
            </button>
          </li>
        );
      })}
    </ul>
  );
}
