/*
 * Edits the name and icon of one category as a local draft and hands it to `onSave`, which decides
 * where it goes. The draft starts from `category`, or from an empty name and the `folder` icon.
 * The form never closes itself; that is left to the parent.
 */
import { useTranslation } from '@/core/texts';
import { IconPicker } from '@/ui/IconPicker';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import type { CategoryDraft } from '../data/categories';
import { iconChoices } from '../page/options';
import { onEnter } from '../page/TaskEntry';

interface CategoryFormProps {
  category?: CategoryDraft;
  placeholder: string;
  saveText: string;
  /** Offers only the first icons. */
  iconCount?: number;
  /**
   * Must reject when saving fails, since that is how the form learns that it has to show an error.
   */
  onSave: (draft: CategoryDraft) => Promise<unknown>;
}

/**
 * Without `iconCount`, `slice(0, undefined)` keeps all the icons; with 8, the first eight are
 * offered.
 */
export function CategoryForm({
  category,
  placeholder,
  saveText,
  iconCount,
  onSave,
}: CategoryFormProps) {
  const { t } = useTranslation();
  const [draft, set] = useDraft({ name: category?.name ?? '', icon: category?.icon ?? 'folder' });
  const saving = useRunOnce();
  const hasName = draft.name.trim() !== '';
  // Checks the name itself because Enter calls it directly, past the disabled button. A name of
  // spaces only counts as empty.
  const save = () => hasName && saving.run(() => onSave(draft));

  return (
    <div className="animate-fade-in space-y-3">
      <TextInput
        autoFocus
        label={t('projectsPage.category.name')}
        placeholder={placeholder}
        error={saving.hasFailed && t(saving.reason ?? 'projectsPage.category.saveFailed')}
        value={draft.name}
        onChange={set('name')}
        onKeyDown={onEnter(save)}
      />
      <IconPicker
        label={t('projectsPage.category.icon')}
        icons={iconChoices(t).slice(0, iconCount)}
        value={draft.icon}
        onChange={set('icon')}
      />
      <PrimaryButton disabled={!hasName} loading={saving.isRunning} onClick={save}>
        {saveText}
      </PrimaryButton>
    </div>
  );
}
