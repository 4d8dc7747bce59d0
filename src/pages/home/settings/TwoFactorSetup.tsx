/*
 * Shows the setup step in which the user scans or copies a secret and types a code back. The
 * secret, the code and the error belong to the parent: typing goes up through onType, and
 * confirming is left to SaveButton, which receives onConfirm and onError. Only the copying of the
 * secret is handled here, and it ends in a notice either way.
 */
import { showError, showToast } from '@/core/notices/toast';
import { copyText } from '@/core/platform/clipboard';
import { useTranslation } from '@/core/texts';
import { totpProvisioningUri } from '@/core/totp/codes';
import { CodeInput } from '@/ui/CodeInput';
import { useProfile } from '@/ui/chrome/profile';
import { PillButton } from '@/ui/PillButton';
import { SaveButton } from '@/ui/SaveButton';
import { takeFocus } from '@/ui/takeFocus';
import { TotpQrImage } from './TotpQrImage';

/**
 * The confirm button stays off below this length: five characters leave it disabled, six enable
 * it. Only the length is compared here, not whether the characters are digits.
 */
const DIGITS = 6;

interface TwoFactorSetupProps {
  secret: string;
  code: string;
  onType: (code: string) => void;
  error: string;
  onConfirm: () => Promise<void>;
  onError: () => void;
}

export function TwoFactorSetup({
  secret,
  code,
  onType,
  error,
  onConfirm,
  onError,
}: TwoFactorSetupProps) {
  const { t } = useTranslation();
  const { email } = useProfile();

  const copy = async () => {
    // A failed copy is caught here, so the click handler doesn't reject. The key stays on the page
    // and can still be selected by hand.
    try {
      await copyText(secret);
      showToast({ message: t('settings.twoFactor.copied'), icon: 'content_copy' });
    } catch {
      showError(t('settings.twoFactor.copyFailed'));
    }
  };

  // The tabIndex of -1 lets the first paragraph be focused from code without adding it to the Tab
  // order. A profile without an email puts an empty string into the provisioning URI.
  return (
    <>
      <p ref={takeFocus} tabIndex={-1} className="text-sm text-on-surface-variant outline-none">
        {t('settings.twoFactor.setupSteps')}
      </p>
      <div className="flex flex-col items-center gap-2">
        <TotpQrImage text={totpProvisioningUri(secret, email ?? '')} size={170} />
        <p className="text-sm text-on-surface-variant">{t('settings.twoFactor.scan')}</p>
      </div>
      <p className="-mb-2.5 text-sm font-medium text-on-surface-variant">
        {t('settings.twoFactor.manualKey')}
      </p>
      <div className="flex items-center gap-2 rounded-xl bg-surface-container p-2 pl-4">
        <code className="min-w-0 flex-1 text-sm wrap-anywhere select-all">{secret}</code>
        <PillButton icon="content_copy" tone="plain" onClick={copy}>
          {t('settings.twoFactor.copy')}
        </PillButton>
      </div>
      <CodeInput
        label={t('settings.twoFactor.code')}
        value={code}
        onChange={onType}
        error={error}
        placeholder="000000"
      />
      <SaveButton onPress={onConfirm} onError={onError} disabled={code.length < DIGITS}>
        {t('settings.twoFactor.confirm')}
      </SaveButton>
    </>
  );
}
