/*
 * Runs the dialog for turning two-factor sign-in on and off. What it shows follows from its state:
 * a secret that has been begun comes first, as the password question or the setup, and only then
 * the account's own status decides between turning off, introduction, spinner and error. Starting
 * creates the secret, enabling sends it with a code, and both ways of finishing clear everything
 * and close. The code and its error are shared by setup and turning off.
 */
import { useState } from 'react';
import { RequestError } from '@/core/data';
import { isCryptoAvailable } from '@/core/device/cipher';
import { showToast } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { fetchText, useTranslation } from '@/core/texts';
import { generateTotpSecret, verifyTotpCode } from '@/core/totp/codes';
import { useTotp } from '@/core/totp/useTotp';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { QueryError } from '@/ui/QueryError';
import { Sheet } from '@/ui/Sheet';
import { Spinner } from '@/ui/Spinner';
import { ConfirmPassword } from './ConfirmPassword';
import { hasSignedInLately } from './signInAgain';
import { TwoFactorActive } from './TwoFactorActive';
import { TwoFactorSetup } from './TwoFactorSetup';

interface TwoFactorModalProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Why a code was not taken, in words. */
async function explain(error: unknown): Promise<string> {
  if (isNetworkError(error)) return fetchText('common.connectionErrorTitle');
  // The server's answer is read from the cause of a RequestError. Any other error has no answer
  // and is described as an invalid code.
  const answer = error instanceof RequestError ? (error.cause as { locked?: boolean }) : undefined;
  return fetchText(answer?.locked ? 'auth.login.totpLocked' : 'settings.twoFactor.invalidCode');
}

/** Closed, it keeps a secret that has been begun: the authenticator may hold it already. */
export default function TwoFactorModal({ isOpen, onClose }: TwoFactorModalProps) {
  const { t } = useTranslation();
  const totp = useTotp();
  const [secret, setSecret] = useState('');
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  const [needsPassword, setNeedsPassword] = useState(false);
  // Comes after the hooks, which React needs in the same order on each render. Returning null
  // keeps the component mounted, and with it the state.
  if (!isOpen) return null;

  const type = (next: string) => {
    setCode(next);
    setError('');
  };
  const start = () => {
    type('');
    // Asked at the start, so that someone who signed in long ago gives the password before seeing
    // the setup.
    setNeedsPassword(!hasSignedInLately());
    setSecret(generateTotpSecret());
  };
  const finish = (message: string, icon: string) => {
    // Without a secret the next opening goes by the account's status and not back to the setup.
    setSecret('');
    type('');
    onClose();
    showToast({ message, icon });
  };

  const enable = async () => {
    setError('');
    // The server checks the code too; pages without a secure context leave it to the server alone.
    const isWrong = isCryptoAvailable() && !(await verifyTotpCode(secret, code));
    // A code found wrong on the device is not sent at all. Both sources use the same 'wrong code'
    // answer, so one branch handles them.
    const answer = isWrong ? 'wrong code' : await totp.enable(secret, code);
    if (answer === 'wrong code') return setError(t('settings.twoFactor.invalidCode'));
    if (answer === 'password') {
      type('');
      // The secret is kept, so after the password the setup returns with the same one and the
      // authenticator entry still fits. The typed code is cleared and has to be entered again.
      return setNeedsPassword(true);
    }
    finish(t('settings.twoFactor.enabledToast'), 'verified_user');
  };
  const disable = async () => {
    setError('');
    // A refusal throws past finish, so the dialog stays open and explain supplies the message.
    await totp.disable(code);
    finish(t('settings.twoFactor.disabledToast'), 'shield');
  };
  const field = { code, onType: type, error };

  return (
    <Sheet closesUnasked title={t('settings.twoFactor.title')} onClose={onClose}>
      {secret && needsPassword ? (
        <ConfirmPassword onConfirmed={() => setNeedsPassword(false)} />
      ) : secret ? (
        <TwoFactorSetup
          {...field}
          secret={secret}
          onConfirm={enable}
          onError={() => setError(t('settings.twoFactor.enableError'))}
        />
      ) : totp.enabled ? (
        <TwoFactorActive
          {...field}
          onDisable={disable}
          onError={(refusal) => void explain(refusal).then(setError)}
        />
      ) : totp.enabled === false ? (
        <Introduction onStart={start} />
      ) : totp.loading ? (
        <Spinner size="lg" className="mx-auto my-12" />
      ) : (
        <QueryError onRetry={totp.refresh} />
      )}
    </Sheet>
  );
}

/**
 * Reached only when enabled is exactly false; while the status is undefined the dialog shows the
 * spinner or the error with a retry.
 */
function Introduction({ onStart }: { onStart: () => void }) {
  const { t } = useTranslation();
  return (
    <>
      <p className="flex gap-4 text-on-surface-variant">
        <Icon name="verified_user" size={32} className="shrink-0 text-primary" />
        {t('settings.twoFactor.description')}
      </p>
      <div data-footer>
        <PrimaryButton onClick={onStart}>{t('settings.twoFactor.enable')}</PrimaryButton>
      </div>
    </>
  );
}
