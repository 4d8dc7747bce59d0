/*
 * Draws one line of a conversation in one of three forms. The text is looked at first: a notice
 * becomes a divider, whatever the kind. Otherwise `kind` picks the ticket or the chat bubble, and
 * `isOwn` its side and colours.
 */
import { memo, type ReactNode } from 'react';
import type { ConversationKind } from '../rules/conversations';
import { formatChatTime, formatTicketTime } from '../rules/dates';
import { isSystemLine, type SupportMessage, SYSTEM_PREFIX } from '../rules/messages';

interface MessageBubbleProps {
  line: SupportMessage;
  kind: ConversationKind;
  /** The reader's side, on the right. */
  isOwn: boolean;
  /**
   * The heading above the text; a notice doesn't show it.
   */
  label: string;
  /** Replaces the kind's own form of the time. */
  time?: string;
  /** A button under a ticket's text. */
  action?: ReactNode;
}

/**
 * Keeps the line breaks as typed, and breaks long words or links that would overflow the bubble.
 */
const TEXT = 'whitespace-pre-wrap wrap-anywhere';
const OTHER_SIDE = 'mr-auto rounded-bl-md border border-outline-variant/60 bg-surface';

/** One line of a conversation; a notice of the staff is a divider. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  // `memo` compares props by identity. `mergeMessages` keeps the known object for an id, which
  // lets old lines skip rendering, while a newly created `action` element renders its bubble
  // again.
  const { line, kind, isOwn, label, time, action } = props;

  // Goes by the text alone, not by `sender_id` or `is_staff`, and so relies on the database
  // refusing the prefix from others. "SYSTEM_MSG::Cerrada" shows as "Cerrada", in capitals through
  // the styling.
  if (isSystemLine(line.message)) {
    return (
      <p className="flex items-center gap-3 py-2 text-center text-xs font-bold tracking-wide text-on-surface-variant uppercase wrap-anywhere before:h-px before:min-w-4 before:flex-1 before:bg-outline-variant after:h-px after:min-w-4 after:flex-1 after:bg-outline-variant">
        {line.message.slice(SYSTEM_PREFIX.length)}
      </p>
    );
  }

  if (kind === 'ticket') {
    const side = isOwn
      ? 'ml-auto rounded-br-md border border-primary/20 bg-primary/10'
      : OTHER_SIDE;
    return (
      <div className={`w-fit max-w-[85%] rounded-2xl px-4 py-3 md:max-w-[75%] ${side}`}>
        <p className="mb-1 flex flex-wrap justify-between gap-x-4 text-xs text-on-surface-variant">
          <span className="font-bold wrap-anywhere">{label}</span>
          <time dateTime={line.created_at}>{time ?? formatTicketTime(line.created_at)}</time>
        </p>
        <p className={TEXT}>{line.message}</p>
        {action}
      </div>
    );
  }

  // From here on it is a chat, whose bubble doesn't render `action`.
  const side = isOwn ? 'ml-auto rounded-br-md bg-primary text-on-primary' : OTHER_SIDE;
  const small = isOwn ? 'text-xs' : 'text-xs text-on-surface-variant';
  return (
    <div className={`w-fit max-w-[80%] rounded-2xl px-4 py-2.5 ${side}`}>
      <p className={`font-bold tracking-wide uppercase wrap-anywhere ${small}`}>{label}</p>
      <p className={TEXT}>{line.message}</p>
      <time dateTime={line.created_at} className={`block text-right ${small}`}>
        {time ?? formatChatTime(line.created_at)}
      </time>
    </div>
  );
});
