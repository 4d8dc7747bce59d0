import { showError, showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SettingsCard } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useClearSelfCareHistory } from '../data/history';

export function HistorySection() {
  const { t } = useTranslation();
  const clearHistory = useClearSelfCareHistory();
  const [isAsking = false, ask, close] = useSheet();
  const { run, isRunning } = useRunOnce(() => showError(t('selfcareSettings.history.failed')));

  const clear = async () => {
    await clearHistory.mutateAsync().finally(close);
    showToast({ message: t('selfcareSettings.history.cleared'), icon: 'delete_sweep' });
  };

  return (
    <SettingsCard danger title={t('common.dangerZone')}>
      <div className="space-y-3 p-4">
        <p className="text-sm text-on-surface-variant">
          {t('selfcareSettings.history.description')}
        </p>
        <PrimaryButton
          icon="delete_forever"
          className="bg-error text-on-error shadow-none"
          onClick={() => ask(true)}
        >
          {t('selfcareSettings.history.clear')}
        </PrimaryButton>
      </div>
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
