/*
 * Puts the password mail, the change of email and the biometric row on one card. One dialog value
 * names the open dialog, so the two can't show together. The password path asks for a confirmation
 * and the email path for a new address; each then sends a request and announces a mail once it
 * succeeds.
 */
import { useState } from 'react';
import { showMailSent } from '@/core/notices/mailbox';
import { showError } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { fetchText, useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { SaveButton } from '@/ui/SaveButton';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useSheet } from '@/ui/useSheet';
import { isEmail } from '../../auth/email';
import { refusalText } from '../../auth/refusal';
import { BiometricRow } from '../BiometricRow';
import { requestEmailChange, sendPasswordMail } from './account';

export function AccessCard({ email }: { email: string }) {
  const { t } = useTranslation();
  const [dialog, open, close] = useSheet<'password' | 'email'>();

  // The dialog closes before the request is sent, so the outcome is told by a notice and not
  // inside the dialog.
  const resetPassword = () => {
    close();
    sendPasswordMail(email).then(
      () => showMailSent({ message: t('profile.recoveryEmailSent'), icon: 'mail' }),
      () => showError(t('profile.recoveryEmailError')),
    );
  };

  return (
    <SettingsCard title={t('profile.security')}>
      <SettingsRow
        icon="lock_reset"
        title={t('profile.changePassword')}
        onPress={() => open('password')}
      />
      <SettingsRow icon="mail" title={t('profile.changeEmail')} onPress={() => open('email')} />
      <BiometricRow title={t('profile.biometric')} description={t('profile.biometricDesc')} />
      <ConfirmationModal
        isOpen={dialog === 'password'}
        isDestructive={false}
        icon="lock_reset"
        title={t('profile.changePasswordTitle')}
        message={t('profile.changePasswordMessage')}
        confirmText={t('profile.sendEmail')}
        onConfirm={resetPassword}
        onClose={close}
      />
      {dialog === 'email' && <ChangeEmailSheet current={email} onClose={close} />}
    </SettingsCard>
  );
}

/**
 * Mounted only while the dialog value is 'email', so the typed text starts empty at each opening.
 */
function ChangeEmailSheet({ current, onClose }: SheetProps & { current: string }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  // Trimmed once, so the check that enables the button and the request see the same text. An
  // address that differs from the current one only in letter case keeps the button disabled.
  const email = typed.trim();

  const send = async () => {
    // If this rejects, the lines below don't run: the sheet stays open and the typed address is
    // kept.
    await requestEmailChange(email);
    void showMailSent({ message: t('profile.checkBothEmails'), icon: 'mark_email_read' });
    onClose();
  };

  // A lost connection has its own wording. Other errors use the text found for the refusal, or the
  // general key when there is none.
  const explain = async (error: unknown) =>
    showError(
      isNetworkError(error)
        ? t('common.connectionErrorDesc')
        : await fetchText(refusalText(error) ?? 'profile.recoveryEmailError'),
    );

  return (
    <Sheet
      title={t('profile.changeEmailTitle')}
      subtitle={t('profile.changeEmailDesc')}
      onClose={onClose}
    >
      <TextInput
        type="email"
        autoComplete="email"
        aria-label={t('profile.newEmailPlaceholder')}
        placeholder={t('profile.newEmailPlaceholder')}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
      <SaveButton
        disabled={!isEmail(email) || email.toLowerCase() === current.toLowerCase()}
        onPress={send}
        onError={(error) => void explain(error)}
      >
        {t('common.send')}
      </SaveButton>
    </Sheet>
  );
}
