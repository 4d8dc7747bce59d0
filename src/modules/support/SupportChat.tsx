/*
 * Shows one conversation to its holder, as a live chat or as a ticket. The hook delivers the
 * conversation and its messages separately, so each part of the page handles either of them being
 * absent. An undefined chat is not known yet, while null means there is none for this reader,
 * which removes the footer. The kind derived from it steers the header, title, back target and
 * bubbles.
 */
import { useNavigate, useParams } from 'react-router';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useConversation, useStaffNames } from './data/conversation';
import { useSendMessage } from './data/messages';
import { useStaffPresence } from './data/presence';
import {
  type Conversation,
  type ConversationKind,
  isRateLimit,
  kindOf,
} from './rules/conversations';
import type { SupportMessage } from './rules/messages';
import { StatusDot } from './StatusDot';
import { ConversationFrame } from './thread/ConversationFrame';
import { MessageBubble } from './thread/MessageBubble';
import { ThreadNotice, WaitingNotice } from './thread/notices';
import { RatingCard } from './thread/RatingCard';
import { ChatReplyForm, TicketReplyForm } from './thread/ReplyForms';
import { Thread } from './thread/Thread';
import { TicketCard } from './thread/TicketCard';

export default function SupportChat() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { id = '' } = useParams();
  const { chat, thread } = useConversation(id);
  // Names are looked up from the loaded messages; a bubble whose author is not found falls back to
  // a general label.
  const staffNames = useStaffNames(thread.data);
  // Without a conversation the kind defaults to 'chat', so title and back target have a value from
  // the first render on.
  const kind = chat ? kindOf(chat) : 'chat';
  // Holds the conversation itself or false, so it works as a condition and as the ticket handed to
  // the card.
  const ticket = kind === 'ticket' && chat;

  // Null must be told apart from undefined here: null shows that the conversation is not the
  // reader's, while undefined gets the same notice as a live chat. The query fallback appears for
  // as long as the messages have no data.
  const header = (
    <>
      {ticket ? (
        <TicketCard id={id} ticket={ticket} reader="holder" />
      ) : chat === null ? (
        <ThreadNotice icon="search_off">{t('supportPage.notYours')}</ThreadNotice>
      ) : (
        <ThreadNotice icon="support_agent">{t('support.connectedMessage')}</ThreadNotice>
      )}
      {ticket && thread.data?.length === 0 && (
        <ThreadNotice icon="chat_bubble_outline">{t('support.noReplies')}</ThreadNotice>
      )}
      {!thread.data && <QueryFallback query={thread} />}
    </>
  );

  return (
    <ConversationFrame
      kind={kind}
      title={chat?.subject || t(ticket ? 'support.ticketMode' : 'support.liveMode')}
      status={chat?.status === 'closed' ? t('support.closed') : <StaffOnline />}
      onBack={() => void navigate(`/support/${kind}s`, { replace: true })}
      // A mailed link may be opened by somebody else's account.
      footer={chat !== null && <Footer id={id} chat={chat} />}
    >
      <Thread lines={thread.data} header={header}>
        {(line) => (
          <SupportMessageBubble
            line={line}
            kind={kind}
            author={staffNames?.[line.sender_id ?? '']}
          />
        )}
      </Thread>
    </ConversationFrame>
  );
}

/**
 * The number of staff decides both dot and text: 3 adds "(3)" after the online label, and 0 shows
 * the offline label without a number.
 */
function StaffOnline() {
  const { t } = useTranslation();
  const { staffOnline } = useStaffPresence();
  return (
    <StatusDot isOn={staffOnline > 0}>
      {staffOnline > 0 ? `${t('support.online')} (${staffOnline})` : t('support.offline')}
    </StatusDot>
  );
}

interface BubbleProps {
  line: SupportMessage;
  kind: ConversationKind;
  /** The name of the staff member who wrote it. */
  author: string | undefined;
}

/**
 * The is_staff flag alone decides whose side a message is on; the author matters only for the
 * label of staff messages.
 */
function SupportMessageBubble({ line, kind, author }: BubbleProps) {
  const { t } = useTranslation();
  const label = line.is_staff ? author || t('support.guestChat.support') : t('supportPage.you');
  return <MessageBubble line={line} kind={kind} isOwn={!line.is_staff} label={label} />;
}

function Footer({ id, chat }: { id: string; chat: Conversation | undefined }) {
  const { t } = useTranslation();
  const send = useSendMessage();

  // Returns true only after the mutation has resolved. A failure becomes a toast and false, with a
  // separate text for the rate limit.
  async function sendSupportMessage(text: string) {
    try {
      await send.mutateAsync({ chatId: id, text });
      return true;
    } catch (error) {
      showError(t(isRateLimit(error) ? 'support.rateLimitMsg' : 'support.sendError'));
      return false;
    }
  }

  // An undefined chat counts as not closed, so the switch from 1 to 0 happens when a conversation
  // is found closed and the focusable rating block appears.
  const isClosed = chat?.status === 'closed';
  const place = useFocusAfterRemoval<HTMLDivElement>(isClosed ? 0 : 1);
  if (isClosed) {
    return (
      <div ref={place} tabIndex={-1} className="outline-none">
        <RatingCard chat={chat} />
      </div>
    );
  }
  // A live chat needs no claim before writing. An undefined chat also ends up here, since its type
  // is not 'ticket'.
  if (chat?.type !== 'ticket') return <ChatReplyForm id={id} onSend={sendSupportMessage} />;
  // A ticket accepts replies only once claimed_by is set; until then the waiting notice stands in
  // for the form.
  if (chat.claimed_by) return <TicketReplyForm id={id} onSend={sendSupportMessage} />;
  return <WaitingNotice>{t('supportPage.waiting')}</WaitingNotice>;
}
