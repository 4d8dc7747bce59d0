/*
 * Switches one card between an access form and a recovery form, with a heading to match. The page
 * holds the typed id and PIN itself, so they outlive the access form while the recovery form is in
 * its place.
 */
import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ThemeToggleFloat } from '@/ui/ThemeToggleFloat';
import { useDraft } from '@/ui/useDraft';
import { AccessForm } from './guest/AccessForm';
import { Heading } from './guest/Heading';
import { RecoveryForm } from './guest/RecoveryForm';

export default function GuestTicketAccess() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // The mode is plain state without a history entry, so the back arrow leaves the page from either
  // form.
  const [isRecoveryMode, setRecoveryMode] = useState(false);
  const [typed, setTyped] = useDraft({ id: '', pin: '' });
  // The link in a mail opens this page with nothing before it.
  const isFirst = useLocation().key === 'default';
  // With no earlier page in the app, navigate(-1) would have nowhere to go inside it. The first
  // page is therefore replaced by the ticket list, and any later visit goes one step back.
  const onBack = () =>
    void (isFirst ? navigate('/support/tickets', { replace: true }) : navigate(-1));

  return (
    <main className="flex min-h-[calc(100dvh-var(--banners-height,0px))] flex-col px-4 pt-[max(0.5rem,env(safe-area-inset-top))] pb-20">
      <IconButton
        icon="arrow_back"
        label={t('support.guestAccess.backToSupport')}
        onPress={onBack}
        className="-ml-2"
      />
      <div className="m-auto w-full max-w-md animate-rise-in space-y-6">
        <Heading
          as="h1"
          icon={isRecoveryMode ? 'lock_reset' : 'vpn_key'}
          title={t(`support.guestAccess.${isRecoveryMode ? 'recoveryTitle' : 'title'}`)}
          text={t(`support.guestAccess.${isRecoveryMode ? 'recoveryDesc' : 'desc'}`)}
        />
        <div className="control-card p-5 sm:p-6">
          {isRecoveryMode ? (
            <RecoveryForm onCloseRecovery={() => setRecoveryMode(false)} />
          ) : (
            <AccessForm
              typed={typed}
              onChange={setTyped}
              onOpenRecovery={() => setRecoveryMode(true)}
            />
          )}
        </div>
      </div>
      <ThemeToggleFloat atPageEnd />
    </main>
  );
}
