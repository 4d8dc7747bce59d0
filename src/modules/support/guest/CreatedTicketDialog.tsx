/*
 * Shows a new guest ticket's id and PIN until the visitor takes one of two ways out. Both drop the
 * stored key of the new ticket, but only the way to the ticket keeps that key for the chat.
 * Presses of Back are absorbed by a pair of components that draw nothing.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useModalBackHandler } from '@/ui/useModalBackHandler';
import { forgetNewTicket, type GuestKey, keepGuestKey } from '../data/guestTickets';
import { Heading } from './Heading';

const LABEL = 'text-xs font-bold tracking-wide text-on-surface-variant uppercase';

/** Each Back takes an entry off the history, so it needs a new one for the next. */
function IgnoreBack() {
  // The count serves only as a key: a press takes it from 0 to 1, so React drops the old
  // `TakeBack` and mounts another, which registers its handler anew.
  const [presses, setPresses] = useState(0);
  return <TakeBack key={presses} onBack={() => setPresses(presses + 1)} />;
}

function TakeBack({ onBack }: { onBack: () => void }) {
  useModalBackHandler(true, onBack);
  return null;
}

/** The only time that the PIN is shown, so nothing but its buttons closes it. */
export function CreatedTicketDialog({ id, pin }: GuestKey) {
  const { t } = useTranslation();
  const navigate = useNavigate();

  function leaveFor(path: string) {
    // From here on `newTicket` finds nothing, so the PIN can't be shown again from storage.
    forgetNewTicket();
    // Replacing the entry keeps a later Back from returning to it.
    void navigate(path, { replace: true });
  }

  function enter() {
    // Going home skips this step, so that visitor has to type the id and PIN to get in.
    keepGuestKey({ id, pin });
    leaveFor(`/support/guest-chat/${id}`);
  }

  return (
    <DialogFrame label={t('support.createdToast')}>
      <IgnoreBack />
      <div className="flex flex-col gap-3 p-6">
        <Heading
          icon="check_circle"
          tint="bg-success/10 text-success"
          title={t('support.createdToast')}
          text={t('support.saveTicketInfo')}
        />
        <dl className="my-2 rounded-2xl bg-surface-container p-4 text-center">
          <dt className={LABEL}>{t('support.ticketIdLabel')}</dt>
          <dd className="mt-1 mb-4 font-mono text-sm wrap-anywhere select-all">{id}</dd>
          <dt className={LABEL}>{t('support.securityPinLabel')}</dt>
          <dd className="mt-1 font-mono text-3xl font-bold tracking-[0.25em] text-primary select-all">
            {pin}
          </dd>
        </dl>
        <PrimaryButton onClick={enter}>{t('supportPage.goToTicket')}</PrimaryButton>
        <PrimaryButton variant="secondary" onClick={() => leaveFor('/')}>
          {t('supportPage.goHome')}
        </PrimaryButton>
      </div>
    </DialogFrame>
  );
}
