/*
 * Asks a new user to open the confirmation mail and lets them request it again after a wait. The
 * address arrives in the router state from the sign-up page. A countdown begins when the page
 * opens and again after each successful resend, and the button stays disabled while it runs.
 * Progress and failure come from useRunOnce, success from a flag kept here.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation } from 'react-router';
import { db } from '@/core/data/database';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { MailboxHint } from '@/ui/MailboxHint';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useCountdown } from '@/ui/useClock';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthMessage } from './AuthMessage';
import { BackToLogin } from './BackToLogin';
import { mailLinkTo } from './mailLinks';

const RESEND_AFTER_SECONDS = 60;

/**
 * The client reports trouble in its result instead of throwing. Throwing it here makes the promise
 * reject, so run can tell a failure from a success.
 */
async function resendTo(email: string) {
  const { error } = await db.auth.resend({
    type: 'signup',
    email,
    options: { emailRedirectTo: mailLinkTo('/email-confirmed') },
  });
  if (error) throw error;
}

export default function VerifyEmail() {
  const { t } = useTranslation();
  const { state } = useLocation();
  // Falls back to an empty string when the page is opened without state, which hides the address
  // line. As initial state it stays the same for as long as the page is mounted.
  const [email] = useState<string>(state?.email ?? '');
  const { secondsLeft, start } = useCountdown(RESEND_AFTER_SECONDS);
  // The effect event always calls the current start, so the effect can run on mount alone without
  // listing it as a dependency.
  const begin = useEffectEvent(() => start());
  useEffect(() => begin(), []);
  const [wasSent, setWasSent] = useState(false);
  const { run, isRunning, hasFailed } = useRunOnce();

  // The old success message goes first, so it can't stand beside a new error. If sending throws,
  // the last two steps are skipped: no success is shown and no wait begins, so the user can try
  // again at once.
  const resend = async () => {
    setWasSent(false);
    await resendTo(email);
    setWasSent(true);
    start(RESEND_AFTER_SECONDS);
  };

  return (
    <FullPageNotice
      icon="mark_email_unread"
      tone="primary"
      title={t('auth.verify.title')}
      text={t('auth.verify.description')}
    >
      {email && (
        <p className="-mt-4 mb-3 max-w-full self-center rounded-3xl bg-primary/10 px-4 py-2 font-semibold text-primary">
          {email}
        </p>
      )}
      <MailboxHint />
      {wasSent && <AuthMessage type="success">{t('auth.verify.resendSuccess')}</AuthMessage>}
      {hasFailed && <AuthMessage>{t('auth.verify.resendError')}</AuthMessage>}
      <div className="mt-2 space-y-3 border-t border-outline-variant pt-6">
        <h2 className="text-sm font-semibold">{t('auth.verify.didNotReceive')}</h2>
        <PrimaryButton
          icon="send"
          disabled={secondsLeft > 0}
          loading={isRunning}
          loadingText={t('auth.verify.resending')}
          onClick={() => void run(resend)}
        >
          {secondsLeft > 0
            ? t('auth.verify.resendCooldown', { seconds: secondsLeft })
            : t('auth.verify.resend')}
        </PrimaryButton>
      </div>
      <BackToLogin>{t('auth.verify.returnLogin')}</BackToLogin>
    </FullPageNotice>
  );
}
