/*
 * Draws one conversation as a row of the inbox: icon, subject, day, name, status and unread count.
 * The row keeps no state; selection and clicks come from the list around it. The icon and the
 * capped count are exported, because the conversation's header and the queue tabs use them too.
 */
import { useTranslation } from '@/core/texts';
import { kindOf } from '@/modules/support';
import { IconTile } from '@/ui/IconTile';
import { formatDay } from '../rules/dates';
import { type InboxRow, nameOf } from '../rules/inbox';
import { Chip, TONES } from '../shared/tones';

/** For a badge: nothing for 0. */
export const countText = (count: number) => (count > 9 ? '9+' : count || undefined);

export function KindIcon({ chat }: { chat: InboxRow }) {
  return kindOf(chat) === 'ticket' ? (
    <IconTile icon="confirmation_number" color={TONES.amber} />
  ) : (
    <IconTile icon="forum" />
  );
}

/**
 * The order of the tests matters: a closed conversation that still has a `claimed_by` must read as
 * closed, not open. One that is neither closed nor claimed counts as new.
 */
function SupportStatusBadge({ chat }: { chat: InboxRow }) {
  const { t } = useTranslation();
  if (chat.status === 'closed') return <Chip tone="error">{t('admin.support.statusClosed')}</Chip>;
  if (chat.claimed_by) return <Chip tone="success">{t('admin.support.statusOpen')}</Chip>;
  return <Chip tone="purple">{t('admin.support.statusNew')}</Chip>;
}

/**
 * Shows a capped number but announces the real one: for 12 unread messages the badge reads "9+",
 * while its label is given 12. `role="img"` makes a screen reader use the label in place of the
 * text.
 */
function UnreadBadge({ count }: { count: number }) {
  const { t } = useTranslation();
  // Also covers a negative count, which `countText` would print as it is.
  if (count <= 0) return null;
  return (
    <span
      role="img"
      aria-label={t('adminPage.desk.unread', { n: count })}
      className="min-w-5 shrink-0 rounded-full bg-error px-1 text-center text-xs leading-5 font-bold text-on-error"
    >
      {countText(count)}
    </span>
  );
}

interface SupportInboxItemProps {
  chat: InboxRow;
  selected: boolean;
  onClick: () => void;
}

/**
 * `size-full` makes the button fill the fixed height that the list gives each row, so the whole
 * row can be pressed. `aria-current` both announces the selection and, through its class variant,
 * colours the background.
 */
export function SupportInboxItem({ chat, selected, onClick }: SupportInboxItemProps) {
  return (
    <button
      type="button"
      aria-current={selected}
      onClick={onClick}
      className="flex size-full items-center gap-3 border-t border-outline-variant/60 px-3 text-left -outline-offset-2 transition-colors hover:bg-surface-container-low aria-current:bg-surface-container"
    >
      <KindIcon chat={chat} />
      <span className="min-w-0 flex-1 *:flex *:items-center *:gap-2">
        <span>
          <span className="flex-1 truncate font-medium">{chat.subject}</span>
          <span className="shrink-0 text-xs text-on-surface-variant">
            {formatDay(chat.updated_at)}
          </span>
        </span>
        <span>
          <span className="flex-1 truncate text-sm text-on-surface-variant">
            {nameOf(chat) || chat.users?.email || '—'}
          </span>
          <SupportStatusBadge chat={chat} />
          <UnreadBadge count={chat.unread_admin_count} />
        </span>
      </span>
    </button>
  );
}
