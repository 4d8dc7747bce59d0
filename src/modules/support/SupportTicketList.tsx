/*
 * Shows an account its own tickets, or a guest the guest card, and creates tickets for both
 * through one sheet and one draft. Submitting goes through run to a function that branches on
 * isGuest: a guest gets a key, shown in a dialog, and an account gets a toast.
 */
import { useState } from 'react';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { showToast } from '@/core/notices/toast';
import { useIsSuspended } from '@/core/system/userStatus';
import { useTranslation } from '@/core/texts';
import { usePageRequest } from '@/ui/chrome/pageRequests';
import { useProfile } from '@/ui/chrome/profile';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useDraft } from '@/ui/useDraft';
import { useSheet } from '@/ui/useSheet';
import { type NewTicket, useCreateConversation } from './data/conversationList';
import { keepNewTicket, newTicket, useCreateGuestTicket } from './data/guestTickets';
import { CreatedTicketDialog } from './guest/CreatedTicketDialog';
import { GuestCard } from './guest/GuestCard';
import { FloatingButton } from './lists/FloatingButton';
import { trimmed, useCreation } from './lists/form';
import { NewTicketSheet } from './lists/NewTicketSheet';
import { OwnTickets } from './lists/OwnTickets';
import { useBackTarget } from './useBackTarget';

/**
 * Holds only the free texts. Category and contact address get their starting values separately and
 * are not named in the reset after a ticket is created.
 */
const BLANK = { subject: '', description: '', contact_name: '' };

export default function SupportTicketList() {
  const { t } = useTranslation();
  // The database keeps a suspended account from its own conversations.
  const isGuest = useIsSuspended() || getCurrentUserId() === NOBODY;
  const { email } = useProfile();
  const createOwn = useCreateConversation('ticket');
  const createAsGuest = useCreateGuestTicket();
  // The initial value comes from newTicket at mount, so the dialog can appear without a submit on
  // this page view.
  const [guestKey, setGuestKey] = useState(newTicket);
  const [isWriting, open, close] = useSheet();
  const [draft, set] = useDraft<NewTicket>({
    ...BLANK,
    category: 'General',
    contact_email: email ?? '',
  });
  const { run, isRunning } = useCreation('tickets');
  // One opener for the floating button, the guest card and the 'openNew' page request.
  const write = () => open(true);
  usePageRequest('openNew', write);

  // If creating fails, the await throws before the reset and before close, so the sheet stays open
  // with its text.
  async function createSupportTicket() {
    if (isGuest) {
      const key = await createAsGuest(trimmed(draft));
      // The key is handed to keepNewTicket before the state change that brings up the dialog.
      keepNewTicket(key);
      setGuestKey(key);
    } else {
      await createOwn.mutateAsync(trimmed(draft));
      set(BLANK);
      const message = t('support.tickets.createSuccess');
      showToast({ message, icon: 'check_circle', colorClass: 'bg-green-500 text-white' });
    }
    close();
  }

  return (
    <>
      <SettingsHeader title={t('support.tickets.title')} backTo={useBackTarget()} />
      <main className="page-column pt-4 pb-28">
        {isGuest ? <GuestCard onCreate={write} /> : <OwnTickets />}
        <FloatingButton
          icon="confirmation_number"
          label={t('support.tickets.sendTitle')}
          onPress={write}
        />
      </main>
      {isWriting && (
        <NewTicketSheet
          draft={draft}
          set={set}
          isSending={isRunning}
          onSubmit={() => void run(createSupportTicket)}
          onClose={close}
        />
      )}
      {guestKey && <CreatedTicketDialog {...guestKey} />}
    </>
  );
}
