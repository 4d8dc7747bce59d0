/*
 * A sheet that creates a fitness target when none is given, and otherwise edits, completes or
 * deletes the given one. The fields write into one draft, which is trimmed on saving and sent
 * through either the add or the update mutation. A save that succeeds ends with a toast and closes
 * the sheet; deletion takes its own path through the removal hook, which is handed the same
 * `onClose`.
 */
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { type FitnessTarget, useAddFitnessTarget, useUpdateFitnessTarget } from '../data/targets';
import { Tick } from '../page/Tick';
import { useTargetRemoval } from '../page/useTargetRemoval';

export function TargetEditorModal({ target, onClose }: SheetProps<FitnessTarget, 'target'>) {
  const { t } = useTranslation();
  const add = useAddFitnessTarget();
  const update = useUpdateFitnessTarget();
  const { remove, isRemoving } = useTargetRemoval(onClose);
  // Without a target the form starts with empty texts and not completed, so one draft serves both
  // creating and editing.
  const [draft, set, changes] = useDraft({
    title: target?.title ?? '',
    subtitle: target?.subtitle ?? '',
    completed: target?.completed ?? false,
  });

  const save = async () => {
    // Kept as a function because it has two uses: a new target is trimmed here and sent whole,
    // while for an existing one the function itself is passed to `changes`.
    const trimmed = (form: typeof draft) => ({
      ...form,
      title: form.title.trim(),
      subtitle: form.subtitle.trim(),
    });
    // Awaited, so a rejected mutation leaves `save` before the toast and `onClose`, and the sheet
    // stays open with the draft. `id` and `seen` come after the spread, so no changed field can
    // replace them.
    if (target) await update.mutateAsync({ ...changes(trimmed), id: target.id, seen: target });
    else await add.mutateAsync(trimmed(draft));
    showToast({ message: t('fitness.targetSaved'), icon: 'check_circle' });
    onClose();
  };

  return (
    <Sheet title={t(target ? 'fitness.editTarget' : 'fitness.newTarget')} onClose={onClose}>
      <TextInput
        autoFocus={!target}
        label={t('fitness.targetName')}
        value={draft.title}
        onChange={set('title')}
      />
      <TextInput
        label={t('fitness.targetDetails')}
        value={draft.subtitle}
        onChange={set('subtitle')}
      />
      {target && (
        <>
          {/* biome-ignore lint/a11y/noLabelWithoutControl: the tick within is one */}
          <label className="flex cursor-pointer items-center justify-between gap-2 rounded-2xl bg-surface-container py-2 pr-2 pl-4">
            <span>
              <span className="block font-medium">{t('fitness.markCompleted')}</span>
              <span className="text-sm text-on-surface-variant">
                {t('fitness.markCompletedDesc')}
              </span>
            </span>
            <Tick
              label={t('fitness.markCompleted')}
              checked={draft.completed}
              onChange={set('completed')}
            />
          </label>
          <PillButton
            tone="danger"
            icon="delete"
            isBusy={isRemoving}
            onClick={() => remove(target.id)}
          >
            {t('fitness.deleteTarget')}
          </PillButton>
        </>
      )}
      <SaveButton icon="save" disabled={!draft.title.trim()} onPress={save}>
        {t(target ? 'fitness.saveTarget' : 'fitness.createTarget')}
      </SaveButton>
    </Sheet>
  );
}
