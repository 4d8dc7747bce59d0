/*
 * Offers to delete the self-care history, behind a dialog that asks for a typed word. The row
 * opens the dialog, and confirming it passes clear to run, whose isRunning marks the dialog as
 * busy and changes its button text meanwhile. A failure ends in an error toast.
 */
import { showError, showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useClearSelfCareHistory } from '../data/history';

export function HistorySection() {
  const { t } = useTranslation();
  const clearHistory = useClearSelfCareHistory();
  const [isAsking = false, ask, close] = useSheet();
  const { run, isRunning } = useRunOnce(() => showError(t('selfcareSettings.history.failed')));

  const clear = async () => {
    // Closes the dialog on success and on failure alike. A rejection passes through finally, so
    // the success toast is skipped and the handler given to useRunOnce reports it.
    await clearHistory.mutateAsync().finally(close);
    showToast({ message: t('selfcareSettings.history.cleared'), icon: 'delete_sweep' });
  };

  return (
    <SettingsCard danger title={t('common.dangerZone')}>
      <SettingsRow
        danger
        icon="delete_forever"
        title={t('selfcareSettings.history.clear')}
        description={t('selfcareSettings.history.description')}
        onPress={() => ask(true)}
      />
      <ConfirmationModal
        isOpen={isAsking}
        isBusy={isRunning}
        title={t('selfcareSettings.history.confirmTitle')}
        message={t('selfcareSettings.history.confirmMessage')}
        confirmText={t(`selfcareSettings.history.${isRunning ? 'clearing' : 'confirm'}`)}
        requireTypedWord={t('common.confirmWord')}
        onConfirm={() => void run(clear)}
        onClose={close}
      />
    </SettingsCard>
  );
}
