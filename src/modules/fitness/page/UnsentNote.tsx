import { useIsMutating } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { useFitnessOfflineSync } from '../data/syncQueue';

/** Says that a workout or routine still waits on the device. */
export function UnsentNote() {
  const { t } = useTranslation();
  const hasQueue = useFitnessOfflineSync().queue.length > 0;
  const isSaving = useIsMutating() > 0;
  const [isShown, setShown] = useState(false);
  // Every save passes through the queue, and one that goes through shouldn't make the page jump.
  if (!isSaving && isShown !== hasQueue) setShown(hasQueue);

  if (!isShown) return null;
  return (
    <p
      role="status"
      className="flex items-center gap-2 rounded-xl bg-surface-container px-3 py-2 text-sm text-on-surface-variant"
    >
      <Icon name="cloud_upload" size={20} />
      {t('fitnessPage.unsent')}
    </p>
  );
}
