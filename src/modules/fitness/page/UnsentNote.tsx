/*
 * Shows a status line as long as the offline store counts something in `pendingApart`, and renders
 * nothing otherwise.
 */
import { useOfflineStore } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

/** Says that a workout or routine still waits on the device. */
export function UnsentNote() {
  const { t } = useTranslation();
  // Selects a yes or no instead of the count, so going from 2 to 1 changes nothing here.
  const isShown = useOfflineStore((store) => store.pendingApart > 0);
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
