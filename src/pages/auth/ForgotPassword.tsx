/*
 * Takes an email address and has the auth client send a reset mail to it. A submit goes through
 * `run` into `request`, which checks the address, clears the old message and makes the call.
 * Whatever comes of it lands in the one `message` state, so a new outcome replaces the last. After
 * a success the form stays in place for another request.
 */
import { useState } from 'react';
import { db } from '@/core/data/database';
import { useTranslation } from '@/core/texts';
import { MailboxHint } from '@/ui/MailboxHint';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthLayout } from './AuthLayout';
import { AuthMessage } from './AuthMessage';
import { BackToLogin } from './BackToLogin';
import { isEmail } from './email';
import { mailLinkTo } from './mailLinks';
import { refusalText } from './refusal';

type Message = { type: 'success' | 'error'; text: string };

export default function ForgotPassword() {
  const { t } = useTranslation();
  const [email, setEmail] = useState('');
  const [message, setMessage] = useState<Message>();
  const fail = (text: string) => setMessage({ type: 'error', text });
  // Receives what `request` throws. Where `refusalText` has no text for the error, the page's
  // general one is shown.
  const { run, isRunning } = useRunOnce((error) =>
    fail(t(refusalText(error) ?? 'auth.forgot.defaultError')),
  );

  const request = async () => {
    // An address that fails the check is answered here, without a request.
    if (!isEmail(email)) return fail(t('auth.forgot.emailInvalid'));
    setMessage(undefined);
    const { error } = await db.auth.resetPasswordForEmail(email, {
      redirectTo: mailLinkTo('/reset-password'),
    });
    // The client hands an error back instead of throwing it. Throwing it here leads to the
    // callback above and keeps the success message from being set.
    if (error) throw error;
    setMessage({ type: 'success', text: t('auth.forgot.successMsg') });
  };

  return (
    <AuthLayout
      title={t('auth.forgot.title')}
      back={{ to: '/login', label: t('auth.forgot.returnLogin'), iconOnly: true }}
      hasThemeSwitch
    >
      <form
        noValidate
        onSubmit={(event) => {
          // Otherwise the browser would send the form itself and load the page again.
          event.preventDefault();
          void run(request);
        }}
        className="space-y-5"
      >
        {message && <AuthMessage type={message.type}>{message.text}</AuthMessage>}
        {message?.type === 'success' && <MailboxHint />}
        <TextInput
          type="email"
          label={t('auth.forgot.emailLabel')}
          placeholder={t('auth.emailPlaceholder')}
          autoComplete="email"
          value={email}
          onChange={(event) => setEmail(event.target.value)}
        />
        <PrimaryButton
          type="submit"
          icon="mail"
          loading={isRunning}
          loadingText={t('auth.forgot.loadingButton')}
        >
          {t('auth.forgot.submitButton')}
        </PrimaryButton>
        <BackToLogin>{t('auth.forgot.returnLogin')}</BackToLogin>
      </form>
    </AuthLayout>
  );
}
