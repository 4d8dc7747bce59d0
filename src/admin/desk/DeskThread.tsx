/*
 * Turns a conversation's row and messages into the thread that staff read. Chats and tickets share
 * the bubbles but differ around them: a ticket hides system lines, opens with a panel of its
 * details and offers to mail a staff reply again, while a chat shows its description, if any, and
 * a time on each message. It changes no messages; its one action hands a line's text to
 * `sendByEmail`.
 */
import { memo } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { useTranslation } from '@/core/texts';
import {
  categoryName,
  isSystemLine,
  kindOf,
  MessageBubble,
  type SupportMessage,
  Thread,
} from '@/modules/support';
import { Disclosure } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { formatTime } from '../rules/dates';
import { addressOf, type InboxRow } from '../rules/inbox';
import { Facts } from '../shared/layout';
import { sendByEmail } from './useReplies';

interface DeskThreadProps {
  chat: InboxRow;
  lines: SupportMessage[] | undefined;
}

/**
 * Memoised because each key typed in a composer renders the pane again. With the same row and the
 * same lines the whole thread is skipped, so both props should keep their identity between
 * fetches.
 */
export const DeskThread = memo(function DeskThread({ chat, lines }: DeskThreadProps) {
  const { t } = useTranslation();
  const staffId = getCurrentUserId();
  const kind = kindOf(chat);
  const isTicket = kind === 'ticket';
  // Stays undefined while the messages load, so the "no replies" text below, which needs a length
  // of exactly 0, doesn't flash up early. A ticket with nothing but system lines does count as
  // empty.
  const shown = isTicket ? lines?.filter(({ message }) => !isSystemLine(message)) : lines;

  // For the customer the account's name comes first, then its email, then the contact details of
  // the conversation. `||` also passes over empty strings, where `??` would stop at them and leave
  // the bubble without a name.
  function authorOf({ is_staff, sender_id }: SupportMessage) {
    if (!is_staff)
      return (
        chat.users?.full_name || chat.users?.email || chat.contact_name || chat.contact_email || ''
      );
    // Colleagues appear as the team and not by name; only the reader's own lines say "you".
    if (sender_id !== staffId) return t('admin.support.supportTeam');
    return t(isTicket ? 'admin.support.youSupport' : 'admin.support.you');
  }

  // The details panel stands above a ticket even before its messages arrive, since it needs only
  // the row.
  const header = isTicket ? (
    <>
      <TicketDetails ticket={chat} />
      {shown?.length === 0 && (
        <p className="text-center text-sm text-on-surface-variant">
          {t('admin.support.noReplies')}
        </p>
      )}
    </>
  ) : (
    chat.description && (
      <div className="control-card p-4">
        <Description text={chat.description} />
      </div>
    )
  );

  return (
    <Thread lines={shown} header={header}>
      {(line) => (
        <MessageBubble
          line={line}
          kind={kind}
          isOwn={line.is_staff === true}
          label={authorOf(line)}
          time={isTicket ? undefined : formatTime(line.created_at)}
          action={
            isTicket &&
            line.is_staff &&
            addressOf(chat) && <ResendButton ticket={chat} text={line.message} />
          }
        />
      )}
    </Thread>
  );
});

/**
 * One is rendered per staff reply, each with its own `useRunOnce`, so a running resend disables
 * and spins just its own button. No error handler is passed, because `sendByEmail` catches a
 * failed mailing and shows it itself.
 */
function ResendButton({ ticket, text }: { ticket: InboxRow; text: string }) {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce();
  return (
    <IconButton
      icon={isRunning ? 'progress_activity' : 'forward_to_inbox'}
      size={20}
      label={t('admin.support.resendEmailBtn')}
      disabled={isRunning}
      onPress={() => void run(() => sendByEmail(ticket, text))}
      className={`-mr-3 -mb-2 ml-auto ${isRunning ? 'animate-turn' : ''}`}
    />
  );
}

/**
 * `whitespace-pre-wrap` keeps the line breaks the customer typed, and `wrap-anywhere` stops a long
 * unbroken word from widening the card.
 */
function Description({ text }: { text: string }) {
  const { t } = useTranslation();
  return (
    <div className="text-sm">
      <p className="text-xs text-on-surface-variant">{t('admin.support.issueDesc')}</p>
      <p className="whitespace-pre-wrap wrap-anywhere">{text}</p>
    </div>
  );
}

/**
 * Any status other than 'closed' reads as open. A missing category is shown as the general one,
 * and a missing language as "ES".
 */
function TicketDetails({ ticket }: { ticket: InboxRow }) {
  const { t } = useTranslation();
  return (
    <Disclosure
      className="control-card px-4"
      title={
        <span className="flex items-center gap-2 text-sm">
          <Icon name="receipt_long" size={20} />
          {t('admin.support.ticketInfo')}
        </span>
      }
    >
      <div className="space-y-3 pb-4">
        <Facts
          facts={[
            [
              t('admin.support.status'),
              t(ticket.status === 'closed' ? 'admin.support.closed' : 'admin.support.open'),
            ],
            [
              t('admin.support.category'),
              ticket.category ? categoryName(t, ticket.category) : t('admin.support.general'),
            ],
            [t('admin.support.contactEmail'), addressOf(ticket)],
            [t('admin.support.user'), ticket.users?.full_name || ticket.users?.email],
            [t('settings.language'), (ticket.language || 'es').toUpperCase()],
          ]}
        />
        {ticket.description && <Description text={ticket.description} />}
      </div>
    </Disclosure>
  );
}
