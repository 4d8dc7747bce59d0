/*
 * Asks for an email address, requests new PINs for it and then puts a confirmation in place of the
 * form. Whatever `recoverGuestPins` throws reaches the handler of `useRunOnce`, which turns it
 * into the text of the error box. Cancelling and leaving the confirmation call the same
 * `onCloseRecovery`, so the parent isn't told which of them happened.
 */
import { type FormEvent, useState } from 'react';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { errorText } from '@/ui/Field';
import { MailboxHint } from '@/ui/MailboxHint';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { recoverGuestPins } from '../data/guestTickets';
import { ErrorBox } from './ErrorBox';
import { Heading } from './Heading';

export function RecoveryForm({ onCloseRecovery }: { onCloseRecovery: () => void }) {
  const { t } = useTranslation();
  const [recoveryEmail, setRecoveryEmail] = useState('');
  const [recoverySuccess, setRecoverySuccess] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string>();
  // Only a network error gets the connection wording. A refusal by the server arrives as an error
  // whose message `recoverGuestPins` has already chosen.
  const { run, isRunning } = useRunOnce((error) =>
    setErrorMsg(isNetworkError(error) ? t('common.connectionErrorDesc') : errorText(error)),
  );

  function onRecoverySubmit(event: FormEvent) {
    event.preventDefault();
    void run(async () => {
      // Takes the last failure away, so that it doesn't stand over a new try.
      setErrorMsg(undefined);
      await recoverGuestPins(recoveryEmail.trim());
      // A throw above skips this, which leaves the form and the typed address in place for another
      // try.
      setRecoverySuccess(true);
    });
  }

  // Nothing here sets this back to false, so asking for another address takes a new mount of the
  // component.
  if (recoverySuccess) {
    return (
      <div role="status" className="animate-fade-in space-y-6">
        <Heading
          icon="mark_email_read"
          tint="bg-success/10 text-success"
          title={t('support.guestAccess.recoverySuccessTitle')}
          text={t('support.guestAccess.recoverySuccessDesc')}
        />
        <MailboxHint />
        <PrimaryButton onClick={onCloseRecovery} autoFocus>
          {t('support.guestAccess.backToPortal')}
        </PrimaryButton>
      </div>
    );
  }

  return (
    <form onSubmit={onRecoverySubmit} className="flex flex-col gap-4">
      <ErrorBox message={errorMsg} />
      <TextInput
        type="email"
        name="recoveryEmail"
        label={t('support.guestAccess.emailLabel')}
        placeholder={t('support.guestAccess.emailPlaceholder')}
        value={recoveryEmail}
        onChange={(event) => setRecoveryEmail(event.target.value)}
        autoComplete="email"
        required
        autoFocus
      />
      <PrimaryButton
        type="submit"
        icon="send"
        disabled={!recoveryEmail}
        loading={isRunning}
        loadingText={t('support.guestAccess.sending')}
      >
        {t('support.guestAccess.sendPins')}
      </PrimaryButton>
      <button
        type="button"
        onClick={onCloseRecovery}
        className="-my-2 min-h-11 rounded-full font-semibold text-on-surface-variant hover:text-on-surface"
      >
        {t('support.guestAccess.cancel')}
      </button>
    </form>
  );
}
