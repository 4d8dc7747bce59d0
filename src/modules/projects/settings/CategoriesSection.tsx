/*
 * Lists the custom project categories in the settings, with one form above them for both adding
 * and editing. The sheet's value decides what shows: nothing when closed, a blank form for an
 * empty object, and a filled one when it holds a category. A save closes the form, and so does
 * deleting the category being edited.
 */
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useSheet } from '@/ui/useSheet';
import {
  useAddProjectCategory,
  useCustomCategories,
  useDeleteProjectCategory,
  useUpdateProjectCategory,
} from '../data/categories';
import { CategoryForm } from '../editors/CategoryForm';
import type { ProjectCategory } from '../rules/categories';

/**
 * A failed save leaves the form open, and the rejection goes back to CategoryForm through the
 * promise onSave returns. A failed delete is handled here with an error toast.
 */
export function CategoriesSection() {
  const { t } = useTranslation();
  const categories = useCustomCategories();
  const add = useAddProjectCategory();
  const update = useUpdateProjectCategory();
  // While a delete runs, its `variables` hold the id it was called with, so the other rows keep
  // their delete buttons enabled.
  const remove = useDeleteProjectCategory();
  const [form, open, close] = useSheet<{ category?: ProjectCategory }>();
  // The heading has tabIndex -1 so that code can focus it without adding a tab stop. The hook goes
  // by the number of categories and by whether the form is open.
  const heading = useFocusAfterRemoval<HTMLHeadingElement>(categories.length, form ? 1 : 0);
  // Its id is also the form's key. Switching from one category to another, or to adding, mounts a
  // new form, so nothing typed for the last one carries over.
  const edited = form?.category;
  // While this holds, the add button reads as cancel and closes the form. During an edit the same
  // button opens a blank form instead.
  const isAdding = form && !edited;

  return (
    <SettingsCard icon="category" title={t('projectSettings.categories.title')}>
      <div className="flex flex-wrap items-center justify-between gap-3 p-4">
        <h3 ref={heading} tabIndex={-1} className="font-medium outline-none">
          {t('projectSettings.categories.own', { n: categories.length })}
        </h3>
        <AddButton onPress={isAdding ? close : () => open({})}>
          {t(isAdding ? 'common.cancel' : 'projectSettings.categories.create')}
        </AddButton>
      </div>
      {form && (
        <div className="px-4 pt-1 pb-4">
          <div className="flex flex-wrap-reverse items-center justify-end">
            <h3 className="max-w-full flex-1 font-semibold">
              {t(
                edited
                  ? 'projectSettings.categories.editTitle'
                  : 'projectSettings.categories.newTitle',
              )}
            </h3>
            <IconButton icon="close" label={t('common.close')} onPress={close} className="-mr-2" />
          </div>
          <CategoryForm
            key={edited?.id}
            category={edited}
            placeholder={t('projectSettings.categories.placeholder')}
            saveText={t(edited ? 'common.save' : 'projectSettings.categories.add')}
            onSave={(draft) =>
              (edited
                ? update.mutateAsync({ ...draft, id: edited.id })
                : add.mutateAsync(draft)
              ).then(close)
            }
          />
        </div>
      )}
      {categories.length === 0 && (
        <p className="p-4 text-sm text-on-surface-variant">
          {t('projectSettings.categories.none')}
        </p>
      )}
      {categories.map((category) => (
        <SettingsRow key={category.id} icon={category.icon} title={category.name}>
          <div className="-mr-2 flex">
            <IconButton
              icon="edit"
              label={t('projectSettings.categories.edit')}
              onPress={() => open({ category })}
            />
            <IconButton
              icon="delete"
              variant="danger"
              label={t('projectSettings.categories.delete')}
              disabled={remove.isPending && remove.variables === category.id}
              onClickCapture={ignoreSecondPress}
              onPress={() =>
                remove.mutateAsync(category.id).then(
                  () => edited?.id === category.id && close(),
                  () => showError(t('common.controls.deleteFailed')),
                )
              }
            />
          </div>
        </SettingsRow>
      ))}
    </SettingsCard>
  );
}
