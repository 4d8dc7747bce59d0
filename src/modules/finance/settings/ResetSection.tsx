/*
 * Erases the finance data after two steps: the danger row just opens a dialog, and the dialog is
 * told to require a typed word before the reset. The word is translated, so it follows the
 * language. DeleteDialog gets the promise of the mutation through onDelete.
 */
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { useResetFinanceData } from '../data/backup';

export function ResetSection() {
  const { t } = useTranslation();
  const reset = useResetFinanceData();
  const [isAsking, setAsking, close] = useSheet();
  return (
    <SettingsCard danger title={t('financeSettings.dangerZone')}>
      <SettingsRow
        danger
        icon="warning"
        title={t('financeSettings.resetDataBtn')}
        onPress={() => setAsking(true)}
      />
      {isAsking && (
        <DeleteDialog
          title={t('financeSettings.confirmResetTitle')}
          message={t('financeSettings.confirmResetMsg')}
          confirmText={t('common.deleteAll')}
          requireTypedWord={t('common.confirmWord')}
          onDelete={() => reset.mutateAsync()}
          onClose={close}
        />
      )}
    </SettingsCard>
  );
}
