import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { db } from '@/core/data/database';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { MailboxHint } from '@/ui/MailboxHint';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthMessage } from './AuthMessage';
import { BackToLogin } from './BackToLogin';
import { mailLinkTo } from './mailLinks';

const RESEND_AFTER_SECONDS = 60;

/** Counts by the clock: a phone stops the page's timers while its owner looks for the mail. */
function useCountdown(seconds: number) {
  const inOneGo = () => Date.now() + seconds * 1000;
  const [endsAt, setEndsAt] = useState(inOneGo);
  const [now, setNow] = useState(Date.now);
  const left = Math.max(0, Math.ceil((endsAt - now) / 1000));

  // biome-ignore lint/correctness/useExhaustiveDependencies: each second arms the timer of the next
  useEffect(() => {
    if (left === 0) return;
    const timer = setTimeout(() => setNow(Date.now()), 1000);
    return () => clearTimeout(timer);
  }, [left, now]);

  const restart = () => {
    setNow(Date.now());
    setEndsAt(inOneGo());
  };
  return [left, restart] as const;
}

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
  const [email] = useState<string>(state?.email ?? '');
  const [secondsLeft, restart] = useCountdown(RESEND_AFTER_SECONDS);
  const [wasSent, setWasSent] = useState(false);
  const { run, isRunning, hasFailed } = useRunOnce();

  const resend = async () => {
    setWasSent(false);
    await resendTo(email);
    setWasSent(true);
    restart();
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
