/*
 * Wraps the deletion of a target into one function and a busy flag for the caller, with a message
 * for either outcome.
 */
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { useRunOnce } from '@/ui/useRunOnce';
import { useDeleteFitnessTarget } from '../data/targets';

/** Deletes a target and says how that went. */
export function useTargetRemoval(onRemoved?: () => void) {
  const { t } = useTranslation();
  const deletion = useDeleteFitnessTarget();
  const { run, isRunning } = useRunOnce(() => showError(t('common.controls.deleteFailed')));
  const remove = (id: string) =>
    void run(async () => {
      // Awaited, so a failed deletion throws here and neither the toast nor `onRemoved` follows.
      await deletion.mutateAsync(id);
      showToast({ message: t('fitness.targetDeleted'), icon: 'delete' });
      onRemoved?.();
    });
  return { remove, isRemoving: isRunning };
}
