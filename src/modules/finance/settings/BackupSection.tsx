/*
 * Offers the export and the import of a finance backup. A text chosen in the import sheet is held
 * in `backup`, which opens the confirmation on top of the sheet, and nothing is imported before
 * that is confirmed. Success closes both; a failure closes the dialog alone, so the user can try
 * again from the sheet.
 */
import { useState } from 'react';
import { isTooLarge } from '@/core/data/request';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { fetchText, useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useImportFinanceBackup } from '../data/backup';
import { ExportSheet } from './ExportSheet';
import { ImportSheet } from './ImportSheet';

export function BackupSection() {
  const { t } = useTranslation();
  const [open, setOpen, close] = useSheet<'export' | 'import'>();
  /** The text of a backup that still has to be confirmed. */
  const [backup, setBackup, closeBackup] = useSheet<string>();
  // Kept here because the sheet unmounts when it closes: pasted text is still there when it is
  // opened again.
  const [pasted, setPasted] = useState('');

  return (
    <SettingsCard>
      <SettingsRow
        icon="download"
        title={t('financeSettings.exportDataBtn')}
        onPress={() => setOpen('export')}
      />
      <SettingsRow
        icon="upload"
        title={t('financeSettings.importBtn')}
        onPress={() => setOpen('import')}
      />
      {open === 'export' && <ExportSheet onClose={close} />}
      {open === 'import' && (
        <ImportSheet pasted={pasted} onPaste={setPasted} onChoose={setBackup} onClose={close} />
      )}
      {backup && <RestoreDialog backup={backup} onDone={close} onClose={closeBackup} />}
    </SettingsCard>
  );
}

interface RestoreDialogProps {
  backup: string;
  onDone: () => void;
  onClose: () => void;
}

/**
 * Returns the key of a text, which the caller translates. An error that is neither about size nor
 * the network gets the general message.
 */
function reasonOf(error: unknown) {
  if (isTooLarge(error)) return 'financeForms.import.tooLarge';
  return isNetworkError(error) ? 'common.controls.needsConnection' : 'financeSettings.restoreError';
}

function RestoreDialog({ backup, onDone, onClose }: RestoreDialogProps) {
  const { t } = useTranslation();
  const restore = useImportFinanceBackup();
  const { run, isRunning } = useRunOnce((error) => {
    showError(t(reasonOf(error)));
    onClose();
  });
  const confirm = async () => {
    // A failed import rejects here, so neither the success message nor `onDone` is reached.
    const { hasStoppedRules } = await restore.mutateAsync(backup);
    if (hasStoppedRules) {
      // Replaces the success message when the import has switched off recurring rules.
      const message = await fetchText('financeNotices.rulesSwitchedOff');
      showToast({ message, icon: 'warning', duration: 8000 });
    } else showToast({ message: t('financeSettings.restoreSuccess') });
    onClose();
    onDone();
  };
  return (
    <ConfirmationModal
      isOpen
      isBusy={isRunning}
      title={t('financeSettings.confirmRestoreTitle')}
      message={t('financeSettings.confirmRestoreMsg')}
      confirmText={t('common.restore')}
      onConfirm={() => void run(confirm)}
      onClose={onClose}
    />
  );
}
