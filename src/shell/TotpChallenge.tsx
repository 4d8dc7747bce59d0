/*
 * Takes a six-character code and lets the caller go on once the server accepts it. A submit passes
 * through `run`, which shows as busy while `check` works and turns whatever `check` throws into an
 * error text. `check` sends the code, then either finishes the sign-in and calls `onPassed`, or
 * explains the refusal below the field. A refused code and a failed request thus take separate
 * paths, and only the first can empty the field.
 */
import { type FormEvent, useState } from 'react';
import { recordSignIn } from '@/core/auth/signInLog';
import { isCryptoAvailable } from '@/core/device/cipher';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import {
  type ChallengeAnswer,
  deviceName,
  trustCurrentDevice,
  verifyTotpChallenge,
} from '@/core/totp/secondFactor';
import { within } from '@/core/within';
import { Checkbox } from '@/ui/Checkbox';
import { CodeInput } from '@/ui/CodeInput';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';

const LENGTH = 6;
const TRUST_WAIT_MS = 2000;

interface TotpChallengeProps {
  /** `h1` where the form is all that the page shows. */
  heading: 'h1' | 'h2';
  /**
   * When true, a refused code stays in the field to be corrected; otherwise it is emptied for the
   * next try.
   */
  keepsWrongCode?: boolean;
  /** The button stays busy until this has settled. */
  onPassed: () => unknown;
  /** For whoever has no code at hand, or meant another account. */
  onBack: () => unknown;
}

/** Asks for the code of the second factor. */
export function TotpChallenge({
  heading: Heading,
  keepsWrongCode = false,
  onPassed,
  onBack,
}: TotpChallengeProps) {
  const { t } = useTranslation();
  const [code, setCode] = useState('');
  const [remember, setRemember] = useState(false);
  const [error, setError] = useState('');
  const { run, isRunning } = useRunOnce((fault) =>
    setError(t(isNetworkError(fault) ? 'auth.login.networkError' : 'auth.login.defaultError')),
  );

  // The order matters: a lock outranks the count. With `remaining` 3 the text names the three
  // tries left; at 0 or below it says only that the code is invalid.
  const explain = ({ locked, remaining }: ChallengeAnswer) => {
    if (locked) return t('auth.login.totpLocked');
    if (remaining <= 0) return t('auth.login.invalidTotpCode');
    return t('auth.login.totpAttemptsLeft', { remaining });
  };

  const check = async () => {
    setError('');
    const answer = await verifyTotpChallenge(code);
    if (answer.valid) {
      // Both run side by side. Without the tick the second entry is plain `false`, which
      // `Promise.all` passes through.
      await Promise.all([
        recordSignIn('user_login_2fa'),
        remember && within(TRUST_WAIT_MS, trustCurrentDevice(deviceName())),
      ]);
      // Awaited inside `check`, so that `run` covers it too and an error thrown there also reaches
      // the message above.
      await onPassed();
      return;
    }
    setError(explain(answer));
    // After a lock the code stays, as another try is pointless. A request that throws never gets
    // here, so its code stays too.
    if (!answer.locked && !keepsWrongCode) setCode('');
  };

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (code.length === LENGTH) void run(check);
  };

  return (
    <form onSubmit={submit} className="w-full text-center">
      <span className="mx-auto mb-4 flex size-16 items-center justify-center rounded-full bg-primary/10 text-primary">
        <Icon name="shield" size={32} />
      </span>
      <Heading className="mb-2 text-xl font-bold">{t('auth.login.twoFactorTitle')}</Heading>
      <p className="mb-6 text-balance text-on-surface-variant">{t('auth.login.twoFactorHint')}</p>
      <CodeInput
        ariaLabel={t('auth.login.twoFactorHint')}
        placeholder="000000"
        value={code}
        onChange={setCode}
        error={error}
        autoFocus
      />
      <div className="my-4">
        {/* The device keeps a secret for this, which only pages over https can encrypt. */}
        {isCryptoAvailable() && (
          <Checkbox checked={remember} onChange={setRemember} className="justify-center">
            {t('auth.login.rememberDevice')}
          </Checkbox>
        )}
      </div>
      <PrimaryButton
        type="submit"
        icon="verified_user"
        loading={isRunning}
        disabled={code.length !== LENGTH}
      >
        {t('auth.login.verifyCode')}
      </PrimaryButton>
      <button
        type="button"
        onClick={onBack}
        className="mt-2 min-h-11 w-full rounded-full text-sm font-semibold text-primary transition-colors hover:bg-primary/10"
      >
        {t('auth.login.backToLogin')}
      </button>
    </form>
  );
}
