/*
 * Shows one support ticket to a guest who holds its id and a PIN. The route supplies the id, and
 * the page either renders the conversation or redirects to the portal when no PIN is kept. The
 * conversation takes ticket, lines, denial and send from one hook, and hands send to the footer
 * wrapped in error reporting. A denial replaces the entire page; until the ticket arrives, the
 * header shows a spinner and the status and footer stay empty.
 */
import { useState } from 'react';
import { Navigate, useNavigate, useParams } from 'react-router';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Spinner } from '@/ui/Spinner';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useGuestConversation } from './data/guestConversation';
import { forgetGuestKey, type GuestKey, type GuestTicket, keptGuestPin } from './data/guestTickets';
import { Heading } from './guest/Heading';
import type { SupportMessage } from './rules/messages';
import { StatusDot } from './StatusDot';
import { ConversationFrame } from './thread/ConversationFrame';
import { MessageBubble } from './thread/MessageBubble';
import { ThreadNotice, WaitingNotice } from './thread/notices';
import { TicketReplyForm } from './thread/ReplyForms';
import { Thread } from './thread/Thread';
import { TicketCard } from './thread/TicketCard';

/**
 * Both the redirect without a PIN and the way out of a ticket lead here, each replacing the
 * current history entry so that Back does not land on the ticket again.
 */
const PORTAL = '/support/guest-access';

export default function GuestSupportChat() {
  const { id = '' } = useParams();
  // The function is passed uncalled, so React uses it for the initial state only and later renders
  // keep the same PIN, whatever happens to the stored one.
  const [pin] = useState(keptGuestPin);
  return pin ? <GuestConversation id={id} pin={pin} /> : <Navigate to={PORTAL} replace />;
}

function GuestConversation({ id, pin }: GuestKey) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { ticket, lines, denial, send } = useGuestConversation({ id, pin });

  // Serves the back arrow and the button of the denial card alike, so both ways out forget the key
  // before they navigate.
  function leaveGuestTicket() {
    forgetGuestKey();
    void navigate(PORTAL, { replace: true });
  }

  // Turns every outcome of send into a boolean for the reply form. An answer that is not ok shows
  // its own error text or a fallback; a thrown error is logged and shows a general message.
  async function sendGuestMessage(text: string) {
    try {
      const answer = await send(text);
      if (!answer.ok) showError(answer.error || t('support.sendReplyError'));
      return answer.ok;
    } catch (error) {
      console.error(error);
      showError(t('support.guestChat.errorSending'));
      return false;
    }
  }

  if (denial) {
    // A denial is either the word 'unreachable' or an object with an error text. An object with an
    // empty text falls through to the message about invalid access.
    const reason =
      denial === 'unreachable'
        ? t('support.guestChat.errorLoading')
        : denial.error || t('support.guestAccess.errorInvalid');
    return (
      <main className="flex min-h-dvh items-center justify-center p-4">
        <div role="alert" className="control-card w-full max-w-sm animate-rise-in space-y-6 p-6">
          <Heading
            as="h1"
            icon="error"
            tint="bg-error/10 text-error"
            title={t('support.guestChat.accessDenied')}
            text={reason}
          />
          <PrimaryButton onClick={leaveGuestTicket}>
            {t('support.guestChat.backToPortal')}
          </PrimaryButton>
        </div>
      </main>
    );
  }

  const isOpen = ticket?.status === 'open';
  // The notice about no replies needs a loaded, empty list: while lines is undefined the
  // comparison with 0 is false, so it does not show too early.
  const header = (
    <>
      {ticket ? (
        <TicketCard id={id} ticket={ticket} reader="guest" />
      ) : (
        <div className="flex justify-center py-12">
          <Spinner size="lg" />
        </div>
      )}
      {lines?.length === 0 && (
        <ThreadNotice icon="chat_bubble_outline">{t('support.guestChat.noReplies')}</ThreadNotice>
      )}
    </>
  );

  return (
    <ConversationFrame
      kind="ticket"
      title={ticket?.subject || t('support.guestChat.titleFallback')}
      status={
        ticket && (
          <StatusDot isOn={isOpen}>
            {t(isOpen ? 'support.guestChat.open' : 'support.guestChat.closed')}
          </StatusDot>
        )
      }
      onBack={leaveGuestTicket}
      footer={ticket && <Footer id={id} ticket={ticket} onSend={sendGuestMessage} />}
    >
      <Thread lines={lines} header={header}>
        {(line) => <GuestMessageBubble line={line} />}
      </Thread>
    </ConversationFrame>
  );
}

function GuestMessageBubble({ line }: { line: SupportMessage }) {
  const { t } = useTranslation();
  // A null sender marks the guest's own message; every other value is labelled as support.
  const isOwn = line.sender_id === null;
  const label = t(isOwn ? 'support.guestChat.youGuest' : 'support.guestChat.support');
  return <MessageBubble line={line} kind="ticket" isOwn={isOwn} label={label} />;
}

interface FooterProps {
  id: string;
  ticket: GuestTicket;
  onSend: (text: string) => Promise<boolean>;
}

function Footer({ id, ticket, onSend }: FooterProps) {
  const { t } = useTranslation();
  const isClosed = ticket.status === 'closed';
  // Called before the early return because hooks must run on every render. The number drops from 1
  // to 0 when the ticket closes and the paragraph takes the place of the form; tabIndex -1 lets
  // that paragraph receive focus from script without joining the tab order.
  const place = useFocusAfterRemoval<HTMLParagraphElement>(isClosed ? 0 : 1);
  if (isClosed) {
    return (
      <p
        ref={place}
        tabIndex={-1}
        className="py-2 text-center text-sm text-on-surface-variant outline-none"
      >
        {t('support.guestChat.ticketClosed')}
      </p>
    );
  }
  // Replies open up only once the ticket has a claimed_by; before that the guest sees the waiting
  // notice.
  if (ticket.claimed_by) return <TicketReplyForm id={id} isGuest onSend={onSend} />;
  return <WaitingNotice>{t('support.guestChat.submittedWaiting')}</WaitingNotice>;
}
