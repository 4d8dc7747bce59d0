/*
 * Lets the user pick a project's category, or make a new one without leaving the editor. The
 * parent owns the chosen value; only whether the small form is open is kept here. A saved category
 * is selected at once through the same `onChange` that the picker uses.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useAddProjectCategory, useProjectCategories } from '../data/categories';
import { ChipButton } from '../page/Chips';
import { CategoryForm } from './CategoryForm';

export function CategoryField({
  value,
  onChange,
}: {
  value: string;
  onChange: (id: string) => void;
}) {
  const { t } = useTranslation();
  const categories = useProjectCategories();
  const add = useAddProjectCategory();
  const [isAdding, setAdding] = useState(false);
  // The number falls from 1 to 0 when the form closes, which the hook sees as a removal. The
  // wrapper has `tabIndex={-1}` so that it can receive the focus.
  const field = useFocusAfterRemoval<HTMLDivElement>(Number(isAdding));
  // Older projects carry the category's name instead of its id.
  const chosen =
    categories.find(({ id }) => id === value) ??
    categories.find(({ name }) => name.toLowerCase() === value);

  // The picker gets the id of the category found, not `value`, so an old project that carries a
  // name still shows its choice. Its stored value stays until the user picks another.
  return (
    <div ref={field} tabIndex={-1} className="space-y-2 outline-none">
      <div className="flex items-center justify-between text-sm font-medium text-on-surface-variant">
        {t('projectsPage.category.label')}
        <ChipButton
          icon={isAdding ? undefined : 'add'}
          aria-expanded={isAdding}
          onClick={() => setAdding(!isAdding)}
        >
          {t(isAdding ? 'common.cancel' : 'projectsPage.category.new')}
        </ChipButton>
      </div>
      {isAdding && (
        <div className="control-card p-3">
          <CategoryForm
            iconCount={8}
            placeholder={t('projectsPage.category.placeholder')}
            saveText={t('common.save')}
            onSave={async (draft) => {
              // The mutation gives back the whole list, with the new category last. If it fails,
              // the lines below don't run: the form stays open and shows the error.
              const added = (await add.mutateAsync(draft)).at(-1);
              if (added) onChange(added.id);
              setAdding(false);
            }}
          />
        </div>
      )}
      <OptionPicker
        ariaLabel={t('projectsPage.category.label')}
        options={categories.map(({ id, name, icon }) => ({ value: id, label: name, icon }))}
        value={chosen?.id}
        onChange={onChange}
      />
    </div>
  );
}
