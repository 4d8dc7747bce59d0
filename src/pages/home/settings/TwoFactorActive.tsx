/*
 * Shown while two-factor sign-in is on: it takes a code to turn it off and can also make the
 * account forget its trusted devices. The code and its error belong to the parent and come back in
 * as props, while forgetting devices runs on its own and needs no code.
 */
import { showError, showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { revokeAllTrustedDevices } from '@/core/totp/secondFactor';
import { CodeInput } from '@/ui/CodeInput';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { SaveButton } from '@/ui/SaveButton';
import { useRunOnce } from '@/ui/useRunOnce';

/**
 * The disable button stays blocked until the code has this many characters: five leave it blocked,
 * six free it.
 */
const DIGITS = 6;

interface TwoFactorActiveProps {
  code: string;
  onType: (code: string) => void;
  error: string;
  /**
   * Has to reject when the code is refused, since a rejection is what leads to onError.
   */
  onDisable: () => Promise<void>;
  onError: (error: unknown) => void;
}

export function TwoFactorActive({ code, onType, error, onDisable, onError }: TwoFactorActiveProps) {
  const { t } = useTranslation();
  return (
    <>
      <p className="flex gap-4 text-on-surface-variant">
        <Icon name="shield" size={32} className="shrink-0 text-success" />
        {t('settings.twoFactor.activeMessage')}
      </p>
      <CodeInput
        ariaLabel={t('settings.twoFactor.code')}
        value={code}
        onChange={onType}
        error={error}
        placeholder="000000"
      />
      <ForgetDevices />
      <SaveButton
        onPress={onDisable}
        onError={onError}
        disabled={code.length < DIGITS}
        className="bg-error! text-on-error! shadow-error/25!"
      >
        {t('settings.twoFactor.disable')}
      </SaveButton>
    </>
  );
}

/** For a device that was lost, or lent while it was trusted. */
function ForgetDevices() {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce(() => showError(t('settings.twoFactor.forgetError')));
  const forget = async () => {
    // Awaited first, so the toast appears only once the devices are revoked; a rejection shows the
    // error instead.
    await revokeAllTrustedDevices();
    showToast({ message: t('settings.twoFactor.devicesForgotten'), icon: 'devices' });
  };
  return (
    <PillButton
      icon="devices"
      tone="plain"
      className="-my-1 self-center"
      disabled={isRunning}
      onClick={() => void run(forget)}
    >
      {t('settings.twoFactor.forgetDevices')}
    </PillButton>
  );
}
