/*
 * Shows one conversation as a button that opens its page at `/support-chat/` plus its id. The row
 * takes its data from the `chat` it is given and keeps no state, so a new preview, status or
 * unread count appears when the caller passes a fresh one. The caller also supplies the text that
 * stands in for a missing preview.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Pill } from '@/ui/Pill';
import type { Conversation } from '../rules/conversations';
import { formatDeviceDate } from '../rules/dates';
import { previewOf } from '../rules/messages';

interface ConversationRowProps {
  chat: Conversation;
  /** The second line when there is no last message to show. */
  fallback: string;
}

export function ConversationRow({ chat, fallback }: ConversationRowProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Any status other than 'open' gets the closed label and the pill's default colour. The unread
  // badge is separate from this, so a closed conversation with a count above 0 still shows it.
  const isOpen = chat.status === 'open';
  return (
    <button
      type="button"
      onClick={() => void navigate(`/support-chat/${chat.id}`)}
      className="control-card flex w-full items-center gap-2 p-4 text-left transition hover:bg-surface-container-low active:scale-[0.99]"
    >
      <span className="min-w-0 flex-1 space-y-1">
        <span className="flex items-center gap-2">
          <span className="truncate font-semibold">{chat.subject}</span>
          <Pill
            color={isOpen ? 'bg-success-container text-on-success-container' : undefined}
            className="shrink-0"
          >
            {t(isOpen ? 'support.status.open' : 'support.status.closed')}
          </Pill>
        </span>
        <span className="block truncate text-sm text-on-surface-variant">
          {previewOf(chat.last_message_preview) ?? fallback}
        </span>
        <span className="block text-xs text-on-surface-variant">
          {t('support.tickets.updated') + formatDeviceDate(chat.updated_at)}
        </span>
      </span>
      {chat.unread_user_count > 0 && (
        <span className="flex h-6 min-w-6 shrink-0 items-center justify-center rounded-full bg-error px-1.5 text-xs font-bold text-on-error tabular-nums">
          <span className="sr-only">{t('supportPage.unread')} </span>
          {chat.unread_user_count}
        </span>
      )}
      <Icon name="chevron_right" className="text-on-surface-variant" />
    </button>
  );
}
