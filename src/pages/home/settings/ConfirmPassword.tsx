/*
 * Shows a password field and signs the user in again with what was typed, then tells the parent
 * through onConfirmed. A refusal is turned into a text and shown under the field, where the
 * password stays for another try.
 */
import { useState } from 'react';
import { fetchText, useTranslation } from '@/core/texts';
import { PasswordInput } from '@/ui/PasswordInput';
import { SaveButton } from '@/ui/SaveButton';
import { explainRefusal } from '../../auth/signIn';
import { signInAgain } from './signInAgain';

/** Asks whoever signed in a while ago for the password. */
export function ConfirmPassword({ onConfirmed }: { onConfirmed: () => void }) {
  const { t } = useTranslation();
  const [password, setPassword] = useState('');
  const [error, setError] = useState('');

  const confirm = async () => {
    setError('');
    // A rejection here skips onConfirmed, so the parent moves on only after a successful sign-in.
    await signInAgain(password);
    onConfirmed();
  };
  // The text for the refusal is fetched asynchronously, so the message appears a moment after the
  // failure.
  const explain = (refusal: unknown) =>
    void fetchText(explainRefusal(String(refusal))).then(setError);

  return (
    <>
      <p className="text-on-surface-variant">{t('settings.twoFactor.passwordNeeded')}</p>
      <PasswordInput
        label={t('settings.twoFactor.password')}
        autoComplete="current-password"
        value={password}
        onChange={(event) => setPassword(event.target.value)}
        error={error}
        autoFocus
      />
      <SaveButton onPress={confirm} onError={explain} disabled={!password}>
        {t('common.continue')}
      </SaveButton>
    </>
  );
}
