/*
 * Renders the sheet that adds a category of the given money type. The name and the icon live in a
 * draft; the id, the type and a fixed colour join it when the save button is pressed. The sheet
 * closes once the create mutation has resolved, so a rejected one leaves it open with what was
 * entered.
 */
import { useState } from 'react';
import { randomUuid } from '@/core/ids';
import { useTranslation } from '@/core/texts';
import { IconPicker } from '@/ui/IconPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import type { CloseSheet } from '@/ui/useSheet';
import { type CategoryDraft, useCreateCategory } from '../data/categories';
import { expenseCategoryIcons, incomeCategoryIcons } from '../rules/categories';
import type { MoneyType } from '../rules/money';

interface CategoryEditorProps {
  type: MoneyType;
  onClose: CloseSheet;
}

export function CategoryEditor({ type, onClose }: CategoryEditorProps) {
  const { t } = useTranslation();
  const create = useCreateCategory();
  // Drawn once, when the sheet mounts, so that pressing save again after a failed attempt sends
  // the same id and not a second one.
  const [id] = useState(randomUuid);
  const isIncome = type === 'income';
  const icons = isIncome
    ? incomeCategoryIcons.map((icon) => ({ icon, label: t(`categoryIcons.income.${icon}`) }))
    : expenseCategoryIcons.map((icon) => ({ icon, label: t(`categoryIcons.expense.${icon}`) }));
  // The first icon of the type starts out chosen; 'category' steps in only if that type's list is
  // empty.
  const [draft, set] = useDraft<Pick<CategoryDraft, 'name' | 'icon'>>({
    name: '',
    icon: icons[0]?.icon ?? 'category',
  });

  return (
    <Sheet
      title={t(`addCategoryModal.${isIncome ? 'addIncomeTitle' : 'addExpenseTitle'}`)}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label={t('addCategoryModal.nameLabel')}
        placeholder={t('addCategoryModal.namePlaceholder')}
        maxLength={60}
        value={draft.name}
        onChange={set('name')}
      />
      <IconPicker
        label={t('addCategoryModal.iconLabel')}
        icons={icons}
        value={draft.icon}
        onChange={set('icon')}
      />
      <SaveButton
        onCancel={onClose}
        disabled={!draft.name.trim()}
        onPress={() =>
          create.mutateAsync({ ...draft, id, type, color: 'bg-primary' }).then(onClose)
        }
      />
    </Sheet>
  );
}
