/*
 * Deletes the account from a settings row, after a dialog in which a given word has to be typed.
 * The row only opens the dialog; confirming it starts the deletion, and a failure closes the
 * dialog and shows an error.
 */
import { useState } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { deleteAccount, InterruptedDeletion } from './deleteAccount';

const READING_MS = 15_000;

export function DeleteAccountRow() {
  const { t } = useTranslation();
  // The dialog's onClose stores isRunning here: a request to close during the deletion leaves it
  // open, and one at rest closes it.
  const [isAsking, setAsking] = useState(false);
  const { run, isRunning } = useRunOnce((error) => {
    setAsking(false);
    // An interrupted deletion has its own message, which is given 15 seconds on screen.
    if (error instanceof InterruptedDeletion)
      showError(t('settings.deleteAccountInterrupted'), { duration: READING_MS });
    else showError(t('settings.deleteAccountError'));
  });
  const farewell = { message: t('settings.deleteAccountDone'), icon: 'check_circle' };

  return (
    <>
      <SettingsRow
        danger
        icon="person_off"
        title={t('settings.deleteAccount')}
        description={t('settings.deleteAccountDesc')}
        onPress={() => setAsking(true)}
      />
      <ConfirmationModal
        isOpen={isAsking}
        isBusy={isRunning}
        icon="person_off"
        title={t('settings.deleteAccountTitle')}
        message={t('settings.deleteAccountMessage')}
        confirmText={t('settings.deleteAccountConfirm')}
        requireTypedWord={t('settings.deleteAccountWord')}
        onConfirm={() => void run(() => deleteAccount(farewell))}
        onClose={() => setAsking(isRunning)}
      />
    </>
  );
}
